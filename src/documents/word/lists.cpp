#include "documents/word/lists.h"

#include "documents/word/markup.h"

namespace lists {

using pugi::xml_node;

static xml_node find(xml_node numbering, const char *element, const char *attribute, const QByteArray &id)
{
    return numbering.find_child(
        [&](xml_node node) { return markup::is(node, element) && id == node.attribute(attribute).value(); });
}

xml_node withId(xml_node numbering, const QByteArray &id)
{
    return find(numbering, "w:num", "w:numId", id);
}

static const char *valueOf(xml_node parent, const char *child)
{
    return parent.child(child).attribute("w:val").value();
}

xml_node definitionOf(xml_node numbering, xml_node list)
{
    const xml_node named = find(numbering, "w:abstractNum", "w:abstractNumId", valueOf(list, "w:abstractNumId"));
    const QByteArray style = valueOf(named, "w:numStyleLink");
    if (style.isEmpty())
        return named;
    const xml_node linked =
        numbering.find_child([&](xml_node other) { return style == valueOf(other, "w:styleLink"); });
    return linked ? linked : named;
}

bool hasNumbers(xml_node levels)
{
    return levels.find_node([](xml_node node) {
        return markup::is(node, "w:lvl") && std::strcmp(valueOf(node, "w:numFmt"), "bullet") != 0;
    });
}

static void removeFromLevels(xml_node levels, const char *name)
{
    for (xml_node node = levels; node; node = markup::following(node, levels))
        if (markup::is(node, "w:lvl"))
            node.remove_child(name);
}

// Word takes a document for damaged unless its definitions, its lists and the closing mark stand in this order.
static xml_node addCopy(xml_node numbering, xml_node original, xml_node before)
{
    if (!before)
        before = numbering.child("w:numIdMacAtCleanup");
    const xml_node copy = before ? numbering.insert_copy_before(original, before) : numbering.append_copy(original);
    removeFromLevels(copy, "w:lvlPicBulletId"); // the pictures don't come along
    return copy;
}

xml_node addDefinition(xml_node numbering, xml_node original, int id)
{
    xml_node copy = addCopy(numbering, original, numbering.child("w:num"));
    setXmlAttribute(copy, "w:abstractNumId", id);
    for (const char *name : {"w:nsid", "w:tmpl", "w:styleLink"})
        copy.remove_child(name); // by these, copies would be taken for one and the same list
    return copy;
}

xml_node addList(xml_node numbering, xml_node original, int id, xml_node definition)
{
    xml_node copy = addCopy(numbering, original, {});
    copy.remove_attributes(); // more marks of its identity
    setXmlAttribute(copy, "w:numId", id);
    setXmlAttribute(copy.child("w:abstractNumId"), "w:val", definition.attribute("w:abstractNumId").value());
    return copy;
}

void releaseStyles(xml_node levels)
{
    removeFromLevels(levels, "w:pStyle");
}

} // namespace lists
