#include "documents/excel/sheet.h"

#include "documents/excel/cellrange.h"
#include "foundation/text.h"

#include <cmath>

// Readers take "_x0041_" for the character of that number.
static bool beginsCharacterCode(QByteArrayView text)
{
    constexpr qsizetype length = 7;
    return text.size() >= length && text.startsWith("_x") && text[length - 1] == '_';
}

static void appendEscaped(std::string &xml, const QString &text)
{
    QByteArray plain = text.toUtf8();
    const auto isHarmless = [](uchar byte) {
        return byte >= ' ' && byte != '&' && byte != '<' && byte != '>' && byte != '_' && byte != 0xEF;
    };
    if (std::all_of(plain.cbegin(), plain.cend(), isHarmless)) {
        xml.append(plain.constData(), size_t(plain.size()));
        return;
    }
    if (plain.contains('\xEF')) // the two characters at the end of the table that XML forbids
        plain.replace("\xEF\xBF\xBE", "").replace("\xEF\xBF\xBF", "");
    for (qsizetype i = 0; i < plain.size(); ++i) {
        const char character = plain.at(i);
        if (character == '&')
            xml += "&amp;";
        else if (character == '<')
            xml += "&lt;";
        else if (character == '>')
            xml += "&gt;";
        else if (character == '_' && beginsCharacterCode(QByteArrayView(plain).sliced(i)))
            xml += "_x005F_";
        else if (uchar(character) >= ' ' || character == '\n' || character == '\t')
            xml += character;
    }
}

Sheet::Row::Row(SheetContent &sheet, int index)
    : sheet(&sheet)
    , row(&sheet.rows[index])
{
    sheet.overflows |= index < 0 || index >= CellRange::maxRows;
}

void Sheet::Row::set(int column, WrittenCell::Kind kind, double number, const QString &text)
{
    if (column < 0 || column >= CellRange::maxColumns) {
        sheet->overflows = true;
        return;
    }
    const WrittenCell cell{number, quint32(row->texts.size()), quint16(column), kind};
    if (kind == WrittenCell::Text || kind == WrittenCell::Formula) {
        appendEscaped(row->texts, text);
        row->texts += '\0';
    }
    const auto place = std::ranges::lower_bound(row->cells, cell.column, {}, &WrittenCell::column);
    if (place != row->cells.end() && place->column == cell.column)
        *place = cell;
    else
        row->cells.insert(place, cell);
}

void Sheet::Row::setText(int column, const QString &text)
{
    constexpr qsizetype longest = 32767; // Excel takes a workbook with a longer one for damaged
    set(column, text.isEmpty() ? WrittenCell::Empty : WrittenCell::Text, 0, cutText(text, longest));
}

void Sheet::Row::setNumber(int column, double number)
{
    set(column, std::isfinite(number) ? WrittenCell::Number : WrittenCell::Empty, number);
}

void Sheet::Row::setFormula(int column, const QString &formula, double result)
{
    set(column, WrittenCell::Formula, result, formula.startsWith('=') ? formula.mid(1) : formula);
}

void Sheet::beginList(int firstRow)
{
    content.list = ListRows{firstRow};
}

Sheet::Row Sheet::addRow()
{
    Q_ASSERT(content.list);
    // Rows of a list are much alike, and growing each of them cell by cell takes a tenth of all the time.
    const WrittenRow *usual = content.rows.empty() ? nullptr : &content.rows.rbegin()->second;
    const Row added = row(content.list->first + content.list->count++);
    if (usual) {
        added.row->cells.reserve(usual->cells.size());
        added.row->texts.reserve(usual->texts.size());
    }
    return added;
}

int Sheet::listEnd() const
{
    Q_ASSERT(content.list);
    return content.list->first + content.list->count;
}

QString Sheet::listCells(int column) const
{
    Q_ASSERT(content.list);
    return CellRange{content.list->first, column, content.list->last(), column}.name();
}
