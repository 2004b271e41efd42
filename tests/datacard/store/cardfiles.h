// The fixture of the cards, with a look at their files.
#pragma once

#include "datacard/cardfile.h"
#include "foundation/files.h"
#include "support/cards_fixture.h"

class CardFiles : public CardsFixture {
protected:
    static QString pathOf(const char *prefix, const PropertyKey &property)
    {
        return QString("%1/%2_%3_%4.xml")
            .arg(g_Posudek.folders.dkarty, prefix)
            .arg(property.territory)
            .arg(property.id);
    }
    static QString textOf(const QString &path)
    {
        QByteArray bytes;
        ReadFileBytes(path, bytes);
        return QString::fromUtf8(bytes);
    }
    static void write(const QString &path, const QString &text)
    {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text.toUtf8());
    }
    static QStringList files(const QString &pattern = "*") { return fileNames(g_Posudek.folders.dkarty, pattern); }

    // A folder in a file's place stops whoever runs the tests, also the administrator.
    static void block(const QString &path)
    {
        QFile::remove(path);
        ASSERT_TRUE(QDir().mkdir(path));
    }
    static void unblock(const QString &path) { ASSERT_TRUE(QDir().rmdir(path)); }
};
