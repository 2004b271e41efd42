#include "toolkit/grid/column.h"

#include "foundation/formula/formula.h"

static constexpr int lastYearInCells = 2100;

Typed typedFormula(const QString &text)
{
    const FormulaResult result = formulaResultOf(withoutBlanks(text));
    if (result.error == FormulaError::None)
        return {result.value, {}};
    if (const Typed number = typedReal(text); number.value.isValid())
        return number;
    return {{}, text.trimmed() + " nelze vypočítat.\r\n\r\nVložte číslo nebo výpočet, například 12,5*(3+4,2)."};
}

// An empty mask leaves its full stops.
static Typed typedDay(const QString &text, const QVariant &before)
{
    const QString plain = withoutBlanks(text);
    const bool isNone = QString(plain).remove('.').remove('0').isEmpty();
    return typedDate(isNone ? QString() : plain, before, lastYearInCells);
}

static qsizetype countSeparators(const QString &text)
{
    return text.count('\n') + text.count('\t');
}

// A spreadsheet ends even a single cell that it copies with a line end.
static QString withoutLastLineEnd(QString text)
{
    while (text.endsWith('\n') || text.endsWith('\r'))
        text.chop(1);
    return text;
}

Typed ColumnRules::read(const QString &typed, const Cell &typedInto) const
{
    const QString text = withoutLastLineEnd(typed);
    if (countSeparators(text) > countSeparators(typedInto.textToEdit()))
        return {{},
                "Z tabulky jste vložili více buněk najednou.\r\n\r\nDo jedné buňky patří jen jeden údaj, vkládejte je "
                "proto po jednom."};
    const WholeRange wholes = range.value_or(WholeRange());
    const bool isWhole = typedInto.isNumber() && typedInto.value.typeId() != QMetaType::Double;
    if (isFormula || writeFormulaValue) {
        const Typed result = typedFormula(text);
        if (!result.value.isValid())
            return result;
        if (!isFormula)
            return {text, {}};
        return isWhole ? typedWhole(QString::number(result.value.toDouble(), 'f', 0), wholes) : result;
    }
    if (typedInto.isDate())
        return typedDay(text, typedInto.value);
    if (typedInto.isNumber())
        return isWhole ? typedWhole(text, wholes) : typedReal(text, range);
    return {text, {}};
}

void showChoice(const ComboItems &choices, Cell &cell)
{
    if (!cell.isNumber())
        return;
    const qint64 code = cell.value.toLongLong();
    cell = QString();
    for (const ComboItem &choice : choices)
        if (choice.id == code) {
            cell = choice.text;
            return;
        }
}
