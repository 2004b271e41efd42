// What the program asks of the plug-in that knows PDF documents (the folder "engine").
#pragma once

#include "documents/pdf/pdf.h"

#include <functional>

struct PdfEngine {
    // Some of the library's codes of failures, which both functions return.
    enum Code { Fine = 0, SystemFailure = 2 };
    using Take = std::function<void(const QByteArray &document)>;

    int (*countPages)(const QString &path, int &pages);
    // Hands over the merged document. When that fails, inWork names the file at fault, unless it is the result.
    int (*merge)(const QStringList &paths, bool firstWhole, const QList<PdfBookmark> &bookmarks, const Take &take,
                 QString &inWork);
    // False also for a file that can't be read.
    bool (*isPortfolio)(const QString &path);
    QString (*authorOf)(const QString &path);
};

// The plug-in's one function.
extern "C" const PdfEngine *pdfEngine();
