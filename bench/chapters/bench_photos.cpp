// 200 photographs of a camera, inserted at once: until they are on the disk, as the user waits for them, and with a wait
// for each of them.
#include "chapters/photoimport.h"

#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

QByteArray photograph()
{
    QImage picture(4000, 3000, QImage::Format_RGB32);
    quint32 noise = 1;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            picture.setPixel(x, y, qRgb(x / 16, y / 12, (noise = noise * 1664525 + 1013904223) >> 28));
    QBuffer bytes;
    picture.save(&bytes, "JPEG", 90);
    return bytes.data();
}

void insertPhotographs(benchmark::State &state)
{
    const QTemporaryDir place;
    const QByteArray content = photograph();
    QStringList files;
    for (int number = 0; number < 200; ++number) {
        files += place.filePath(QString("DSC%1.jpg").arg(number));
        QFile file(files.back());
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
            return state.SkipWithError("no room");
    }
    const qsizetype atOnce = state.range(0);
    for (auto _ : state) {
        const QTemporaryDir folder;
        Progress2 progress;
        for (qsizetype first = 0; first < files.size(); first += atOnce) {
            PhotoImport import(PhotoPlace::property(folder.path(), 1), quint32(first), int(atOnce));
            import.addFiles(files.mid(first, atOnce), progress);
            if (qsizetype(import.photos().size()) != atOnce)
                return state.SkipWithError("not all were inserted");
        }
    }
}
BENCHMARK(insertPhotographs)->Arg(200)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

} // namespace
