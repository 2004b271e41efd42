#include "chapters/photomarks.h"

#include "chapters/photoalbum.h"
#include "foundation/files.h"
#include "foundation/user.h"

#include <QFile>
#include <QPainter>

// ---- the marks

static constexpr int corners = 7;
using Arrow = QPoint[corners];

// By size. All other arrows are mirror images of these two.
static constexpr Arrow fromUpperLeft[] = {
    {{64, 64}, {47, 64}, {53, 58}, {40, 45}, {45, 40}, {58, 53}, {64, 47}},
    {{64, 64}, {41, 64}, {48, 57}, {32, 41}, {41, 32}, {57, 48}, {64, 41}},
    {{64, 64}, {30, 64}, {40, 54}, {16, 30}, {30, 16}, {54, 40}, {64, 30}},
};
static constexpr Arrow fromAbove[] = {
    {{32, 64}, {20, 52}, {28, 52}, {28, 40}, {36, 40}, {36, 52}, {44, 52}},
    {{32, 64}, {16, 48}, {26, 48}, {26, 32}, {38, 32}, {38, 48}, {48, 48}},
    {{32, 64}, {8, 40}, {22, 40}, {22, 16}, {42, 16}, {42, 40}, {56, 40}},
};
static constexpr int dotRadius[] = {9, 12, 18};

// Where in its square a mark points to: opposite the side that it comes from.
static QPoint tipOf(PhotoMark::Shape shape)
{
    constexpr int half = PhotoMark::side / 2;
    return {PhotoMark::side - shape % 3 * half, PhotoMark::side - shape / 3 * half};
}

static QPolygon arrowOf(const PhotoMark &mark)
{
    constexpr int side = PhotoMark::side;
    const QPoint tip = tipOf(mark.shape);
    const bool isUpright = tip.x() == side / 2, isLevel = tip.y() == side / 2;
    QPolygon arrow;
    for (const QPoint &corner : (isUpright || isLevel ? fromAbove : fromUpperLeft)[mark.size]) {
        const QPoint point = isLevel ? corner.transposed() : corner;
        arrow << QPoint(tip.x() == 0 ? side - point.x() : point.x(), tip.y() == 0 ? side - point.y() : point.y());
    }
    return arrow;
}

QImage PhotoMark::stamp() const
{
    QImage square(side, side, QImage::Format_ARGB32_Premultiplied);
    square.fill(Qt::transparent);
    const QColor red(255, 0, 0, isTransparent ? 128 : 255);
    QPainter painter(&square);
    painter.setCompositionMode(QPainter::CompositionMode_Source); // the outline is no darker than the inside
    painter.setPen(red);
    painter.setBrush(red);
    if (shape == Dot)
        painter.drawEllipse(tipOf(shape), dotRadius[size], dotRadius[size]);
    else
        painter.drawPolygon(arrowOf(*this));
    return square;
}

void PhotoMark::drawOn(QImage &picture, const QPoint &point) const
{
    picture.convertTo(QImage::Format_RGB32); // a grey picture has no red
    QPainter(&picture).drawImage(point - tipOf(shape), stamp());
}

// ---- the copy

static QString markNameOf(const FotoDoc1 &photo)
{
    if (!photo.mark_fname.isEmpty())
        return photo.mark_fname;
    const QString ending = "_mark.jpg", name = QString(*photo.foto_fname).replace(".jpg", ending);
    return name == *photo.foto_fname ? name + ending : name; // never the photograph itself
}

MarkedPhoto::MarkedPhoto(const FotoDoc1 &photo, const QString &folder)
    : folder(folder)
    , photoName(photo.foto_fname)
    , markName(markNameOf(photo))
    , savedName(photo.mark_fname)
    , isMarked(!savedName.isEmpty())
{
    const QString shown = photo.GetImagePath(folder);
    committed = loadPhotoChecked(shown.isEmpty() ? pathOf(photoName) : shown);
}

QString MarkedPhoto::pathOf(const QString &name) const
{
    return existingPath(folder + '/' + name);
}

void MarkedPhoto::add(const PhotoMark &mark, const QPoint &point)
{
    mark.drawOn(committed, point);
    isMarked = hasNewMarks = true;
}

void MarkedPhoto::removeMarks()
{
    if (!user::confirm("Vymazat všechny značky ?", "Vymazat značky"))
        return;
    const QImage plain = loadPhotoChecked(pathOf(photoName));
    if (plain.isNull()) // the copy is all that is left of it
        return;
    committed = plain;
    QFile::remove(pathOf(markName));
    savedName.clear();
    isMarked = hasNewMarks = false;
}

void MarkedPhoto::save()
{
    if (!hasNewMarks || !savePhotoChecked(committed, pathOf(markName)))
        return;
    savedName = markName;
    hasNewMarks = false;
}
