// What an office document says of itself to those who look for it, and what a PDF takes over from it.
#pragma once

#include <QString>

class Package;

struct DocumentProperties {
    QString title, author;
};

// Replaces what the document's template says of its own.
void setProperties(Package &package, const DocumentProperties &properties);
// Whom a document names as its author, whoever has saved it since.
QString authorOfDocument(const QString &path);
