// Red arrows and dots on a photograph. They go into a copy of it; the photograph itself stays as it is.
#pragma once

#include "valuation/photos.h"

#include <QImage>

struct PhotoMark {
    // Where the arrow comes from, row by row around the dot.
    enum Shape { UpperLeft, Above, UpperRight, Left, Dot, Right, LowerLeft, Below, LowerRight, ShapeCount };
    enum Size { Small, Medium, Large };
    static constexpr int side = 64; // of the square that holds each of them

    Shape shape = Dot;
    Size size = Medium;
    bool isTransparent = false;

    // The mark alone, in its square.
    QImage stamp() const;
    // Draws it with the arrow's tip, or the middle of the dot, on the point.
    void drawOn(QImage &picture, const QPoint &point) const;
};

class MarkedPhoto {
public:
    MarkedPhoto(const FotoDoc1 &photo, const QString &folder);

    // With all marks so far. Empty when it can't be read, which the user was told.
    const QImage &picture() const { return committed; }
    bool hasMarks() const { return isMarked; }

    void add(const PhotoMark &mark, const QPoint &point);
    // Asks, then goes back to the plain photograph and deletes the copy.
    void removeMarks();
    // Writes the copy if it has new marks; the user is told when that fails.
    void save();
    // The name of the copy that lies on the disk, empty when there is none.
    const QString &savedCopy() const { return savedName; }

private:
    QString pathOf(const QString &name) const;

    const QString folder, photoName, markName;
    QString savedName;
    QImage committed;
    bool isMarked = false, hasNewMarks = false;
};
