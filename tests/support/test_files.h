// Pictures and PDF documents for tests.
#pragma once

#include "foundation/files.h"

#include <QBuffer>
#include <QDir>
#include <QImage>
#include <QPainter>

#include <gtest/gtest.h>

inline QByteArray bytesOf(const QString &path)
{
    QByteArray bytes;
    ReadFileBytes(path, bytes);
    return bytes;
}

inline QString fileWith(const QString &path, const QByteArray &bytes)
{
    QDir().mkpath(QFileInfo(path).path());
    EXPECT_TRUE(writeFileSafely(path, bytes));
    return path;
}

// A white JPEG whose upper left quarter is blue. A camera held upright stores it so, with a note to turn it right.
inline QString photoFile(const QString &path, QSize size = {80, 60}, bool isUpright = false)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter(&picture).fillRect(QRect({}, size / 2), Qt::blue);
    QBuffer jpeg;
    picture.save(&jpeg, "JPEG");
    const QByteArray note =
        QByteArray::fromHex("ffe10022 457869660000 4d4d002a00000008 0001 011200030000000100060000 00000000");
    return fileWith(path, QByteArray(jpeg.data()).insert(2, isUpright ? note : QByteArray()));
}

// Its pages can be told from those of other documents by their width.
inline QString pdfFile(const QString &path, int pages, int width = 595)
{
    QString kids, objects;
    for (int number = 3; number < 3 + pages; ++number) {
        kids += QString("%1 0 R ").arg(number);
        objects += QString("%1 0 obj\n<< /Type /Page /Parent 2 0 R >>\nendobj\n").arg(number);
    }
    const QString text =
        "%PDF-1.4\n1 0 obj\n<< /Type /Catalog /Pages 2 0 R >>\nendobj\n2 0 obj\n<< /Type /Pages /Kids [%1] "
        "/Count %2 /MediaBox [0 0 %3 842] >>\nendobj\n%4trailer\n<< /Root 1 0 R /Size 99 >>\n";
    return fileWith(path, text.arg(kids).arg(pages).arg(width).arg(objects).toLatin1());
}
