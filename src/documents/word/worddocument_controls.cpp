// Content controls: the places that a template leaves to be filled in, found by their titles.
#include "documents/word/markup.h"
#include "documents/word/worddocument.h"

using markup::is;
using pugi::xml_node;

static QString titleOf(xml_node control)
{
    return control.child("w:sdtPr").child("w:alias").attribute("w:val").value();
}

QList<xml_node> WordDocument::controls(const std::function<bool(xml_node)> &isWantedControl)
{
    QList<xml_node> roots = {document.body()}, controls;
    const auto isWanted = [&](xml_node node) { return is(node, "w:sdt") && isWantedControl(node); };
    for (const Package::Relation &relation : document.package.relations(document.document))
        if (relation.type == "header" || relation.type == "footer")
            if (document.package.xml(relation.target).find_node(isWanted))
                roots += document.package.editXml(relation.target);
    for (const xml_node root : roots)
        for (xml_node node = root; node; node = markup::following(node, root, isWanted(node)))
            if (isWanted(node))
                controls += node;
    return controls;
}

QList<xml_node> WordDocument::controlsTitled(const QString &title)
{
    return controls([&](xml_node control) { return titleOf(control) == title; });
}

// The selection must not stay in what is about to go.
void WordDocument::leave(xml_node doomed)
{
    for (xml_node node = caret.before ? caret.before : caret.paragraph; node; node = node.parent())
        if (node == doomed)
            return goToEnd();
}

static void fill(xml_node control, const QString &text)
{
    xml_node settings = control.child("w:sdtPr");
    settings.remove_child("w:showingPlcHdr"); // it is no hint any more
    settings.remove_child("w:dataBinding");   // the bound value would replace the text when the document is opened
    xml_node content = control.child("w:sdtContent");
    // The control may hold paragraphs, a cell, or a piece of a line.
    xml_node line = markup::firstParagraph(content);
    if (!line)
        line = content;
    pugi::xml_document format;
    const xml_node run = line.find_node([](xml_node node) { return is(node, "w:r"); });
    if (run.child("w:rPr"))
        format.append_copy(run.child("w:rPr")).remove_child("w:rStyle"); // that of the hint
    for (xml_node block = line.next_sibling(), after; line != content && block; block = after) {
        after = block.next_sibling();
        if (markup::isContent(block))
            markup::removeKeepingBookmarks(block, line);
    }
    markup::removeContent(line);
    xml_node fresh = line.append_child("w:r");
    if (format.first_child())
        fresh.append_copy(format.first_child());
    markup::addText(fresh, QString(text).replace("\r\n", "\n"));
}

// As in a word processor, a temporary control ends when it is filled, and its text stays.
static void endIfTemporary(xml_node control)
{
    if (!control.child("w:sdtPr").child("w:temporary"))
        return;
    while (const xml_node node = control.child("w:sdtContent").first_child())
        control.parent().insert_move_before(node, control);
    control.parent().remove_child(control);
}

int WordDocument::fillContentControls(const QString &title, const QString &text)
{
    return fill(controlsTitled(title), text);
}

int WordDocument::fillKnownControls(const QString &title, const QString &text)
{
    const auto isKnown = [&](xml_node control) {
        const QString present = markup::text(control.child("w:sdtContent")).trimmed();
        return titleOf(control).isEmpty() && present.startsWith(title)
               && (present.size() == title.size() || !present[title.size()].isLetter());
    };
    const int titled = fillContentControls(title, text);
    return titled != 0 ? titled : fill(controls(isKnown), text);
}

int WordDocument::fill(const QList<xml_node> &controls, const QString &text)
{
    for (const xml_node control : controls) {
        leave(control);
        ::fill(control, text);
        endIfTemporary(control);
    }
    return int(controls.size());
}

// What a control stands and falls with.
static xml_node blockOf(xml_node control)
{
    const xml_node paragraph = markup::around(control, "w:p"), own = paragraph ? paragraph : control;
    const xml_node row = markup::around(control, "w:tr");
    if (!row || markup::next(own) || markup::previous(own))
        return own;
    return markup::next(row) || markup::previous(row) ? row : markup::around(row, "w:tbl");
}

void WordDocument::removeContentControls(const QString &title)
{
    // One at a time, since a row may hold several.
    for (QList<xml_node> controls; !(controls = controlsTitled(title)).isEmpty();) {
        const xml_node block = blockOf(controls.first());
        goToEnd();
        if (caret.paragraph == block)
            moveTo({block.parent().insert_child_after("w:p", block), {}});
        block.parent().remove_child(block);
    }
    bookmarks.clear(); // some may have gone with it
}

bool WordDocument::clearContentControl(const QString &title)
{
    const xml_node control = controlsTitled(title).value(0), paragraph = markup::around(control, "w:p");
    if (!paragraph)
        return false;
    control.parent().remove_child(control);
    moveTo(beginning(paragraph));
    return true;
}
