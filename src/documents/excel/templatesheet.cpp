#include "documents/excel/templatesheet.h"

#include "documents/excel/cellrange.h"
#include "documents/package/package.h"

#include <algorithm>

using pugi::xml_node;

// One element describes a span of columns, which count from 1 there.
static int firstOf(xml_node span)
{
    return std::max(span.attribute("min").as_int(), 1) - 1;
}

static int lastOf(xml_node span)
{
    return std::clamp(span.attribute("max").as_int(), 0, CellRange::maxColumns) - 1;
}

static TemplateRow readRow(xml_node node, int index)
{
    TemplateRow row{node};
    setXmlAttribute(node, "r", index + 1);
    int column = -1;
    for (const xml_node cell : node.children("c")) {
        const auto place = CellRange::named(cell.attribute("r").value());
        column = std::min(place ? place->left : column + 1, CellRange::maxColumns - 1);
        if (!place)
            setXmlAttribute(cell, "r", QByteArray(columnName(column) + QByteArray::number(index + 1)).constData());
        row.cells[column] = cell;
    }
    return row;
}

TemplateSheet::TemplateSheet(xml_node sheet)
    : columnFormats(CellRange::maxColumns)
{
    for (const xml_node span : sheet.child("cols").children("col"))
        for (int column = firstOf(span); column <= lastOf(span); ++column)
            columnFormats[size_t(column)] = span.attribute("style").as_int();
    int number = 0;
    for (const xml_node row : sheet.child("sheetData").children("row")) {
        number = std::clamp(row.attribute("r").as_int(number + 1), 1, CellRange::maxRows);
        rows[number - 1] = readRow(row, number - 1);
    }
}

const TemplateRow &TemplateSheet::row(int index) const
{
    static const TemplateRow none;
    const auto found = rows.find(index);
    return found == rows.end() ? none : found->second;
}

int TemplateSheet::format(const TemplateRow &row, int column) const
{
    const auto cell = row.cells.find(column);
    return cell == row.cells.end() ? formatAround(row, column) : cell->second.attribute("s").as_int();
}

int TemplateSheet::formatAround(const TemplateRow &row, int column) const
{
    return row.node.attribute("customFormat").as_bool() ? row.node.attribute("s").as_int()
                                                        : columnFormats[size_t(column)];
}

static void setSpan(xml_node span, int first, int last)
{
    setXmlAttribute(span, "min", first + 1);
    setXmlAttribute(span, "max", last + 1);
}

// The element of this column alone: cut out of its span, or new.
static xml_node singleColumn(xml_node sheet, int column)
{
    xml_node spans = sheet.child("cols");
    if (!spans)
        spans = sheet.insert_child_before("cols", sheet.child("sheetData"));
    xml_node span = spans.find_child([&](xml_node other) { return lastOf(other) >= column; });
    if (span && firstOf(span) <= column) {
        if (firstOf(span) < column)
            setSpan(spans.insert_copy_before(span, span), firstOf(span), column - 1);
        if (lastOf(span) > column)
            setSpan(spans.insert_copy_after(span, span), column + 1, lastOf(span));
    } else {
        constexpr double usualWidth = 9; // without one it would stay invisible when somebody shows it again
        span = span ? spans.insert_child_before("col", span) : spans.append_child("col");
        span.append_attribute("width") =
            sheet.child("sheetFormatPr").attribute("defaultColWidth").as_double(usualWidth);
    }
    setSpan(span, column, column);
    return span;
}

void hideColumns(xml_node sheet, int first, int last)
{
    for (int column = std::max(first, 0); column <= std::min(last, CellRange::maxColumns - 1); ++column)
        setXmlAttribute(singleColumn(sheet, column), "hidden", 1);
}
