// Pictures of the valuation: photographs, map cut-outs, scans.
#pragma once

#include <QImage>
#include <QString>

// Reads a picture file upright, however the camera was held; an empty image when it can't be read. With maxSide it is
// shrunk into that square while it is read, which is many times faster than doing so afterwards.
QImage loadPicture(const QString &path, int maxSide = 0);
// A JPEG file that ends before its picture does, as after a broken transfer, is read all the same: its rest is grey.
bool isCutOff(const QString &path);

// Both write the picture on white ground as JPEG: 0, or -1 when it could not be written; an old file then stays.

// As it is, in high quality.
int SaveCImageAsJpeg(const QImage &picture, const QString &path, QString *error = nullptr);
// In good quality, its proportions kept: shrunk into a square of maxSide, or without that (0) to the maximum height,
// when there is one.
int SaveImageAsJpeg(const QImage &picture, const QString &path, int maxSide, int maxHeight, QString *error = nullptr);
// The same without a file. Empty when there is no picture.
QByteArray toJpeg(const QImage &picture, int maxSide, int maxHeight);
