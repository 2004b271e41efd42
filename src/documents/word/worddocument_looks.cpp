// Styles and formats, and pictures.
#include "documents/word/markup.h"
#include "documents/word/picture.h"
#include "documents/word/sections.h"
#include "documents/word/worddocument.h"
#include "foundation/xml.h"

using markup::is;
using pugi::xml_node;

// ---- paragraphs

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

void WordDocument::setStyle(const QString &name)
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

void WordDocument::setAlignment(Alignment alignment)
{
    static constexpr const char *names[] = {"left", "center", "right", "both"};
    for (const xml_node paragraph : selectedParagraphs())
        markup::setProperty(markup::properties(paragraph), "w:jc", names[int(alignment)]);
}

void WordDocument::setKeepWithNext(bool on)
{
    for (const xml_node paragraph : selectedParagraphs())
        markup::setProperty(markup::properties(paragraph), "w:keepNext", on ? "1" : "0");
}

// ---- text

// Changes the format of the selected text, without any that of what is typed next.
void WordDocument::formatText(const std::function<void(xml_node)> &change)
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

void WordDocument::setFont(Font attribute, int value)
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

void WordDocument::setShading(std::optional<QRgb> colour)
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

void WordDocument::insertPicture(const QString &path, double width, double height)
{
    const std::optional<Picture> picture = Picture::read(path);
    if (!picture)
        throw WordError(WordError::Unreadable, "Obrázek nelze načíst:\r\n\r\n" + path);
    const QSizeF size =
        width != 0 && height != 0 ? picture->fitted(width, height) : picture->ownSize(roomAround(caret.paragraph));
    cellSelected = false;
    putPicture(addRun(), *picture, size, {});
}

void WordDocument::putPicture(xml_node run, const Picture &picture, QSizeF centimetres, const QString &description)
{
    const QString part = document.package.freeName("word/media/image", picture.extension);
    document.package.write(part, picture.bytes, picture.contentType);
    const QString relation = document.package.relate(document.document, "image", part);
    addPicture(run, picture, centimetres, relation, document.newId());
    if (!description.isEmpty())
        XmlNode(run.child("w:drawing").first_child().child("wp:docPr")).setAttribute("descr", description);
}
