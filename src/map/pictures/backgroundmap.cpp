#include "map/pictures/backgroundmap.h"

#include "foundation/files.h"

#include <QFile>
#include <QFileInfo>
#include <QThread>

BackgroundMap::~BackgroundMap()
{
    stop = 1;
    if (!thread)
        return;
    thread->wait();
    QFile::remove(present->unfinished);
}

void BackgroundMap::draw(MapSketch sketch, const QString &path, Done done)
{
    Order order{std::move(sketch), path, std::move(done)};
    if (!thread)
        return begin(std::move(order));
    stop = 1;
    next = std::move(order);
}

void BackgroundMap::drop()
{
    stop = 1;
    next.reset();
}

void BackgroundMap::begin(Order order)
{
    stop = 0;
    present = std::move(order);
    present->unfinished = unfinishedPath(QFileInfo(present->path).path());
    thread.reset(QThread::create([this, &order = *present] {
        QByteArray content;
        order.picture = order.sketch.render({order.path, &stop}, content);
        if (QString error; order.picture.isWritten() && !writeFileSafely(order.unfinished, content, &error))
            order.picture = {MapPicture::Failed, error};
    }));
    connect(thread.get(), &QThread::finished, this, &BackgroundMap::finish, Qt::QueuedConnection);
    thread->start(QThread::LowPriority);
}

void BackgroundMap::finish()
{
    thread->wait(); // it tells its end shortly before
    thread.reset();
    Order ended = *std::exchange(present, {});
    if (stop) {
        QFile::remove(ended.unfinished);
        if (next)
            begin(*std::exchange(next, {}));
        return;
    }
    if (ended.picture.isWritten() && replaceFile(ended.unfinished, ended.path) != 0) {
        QFile::remove(ended.unfinished);
        ended.picture = {MapPicture::Failed, "Obrázek mapy nelze uložit."};
    }
    if (!ended.picture.isWritten())
        QFile::remove(ended.path);
    ended.done(ended.picture);
}
