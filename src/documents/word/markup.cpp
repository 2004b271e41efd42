#include "documents/word/markup.h"

#include "foundation/xml.h"

#include <string_view>

namespace markup {

using pugi::xml_node;

static bool isBlock(xml_node node)
{
    return is(node, "w:p") || is(node, "w:tbl") || is(node, "w:tr") || is(node, "w:tc");
}

static bool isWrapper(xml_node node)
{
    return is(node, "w:sdt") || is(node, "w:sdtContent") || is(node, "w:customXml") || is(node, "w:ins");
}

// The node itself, or the first one in a wrapper.
static xml_node enter(xml_node node, bool forward)
{
    if (isBlock(node))
        return node;
    if (!isWrapper(node))
        return {};
    for (xml_node child = forward ? node.first_child() : node.last_child(); child;
         child = forward ? child.next_sibling() : child.previous_sibling())
        if (const xml_node found = enter(child, forward))
            return found;
    return {};
}

static xml_node beside(xml_node node, bool forward)
{
    for (;; node = node.parent()) {
        for (xml_node sibling = forward ? node.next_sibling() : node.previous_sibling(); sibling;
             sibling = forward ? sibling.next_sibling() : sibling.previous_sibling())
            if (const xml_node found = enter(sibling, forward))
                return found;
        if (!isWrapper(node.parent()))
            return {};
    }
}

xml_node next(xml_node node)
{
    return beside(node, true);
}

xml_node previous(xml_node node)
{
    return beside(node, false);
}

xml_node first(xml_node container)
{
    for (const xml_node child : container.children())
        if (const xml_node found = enter(child, true))
            return found;
    return {};
}

xml_node last(xml_node container)
{
    for (xml_node child = container.last_child(); child; child = child.previous_sibling())
        if (const xml_node found = enter(child, false))
            return found;
    return {};
}

xml_node firstParagraph(xml_node container)
{
    xml_node node = container;
    while (node && !is(node, "w:p"))
        node = first(node);
    return node;
}

xml_node around(xml_node node, const char *name)
{
    for (node = node.parent(); node; node = node.parent())
        if (is(node, name))
            return node;
    return {};
}

xml_node following(xml_node node, xml_node root, bool skipChildren)
{
    if (!skipChildren && node.first_child())
        return node.first_child();
    for (; node && node != root; node = node.parent())
        if (node.next_sibling())
            return node.next_sibling();
    return {};
}

// ---- properties

// Word takes a document for damaged when properties stand in another order.
static constexpr std::string_view paragraphOrder =
    " pStyle keepNext keepLines pageBreakBefore framePr widowControl numPr suppressLineNumbers pBdr shd tabs "
    "suppressAutoHyphens kinsoku wordWrap overflowPunct topLinePunct autoSpaceDE autoSpaceDN bidi adjustRightInd "
    "snapToGrid spacing ind contextualSpacing mirrorIndents suppressOverlap jc textDirection textAlignment "
    "textboxTightWrap outlineLvl divId cnfStyle rPr sectPr pPrChange ";
static constexpr std::string_view runOrder =
    " rStyle rFonts b bCs i iCs caps smallCaps strike dstrike outline shadow emboss imprint noProof snapToGrid vanish "
    "webHidden color spacing w kern position sz szCs highlight u effect bdr shd fitText vertAlign rtl cs em lang "
    "eastAsianLayout specVanish oMath rPrChange ";
static constexpr std::string_view cellOrder =
    " cnfStyle tcW gridSpan hMerge vMerge tcBorders shd noWrap tcMar textDirection tcFitText vAlign hideMark ";

static std::string_view orderOf(xml_node properties)
{
    return is(properties, "w:pPr") ? paragraphOrder : is(properties, "w:rPr") ? runOrder : cellOrder;
}

// Where in its order a property such as "w:jc" stands; unknown ones come last.
static size_t place(std::string_view order, const char *name)
{
    const std::string_view plain = name;
    return order.find(' ' + std::string(plain.substr(plain.find(':') + 1)) + ' ');
}

xml_node property(xml_node properties, const char *name)
{
    if (const xml_node present = properties.child(name))
        return present;
    const std::string_view order = orderOf(properties);
    const size_t own = place(order, name);
    for (const xml_node child : properties.children())
        if (place(order, child.name()) > own)
            return properties.insert_child_before(name, child);
    return properties.append_child(name);
}

void setProperty(xml_node properties, const char *name, const char *value)
{
    setXmlAttribute(property(properties, name), "w:val", value);
}

void setShading(xml_node properties, std::optional<QRgb> colour)
{
    xml_node shading = property(properties, "w:shd");
    shading.remove_attributes();
    shading.append_attribute("w:val") = "clear";
    shading.append_attribute("w:color") = "auto";
    shading.append_attribute("w:fill") =
        colour ? qPrintable(QString("%1").arg(*colour & 0xFFFFFF, 6, 16, QChar('0')).toUpper()) : "auto";
}

xml_node properties(xml_node owner)
{
    const char *name = is(owner, "w:p")    ? "w:pPr"
                       : is(owner, "w:r")  ? "w:rPr"
                       : is(owner, "w:tc") ? "w:tcPr"
                                           : "w:trPr";
    const xml_node present = owner.child(name);
    return present ? present : owner.prepend_child(name);
}

// ---- text

bool isContent(xml_node node)
{
    static constexpr const char *invisible[] = {
        "w:pPr",       "w:bookmarkStart", "w:bookmarkEnd", "w:proofErr", "w:commentRangeStart", "w:commentRangeEnd",
        "w:permStart", "w:permEnd"};
    if (node.type() != pugi::node_element)
        return false;
    for (const char *name : invisible)
        if (is(node, name))
            return false;
    return true;
}

bool hasContent(xml_node paragraph)
{
    return bool(contentFrom(paragraph.first_child()));
}

xml_node contentFrom(xml_node node)
{
    while (node && !isContent(node))
        node = node.next_sibling();
    return node;
}

void removeKeepingBookmarks(xml_node node, xml_node paragraph)
{
    xml_node after;
    for (xml_node at = following(node, node); at; at = after) {
        after = following(at, node);
        if (is(at, "w:bookmarkStart") || is(at, "w:bookmarkEnd"))
            paragraph.append_move(at);
    }
    node.parent().remove_child(node);
}

void removeContent(xml_node paragraph)
{
    for (xml_node node = paragraph.first_child(), after; node; node = after) {
        after = node.next_sibling();
        if (isContent(node))
            removeKeepingBookmarks(node, paragraph);
    }
}

xml_node withoutIdentity(xml_node copy)
{
    for (xml_node node = copy, after; node; node = after) {
        const bool isUnique = (node.attribute("w:id") && !first(node)) || is(node, "w:id") || is(node, "w:dataBinding")
                              || is(node, "w:showingPlcHdr");
        after = following(node, copy, isUnique);
        node.remove_attribute("w14:paraId");
        node.remove_attribute("w14:textId");
        if (isUnique)
            node.parent().remove_child(node);
    }
    return copy;
}

void addText(xml_node run, const QString &text)
{
    qsizetype begin = 0;
    const auto addPiece = [&](qsizetype end) {
        if (end == begin)
            return;
        XmlNode(run).add("w:t", text.mid(begin, end - begin)).handle().append_attribute("xml:space") = "preserve";
    };
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t character = text[i].unicode();
        if (character != '\t' && character != '\v' && character != '\n')
            continue;
        addPiece(i);
        run.append_child(character == '\t' ? "w:tab" : "w:br");
        begin = i + 1;
    }
    addPiece(text.size());
}

QString text(xml_node node)
{
    QString all;
    for (xml_node at = following(node, node); at; at = following(at, node)) {
        if (is(at, "w:t"))
            all += QString::fromUtf8(at.child_value());
        else if (is(at, "w:tab") && is(at.parent(), "w:r"))
            all += '\t';
        else if (is(at, "w:br"))
            all += '\n';
    }
    return all;
}

xml_node insertBefore(xml_node parent, xml_node child, const char *name)
{
    return child ? parent.insert_child_before(name, child) : parent.append_child(name);
}

} // namespace markup
