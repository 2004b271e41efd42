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

xml_node definitionOf(xml_node numbering, xml_node list)
{
    return find(numbering, "w:abstractNum", "w:abstractNumId",
                list.child("w:abstractNumId").attribute("w:val").value());
}

bool hasNumbers(xml_node definition)
{
    const char *format = definition.child("w:lvl").child("w:numFmt").attribute("w:val").value();
    return std::strcmp(format, "bullet") != 0;
}

void add(xml_node numbering, xml_node definition, int id)
{
    xml_node list = numbering.append_child("w:num");
    markup::setAttribute(list, "w:numId", id);
    markup::setAttribute(list.append_child("w:abstractNumId"), "w:val",
                         definition.attribute("w:abstractNumId").value());
    for (const xml_node level : definition.children("w:lvl")) {
        xml_node change = list.append_child("w:lvlOverride");
        markup::setAttribute(change, "w:ilvl", level.attribute("w:ilvl").value());
        const xml_node start = level.child("w:start");
        markup::setAttribute(change.append_child("w:startOverride"), "w:val", start.attribute("w:val").as_int(1));
    }
}

} // namespace lists
