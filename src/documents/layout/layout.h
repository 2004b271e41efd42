// Lays out Word documents in pages. LibreOffice does it, in processes of its own; documents that are open elsewhere don't
// matter to it, and it never touches the program's own files. Any number of threads may call it at once.
#pragma once

#include <QByteArray>
#include <QString>

#include <atomic>
#include <chrono>

namespace layout {

enum class Result {
    Contents,    // a Word document whose tables of contents are up to date
    Pdf,         // with headings as bookmarks
    ArchivalPdf, // the same as PDF/A-2b
    UpdatedPdf,  // these two after its tables of contents were brought up to date
    UpdatedArchivalPdf,
};

// When LibreOffice is ended before it is done.
struct Limits {
    std::chrono::milliseconds patience = std::chrono::minutes(5);
    const std::atomic<int> *stop = nullptr;
};

// Why documents can't be laid out on this computer; empty when they can.
QString obstacle();

// What becomes of a Word document; the name stands for the document in fields that show its file. Empty when it
// fails, and error tells why.
QByteArray layOut(Result result, const QByteArray &document, const QString &name, QString *error,
                  const Limits &limits = {});

// For many documents in a row. LibreOffice takes ten times as long to start as for a few pages: while one of these
// lives, each thread keeps the process that it has started until the thread ends.
class KeepRunning {
public:
    KeepRunning();
    ~KeepRunning();
    KeepRunning(const KeepRunning &) = delete;
    KeepRunning &operator=(const KeepRunning &) = delete;
};

} // namespace layout
