#include "documents/excel/cellformats.h"

using pugi::xml_node;

CellFormats::CellFormats(Package &package, const QString &part)
    : package(package)
    , part(part)
{
}

int CellFormats::variant(int format, Variant variant)
{
    const auto [known, isNew] = variants.try_emplace({format, variant});
    if (isNew)
        known->second = derive(format, variant);
    return known->second;
}

static xml_node entry(xml_node list, int number)
{
    for (const xml_node child : list.children())
        if (child.type() == pugi::node_element && number-- == 0)
            return child;
    return {};
}

struct Added {
    xml_node node;
    int number;
};

static Added appendCopy(xml_node original)
{
    xml_node list = original.parent();
    const xml_node copy = list.append_copy(original);
    const auto entries = list.children(original.name());
    const int count = int(std::distance(entries.begin(), entries.end()));
    setXmlAttribute(list, "count", count);
    return {copy, count - 1};
}

int CellFormats::derive(int format, Variant variant)
{
    const xml_node original = entry(package.xml(part).child("cellXfs"), format);
    if (!original)
        return format;
    package.editXml(part);
    const Added copy = appendCopy(original);
    switch (variant) {
    case Bold: {
        Added bold = appendCopy(entry(package.xml(part).child("fonts"), original.attribute("fontId").as_int()));
        bold.node.remove_child("b"); // it may say "not bold"
        bold.node.prepend_child("b");
        setXmlAttribute(copy.node, "fontId", std::max(bold.number, 0));
        setXmlAttribute(copy.node, "applyFont", 1);
        break;
    }
    case Quoted: setXmlAttribute(copy.node, "quotePrefix", 1); break;
    }
    return copy.number;
}
