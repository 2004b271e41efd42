// Inserting paragraphs and whole documents.
#include "documents/word/markup.h"
#include "documents/word/sections.h"
#include "documents/word/sourcefile.h"
#include "documents/word/worddocument.h"

#include <QFileInfo>

using markup::is;
using pugi::xml_node;

// ---- the format of what is typed

void WordDocument::keepFormat(xml_node format)
{
    pugi::xml_document kept;
    if (format)
        kept.append_copy(format);
    chosenFormat = std::move(kept);
}

// As in the text before the caret; at the beginning of a paragraph as in what follows.
xml_node WordDocument::typingFormat() const
{
    if (const xml_node chosen = chosenFormat.child("w:rPr"))
        return chosen;
    const xml_node paragraph = caret.paragraph;
    for (xml_node node = caret.before ? caret.before.previous_sibling() : paragraph.last_child(); node;
         node = node.previous_sibling())
        if (is(node, "w:r") && !node.child("w:footnoteReference") && !node.child("w:endnoteReference"))
            return node.child("w:rPr");
    if (is(caret.before, "w:r"))
        return caret.before.child("w:rPr");
    return paragraph.child("w:pPr").child("w:rPr");
}

// ---- paragraphs

void WordDocument::removeSelection()
{
    if (!cellSelected)
        return;
    const xml_node paragraph = caret.paragraph;
    pugi::xml_document format;
    if (is(caret.before, "w:r") && caret.before.child("w:rPr"))
        format.append_copy(caret.before.child("w:rPr"));
    while (const xml_node block = markup::next(paragraph))
        markup::removeKeepingBookmarks(block, paragraph);
    markup::removeContent(paragraph);
    moveTo({paragraph, {}});
    keepFormat(format.first_child());
}

void WordDocument::newParagraph()
{
    removeSelection();
    const xml_node previous = caret.paragraph;
    const bool atEnd = !caret.before && markup::hasContent(previous);
    splitParagraph();
    if (atEnd)
        useNextStyle(previous);
}

// What stands behind the caret moves into a paragraph of its own.
void WordDocument::splitParagraph()
{
    const xml_node old = caret.paragraph;
    pugi::xml_document format;
    if (const xml_node typing = typingFormat())
        markup::withoutIdentity(format.append_copy(typing));

    xml_node fresh = old.parent().insert_child_after("w:p", old);
    if (const xml_node look = old.child("w:pPr")) {
        xml_node newLook = markup::withoutIdentity(fresh.append_copy(look));
        newLook.remove_child("w:pageBreakBefore");
        old.child("w:pPr").remove_child("w:sectPr"); // a section ends with the last one of its paragraphs
    }
    for (xml_node node = caret.before, after; node; node = after) {
        after = node.next_sibling();
        fresh.append_move(node);
    }
    moveTo(beginning(fresh));
    if (format.first_child() && !caret.before) {
        xml_node mark = markup::property(markup::properties(fresh), "w:rPr");
        mark.parent().insert_copy_before(format.first_child(), mark);
        mark.parent().remove_child(mark);
    }
    keepFormat(format.first_child());
}

// A heading is followed by plain text, as its style says.
void WordDocument::useNextStyle(xml_node previous)
{
    const char *id = previous.child("w:pPr").child("w:pStyle").attribute("w:val").value();
    const char *next = document.styles.withId(id).child("w:next").attribute("w:val").value();
    if (!*next || std::strcmp(next, id) == 0)
        return;
    xml_node look = markup::properties(caret.paragraph);
    for (xml_node node = look.first_child(), after; node; node = after) {
        after = node.next_sibling();
        if (!is(node, "w:sectPr"))
            look.remove_child(node);
    }
    markup::setProperty(look, "w:pStyle", next);
    chosenFormat.reset();
}

void WordDocument::insertPageBreak()
{
    removeSelection();
    xml_node paragraph = caret.paragraph;
    if (const xml_node row = markup::around(paragraph, "w:tr")) {
        paragraph = markup::firstParagraph(row);
    } else {
        // As a property of the next paragraph a break leaves no empty line and no empty page behind.
        const Place first = beginning(paragraph);
        if (first.before && first.before != caret.before)
            splitParagraph();
        paragraph = caret.paragraph;
    }
    markup::property(markup::properties(paragraph), "w:pageBreakBefore").remove_attribute("w:val");
}

// ---- whole documents

static void removeSectionBreaks(xml_node first, xml_node place)
{
    for (xml_node block = first; block && block != place; block = markup::next(block))
        block.child("w:pPr").remove_child("w:sectPr");
}

SourceFile &WordDocument::sourceFile(const QString &path)
{
    std::unique_ptr<SourceFile> &source = sources[QFileInfo(path).absoluteFilePath()];
    if (!source)
        source = std::make_unique<SourceFile>(document);
    QString error;
    if (!source->open(path, &error))
        throw WordError(WordError::Unreadable, "Soubor nelze vložit:\r\n\r\n" + path + "\r\n\r\n" + error);
    return *source;
}

