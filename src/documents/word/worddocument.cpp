// Opening, saving and moving the selection.
#include "documents/word/worddocument.h"

#include "documents/package/lastwriter.h"
#include "documents/package/ownnote.h"
#include "documents/word/markup.h"
#include "documents/word/sourcefile.h"
#include "foundation/files.h"

#include <QDir>

using markup::is;
using pugi::xml_node;

WordDocument::WordDocument(const QString &path)
    : WordDocument(path, path)
{
}

WordDocument::WordDocument(const QString &templatePath, const QString &path)
    : file(path)
    , isNew(path != templatePath)
{
    QString error;
    if (!document.open(templatePath, &error))
        throw WordError(WordError::Unreadable,
                        QString("%1 nelze otevřít:\r\n\r\n%2\r\n\r\n%3")
                            .arg(isNew ? "Šablonu" : "Dokument", QDir::toNativeSeparators(templatePath), error));
    if (path.endsWith(".docx", Qt::CaseInsensitive))
        document.makePlain();
    goToStart();
}

WordDocument::~WordDocument() = default;

QByteArray WordDocument::toBytes()
{
    QString error;
    const QByteArray bytes = document.package.toBytes(&error);
    if (bytes.isEmpty())
        throw WordError(WordError::Unreadable, "Dokument nelze sestavit:\r\n\r\n" + file + "\r\n\r\n" + error);
    return bytes;
}

bool WordDocument::save(QString *error)
{
    if (isNew)
        nameThisProgram(document.package);
    const QByteArray bytes = document.package.toBytes(error);
    if (bytes.isEmpty() || !writeFileSafely(file, bytes, error))
        return false;
    isNew = false;
    return true;
}

void WordDocument::setOwnNote(const QString &text)
{
    ::setOwnNote(document.package, document.document, text);
}

// ---- places

WordDocument::Place WordDocument::beginning(xml_node paragraph)
{
    return {paragraph, markup::contentFrom(paragraph.first_child())};
}

void WordDocument::moveTo(const Place &place)
{
    caret = place;
    cellSelected = false;
    chosenFormat.reset();
}

void WordDocument::goToStart()
{
    if (const xml_node first = markup::firstParagraph(document.body()))
        moveTo(beginning(first));
    else
        goToEnd(); // which makes a paragraph
}

void WordDocument::goToEnd()
{
    xml_node body = document.body(), last = body.last_child();
    while (last && (is(last, "w:sectPr") || !markup::isContent(last)))
        last = last.previous_sibling();
    if (!is(last, "w:p")) // behind a table or a content control the text needs a paragraph to go on in
        last = last ? body.insert_child_after("w:p", last) : body.prepend_child("w:p");
    moveTo({last, {}});
}

void WordDocument::goToNewParagraphAtEnd()
{
    goToEnd();
    // A plain paragraph, for it stays behind what is inserted: after a list it would be one more item.
    if (markup::hasContent(caret.paragraph))
        moveTo({document.body().insert_child_after("w:p", caret.paragraph), {}});
}

void WordDocument::goToNextTable()
{
    xml_node block = caret.paragraph;
    while (const xml_node table = markup::around(block, "w:tbl"))
        block = table;
    do
        block = markup::next(block);
    while (block && !is(block, "w:tbl"));
    if (block)
        moveTo(beginning(markup::firstParagraph(block)));
}

// ---- lines

static xml_node lineBreakIn(xml_node run)
{
    return run.find_child([](xml_node node) { return is(node, "w:br") && !node.attribute("w:type"); });
}

// What a run holds before one of its pieces moves into a run of its own.
static void splitRun(xml_node run, xml_node piece)
{
    if (!piece.previous_sibling() || is(piece.previous_sibling(), "w:rPr"))
        return;
    xml_node head = run.parent().insert_child_before("w:r", run);
    if (const xml_node format = run.child("w:rPr"))
        markup::withoutIdentity(head.append_copy(format));
    for (xml_node node = run.first_child(), after; node != piece; node = after) {
        after = node.next_sibling();
        if (!is(node, "w:rPr"))
            head.append_move(node);
    }
}

// Before the next line break behind a place, or at the paragraph's end.
WordDocument::Place WordDocument::endOfLine(Place place)
{
    xml_node run = place.before;
    while (run && !lineBreakIn(run))
        run = run.next_sibling();
    if (run)
        splitRun(run, lineBreakIn(run));
    return {place.paragraph, run};
}

void WordDocument::goToEndOfLine()
{
    moveTo(endOfLine(cellSelected ? Place{lastSelected(), {}} : caret));
}

