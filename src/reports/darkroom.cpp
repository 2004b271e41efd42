#include "reports/darkroom.h"

#include "foundation/parallel.h"
#include "foundation/picture.h"
#include "map/pictures/mappicture.h"

#include <QImageReader>

using namespace std::chrono_literals;

static std::vector<const Figure *> figuresOf(const Report &report)
{
    std::vector<const Figure *> all;
    for (const Report::Block &block : report.blocks())
        for (const Figure *figure : Report::figuresOf(block))
            all.push_back(figure);
    return all;
}

Darkroom::Darkroom(const Report &report)
    : figures(figuresOf(report))
{
    for (const Figure *figure : figures)
        prints[figure];
    work = std::jthread([this] {
        inParallel(figures.size(), [this](std::size_t index) {
            const QString path = folder.filePath(QString("%1.jpg").arg(index));
            std::promise<Print> &print = prints.at(figures[index]);
            try {
                print.set_value(closing ? Print() : make(*figures[index], path));
            } catch (...) {
                print.set_exception(std::current_exception());
            }
            QFile::remove(path);
        });
    });
}

Darkroom::~Darkroom()
{
    closing = 1;
}

// A camera's picture has many times the pixels that a page can show.
static QString printablePath(const QString &original, const QString &smaller)
{
    constexpr int largestSide = 2400, reducedSide = 2000;
    const QSize size = QImageReader(original).size();
    if (std::max(size.width(), size.height()) <= largestSide)
        return original;
    return SaveCImageAsJpeg(loadPicture(original, reducedSide), smaller) == 0 ? smaller : original;
}

Darkroom::Print Darkroom::make(const Figure &figure, const QString &path)
{
    if (!figure.draw && figure.path.isEmpty())
        return {.failed = true};
    if (!folder.isValid())
        return {.failed = true, .why = "Do dočasné složky nelze zapisovat."};
    if (figure.draw) {
        const MapPicture map = figure.draw({.path = path, .stop = &closing, .silent = &silent});
        if (!map.isWritten())
            return {.failed = map.result == MapPicture::Failed,
                    .isUnreachable = map.map == BuiltMap::Unreachable,
                    .why = map.error};
    }
    std::optional<Picture> picture = Picture::read(figure.draw ? path : printablePath(figure.path, path));
    if (!picture)
        return {.failed = true, .why = "Soubor nelze načíst: " + QDir::toNativeSeparators(figure.path)};
    return {.picture = std::make_shared<Picture>(std::move(*picture))};
}

Darkroom::Print Darkroom::take(const Figure &figure, const std::atomic<int> &stop)
{
    std::future<Print> print = prints.at(&figure).get_future();
    while (print.wait_for(50ms) != std::future_status::ready)
        if (stop)
            return {};
    return print.get();
}
