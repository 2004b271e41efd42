// A map server of our own on this computer. For as long as it lives, all map services are set to it, and it answers
// every layer with an invented town - or slowly, wrongly or not at all.
#pragma once

#include "map/tiles/tilewindow.h"
#include "support/http_server.h"

#include <QImage>

#include <condition_variable>
#include <mutex>

enum class Scenery { Streets, Photograph, Boundaries, Water, Noise };
// These world pixels of the town as a server would send them, about as heavy as real ones.
QByteArray inventedPicture(Scenery scenery, const QRect &pixels);

class TileServer {
public:
    enum Manner {
        Good,
        Slow,      // answers once its manner has been changed
        Failing,   // status 500, though with a picture
        Nonsense,  // status 200 with an error document
        WrongSize, // a picture, but not of the size asked for
        Cut,       // half a picture
    };
    // Gives the answer for a path, or a null image for that of the town.
    using Painter = std::function<QImage(const QString &path, const QSize &size)>;

    explicit TileServer(Painter painter = {});
    ~TileServer();

    // For the requests whose path contains the text; all others are answered well.
    void behave(Manner manner, const QString &text = {});

    // The requests so far whose path contains the text.
    QStringList paths(const QString &text = {}) const;
    QString lastUserAgent() const;

private:
    HttpServer::Reply answer(const HttpServer::Request &request);
    Manner receive(const HttpServer::Request &request);

    Painter painter;
    mutable std::mutex mutex;
    std::condition_variable changed;
    Manner manner = Good;
    QString concerned;
    QStringList asked;
    QString userAgent;
    HttpServer server; // last, so that it ends first
};
