// A small web server of our own on this computer, for as long as it lives.
#pragma once

#include <QByteArray>
#include <QString>
#include <QThread>

#include <functional>
#include <memory>

class HttpServer {
public:
    struct Reply {
        int status = 200;
        QByteArray body;
        QByteArray headers = {}; // more of them, each with its line end
        bool cut = false;        // the connection is lost after half of the body
    };
    // Answers a request such as "GET", "/path?query" and the sent body; called on the server's own thread.
    using Handler = std::function<Reply(const QByteArray &method, const QByteArray &path, const QByteArray &body)>;

    explicit HttpServer(Handler handler);
    ~HttpServer();

    QString url(const QString &path) const { return QString("http://127.0.0.1:%1%2").arg(port).arg(path); }

private:
    quint16 port = 0;
    std::unique_ptr<QThread> thread;
};
