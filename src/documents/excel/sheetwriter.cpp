#include "documents/excel/sheetwriter.h"

#include "documents/excel/cellrange.h"
#include "documents/excel/templatesheet.h"

#include <charconv>
#include <cmath>
#include <set>

using pugi::xml_node;

namespace {

class SheetWriter {
public:
    SheetWriter(xml_node sheet, const SheetContent &content, CellFormats &formats);
    PackedBytes write();

private:
    void dropOrphanedFormulas();
    void setDimension();
    void writeRows();
    void writeRow(int index, const WrittenRow &row);
    void keep(xml_node node);
    void flush();
    void beginRow(int index, xml_node looks);
    void writeCell(const WrittenCell &cell, int format, const char *text = "");
    void writeText(int column, int format, const char *text);
    void writeValue(double number);
    void beginCell(int column, int format);
    void writeNumber(auto number);

    xml_node sheet;
    const TemplateSheet given;
    const SheetContent &content;
    CellFormats &formats;

    std::vector<int> markedInList; // columns of the list's pattern that show even when they are empty
    std::vector<int> listFormats;  // by column
    std::vector<std::string> columnNames;
    std::string rowName;
    std::string line; // the row under way: it takes its many small pieces much faster than the whole text would
    PackedBytes out;
};

SheetWriter::SheetWriter(xml_node sheet, const SheetContent &content, CellFormats &formats)
    : sheet(sheet)
    , given(sheet)
    , content(content)
    , formats(formats)
{
    if (!content.list)
        return;
    const TemplateRow &pattern = given.row(content.list->first);
    for (const auto &[column, cell] : pattern.cells)
        if (given.format(pattern, column) != given.formatAround(pattern, column))
            markedInList.push_back(column);
}

PackedBytes SheetWriter::write()
{
    dropOrphanedFormulas();
    setDimension();

    pugi::xml_document withoutRows;
    xml_node noRows = withoutRows.append_copy(sheet).child("sheetData");
    noRows.remove_children();
    noRows.remove_attributes();
    QByteArray frame;
    appendXml(frame, withoutRows);
    const QByteArray mark = "<sheetData/>";
    const qsizetype place = frame.indexOf(mark);

    out.append(frame.first(place));
    out.append("<sheetData>");
    writeRows();
    out.append("</sheetData>");
    out.append(frame.sliced(place + mark.size()));
    return std::move(out);
}

// A formula that was filled down stands in its first cell only. Once that is written over, the others mean nothing.
void SheetWriter::dropOrphanedFormulas()
{
    std::set<int> lost;
    for (const auto &[index, row] : given.rows) {
        const auto written = content.rows.find(index);
        for (auto [column, cell] : row.cells) {
            const xml_node formula = cell.child("f");
            const pugi::xml_attribute group = formula.attribute("si");
            if (!group)
                continue;
            if (lost.contains(group.as_int()))
                cell.remove_child(formula);
            else if (formula.attribute("ref") && written != content.rows.end()
                     && std::ranges::binary_search(written->second.cells, column, {}, &WrittenCell::column))
                lost.insert(group.as_int());
        }
    }
}

// Some readers look no further than a sheet says it reaches.
void SheetWriter::setDimension()
{
    CellRange used;
    const auto include = [&](int row, int column) {
        used.bottom = std::max(used.bottom, row);
        used.right = std::max(used.right, column);
    };
    for (const auto &[index, row] : given.rows)
        if (!row.cells.empty())
            include(index, row.cells.rbegin()->first);
    for (const auto &[index, row] : content.rows)
        include(index, row.cells.empty() ? 0 : row.cells.back().column);
    setXmlAttribute(sheet.child("dimension"), "ref", qPrintable(used.name()));
    for (int column = 0; column <= used.right; ++column) {
        columnNames.push_back(columnName(column).toStdString());
        if (content.list)
            listFormats.push_back(given.format(given.row(content.list->first), column));
    }
}

void SheetWriter::writeRows()
{
    auto next = given.rows.begin();
    const auto keepRowsBefore = [&](int index) {
        for (; next != given.rows.end() && next->first < index; ++next)
            if (!content.rows.contains(next->first))
                keep(next->second.node);
    };
    for (const auto &[index, row] : content.rows) {
        keepRowsBefore(index);
        writeRow(index, row);
    }
    keepRowsBefore(CellRange::maxRows);
}

void SheetWriter::writeRow(int index, const WrittenRow &row)
{
    const bool isOfList = content.list && index >= content.list->first;
    const TemplateRow &own = given.row(index), &looks = isOfList ? given.row(content.list->first) : own;
    beginRow(index, looks.node);

    const auto formatAt = [&](int column) {
        return isOfList ? listFormats[size_t(column)] : given.format(own, column);
    };

    // What shows where nothing is written: the template's cell, or else an empty one in the list's format.
    std::map<int, xml_node> others = own.cells;
    if (isOfList)
        for (const int column : markedInList)
            others.try_emplace(column);
    auto other = others.begin();
    const auto writeOthersBefore = [&](int column) {
        for (; other != others.end() && other->first < column; ++other)
            if (other->second)
                keep(other->second);
            else
                writeCell({.column = quint16(other->first)}, formatAt(other->first));
    };
    for (const WrittenCell &cell : row.cells) {
        writeOthersBefore(cell.column);
        other = others.upper_bound(cell.column);
        const int format = formatAt(cell.column);
        writeCell(cell, row.bold ? formats.variant(format, CellFormats::Bold) : format, &row.texts[cell.text]);
    }
    writeOthersBefore(CellRange::maxColumns);
    line += "</row>";
    flush();
}

void SheetWriter::keep(xml_node node)
{
    QByteArray bytes;
    appendXml(bytes, node);
    flush();
    out.append(bytes);
}

void SheetWriter::flush()
{
    out.append(line);
    line.clear();
}

void SheetWriter::beginRow(int index, xml_node looks)
{
    rowName = std::to_string(index + 1);
    line += "<row r=\"" + rowName + '"';
    const auto copy = [&](xml_node row, const char *name) {
        if (const pugi::xml_attribute value = row.attribute(name)) {
            line.append(" ").append(name).append("=\"");
            writeNumber(*value.value() == 't' ? 1 : value.as_double()); // "true" or a number
            line += '"';
        }
    };
    for (const char *name : {"s", "customFormat", "outlineLevel"})
        copy(looks, name);
    if (looks.attribute("customHeight").as_bool()) // other heights follow what is in the row
        for (const char *name : {"ht", "customHeight"})
            copy(looks, name);
    if (!content.list || index < content.list->first) // no row of a list is kept from its reader
        copy(looks, "hidden");
    line += '>';
}

void SheetWriter::writeCell(const WrittenCell &cell, int format, const char *text)
{
    switch (cell.kind) {
    case WrittenCell::Empty:
        beginCell(cell.column, format);
        line += "/>";
        break;
    case WrittenCell::Text: writeText(cell.column, format, text); break;
    case WrittenCell::Number:
        beginCell(cell.column, format);
        line += '>';
        writeValue(cell.number);
        break;
    case WrittenCell::Formula:
        beginCell(cell.column, format);
        line.append("><f>").append(text).append("</f>");
        writeValue(cell.number);
        break;
    }
}

void SheetWriter::writeText(int column, int format, const char *text)
{
    const std::string_view all = text, formulaSigns = "=+-@", blanks = " \t\n";
    const bool looksLikeFormula = all.find_first_of(formulaSigns) == 0;
    const bool hasOuterBlanks = all.find_first_not_of(blanks) != 0 || all.find_last_not_of(blanks) + 1 != all.size();
    beginCell(column, looksLikeFormula ? formats.variant(format, CellFormats::Quoted) : format);
    line += hasOuterBlanks ? R"( t="inlineStr"><is><t xml:space="preserve">)" : R"( t="inlineStr"><is><t>)";
    line.append(text).append("</t></is></c>");
}

void SheetWriter::writeValue(double number)
{
    if (std::isfinite(number)) {
        line += "<v>";
        writeNumber(number);
        line += "</v>";
    }
    line += "</c>";
}

void SheetWriter::beginCell(int column, int format)
{
    line.append("<c r=\"").append(columnNames[size_t(column)]).append(rowName).append("\" s=\"");
    writeNumber(format);
    line += '"';
}

// The fewest digits that read back to the same number.
void SheetWriter::writeNumber(auto number)
{
    char digits[32];
    line.append(digits, std::to_chars(std::begin(digits), std::end(digits), number).ptr);
}

} // namespace

PackedBytes filledSheet(xml_node sheet, const SheetContent &content, CellFormats &formats)
{
    return SheetWriter(sheet, content, formats).write();
}
