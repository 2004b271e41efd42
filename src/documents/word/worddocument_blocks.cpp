// Whole paragraphs and tables.
#include "documents/word/lists.h"
#include "documents/word/markup.h"
#include "documents/word/sections.h"
#include "documents/word/sourcefile.h"
#include "documents/word/worddocument.h"
#include "foundation/xml.h"

#include <QRegularExpression>
#include <QUrl>

using markup::is;
using pugi::xml_node;

// ---- styles and lists

xml_node WordDocument::style(const QString &name)
{
    xml_node found = document.styles.named(name);
    if (!found && !styleSource.isEmpty())
        found = sourceFile(styleSource).takeStyleNamed(name);
    if (!found)
        throw WordError(WordError::Missing, "V dokumentu není styl \"" + name + "\".");
    return found;
}

void WordDocument::limitStandardStyle(const QString &path)
{
    static constexpr std::pair<const char *, const char *> values[] = {
        {"w:spacing", "w:before"}, {"w:ind", "w:left"}, {"w:ind", "w:right"}, {"w:ind", "w:firstLine"}};
    WordPackage model;
    if (!model.open(path, nullptr))
        return;
    for (const xml_node given : model.belonging(WordPackage::stylesheet).children("w:style")) {
        const xml_node own = document.styles.like(given);
        if (!own || given.attribute("w:default") || document.styles.hasOwn(own, "w:ind", "w:hanging"))
            continue;
        for (const auto &[property, name] : values) {
            const pugi::xml_attribute value = given.child("w:pPr").child(property).attribute(name);
            if (!value || document.styles.hasOwn(own, property, name))
                continue;
            document.belonging(WordPackage::stylesheet); // marks the part as changed
            xml_node look = own.child("w:pPr");
            if (!look)
                look = markup::insertBefore(own, own.child("w:rPr"), "w:pPr");
            setXmlAttribute(markup::property(look, property), name, value.value());
        }
    }
}

const char *WordDocument::styleId(const QString &name)
{
    const char *&id = styleIds[name];
    return id ? id : id = style(name).attribute("w:styleId").value();
}

int WordDocument::newList(const QString &styleName)
{
    const xml_node numbered = document.styles.inherited(style(styleName), "w:numPr");
    const xml_node root = document.belonging(WordPackage::numbering);
    const xml_node list = lists::withId(root, numbered.child("w:numId").attribute("w:val").value());
    const xml_node definition = lists::definitionOf(root, list);
    if (!definition)
        return 0;
    const xml_node own = lists::addDefinition(root, definition, document.newId());
    lists::releaseStyles(own);
    const int id = document.newId();
    lists::releaseStyles(lists::addList(root, list, id, own));
    return id;
}

int WordDocument::textWidth() const
{
    return sections::textWidth(sections::settingsFor(caret.paragraph));
}

// ---- paragraphs

// Properties are added in the order that the format asks for.
void WordDocument::fillParagraph(xml_node node, const WordParagraph &paragraph, bool keepWithNext)
{
    xml_node look = node.append_child("w:pPr");
    look.append_child("w:pStyle").append_attribute("w:val") = styleId(paragraph.style);
    if (keepWithNext || paragraph.keepWithNext)
        look.append_child("w:keepNext");
    if (paragraph.onNewPage)
        look.append_child("w:pageBreakBefore");
    if (paragraph.list != 0) {
        xml_node list = look.append_child("w:numPr");
        list.append_child("w:ilvl").append_attribute("w:val") = 0;
        list.append_child("w:numId").append_attribute("w:val") = paragraph.list;
    }
    if (paragraph.spaceBefore != 0)
        look.append_child("w:spacing").append_attribute("w:before") = paragraph.spaceBefore;
    if (paragraph.alignRight)
        look.append_child("w:jc").append_attribute("w:val") = "right";

    if (paragraph.picture) {
        const QSizeF size = paragraph.picture->fitted(paragraph.box.width(), paragraph.box.height());
        return putPicture(node.append_child("w:r"), *paragraph.picture, size, paragraph.text);
    }
    fillText(node, paragraph);
}

// Gives back the link's line, or the paragraph where the address leads nowhere.
static xml_node linkIn(WordPackage &document, xml_node paragraph, const QString &address)
{
    const QUrl url(address.startsWith("www.") ? "https://" + address : address);
    if (!url.isValid() || url.host().isEmpty())
        return paragraph;
    xml_node link = paragraph.append_child("w:hyperlink");
    link.append_attribute("xmlns:r") = markup::relationsNamespace; // the root needn't declare it
    link.append_attribute("r:id") =
        document.package.relate(document.document, "hyperlink", url.toEncoded(), true).toUtf8().constData();
    return link;
}

void WordDocument::fillText(xml_node node, const WordParagraph &paragraph)
{
    static const QRegularExpression address(R"(\b(?:https?://|www\.)[^\s\x{A0}<>"„“]*[^\s\x{A0}<>"„“.,;:!?()])");
    const QString text = QString(paragraph.text).replace("\r\n", "\n").replace('\r', '\n');
    const auto add = [&](xml_node line, const QString &piece) {
        if (piece.isEmpty())
            return;
        xml_node run = line.append_child("w:r");
        if (line != node)
            markup::properties(run).append_child("w:rStyle").append_attribute("w:val") = styleId("Hyperlink");
        if (paragraph.fontSize != 0)
            markup::properties(run).append_child("w:sz").append_attribute("w:val") = qRound(paragraph.fontSize * 2);
        markup::addText(run, piece);
    };
    qsizetype done = 0;
    for (const QRegularExpressionMatch &match : address.globalMatch(text)) {
        add(node, text.mid(done, match.capturedStart() - done));
        add(linkIn(document, node, match.captured()), match.captured());
        done = match.capturedEnd();
    }
    add(node, text.mid(done));
}