// The paragraph below one: in a table that of the next row's cell, below the last row what follows the table.
static xml_node paragraphBelow(xml_node paragraph)
{
    if (const xml_node next = markup::next(paragraph))
        return markup::firstParagraph(next);
    const xml_node cell = markup::around(paragraph, "w:tc");
    if (!cell)
        return {};
    const xml_node row = markup::around(cell, "w:tr"), rowBelow = markup::next(row);
    if (!rowBelow)
        return paragraphBelow(markup::around(row, "w:tbl"));
    xml_node below = markup::first(rowBelow);
    for (xml_node left = markup::previous(cell); left && markup::next(below); left = markup::previous(left))
        below = markup::next(below);
    return markup::firstParagraph(below);
}

void WordDocument::moveDown(int lines)
{
    for (; lines > 0; --lines) {
        const Place lineBreak = cellSelected ? Place{lastSelected(), {}} : endOfLine(caret);
        if (const xml_node run = lineBreak.before) {
            const xml_node behind = lineBreakIn(run).next_sibling();
            if (behind)
                splitRun(run, behind);
            moveTo({lineBreak.paragraph, behind ? run : run.next_sibling()});
            continue;
        }
        const xml_node below = paragraphBelow(lineBreak.paragraph);
        if (!below)
            return;
        const bool stayAtEnd = !cellSelected && !caret.before && markup::hasContent(caret.paragraph);
        moveTo(stayAtEnd ? Place{below, {}} : beginning(below));
    }
}

// ---- cells

xml_node WordDocument::currentCell() const
{
    const xml_node cell = markup::around(caret.paragraph, "w:tc");
    if (!cell)
        throw WordError(WordError::Impossible, "Kurzor v dokumentu není v tabulce.");
    return cell;
}

void WordDocument::selectCell(xml_node cell)
{
    xml_node paragraph = markup::first(cell);
    while (paragraph && !is(paragraph, "w:p"))
        paragraph = markup::next(paragraph);
    if (!paragraph)
        paragraph = cell.append_child("w:p");
    moveTo(beginning(paragraph));
    cellSelected = caret.before || markup::next(paragraph);
}

// Cells that continue one of the row above are no cells to a person.
static bool isContinued(xml_node cell)
{
    const xml_node merge = cell.child("w:tcPr").child("w:vMerge");
    return merge && std::strcmp(merge.attribute("w:val").value(), "restart") != 0;
}

void WordDocument::nextCell()
{
    xml_node cell = currentCell();
    do {
        const xml_node row = markup::around(cell, "w:tr");
        cell = markup::next(cell);
        if (!cell) {
            const xml_node next = markup::next(row);
            cell = markup::first(next ? next : addRow(row));
        }
    } while (isContinued(cell));
    selectCell(cell);
}

void WordDocument::previousCell()
{
    xml_node cell = currentCell();
    xml_node before = cell;
    do {
        const xml_node row = markup::around(before, "w:tr");
        before = markup::previous(before);
        if (!before)
            before = markup::last(markup::previous(row));
    } while (before && isContinued(before));
    selectCell(before ? before : cell);
}

// The format that text at the end of a paragraph has.
static xml_node formatOf(xml_node paragraph)
{
    if (const xml_node format = paragraph.child("w:pPr").child("w:rPr"))
        return format;
    xml_node run = paragraph.last_child();
    while (run && !is(run, "w:r"))
        run = run.previous_sibling();
    return run.child("w:rPr");
}

static void emptyCell(xml_node cell)
{
    pugi::xml_document holder;
    const xml_node paragraph = markup::lastParagraph(cell);
    const xml_node format = formatOf(paragraph);
    if (format && !paragraph.child("w:pPr").child("w:rPr"))
        markup::properties(paragraph).append_copy(format);
    const xml_node look = holder.append_copy(paragraph.child("w:pPr"));
    while (cell.last_child() && !is(cell.last_child(), "w:tcPr"))
        cell.remove_child(cell.last_child());
    xml_node fresh = cell.append_child("w:p");
    if (look)
        fresh.append_copy(look);
}

xml_node WordDocument::addRow(xml_node last)
{
    xml_node row = last.parent().insert_copy_after(last, last);
    row.child("w:trPr").remove_child("w:tblHeader"); // headings repeat on every page, this row doesn't
    for (xml_node cell = markup::first(row); cell; cell = markup::next(cell)) {
        cell.child("w:tcPr").remove_child("w:vMerge");
        emptyCell(cell);
    }
    return markup::withoutIdentity(row);
}

// ---- what is selected

QList<xml_node> WordDocument::selectedParagraphs() const
{
    QList<xml_node> paragraphs = {caret.paragraph};
    for (xml_node block = caret.paragraph; cellSelected && (block = markup::next(block));)
        if (is(block, "w:p"))
            paragraphs += block;
    return paragraphs;
}

xml_node WordDocument::lastSelected() const
{
    return selectedParagraphs().last();
}
