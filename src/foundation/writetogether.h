// What the program reports as saved survives a power cut: the file is on the disk before it gets its name, and then the
// folder that names it is. writeFileSafely and CopyFileChecked see to that by themselves. Whoever writes many files lets
// them wait for the disk together, which takes hardly longer than waiting for one:
//
//     WriteTogether together;
//     for (const QString &photo : photos)
//         CopyFileChecked(photo, archive + '/' + ExtractFileName(photo), false);
//     if (!together.finish(&error)) // not before are they in their places, and may be reported as saved
#pragma once

#include <QHash>
#include <QMutex>
#include <QString>

class WriteTogether {
public:
    // Takes what the calling thread writes from now on.
    WriteTogether();
    ~WriteTogether(); // finishes
    WriteTogether(const WriteTogether &) = delete;
    WriteTogether &operator=(const WriteTogether &) = delete;

    // Takes what another thread writes, too, while this lives.
    class Helper {
    public:
        explicit Helper(WriteTogether &together);
        ~Helper();
        Helper(const Helper &) = delete;
        Helper &operator=(const Helper &) = delete;

    private:
        WriteTogether *before;
    };

    // Waits for the disk and puts the files in their places. False when that failed for some, and error tells why.
    bool finish(QString *error = nullptr);

private:
    friend int putInPlace(const QString &unfinished, const QString &target);

    WriteTogether *before;
    QMutex mutex;
    QHash<QString, QString> files; // unfinished ones by their targets
};

// Puts a complete file in the place of its target for good, or leaves that to the thread's WriteTogether: 0, or the
// system's error code. The unfinished file is then gone, and the target as it was.
int putInPlace(const QString &unfinished, const QString &target);

// Waits until the disk has a whole folder with all that is in it and below it: 0, or the system's error code. It can then
// be renamed to its final name, and after that the folder around it flushed (platform/flush.h).
int flushTree(const QString &path);
