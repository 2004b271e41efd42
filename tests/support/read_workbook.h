// What a reader of its own, openpyxl, finds in an Excel workbook: lines such as "Pozemky!B2='12'".
#pragma once

#include <QProcess>
#include <QStringList>

#include <gtest/gtest.h>

inline QStringList readWorkbook(const QString &path)
{
    QProcess reader;
    reader.start("/usr/bin/python3", {"-X", "utf8", SOURCE_DIR "/tests/support/read_xlsx.py", path});
    reader.waitForFinished(-1);
    EXPECT_EQ(reader.exitCode(), 0) << reader.readAllStandardError().constData();
    return QString::fromUtf8(reader.readAllStandardOutput()).split('\n');
}
