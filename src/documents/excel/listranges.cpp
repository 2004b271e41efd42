#include "documents/excel/listranges.h"

#include "documents/excel/cellrange.h"

#include <QStringList>

using pugi::xml_node;

// The range down to that row at least, if it holds the list's first row.
static QString stretched(const QString &name, const ListRows &list, int lastRow, const QString &anchor = {})
{
    auto range = CellRange::named(name);
    if (!range || range->top > list.first || range->bottom < list.first || range->bottom >= lastRow)
        return name;
    range->bottom = lastRow;
    return range->name(anchor);
}

// A filter may cover the headings alone, and it ends with the list so that totals are neither hidden nor sorted.
static QString fitted(const QString &name, const ListRows &list, const QString &anchor = {})
{
    auto range = CellRange::named(name);
    if (!range || range->top >= list.first || range->bottom < list.first - 1)
        return name;
    range->bottom = list.last();
    return range->name(anchor);
}

static void fit(xml_node filter, const ListRows &list)
{
    filter.attribute("ref") = qPrintable(fitted(filter.attribute("ref").value(), list));
}

static void stretchAll(xml_node parent, const char *element, const ListRows &list)
{
    for (const xml_node rule : parent.children(element)) {
        QStringList ranges = QString(rule.attribute("sqref").value()).split(' ');
        for (QString &range : ranges)
            range = stretched(range, list, list.last());
        rule.attribute("sqref") = qPrintable(ranges.join(' '));
    }
}

static void fitTable(xml_node table, xml_node sheet, const ListRows &list)
{
    const auto range = CellRange::named(table.attribute("ref").value());
    if (!range || range->top >= list.first || range->bottom < list.first)
        return;
    // The table's own totals would end up among the list's rows.
    if (table.attribute("totalsRowCount").as_int() > 0) {
        xml_node rows = sheet.child("sheetData");
        rows.remove_child(rows.find_child_by_attribute("r", QByteArray::number(range->bottom + 1).constData()));
        table.remove_attribute("totalsRowCount");
    }
    fit(table, list);
    fit(table.child("autoFilter"), list);
}

void stretchSheetRanges(Package &package, const QString &part, const ListRows &list)
{
    const xml_node sheet = package.editXml(part);
    fit(sheet.child("autoFilter"), list);
    stretchAll(sheet, "conditionalFormatting", list);
    stretchAll(sheet.child("dataValidations"), "dataValidation", list);
    stretchAll(sheet.child("ignoredErrors"), "ignoredError", list);
    for (const Package::Relation &relation : package.relations(part))
        if (relation.type == "table")
            fitTable(package.editXml(relation.target), sheet, list);
}

void stretchNamedRanges(xml_node workbook, const QString &sheetName, const ListRows &list, int lastWrittenRow)
{
    const QString quoted = '\'' + QString(sheetName).replace('\'', "''") + '\'';
    for (const xml_node defined : workbook.child("definedNames").children("definedName")) {
        const QString name = defined.attribute("name").value(), meaning = defined.child_value();
        const QString sheet = meaning.section('!', 0, -2), cells = meaning.section('!', -1);
        if ((sheet != sheetName && sheet != quoted) || !cells.startsWith('$'))
            continue;
        const QString grown = name == "_xlnm._FilterDatabase" ? fitted(cells, list, "$")
                              : name == "_xlnm.Print_Area"    ? stretched(cells, list, lastWrittenRow, "$")
                                                              : stretched(cells, list, list.last(), "$");
        defined.text() = QString(sheet + '!' + grown).toUtf8().constData();
    }
}
