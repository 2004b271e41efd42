#include "documents/word/markup.h"

#include "foundation/xml.h"

#include <span>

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

xml_node lastParagraph(xml_node container)
{
    xml_node node = container;
    while (node && !is(node, "w:p"))
        node = last(node);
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
static constexpr const char *paragraphOrder[] = {
    "w:pStyle",       "w:keepNext",          "w:keepLines",     "w:pageBreakBefore",   "w:framePr",
    "w:widowControl", "w:numPr",             "w:suppressLineNumbers", "w:pBdr",        "w:shd",
    "w:tabs",         "w:suppressAutoHyphens", "w:kinsoku",     "w:wordWrap",          "w:overflowPunct",
    "w:topLinePunct", "w:autoSpaceDE",       "w:autoSpaceDN",   "w:bidi",              "w:adjustRightInd",
    "w:snapToGrid",   "w:spacing",           "w:ind",           "w:contextualSpacing", "w:mirrorIndents",
    "w:suppressOverlap", "w:jc",             "w:textDirection", "w:textAlignment",     "w:textboxTightWrap",
    "w:outlineLvl",   "w:divId",             "w:cnfStyle",      "w:rPr",               "w:sectPr",
    "w:pPrChange"};
static constexpr const char *runOrder[] = {
    "w:rStyle",  "w:rFonts",    "w:b",        "w:bCs",     "w:i",         "w:iCs",     "w:caps",   "w:smallCaps",
    "w:strike",  "w:dstrike",   "w:outline",  "w:shadow",  "w:emboss",    "w:imprint", "w:noProof", "w:snapToGrid",
    "w:vanish",  "w:webHidden", "w:color",    "w:spacing", "w:w",         "w:kern",    "w:position", "w:sz",
    "w:szCs",    "w:highlight", "w:u",        "w:effect",  "w:bdr",       "w:shd",     "w:fitText", "w:vertAlign",
    "w:rtl",     "w:cs",        "w:em",       "w:lang",    "w:eastAsianLayout", "w:specVanish", "w:oMath",
    "w:rPrChange"};
static constexpr const char *cellOrder[] = {
    "w:cnfStyle", "w:tcW", "w:gridSpan", "w:hMerge", "w:vMerge", "w:tcBorders", "w:shd", "w:noWrap", "w:tcMar",
    "w:textDirection", "w:tcFitText", "w:vAlign", "w:hideMark"};

static std::span<const char *const> orderOf(xml_node properties)
{
    if (is(properties, "w:pPr"))
        return paragraphOrder;
    if (is(properties, "w:rPr"))
        return runOrder;
    if (is(properties, "w:tcPr"))
        return cellOrder;
    return {};
}

static size_t place(std::span<const char *const> order, const char *name)
{
    size_t i = 0;
    while (i < order.size() && std::strcmp(order[i], name) != 0)
        ++i;
    return i;
}

xml_node property(xml_node properties, const char *name)
{
    if (const xml_node present = properties.child(name))
        return present;
    const auto order = orderOf(properties);
    const size_t own = place(order, name);
    for (const xml_node child : properties.children())
        if (place(order, child.name()) > own)
            return properties.insert_child_before(name, child);
    return properties.append_child(name);
}

void setProperty(xml_node properties, const char *name, const char *value)
{
    setAttribute(property(properties, name), "w:val", value);
}

xml_node properties(xml_node owner)
{
    const char *name = is(owner, "w:p") ? "w:pPr" : is(owner, "w:r") ? "w:rPr" : is(owner, "w:tc") ? "w:tcPr" : "w:trPr";
    const xml_node present = owner.child(name);
    return present ? present : owner.prepend_child(name);
}

// ---- text

bool isContent(xml_node node)
{
    static constexpr const char *invisible[] = {"w:pPr",          "w:bookmarkStart",     "w:bookmarkEnd",
                                                "w:proofErr",     "w:commentRangeStart", "w:commentRangeEnd",
                                                "w:permStart",    "w:permEnd"};
    if (node.type() != pugi::node_element)
        return false;
    for (const char *name : invisible)
        if (is(node, name))
            return false;
    return true;
}

bool hasContent(xml_node paragraph)
{
    for (const xml_node child : paragraph.children())
        if (isContent(child))
            return true;
    return false;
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

void setAttribute(xml_node node, const char *name, const char *value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        attribute = node.append_attribute(name);
    attribute = value;
}

void setAttribute(xml_node node, const char *name, int value)
{
    setAttribute(node, name, std::to_string(value).c_str());
}

} // namespace markup
