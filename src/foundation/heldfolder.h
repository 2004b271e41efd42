// A folder that several people share, and into which only one of them may write. Whoever has it open says before each
// write whether this is still he:
//
//     HeldFolder held(root, refusal, written);
//
// All that writes, replaces or deletes a file by foundation/files.h asks him; ChangedFiles once for all of its files.
#pragma once

#include <QString>

#include <functional>

// Why a file may not be written now, for people; empty when it may.
struct WriteRefusal {
    QString why;
    bool isTold = false; // by who holds the folder
    explicit operator bool() const { return !why.isEmpty(); }
};

class HeldFolder {
public:
    // The file's name is that below the folder.
    using Refusal = std::function<WriteRefusal(const QString &name)>;
    // Hears which file has been written. Both may be called by any thread.
    using Written = std::function<void(const QString &name)>;

    HeldFolder(const QString &root, Refusal refusal, Written written);
    ~HeldFolder();
    HeldFolder(const HeldFolder &) = delete;
    HeldFolder &operator=(const HeldFolder &) = delete;

private:
    friend WriteRefusal refusalToWrite(const QString &path);
    friend void tellWritten(const QString &path);
    // The name below the folder, empty for a file that lies elsewhere.
    QString nameOf(const QString &path) const;

    const QString root, realRoot; // which differ where a link leads there
    const Refusal refusal;
    const Written written;
};

// Outside of such folders every file may be written.
WriteRefusal refusalToWrite(const QString &path);
// For who has written a file by other means.
void tellWritten(const QString &path);

// While it lives, what the calling thread writes isn't asked for again.
class AskedToWrite {
public:
    AskedToWrite();
    ~AskedToWrite();
    AskedToWrite(const AskedToWrite &) = delete;
    AskedToWrite &operator=(const AskedToWrite &) = delete;

private:
    const bool before;
};
