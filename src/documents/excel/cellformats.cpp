#include "documents/excel/cellformats.h"

#include <QRegularExpression>

using pugi::xml_node;

// The number formats that every reader knows: the short date of the user's country is the first of the dates.
constexpr int firstDateFormat = 14, lastDateFormat = 22;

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

bool CellFormats::showsDates(xml_node format)
{
    static const QRegularExpression literals(R"("[^"]*"|\[[^\]]*\]|\\.)"), dayOrYear("[dyDY]");
    const pugi::xml_attribute id = format.attribute("numFmtId");
    const xml_node own = package.xml(part).child("numFmts").find_child_by_attribute("numFmtId", id.value());
    if (!own)
        return id.as_int() >= firstDateFormat && id.as_int() <= lastDateFormat;
    return QString::fromUtf8(own.attribute("formatCode").value()).remove(literals).contains(dayOrYear);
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
    const xml_node font = entry(package.xml(part).child("fonts"), original.attribute("fontId").as_int());
    if (!original || (variant == Date && showsDates(original)))
        return format;
    package.editXml(part);
    const Added copy = appendCopy(original);
    switch (variant) {
    case Date:
        setXmlAttribute(copy.node, "numFmtId", firstDateFormat);
        setXmlAttribute(copy.node, "applyNumberFormat", 1);
        break;
    case Bold: {
        Added bold = appendCopy(font);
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
