// What the program does with PDF documents.
#pragma once

#include <QString>

// One use of PDF documents, which keeps the reason of its last failure.
class PdfLibraryHolder {
public:
    enum State { Fine = 0, LoadFailed = 3 };

    // Counts the pages: 0, or 1 when the document can't be read, also because it asks for a password.
    int LoadFile(const QString &path, int &pages);

    State state = Fine;
    QString errorText;
};
