// The tables around the chapters of the properties, recomputed from their printed words.
#include "analysis/analyses.h"
#include "reports/calculator.h"
#include "reports/property/chapter_fixture.h"
#include "reports/whole/reportwriter.h"
#include "valuation/pledgesettings.h"

using Row = Table::Row;

namespace {

double numberIn(const Row &row, qsizetype column)
{
    const QString cell = row.cells.value(column);
    return cell.isEmpty() ? 0 : valueOf(cell);
}

// "1.NP celkem" stands for the group of that name, any other subtotal for the rows since the last one.
int recomputeTotals(const Table &table)
{
    int totals = 0;
    for (qsizetype column = 1; column < table.columns.size(); ++column) {
        if (!table.columns[column].isFigures)
            continue;
        QString title;
        double all = 0, group = 0, since = 0;
        for (const Row &row : table.rows) {
            const QString label = row.cells.first();
            if (row.kind == Row::Group) {
                title = label;
                group = 0;
            } else if (row.kind == Row::Plain) {
                all += numberIn(row, column);
                group += numberIn(row, column);
                since += numberIn(row, column);
            } else if (label.contains("celkem", Qt::CaseInsensitive) && !row.cells.value(column).isEmpty()) {
                SCOPED_TRACE(row.cells.join('|').toStdString());
                const double sum = row.kind == Row::Sum ? all : label.startsWith(title + ' ') ? group : since;
                EXPECT_NEAR(sum, numberIn(row, column), 0.001);
                since = 0;
                ++totals;
            }
        }
    }
    return totals;
}

// "Cena ÷ Výměra = Jednotková cena", and that times the coefficients.
int recomputeAdjustment(const Table &table)
{
    double price = 0, coefficients = 1;
    for (const Row &row : table.rows) {
        SCOPED_TRACE(row.cells.join('|').toStdString());
        const QString label = row.cells.first();
        const double value = valueOf(row.cells.last());
        if (row.kind != Row::Plain)
            EXPECT_NEAR(std::exchange(price, value), value, price * 1e-6 + 0.005);
        else if (label == "× Celkový koeficient") {
            EXPECT_NEAR(coefficients, value, 0.00005);
            price *= value;
        } else if (label.startsWith("÷ "))
            price /= value;
        else if (price == 0)
            price = value;
        else
            coefficients *= value;
    }
    return 1;
}

// What each comparable contributes, and what the analysis takes from them.
int recomputeEvaluation(const Table &table)
{
    enum { Name, Price, Coefficient, Adjusted };
    std::vector<double> prices;
    QMap<QString, double> figures;
    for (const Row &row : table.rows) {
        SCOPED_TRACE(row.cells.join('|').toStdString());
        if (!row.cells.value(Price).isEmpty()) {
            prices.push_back(numberIn(row, Adjusted));
            EXPECT_NEAR(numberIn(row, Price) * numberIn(row, Coefficient), prices.back(), 0.01);
        } else if (row.kind != Row::Group)
            figures[row.cells.first().section(',', 0, 0)] = numberIn(row, Adjusted);
    }
    std::ranges::sort(prices);
    const std::size_t middle = prices.size() / 2;
    const double mean = std::accumulate(prices.begin(), prices.end(), 0.0) / double(prices.size());
    EXPECT_EQ(figures["Minimum"], prices.front());
    EXPECT_EQ(figures["Maximum"], prices.back());
    EXPECT_NEAR(figures["Průměr"], mean, 0.501);
    EXPECT_NEAR(figures["Medián"], prices.size() % 2 ? prices[middle] : (prices[middle - 1] + prices[middle]) / 2,
                0.501);
    return 1;
}

} // namespace

TEST(Recomputing, EveryTableAroundThePropertiesAddsUp)
{
    int totals = 0, adjustments = 0, evaluations = 0;
    for (const auto kind : {SampleValuation::House, SampleValuation::Flats, SampleValuation::Farm})
        for (const bool opinion : {false, true}) {
            SampleValuation sample(kind, opinion ? SampleValuation::ExpertOpinion : SampleValuation::Valuation);
            *g_Posudek.zastavy = {opinion ? 2u : 3u, true}; // by property, by creditor
            for (const Table &table : blocksOf<Table>(reportOutput(g_Posudek, g_DKarty, g_Analyzy).write))
                if (table.rows.last().cells.first().startsWith("Upraven"))
                    adjustments += recomputeAdjustment(table);
                else if (table.columns.first().title == "Srovnatelná nemovitost")
                    evaluations += recomputeEvaluation(table);
                else if (!table.columns.first().title.isEmpty())
                    totals += recomputeTotals(table);
        }
    EXPECT_GT(totals, 100);
    EXPECT_GT(adjustments, 15);
    EXPECT_GT(evaluations, 7);
}
