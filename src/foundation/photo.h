// Photographs and other pictures as the valuation keeps them.
#pragma once

#include <QImage>
#include <QString>

// Reads a picture file upright, however the camera was held; an empty image when it can't be read.
QImage loadPicture(const QString &path);

// Saves the picture as JPEG on a white ground, its proportions kept: 0, or 1 when the file can't be written; the old
// one then stays. With a maximum side it is shrunk into that square, otherwise to the maximum height when there is one.
int SaveImageAsJpeg(const QImage &image, const QString &path, int maxSide, int maxHeight, QString *error = nullptr);
