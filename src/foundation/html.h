// Pieces of web pages, found by the fixed texts that they begin and end with. Nothing has to be well-formed.
//
//     const QString title = ElementText(page, "<h1", "</h1>");
//     const QString picture = attributeOf(findElement(page, "<img ", ">").html, "src");
#pragma once

#include <QString>

#include <vector>

struct HtmlElement {
    QString html;       // with both of its markers
    qsizetype end = -1; // the place in the page right behind it

    explicit operator bool() const { return end >= 0; }
};

// From the first start marker at that place or behind it to the next end marker. Nothing is found from the end of an
// element that wasn't found.
HtmlElement findElement(const QString &page, const QString &start, const QString &end, qsizetype from = 0);
// All of them, one after another.
std::vector<HtmlElement> findElements(const QString &page, const QString &start, const QString &end);

// The characters that the entities in a piece of a page stand for. It comes after the piece was cut out and has lost its
// tags, so that a "&lt;" in a text is never taken for the beginning of one.
QString DecodeScriptText(const QString &piece);
// What a reader sees of the piece: no tags, no comments and no blanks around it.
QString textContent(const QString &html);
// The same of an element; empty when there is none.
QString ElementText(const QString &page, const QString &start, const QString &end, qsizetype from = 0);
// Empty when the tag has no such attribute.
QString attributeOf(const QString &tag, const QString &name);
