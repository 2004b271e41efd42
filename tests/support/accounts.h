// Other conditions than those of whoever runs the tests: another account, another folder for temporary files.
#pragma once

#include <QDirIterator>

#include <unistd.h>

// Lends a test that an administrator runs the rights of somebody without any, who owns those folders.
class OrdinaryUser {
public:
    explicit OrdinaryUser(const QStringList &folders)
    {
        if (geteuid() != 0)
            return;
        for (const QString &folder : folders) {
            own(folder);
            for (QDirIterator items(folder, QDir::AllEntries | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
                 items.hasNext();)
                own(items.next());
        }
        isLent = setresuid(nobody, nobody, 0) == 0;
    }
    ~OrdinaryUser()
    {
        if (isLent && setresuid(0, 0, 0) != 0)
            std::abort();
    }
    OrdinaryUser(const OrdinaryUser &) = delete;
    OrdinaryUser &operator=(const OrdinaryUser &) = delete;

private:
    static constexpr uid_t nobody = 65534;
    static void own(const QString &path)
    {
        [[maybe_unused]] const int failed = chown(qPrintable(path), nobody, gid_t(-1));
    }

    bool isLent = false;
};

// Makes a folder the system's temporary one, and gives the user his home back in the end.
class OwnTempFolder {
public:
    explicit OwnTempFolder(const QString &folder) { qputenv("TMPDIR", folder.toLocal8Bit()); }
    ~OwnTempFolder()
    {
        qputenv("HOME", home);
        before.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", before);
    }
    OwnTempFolder(const OwnTempFolder &) = delete;
    OwnTempFolder &operator=(const OwnTempFolder &) = delete;

private:
    const QByteArray before = qgetenv("TMPDIR"), home = qgetenv("HOME");
};
