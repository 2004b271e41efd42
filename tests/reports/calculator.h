// A reader with a calculator: he knows nothing but the printed words, works out each formula and adds up each column.
#pragma once

#include "foundation/formula/formula.h"
#include "reports/table.h"

#include <gmock/gmock.h>

#include <QRegularExpression>

inline double valueOf(QString text)
{
    static const QRegularExpression remark(R"(\([\p{L}\s]+\d?\))", QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression unit(R"((Kč|EUR)(/(m²|m³|ks|EUR))?(/měs\.)?|m²|m³|ks|měs\.|\s|^\+)",
                                         QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression perCent(R"(([\d,]+)%)");
    text.remove(remark).remove(unit).replace(perCent, R"((\1/100))");
    const FormulaResult result = formulaResultOf(text.replace("×", "*").replace("÷", "/").replace("−", "-"));
    EXPECT_EQ(result.error, FormulaError::None) << text.toStdString();
    return result.value;
}

// Returns how many formulas it has.
inline int recomputeSteps(const Table &table)
{
    int formulas = 0;
    double sum = 0;
    for (const Table::Row &row : table.rows) {
        if (row.kind == Table::Row::Group || row.kind == Table::Row::Note)
            continue;
        SCOPED_TRACE(row.cells.join('|').toStdString());
        const QString label = row.cells.first(), how = row.cells.size() > 2 ? row.cells[1] : QString();
        const double amount = valueOf(row.cells.last());
        if (!how.isEmpty()) {
            const bool isInHundreds = how.contains("příjem z") || how.contains("reprodukční hodnota");
            EXPECT_NEAR(valueOf(how), amount, isInHundreds ? 50 : 1);
            ++formulas;
        }
        const bool replacesSum = !how.isEmpty() && (label == "Současný stav" || label == "Oceňovaný podíl");
        const bool roundsResult = table.rows.first().cells.first() == "Stanovení výsledku";
        if (label == "Zaokrouhlení" && !roundsResult) {
            EXPECT_LE(std::abs(amount), 3);
        }
        if (row.kind == Table::Row::Plain)
            sum = replacesSum ? amount : sum + amount;
        else if (how.isEmpty()) {
            EXPECT_EQ(sum, amount);
        }
    }
    return formulas;
}