// Puts the file's content before the caret's paragraph and returns its first paragraph or table.
xml_node WordDocument::insertBlocks(SourceFile &source)
{
    const xml_node place = caret.paragraph;
    const bool isWide = sections::needsOwnPaper(place, source.lastSettings());
    if (!source.hasSectionBreaks() && !isWide)
        return source.insertBefore(place);
    if (!markup::around(place, "w:tbl"))
        return sections::insertBetween(document, place, source.lastSettings(),
                                       [&] { return source.insertBefore(place, isWide); });
    const xml_node first = source.insertBefore(place);
    removeSectionBreaks(first, place); // a cell has no pages
    return first;
}

void WordDocument::appendFile(const QString &path, bool onNewPage)
{
    sourceFile(path); // a file that can't be read leaves no empty page behind
    goToNewParagraphAtEnd();
    if (onNewPage)
        insertPageBreak();
    insertFile(path);
}

void WordDocument::insertFile(const QString &path)
{
    SourceFile &source = sourceFile(path);
    removeSelection();
    xml_node before; // the paragraph that the text goes on in
    if (const Place first = beginning(caret.paragraph); first.before && first.before != caret.before) {
        before = caret.paragraph;
        newParagraph();
    }
    const xml_node place = caret.paragraph;
    const xml_node first = insertBlocks(source);
    const xml_node paragraph = markup::firstParagraph(first);
    if (!paragraph)
        return;
    moveTo(beginning(paragraph));
    if (before && paragraph == first && !document.styles.isHeading(first) && !sections::endingAt(first)
        && !sections::endingAt(before)) {
        const xml_node content = caret.before;
        for (xml_node node = first.first_child(), after; node; node = after) {
            after = node.next_sibling();
            if (!is(node, "w:pPr"))
                before.append_move(node);
        }
        first.parent().remove_child(first);
        moveTo({before, content});
    } else if (xml_node look = place.child("w:pPr"); look.child("w:pageBreakBefore")) {
        look.remove_child("w:pageBreakBefore"); // the break stands before what comes first now
        markup::property(markup::properties(paragraph), "w:pageBreakBefore");
    }
    putBookmark("InsertPoint");
}

void WordDocument::lowerHeadings(int highest, const std::function<QString(int level)> &styleOf)
{
    const xml_node body = document.body();
    QList<std::pair<xml_node, int>> headings;
    int top = highest;
    for (xml_node node = caret.paragraph; node; node = markup::following(node, body))
        if (const int level = is(node, "w:p") ? document.styles.outlineLevel(node) : 0; level > 0) {
            headings += {node, level};
            top = std::min(top, level);
        }
    if (top == highest)
        return;
    for (const auto &[heading, level] : headings) {
        const QString name = styleOf(level + highest - top);
        xml_node look = markup::properties(heading);
        markup::setProperty(look, "w:pStyle", styleId(name));
        look.remove_child("w:outlineLvl");
        const auto listOf = [](xml_node numbered) {
            return QByteArray(numbered.child("w:numId").attribute("w:val").value());
        };
        // In the numbering of chapters its style tells the level.
        if (listOf(look.child("w:numPr")) == listOf(document.styles.inherited(style(name), "w:numPr")))
            look.remove_child("w:numPr");
    }
}

// ---- bookmarks

void WordDocument::putBookmark(const QByteArray &name)
{
    if (!document.takeBookmarkName(name.constData()))
        removeBookmark(name);
    const QByteArray id = QByteArray::number(document.newId());
    xml_node begin = markup::insertBefore(caret.paragraph, caret.before, "w:bookmarkStart");
    begin.append_attribute("w:id") = id.constData();
    begin.append_attribute("w:name") = name.constData();
    xml_node end = cellSelected ? lastSelected().append_child("w:bookmarkEnd")
                                : caret.paragraph.insert_child_after("w:bookmarkEnd", begin);
    end.append_attribute("w:id") = id.constData();
    bookmarks[name] = {begin, end};
}

void WordDocument::removeBookmark(const QByteArray &name)
{
    auto &[begin, end] = bookmarks[name];
    const xml_node body = document.body();
    for (xml_node node = begin ? xml_node() : body; node && !begin; node = markup::following(node, body))
        if (is(node, "w:bookmarkStart") && name == node.attribute("w:name").value())
            begin = node;
    const QByteArray id = begin.attribute("w:id").value();
    for (xml_node node = end ? xml_node() : begin; node && !end; node = markup::following(node, body))
        if (is(node, "w:bookmarkEnd") && id == node.attribute("w:id").value())
            end = node;
    for (const xml_node node : {begin, end}) {
        if (node == caret.before)
            caret.before = node.next_sibling();
        node.parent().remove_child(node);
    }
}
