// Paragraphs and tables whose shape depends on data, described whole and put into a document in one step. Styles are
// named as people know them; lengths are in twentieths of a point.
#pragma once

#include "documents/word/picture.h"

#include <QList>
#include <QRgb>

#include <memory>

struct WordParagraph {
    QString text; // its line ends are line breaks
    QString style;
    bool alignRight = false;
    bool keepWithNext = false;
    bool onNewPage = false;
    int spaceBefore = 0; // 0: as the style says
    double fontSize = 0; // in points, likewise
    int list = 0;        // from WordDocument::newList

    // A picture in place of the text, which then describes it to those who can't see it.
    std::shared_ptr<const Picture> picture;
    QSizeF box; // that it is fitted into, in centimetres
};

struct WordCell {
    QList<WordParagraph> paragraphs;
    int span = 1;
    std::optional<QRgb> shading;
};

struct WordRow {
    QList<WordCell> cells;
    bool isHeader = false; // repeats on every page
    bool maySplit = false;
    bool keepWithNext = false;
    bool lineAbove = true; // as the table's style has them
    bool lineBelow = true;
};

struct WordTable {
    QString style;
    QList<int> widths;
    QList<WordRow> rows;
};
