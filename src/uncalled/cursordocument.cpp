#include "uncalled/cursordocument.h"

#include "documents/word/markup.h"
#include "documents/word/picture.h"
#include "documents/word/sections.h"

#include <QRegularExpression>

using markup::is;
using pugi::xml_node;

void CursorDocument::goToNextTable()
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
CursorDocument::Place CursorDocument::endOfLine(Place place)
{
    xml_node run = place.before;
    while (run && !lineBreakIn(run))
        run = run.next_sibling();
    if (run)
        splitRun(run, lineBreakIn(run));
    return {place.paragraph, run};
}

void CursorDocument::goToEndOfLine()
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

void CursorDocument::moveDown(int lines)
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

xml_node CursorDocument::currentCell() const
{
    const xml_node cell = markup::around(caret.paragraph, "w:tc");
    if (!cell)
        throw WordError(WordError::Impossible, "Kurzor v dokumentu není v tabulce.");
    return cell;
}

void CursorDocument::selectCell(xml_node cell)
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

void CursorDocument::nextCell()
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

void CursorDocument::previousCell()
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

static xml_node lastParagraph(xml_node container)
{
    xml_node node = container;
    while (node && !is(node, "w:p"))
        node = markup::last(node);
    return node;
}

static void emptyCell(xml_node cell)
{
    pugi::xml_document holder;
    const xml_node paragraph = lastParagraph(cell);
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

xml_node CursorDocument::addRow(xml_node last)
{
    xml_node row = last.parent().insert_copy_after(last, last);
    row.child("w:trPr").remove_child("w:tblHeader"); // headings repeat on every page, this row doesn't
    for (xml_node cell = markup::first(row); cell; cell = markup::next(cell)) {
        cell.child("w:tcPr").remove_child("w:vMerge");
        emptyCell(cell);
    }
    return markup::withoutIdentity(row);
}

// ---- typing

xml_node CursorDocument::addRun()
{
    const xml_node format = typingFormat();
    xml_node run = markup::insertBefore(caret.paragraph, caret.before, "w:r");
    markup::withoutIdentity(run.append_copy(format));
    return run;
}

void CursorDocument::type(const QString &text, bool replaceSelection)
{
    if (replaceSelection)
        removeSelection();
    cellSelected = false;
    qsizetype begin = 0;
    const auto typeUpTo = [&](qsizetype end) {
        if (end > begin)
            markup::addText(addRun(), text.mid(begin, end - begin));
    };
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] != '\r' && text[i] != '\n')
            continue;
        typeUpTo(i);
        newParagraph();
        if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n')
            ++i;
        begin = i + 1;
    }
    typeUpTo(text.size());
}

// ---- deleting

void CursorDocument::deleteCharacter()
{
    if (cellSelected)
        return removeSelection();
    xml_node run = markup::contentFrom(caret.before);
    if (!run)
        return joinNextParagraph();
    if (run.child("w:fldChar") || run.child("w:instrText"))
        return; // half a field would be no field
    xml_node piece = run.first_child();
    while (piece && is(piece, "w:rPr"))
        piece = piece.next_sibling();
    QString text = QString::fromUtf8(piece.child_value());
    text.remove(0, text.size() > 1 && text[0].isHighSurrogate() ? 2 : 1);
    if (is(piece, "w:t") && !text.isEmpty()) {
        piece.text().set(text.toUtf8().constData());
        setXmlAttribute(piece, "xml:space", "preserve");
        return;
    }
    run.remove_child(piece);
    if (!run.last_child() || is(run.last_child(), "w:rPr") || !is(run, "w:r")) {
        caret.before = run.next_sibling();
        run.parent().remove_child(run);
    }
}

void CursorDocument::joinNextParagraph()
{
    const xml_node paragraph = caret.paragraph, next = markup::next(paragraph);
    if (!next || sections::endingAt(paragraph))
        return;
    if (!markup::hasContent(paragraph)) {
        const xml_node heir = markup::firstParagraph(next);
        if (paragraph.child("w:pPr").child("w:pageBreakBefore"))
            markup::property(markup::properties(heir), "w:pageBreakBefore");
        markup::removeKeepingBookmarks(paragraph, heir);
        return moveTo(beginning(heir));
    }
    if (!is(next, "w:p"))
        return;
    const xml_node first = beginning(next).before;
    if (const xml_node section = sections::endingAt(next))
        markup::properties(paragraph).append_move(section);
    for (xml_node node = next.first_child(), after; node; node = after) {
        after = node.next_sibling();
        if (!is(node, "w:pPr"))
            xml_node(paragraph).append_move(node);
    }
    next.parent().remove_child(next);
    moveTo({paragraph, first});
}

// ---- bookmarks and content controls

void CursorDocument::addBookmark(const QString &name)
{
    static const QRegularExpression valid("^[\\p{L}_][\\p{L}\\p{N}_]{0,39}$");
    if (!valid.match(name).hasMatch())
        throw WordError(WordError::Impossible, "Záložka nemůže mít název \"" + name + "\".");
    putBookmark(name.toUtf8());
}

void CursorDocument::setContentControlText(const QString &title, const QString &text)
{
    if (fillContentControls(title, text) == 0)
        throw WordError(WordError::Missing, "V dokumentu není ovládací prvek \"" + title + "\".");
}

// ---- looks of paragraphs

