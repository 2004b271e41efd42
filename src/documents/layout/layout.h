// Lays out Word documents in pages. LibreOffice does it, in a process of its own for each call; documents that are open
// elsewhere don't matter to it, and it never touches the program's own files.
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
};

// When LibreOffice is ended before it is done.
struct Limits {
    std::chrono::milliseconds patience = std::chrono::minutes(5);
    const std::atomic<int> *stop = nullptr;
};

// False when there is no LibreOffice on this computer.
bool isAvailable();

// What becomes of a Word document; the name stands for the document in fields that show its file. Empty when it
// fails, and error tells why.
QByteArray layOut(Result result, const QByteArray &document, const QString &name, QString *error,
                  const Limits &limits = {});

} // namespace layout
