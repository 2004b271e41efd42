// Styles and formats, pictures and content controls.
#include "documents/word/markup.h"
#include "documents/word/picture.h"
#include "documents/word/sections.h"
#include "documents/word/worddocument.h"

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
    const xml_node style = document.styles.named(name);
    if (!style)
        throw WordError(WordError::Missing, "V dokumentu není styl \"" + name + "\".");
    const char *id = style.attribute("w:styleId").value();
    const QByteArray type = style.attribute("w:type").value();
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
    const auto shade = [&](xml_node properties) {
        xml_node shading = markup::property(properties, "w:shd");
        shading.remove_attributes();
        shading.append_attribute("w:val") = "clear";
        shading.append_attribute("w:color") = "auto";
        shading.append_attribute("w:fill") =
            colour ? qPrintable(QString("%1").arg(*colour & 0xFFFFFF, 6, 16, QChar('0')).toUpper()) : "auto";
    };
    if (const xml_node cell = markup::around(caret.paragraph, "w:tc"))
        return shade(markup::properties(cell));
    for (const xml_node paragraph : selectedParagraphs())
        shade(markup::properties(paragraph));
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
    const QString part = document.package.freeName("word/media/image", picture->extension);
    document.package.write(part, picture->bytes, picture->contentType);
    const QString relation = document.package.relate(document.document, "image", part);
    cellSelected = false;
    addPicture(addRun(), *picture, size, relation, document.newId());
}

// ---- content controls

static xml_node controlTitled(xml_node root, const QByteArray &title)
{
    for (xml_node node = root; node; node = markup::following(node, root))
        if (is(node, "w:sdt") && title == node.child("w:sdtPr").child("w:alias").attribute("w:val").value())
            return node;
    return {};
}

void WordDocument::setContentControlText(const QString &title, const QString &text)
{
    xml_node control = controlTitled(document.body(), title.toUtf8());
    for (const Package::Relation &relation : document.package.relations(document.document))
        if (!control && (relation.type == "header" || relation.type == "footer"))
            control = controlTitled(document.package.editXml(relation.target), title.toUtf8());
    if (!control)
        throw WordError(WordError::Missing, "V dokumentu není ovládací prvek \"" + title + "\".");

    for (xml_node node = caret.paragraph; node; node = node.parent())
        if (node == control) {
            goToStart(); // the selected text goes
            break;
        }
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