// A style brings its own look: what the paragraph had been given by hand goes, what is part of its place stays.
static void setParagraphStyle(xml_node paragraph, const char *id)
{
    xml_node look = markup::properties(paragraph);
    for (xml_node node = look.first_child(), after; node; node = after) {
        after = node.next_sibling();
        const bool ofPlace = is(node, "w:sectPr") || is(node, "w:pageBreakBefore");
        const bool ofText = is(node, "w:rPr") && markup::hasContent(paragraph);
        if (!ofPlace && !ofText)
            look.remove_child(node);
    }
    markup::setProperty(look, "w:pStyle", id);
}

void CursorDocument::setStyle(const QString &name)
{
    const char *id = styleId(name);
    const QByteArray type = style(name).attribute("w:type").value();
    if (type == "character") {
        formatText([&](xml_node format) { markup::setProperty(format, "w:rStyle", id); });
    } else if (type == "table") {
        const xml_node table = markup::around(currentCell(), "w:tbl");
        xml_node look = table.child("w:tblPr");
        look.remove_child("w:tblStyle");
        look.prepend_child("w:tblStyle").append_attribute("w:val") = id;
    } else {
        for (const xml_node paragraph : selectedParagraphs())
            setParagraphStyle(paragraph, id);
        chosenFormat.reset();
    }
}

void CursorDocument::setAlignment(Alignment alignment)
{
    static constexpr const char *names[] = {"left", "center", "right", "both"};
    for (const xml_node paragraph : selectedParagraphs())
        markup::setProperty(markup::properties(paragraph), "w:jc", names[int(alignment)]);
}

void CursorDocument::setKeepWithNext(bool on)
{
    for (const xml_node paragraph : selectedParagraphs())
        markup::setProperty(markup::properties(paragraph), "w:keepNext", on ? "1" : "0");
}

// ---- looks of text

// Changes the format of the selected text, without any that of what is typed next.
void CursorDocument::formatText(const std::function<void(xml_node)> &change)
{
    if (!cellSelected) {
        pugi::xml_document format;
        if (const xml_node typing = typingFormat())
            format.append_copy(typing);
        else
            format.append_child("w:rPr");
        change(format.first_child());
        keepFormat(format.first_child());
        if (!markup::hasContent(caret.paragraph))
            change(markup::property(markup::properties(caret.paragraph), "w:rPr"));
        return;
    }
    for (const xml_node paragraph : selectedParagraphs())
        for (xml_node node = paragraph; node; node = markup::following(node, paragraph))
            if (is(node, "w:r"))
                change(markup::properties(node));
}

static const char *underlineName(int kind)
{
    static constexpr std::pair<int, const char *> names[] = {{0, "none"},  {2, "words"}, {3, "double"}, {4, "dotted"},
                                                             {6, "thick"}, {7, "dash"},  {11, "wave"}};
    for (const auto &[number, name] : names)
        if (number == kind)
            return name;
    return "single";
}

void CursorDocument::setFont(Font attribute, int value)
{
    const auto change = [&](xml_node format) {
        const char *onOff = value != 0 ? "1" : "0";
        const QByteArray halfPoints = QByteArray::number(value * 2);
        switch (attribute) {
        case Font::Size:
            markup::setProperty(format, "w:sz", halfPoints.constData());
            markup::setProperty(format, "w:szCs", halfPoints.constData());
            break;
        case Font::Bold: markup::setProperty(format, "w:b", onOff); break;
        case Font::Italic: markup::setProperty(format, "w:i", onOff); break;
        case Font::Outline: markup::setProperty(format, "w:outline", onOff); break;
        case Font::Superscript: markup::setProperty(format, "w:vertAlign", value ? "superscript" : "baseline"); break;
        case Font::Subscript: markup::setProperty(format, "w:vertAlign", value ? "subscript" : "baseline"); break;
        case Font::Underline: markup::setProperty(format, "w:u", underlineName(value)); break;
        }
    };
    formatText(change);
}

void CursorDocument::setShading(std::optional<QRgb> colour)
{
    if (const xml_node cell = markup::around(caret.paragraph, "w:tc"))
        return markup::setShading(markup::properties(cell), colour);
    for (const xml_node paragraph : selectedParagraphs())
        markup::setShading(markup::properties(paragraph), colour);
}

// ---- pictures

// The room in a line where the caret stands, in twentieths of a point.
static int roomAround(xml_node paragraph)
{
    if (const xml_node cell = markup::around(paragraph, "w:tc")) {
        const xml_node width = cell.child("w:tcPr").child("w:tcW");
        if (std::strcmp(width.attribute("w:type").value(), "dxa") == 0)
            return std::max(width.attribute("w:w").as_int() - 216, 200); // less Word's usual cell margins
    }
    return sections::textWidth(sections::settingsFor(paragraph));
}

// Undistorted, as far as a line of that many twips has room.
static QSizeF ownSize(const Picture &picture, int room)
{
    const QSizeF own = picture.pixels / picture.dotsPerCentimetre;
    const double width = std::min(own.width(), room / twipsPerCentimetre);
    return own * (width / own.width());
}

void CursorDocument::insertPicture(const QString &path, double width, double height)
{
    const std::optional<Picture> picture = Picture::read(path);
    if (!picture)
        throw WordError(WordError::Unreadable, "Obrázek nelze načíst:\r\n\r\n" + path);
    const QSizeF size =
        width != 0 && height != 0 ? picture->fitted(width, height) : ownSize(*picture, roomAround(caret.paragraph));
    cellSelected = false;
    putPicture(addRun(), *picture, size, {});
}
