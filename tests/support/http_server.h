// A small web server of our own on this computer, for as long as it lives.
#pragma once

#include <QByteArray>
#include <QString>
#include <QThread>

#include <functional>
#include <memory>

class ServerCertificate;

class HttpServer {
public:
    struct Request {
        QByteArray method; // "GET"
        QByteArray path;   // "/path?query"
        QByteArray body;
        QByteArray head; // all lines before the body

        // The value of a header, empty when there is none; letter case plays no part in its name.
        QByteArray header(const QByteArray &name) const;
    };
    struct Reply {
        int status = 200;
        QByteArray body;
        QByteArray headers = {}; // more of them, each with its line end
        bool cut = false;        // the connection is lost after half of the body
        bool lost = false;       // the connection is lost before any answer
        bool withheld = false;   // no answer comes until the client gives up
    };
    // Either answers a request; called on the server's own thread.
    using Handler = std::function<Reply(const QByteArray &method, const QByteArray &path, const QByteArray &body)>;
    using RequestHandler = std::function<Reply(const Request &)>;

    // Side by side each connection has a thread of its own, and the handler is called on several at once.
    enum Serving { OneByOne, SideBySide };

    explicit HttpServer(Handler handler);
    // With a certificate it speaks https.
    explicit HttpServer(RequestHandler handler, const ServerCertificate *certificate = nullptr,
                        Serving serving = OneByOne);
    ~HttpServer();

    QString url(const QString &path) const { return QString("%1://127.0.0.1:%2").arg(scheme).arg(port) + path; }

private:
    QString scheme;
    quint16 port = 0;
    std::unique_ptr<QThread> thread;
};
