// New results for the fields in the text that depend on nothing but the document: numbers of captions, references to
// bookmarks, dates and the file's name. Page numbers come with the layout.
#pragma once

#include "documents/word/fields.h"
#include "documents/word/wordpackage.h"

#include <optional>

class FieldResults {
public:
    FieldResults(WordPackage &document, const QString &file)
        : document(document)
        , file(file)
    {
    }
    void update();
    // The number of pages, from the same document after its layout.
    bool hasPageCount() const;
    void takePageCount(WordPackage &laidOut);
    void clearPageCount();

private:
    std::optional<QString> resultOf(const WordField &field);
    QString captionNumber(const WordField &field);
    std::optional<QString> bookmarkText(const WordField &field);

    WordPackage &document;
    QString file;
    using Captions = QHash<QString, int>; // how many of each kind there have been
    Captions captions, beforeBox;
    pugi::xml_node box; // the last one with a caption
};
