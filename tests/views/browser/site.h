// A web site on this computer, for the real browser, and how a test waits for that.
#pragma once

#include "foundation/net/services.h"
#include "support/http_server.h"
#include "toolkit/browser/webbrowser.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QMap>
#include <QMutex>
#include <QTimer>

#include <gtest/gtest.h>

// QTest's own waiting sleeps between events, of which the engine needs hundreds for a page.
inline bool waitFor(const std::function<bool()> &condition)
{
    const QDeadlineTimer deadline(std::chrono::minutes(2));
    QTimer glance;
    glance.start(10);
    while (!condition()) {
        if (deadline.hasExpired())
            return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return true;
}

inline QString run(CWebBrowser &browser, const QString &script)
{
    const auto result = std::make_shared<std::optional<QString>>();
    browser.ExecuteScript(script, [result](const QString &text) { *result = text; });
    EXPECT_TRUE(waitFor([&] { return result->has_value(); }));
    return result->value_or("no result");
}

inline bool comesToShow(CWebBrowser &browser, const QString &title)
{
    return waitFor([&] { return run(browser, "document.readyState == 'complete' ? document.title : ''") == title; });
}

// While it lives, it stands in for the portals and the cadastre's viewer.
class Site {
public:
    Site()
    {
        services().sreality = url("/first");
        services().secondPortal = url("/second");
        services().cadastreViewer = url("/viewer");
    }
    ~Site() { services() = {}; }

    QString url(const QString &path) const { return server.url(path); }

    void offer(const QByteArray &path, const QByteArray &body,
               const QByteArray &headers = "Content-Type: text/html; charset=utf-8\r\n")
    {
        const QMutexLocker locked(&mutex);
        pages[path] = {.body = body, .headers = headers};
    }

    // The link is lost after half of it.
    void cut(const QByteArray &path)
    {
        const QMutexLocker locked(&mutex);
        pages[path].cut = true;
    }

    // Those for that path, with any query.
    std::vector<HttpServer::Request> requestsFor(const QByteArray &path)
    {
        const QMutexLocker locked(&mutex);
        return requests[path];
    }

private:
    HttpServer::Reply answer(const HttpServer::Request &request)
    {
        const QMutexLocker locked(&mutex);
        const QByteArray path = request.path.split('?').first();
        requests[path].push_back(request);
        return pages.value(path, {.status = 404, .body = "nothing"});
    }

    QMutex mutex;
    QMap<QByteArray, HttpServer::Reply> pages;
    QMap<QByteArray, std::vector<HttpServer::Request>> requests;
    HttpServer server{[this](const HttpServer::Request &request) { return answer(request); }, nullptr,
                      HttpServer::SideBySide};
};
