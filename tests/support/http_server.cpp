#include "support/http_server.h"

#include <QTcpServer>
#include <QTcpSocket>

#include <future>

static void answer(QTcpSocket &client, const HttpServer::Handler &handler)
{
    QByteArray request;
    const auto headEnd = [&] { return request.indexOf("\r\n\r\n"); };
    while (headEnd() < 0 && client.waitForReadyRead(5000))
        request += client.readAll();
    const QByteArray head = request.left(headEnd());
    const qsizetype length = head.toLower().indexOf("content-length:");
    const qsizetype size = length < 0 ? 0 : head.mid(length + 15).split('\r').first().trimmed().toLongLong();
    while (request.size() < headEnd() + 4 + size && client.waitForReadyRead(5000))
        request += client.readAll();

    const QList<QByteArray> words = head.split('\r').first().split(' ');
    const HttpServer::Reply reply = handler(words.value(0), words.value(1), request.mid(headEnd() + 4));
    client.write("HTTP/1.1 " + QByteArray::number(reply.status)
                 + " -\r\nConnection: close\r\nContent-Length: " + QByteArray::number(reply.body.size()) + "\r\n"
                 + reply.headers + "\r\n" + reply.body.left(reply.cut ? reply.body.size() / 2 : reply.body.size()));
    client.disconnectFromHost();
    if (client.state() != QAbstractSocket::UnconnectedState)
        client.waitForDisconnected(5000);
}

HttpServer::HttpServer(Handler handler)
{
    std::promise<quint16> listening;
    thread.reset(QThread::create([&listening, handler = std::move(handler)] {
        QTcpServer server;
        server.listen(QHostAddress::LocalHost);
        listening.set_value(server.serverPort());
        while (!QThread::currentThread()->isInterruptionRequested())
            if (server.waitForNewConnection(50))
                answer(*std::unique_ptr<QTcpSocket>(server.nextPendingConnection()), handler);
    }));
    thread->start();
    port = listening.get_future().get();
}

HttpServer::~HttpServer()
{
    thread->requestInterruption();
    thread->wait();
}
