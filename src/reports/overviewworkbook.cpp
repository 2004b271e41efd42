#include "reports/overviewworkbook.h"

#include "analysis/overview/columns.h"
#include "documents/excel/workbook.h"
#include "foundation/files.h"

#include <QFileInfo>

namespace {

constexpr int listSheet = 2, firstRow = 2; // behind the legends, below the headings
constexpr int columnCount = firstValueColumn(true) + valueColumnCount;

// A figure has no room for the words of its sign, so the property tells of its share, and does so first:
// the column is narrow.
QString typeInWords(const OverviewRow &property)
{
    return (property.current.market.sign == OverviewSign::Share ? "podíl: " : "") + wordsOf(property.typeMarks);
}

QString restrictionsInWords(const OverviewRow &property)
{
    const QString words = wordsOf(property.restrictions);
    return property.restrictionCount ? QString("%1 (celkem %2)").arg(words).arg(property.restrictionCount) : words;
}

class NemPrehledExcelWriter {
public:
    explicit NemPrehledExcelWriter(Sheet &sheet)
        : sheet(sheet)
    {
        sheet.beginList(firstRow);
    }

    void writeProperty(const OverviewRow &property)
    {
        Sheet::Row row = sheet.addRow();
        writeFacts(row, property);
        WriteCardValues(row, property.current, firstValueColumn(false));
        WriteCardValues(row, property.future, firstValueColumn(true));
    }

    // An empty row keeps them out of the list's filter.
    void WriteTotals(bool withFuture)
    {
        constexpr const char *sumOfShown = "SUBTOTAL(109,%1)";
        const int end = std::max(sheet.listEnd(), firstRow + 1); // formulas name the first row of an empty list
        writeTotals(sheet.row(end + 1), "CELKEM (podle filtru)", sumOfShown, withFuture);
        writeTotals(sheet.row(end + 2), "CELKEM", "SUM(%1)", withFuture);
    }

private:
    void setNumber(Sheet::Row &row, int column, double number)
    {
        if (number != 0)
            row.setNumber(column, number);
        totals[std::size_t(column)] += number;
    }

    void writeFacts(Sheet::Row &row, const OverviewRow &property)
    {
        namespace Column = OverviewColumn;
        const std::pair<int, QString> texts[] = {
            {Column::Region, property.region},
            {Column::District, property.district},
            {Column::Municipality, property.municipality},
            {Column::Territory, property.territory},
            {Column::Type, typeInWords(property)},
            {Column::Name, property.name},
            {Column::Kind, property.kind},
            {Column::Use, property.use},
            {Column::Map, wordsOf(property.map)},
            {Column::Restrictions, restrictionsInWords(property)},
            {Column::Flood, wordsOf(property.flood)},
        };
        for (const auto &[column, text] : texts)
            if (!text.isEmpty())
                row.setText(column, text);
        setNumber(row, Column::Sheet, property.key.sheet);
        setNumber(row, Column::Area, property.landArea());
        setNumber(row, Column::Protections, property.protections);
        if (property.soilClass)
            row.setNumber(Column::SoilClass, *property.soilClass);
    }

    void WriteCardValues(Sheet::Row &row, const OverviewValues &values, int column)
    {
        for (const ValueColumn &value : valueColumns) {
            const OverviewFigure &figure = values.*value.figure;
            if (figure.sign == OverviewSign::NotPriceForming)
                row.setText(column, wordsOf(figure.sign));
            setNumber(row, column++, figure.value);
        }
    }

    void writeTotals(Sheet::Row row, const QString &title, const QString &formula, bool withFuture)
    {
        const auto addUp = [&](int column) {
            row.setFormula(column, formula.arg(sheet.listCells(column)), totals[std::size_t(column)]);
        };
        row.setBold();
        row.setText(OverviewColumn::Name, title);
        addUp(OverviewColumn::Area);
        for (int column = firstValueColumn(false); column < (withFuture ? columnCount : firstValueColumn(true));
             ++column)
            if (valueColumns[(column - firstValueColumn(false)) % valueColumnCount].kind == ValueColumn::Amount)
                addUp(column);
    }

    Sheet &sheet;
    std::array<double, columnCount> totals{};
};

} // namespace

bool writeOverviewWorkbook(const std::vector<const OverviewRow *> &properties, bool withFuture, const QString &path,
                           QString &error)
{
    Workbook book;
    if (!book.openOwn("PrehledNemovitosti.xlsx", &error))
        return false;
    Sheet &sheet = book.sheet(listSheet);
    NemPrehledExcelWriter writer(sheet);
    for (const OverviewRow *property : properties)
        writer.writeProperty(*property);
    writer.WriteTotals(withFuture);
    if (!withFuture)
        sheet.hideColumns(firstValueColumn(true), columnCount - 1);
    book.setActiveSheet(listSheet);
    CreateFolderPath(QFileInfo(path).path()); // when that fails, so does saving
    return book.save(path, &error);
}
