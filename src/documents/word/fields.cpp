#include "documents/word/fields.h"

#include "documents/word/markup.h"

#include <QRegularExpression>

using markup::is;
using pugi::xml_node;

QString WordField::name() const
{
    return instruction.section(' ', 0, 0, QString::SectionSkipEmpty).toUpper();
}

QString WordField::argument(const QString &option) const
{
    const QRegularExpression pattern(QRegularExpression::escape(option) + "\\s*(?:\"([^\"]*)\"|([^\\s\\\\]+))");
    const QRegularExpressionMatch match = pattern.match(instruction);
    return match.captured(1) + match.captured(2);
}

bool WordField::has(const QString &option) const
{
    return instruction.contains(option);
}

QList<WordField> fieldsIn(xml_node root)
{
    QList<WordField> complete, open;
    for (xml_node node = root; node; node = markup::following(node, root)) {
        if (is(node, "w:instrText") && !open.isEmpty() && !open.last().separator)
            open.last().instruction += QString::fromUtf8(node.child_value());
        if (!is(node, "w:fldChar"))
            continue;
        const QByteArray mark = node.attribute("w:fldCharType").value();
        if (mark == "begin") {
            open += WordField{{}, node.parent(), {}, {}};
        } else if (!open.isEmpty() && mark == "separate") {
            open.last().separator = node.parent();
        } else if (!open.isEmpty() && mark == "end") {
            open.last().end = node.parent();
            complete += open.takeLast();
        }
    }
    return complete;
}

static void addMark(xml_node line, xml_node before, const char *type)
{
    xml_node mark = markup::insertBefore(line, before, "w:r").append_child("w:fldChar");
    mark.append_attribute("w:fldCharType") = type;
}

void beginField(xml_node line, xml_node before, const QByteArray &instruction)
{
    addMark(line, before, "begin");
    xml_node text = markup::insertBefore(line, before, "w:r").append_child("w:instrText");
    text.append_attribute("xml:space") = "preserve";
    text.text().set(instruction.constData());
    addMark(line, before, "separate");
}

void endField(xml_node line, xml_node before)
{
    addMark(line, before, "end");
}
