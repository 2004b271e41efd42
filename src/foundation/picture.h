// Pictures as files.
#pragma once

#include <QImage>

// Writes the picture on white ground as a JPEG of good quality: 0, or -1 when it could not be written.
int SaveCImageAsJpeg(const QImage &picture, const QString &path);
