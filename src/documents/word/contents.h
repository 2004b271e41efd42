// Tables of contents. The page layout knows their entries and pages; here these are written into our document.
#pragma once

#include "documents/word/fields.h"
#include "documents/word/wordpackage.h"

class Contents {
public:
    explicit Contents(WordPackage &document);

    bool isEmpty() const { return tables.isEmpty(); }
    // True for a paragraph that is written anew.
    bool holds(pugi::xml_node paragraph) const;
    // Gives each heading a bookmark, by which its entry finds it. To be called before the document is laid out.
    void markHeadings();
    // Likewise, or the layout would set entries in styles of its own, and they might fill more pages than ours do.
    void addMissingStyles();
    // Takes over the entries from the same document after its layout. False when that doesn't fit.
    bool takeEntries(WordPackage &laidOut);
    // Asks the word processor to fill the tables in when it opens the document.
    void leaveToReader();
    bool areLeftToReader() const;

private:
    struct Entry {
        int level;
        QString text, page;
        QByteArray heading; // its bookmark
    };
    static QList<QList<Entry>> entriesOf(WordPackage &laidOut);

    pugi::xml_node clear(const WordField &table);
    void fill(const WordField &table, const QList<Entry> &entries);
    void writeEntry(pugi::xml_node paragraph, pugi::xml_node place, const Entry &entry, const WordField &table);
    QByteArray styleOf(int level, const WordField &table);

    WordPackage &document;
    QList<WordField> tables;
};
