// The elements of a Word document: how to walk over its paragraphs, tables, rows and cells, and where a property
// belongs. Content controls and the like count as their content here.
#pragma once

#include "documents/package/package.h"

#include <QRgb>

#include <cstring>

namespace markup {

// Of attributes such as r:id, where no element above declares it.
constexpr char relationsNamespace[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";

inline bool is(pugi::xml_node node, const char *name)
{
    return std::strcmp(node.name(), name) == 0;
}

// The next or the previous paragraph, table, row or cell beside a node, empty at the end of what holds them.
pugi::xml_node next(pugi::xml_node node);
pugi::xml_node previous(pugi::xml_node node);
// The first or the last one in a body, table, row or cell.
pugi::xml_node first(pugi::xml_node container);
pugi::xml_node last(pugi::xml_node container);
// The first paragraph of a body, cell or table, however deep it lies in tables.
pugi::xml_node firstParagraph(pugi::xml_node container);
// The nearest element of that name around a node.
pugi::xml_node around(pugi::xml_node node, const char *name);
// The next node in the order of the text, below root; with skipChildren the node's own content is left out.
pugi::xml_node following(pugi::xml_node node, pugi::xml_node root, bool skipChildren = false);

// The property of that name in a w:pPr, w:rPr, w:tcPr or w:trPr, created in its place when it is missing.
pugi::xml_node property(pugi::xml_node properties, const char *name);
void setProperty(pugi::xml_node properties, const char *name, const char *value);
// The ground of a cell or paragraph; no colour removes it.
void setShading(pugi::xml_node properties, std::optional<QRgb> colour);
// The element that holds the properties of a paragraph, run, cell or row: always its first child.
pugi::xml_node properties(pugi::xml_node owner);

// True for what takes up room in a line: text, pictures, fields, links.
bool isContent(pugi::xml_node inParagraph);
bool hasContent(pugi::xml_node paragraph);
// The node itself or the first one behind it that is content, empty when there is none.
pugi::xml_node contentFrom(pugi::xml_node inParagraph);

// Removes an element but moves the bookmarks in it into the paragraph that stays.
void removeKeepingBookmarks(pugi::xml_node node, pugi::xml_node paragraph);
// Removes all content of a paragraph but its bookmarks.
void removeContent(pugi::xml_node paragraph);

// Takes from the copy of a row or of properties what a document may have only once: tracked changes, bookmarks, the
// numbers of paragraphs and content controls, and the data that these are bound to.
pugi::xml_node withoutIdentity(pugi::xml_node copy);

// Adds a text with its tabs and line breaks to a run.
void addText(pugi::xml_node run, const QString &text);
// The text of a paragraph or run.
QString text(pugi::xml_node node);

// A new element before one of the parent's children or, when that is empty, behind them all.
pugi::xml_node insertBefore(pugi::xml_node parent, pugi::xml_node child, const char *name);

} // namespace markup
