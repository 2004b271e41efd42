#include "documents/package/dialects.h"

#include <QHash>
#include <QRegularExpression>

#include <cstring>

namespace dialects {

bool isStrict(const QByteArray &part)
{
    return part.contains("http://purl.oclc.org/ooxml/");
}

QByteArray withoutStrictness(const QByteArray &part)
{
    static const QRegularExpression address("http://purl\\.oclc\\.org/ooxml/(\\w+)/"),
        properties("(?<=/)(extended|custom)Properties(?=\")"), mark(" \\w+:conformance=\"strict\""),
        points("( w:(?:w|h|top|right|bottom|left|header|footer|gutter)=\")(-?[\\d.]+)pt\"");
    QString text = QString::fromLatin1(part); // byte by byte, whatever the encoding
    text.replace(address, "http://schemas.openxmlformats.org/\\1/2006/");
    text.replace(properties, "\\1-properties");
    text.remove(mark);
    // Widths of pages and cells are calculated with, in twentieths of a point.
    QString result;
    qsizetype done = 0;
    for (const QRegularExpressionMatch &match : points.globalMatch(text)) {
        result += text.mid(done, match.capturedStart() - done) + match.captured(1)
                  + QString::number(qRound(match.captured(2).toDouble() * 20)) + '"';
        done = match.capturedEnd();
    }
    return (result + text.mid(done)).toLatin1();
}

using Prefixes = QHash<QByteArray, QByteArray>;

static void rename(auto named, const Prefixes &prefixes)
{
    const QByteArray name = named.name();
    const qsizetype colon = name.indexOf(':');
    const auto usual = prefixes.constFind(colon < 0 ? QByteArray() : name.left(colon));
    if (usual != prefixes.cend())
        named.set_name((*usual + ':' + name.mid(colon + 1)).constData());
}

static void renameAll(pugi::xml_node element, const Prefixes &prefixes)
{
    rename(element, prefixes);
    for (const pugi::xml_attribute attribute : element.attributes())
        if (std::strchr(attribute.name(), ':')) // others belong to no namespace
            rename(attribute, prefixes);
    for (const pugi::xml_node child : element.children())
        if (child.type() == pugi::node_element)
            renameAll(child, prefixes);
}

void useUsualPrefixes(pugi::xml_node root)
{
    static const Prefixes usual = {{"http://schemas.openxmlformats.org/wordprocessingml/2006/main", "w"},
                                   {"http://schemas.openxmlformats.org/officeDocument/2006/relationships", "r"},
                                   {"http://schemas.openxmlformats.org/markup-compatibility/2006", "mc"},
                                   {"http://schemas.microsoft.com/office/word/2010/wordml", "w14"},
                                   {"http://schemas.openxmlformats.org/drawingml/2006/wordprocessingDrawing", "wp"}};
    Prefixes unusual;
    for (pugi::xml_attribute attribute = root.first_attribute(), after; attribute; attribute = after) {
        after = attribute.next_attribute();
        const QByteArray name = attribute.name(), prefix = usual.value(attribute.value());
        const QByteArray wanted = "xmlns:" + prefix;
        if (!name.startsWith("xmlns") || prefix.isEmpty() || name == wanted)
            continue;
        unusual[name.mid(6)] = prefix; // an empty one for names without a prefix
        if (root.attribute(wanted.constData()))
            root.remove_attribute(attribute);
        else
            attribute.set_name(wanted.constData());
    }
    if (!unusual.isEmpty())
        renameAll(root, unusual);
}

} // namespace dialects