void WordDocument::insertParagraph(const WordParagraph &paragraph)
{
    fillParagraph(caret.paragraph.parent().insert_child_before("w:p", caret.paragraph), paragraph, false);
}

bool WordDocument::followsTable() const
{
    return is(markup::previous(caret.paragraph), "w:tbl");
}

void WordDocument::keepPreviousWithNext()
{
    const xml_node before = markup::previous(caret.paragraph);
    const xml_node block = is(before, "w:tbl") ? markup::last(before) : before;
    for (xml_node node = block; node; node = markup::following(node, block))
        if (is(node, "w:p"))
            markup::setProperty(markup::properties(node), "w:keepNext", "1");
}

void WordDocument::removeEmptyParagraph()
{
    const xml_node paragraph = caret.paragraph, before = markup::previous(paragraph), after = markup::next(paragraph);
    // The text, each section and each cell end with a paragraph, and two tables with nothing between them are one.
    const bool isNeeded = !is(after, "w:p") && (!is(before, "w:p") || sections::endingAt(before));
    if (markup::hasContent(paragraph) || sections::endingAt(paragraph) || isNeeded)
        return;
    const xml_node heir = after ? markup::firstParagraph(after) : before;
    markup::removeKeepingBookmarks(paragraph, heir);
    moveTo(after ? beginning(heir) : Place{heir, {}});
}

// ---- pictures

void WordDocument::putPicture(xml_node run, const Picture &picture, QSizeF centimetres, const QString &description)
{
    const QString part = document.package.freeName("word/media/image", picture.extension);
    document.package.write(part, picture.bytes, picture.contentType);
    const QString relation = document.package.relate(document.document, "image", part);
    addPicture(run, picture, centimetres, relation, document.newId());
    if (!description.isEmpty())
        XmlNode(run.child("w:drawing").first_child().child("wp:docPr")).setAttribute("descr", description);
}

// ---- tables

static void setWidth(xml_node node, int width)
{
    node.append_attribute("w:w") = width;
    node.append_attribute("w:type") = "dxa";
}

static int sumOf(const QList<int> &widths)
{
    return std::accumulate(widths.begin(), widths.end(), 0);
}

static void leaveOutLines(xml_node borders, const WordRow &row)
{
    if (!row.lineAbove)
        borders.append_child("w:top").append_attribute("w:val") = "nil";
    if (!row.lineBelow)
        borders.append_child("w:bottom").append_attribute("w:val") = "nil";
}

void WordDocument::fillRow(xml_node node, const WordRow &row, const QList<int> &widths)
{
    if (!row.maySplit)
        markup::properties(node).append_child("w:cantSplit");
    if (row.isHeader)
        markup::properties(node).append_child("w:tblHeader");
    qsizetype column = 0;
    for (const WordCell &cell : row.cells) {
        xml_node cellNode = node.append_child("w:tc"), look = cellNode.append_child("w:tcPr");
        setWidth(look.append_child("w:tcW"), sumOf(widths.mid(column, cell.span)));
        column += cell.span;
        if (cell.span > 1)
            look.append_child("w:gridSpan").append_attribute("w:val") = cell.span;
        if (!row.lineAbove || !row.lineBelow)
            leaveOutLines(look.append_child("w:tcBorders"), row);
        if (cell.shading)
            markup::setShading(look, cell.shading);
        for (const WordParagraph &paragraph : cell.paragraphs)
            fillParagraph(cellNode.append_child("w:p"), paragraph, row.keepWithNext);
        if (cell.paragraphs.isEmpty())
            cellNode.append_child("w:p");
    }
}

void WordDocument::insertTable(const WordTable &table)
{
    if (table.rows.isEmpty())
        return;
    xml_node node = caret.paragraph.parent().insert_child_before("w:tbl", caret.paragraph);
    xml_node look = node.append_child("w:tblPr");
    look.append_child("w:tblStyle").append_attribute("w:val") = styleId(table.style);
    setWidth(look.append_child("w:tblW"), sumOf(table.widths));
    look.append_child("w:tblLayout").append_attribute("w:type") = "fixed";
    // Which of the style's special formats apply: at most that of the first row, never bands.
    look.append_child("w:tblLook").append_attribute("w:val") = table.rows.first().isHeader ? "0620" : "0600";
    xml_node grid = node.append_child("w:tblGrid");
    for (const int width : table.widths)
        grid.append_child("w:gridCol").append_attribute("w:w") = width;
    for (const WordRow &row : table.rows)
        fillRow(node.append_child("w:tr"), row, table.widths);
}

// ---- reading

QString WordDocument::plainText()
{
    const auto isPicture = [](xml_node node) {
        return is(node, "w:drawing") || is(node, "w:pict") || is(node, "w:object");
    };
    QStringList lines;
    const xml_node body = document.body();
    for (xml_node node = body; node; node = markup::following(node, body, is(node, "w:p")))
        if (is(node, "w:p"))
            lines += markup::text(node) + (node.find_node(isPicture) ? "\uFFFC" : "");
    return lines.join('\n');
}
