// A document whose content goes into another one, as often as that one needs it. Styles, numbering, pictures, links,
// notes, headers and footers come along; a style that the other document has already keeps its own look there.
#pragma once

#include "documents/word/wordpackage.h"

#include <QDateTime>

class SourceFile {
public:
    explicit SourceFile(WordPackage &target)
        : target(target)
    {
    }
    // Reads the file unless it is the one that was read before.
    bool open(const QString &path, QString *error);
    // Puts a copy of the content before an element of the target's text and returns its first paragraph or table.
    pugi::xml_node insertBefore(pugi::xml_node place);

    bool hasSectionBreaks() const { return sectionBreaks; }
    // The page settings of its last section, which don't come along.
    pugi::xml_node lastSettings() { return source.body().child("w:sectPr"); }

private:
    // The parts between which an element moves, and the lists that it shares with what moves along.
    struct Move {
        QString from, to;
        QHash<QByteArray, int> *lists;
    };

    void adopt(pugi::xml_node moved, const Move &move);
    void adoptElement(pugi::xml_node node, const Move &move, QList<pugi::xml_node> &unwanted);
    void adoptBookmark(pugi::xml_node node, QList<pugi::xml_node> &unwanted);
    void adoptNote(pugi::xml_node reference, const WordPackage::KnownPart &notes, const char *tag,
                   QList<pugi::xml_node> &unwanted);

    QByteArray takeStyle(const char *id);
    void spellOutLists();
    int takeList(const QByteArray &id, QHash<QByteArray, int> &taken);
    pugi::xml_node styleNumberedBy(pugi::xml_node definition);
    int listLike(pugi::xml_node style);
    int addList(pugi::xml_node definition);
    pugi::xml_node takeListDefinition(pugi::xml_node definition);
    pugi::xml_node copyListDefinition(pugi::xml_node definition);
    QByteArray takeRelation(const Move &move, const char *id);
    QString takePart(const QString &part);

    WordPackage &target;
    WordPackage source;
    QDateTime written;
    bool sectionBreaks = false;
    pugi::xml_node numbering;

    // What the target has already got from this file.
    QHash<QByteArray, QByteArray> styles;
    QHash<QByteArray, int> styleLists; // the lists that styles number by, shared by all insertions
    QHash<QByteArray, pugi::xml_node> listDefinitions;
    QHash<QByteArray, pugi::xml_node> lookalikes; // copies of the definitions that the target's own lists have
    QHash<QString, QString> parts;
    QHash<QString, QByteArray> relations;
    QHash<int, int> bookmarks; // those of the insertion under way
};
