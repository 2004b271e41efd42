#include "toolkit/forms/typed.h"

#include "foundation/date.h"
#include "foundation/number.h"

#include <QRegularExpression>

// Tabs and line ends within it stay: two cells that were pasted from a table aren't one number.
QString withoutBlanks(const QString &text)
{
    return text.trimmed().removeIf([](QChar c) { return c.category() == QChar::Separator_Space; });
}

// A number of that form at the beginning of a text, with no operator behind it and no digits in the rest.
static QRegularExpression leading(const char *form)
{
    return QRegularExpression(QString(R"(^(%1)(?![-+*/^:\\<>=&|(×÷·–—−])[^\d*+^]*$)").arg(form));
}

// Empty when there is none.
static QString leadingNumber(const QString &text, const QRegularExpression &form)
{
    const QString plain = withoutBlanks(text);
    return plain.isEmpty() ? "0" : form.match(plain).captured(1);
}

static Typed refused(const QString &text, const QString &verdict, const QString &advice)
{
    return {{}, QString("%1 %2\r\n\r\n%3").arg(text.trimmed(), verdict, advice)};
}

static Typed outside(WholeRange range)
{
    return {{}, QString("Vložte číslo mezi %1 a %2.").arg(range.lowest).arg(range.highest)};
}

Typed typedReal(const QString &text, std::optional<WholeRange> range)
{
    static const QRegularExpression form = leading(R"([-+]?(?:\d*[.,]\d+(?![.,])|\d+)(?:[eE][-+]?\d+)?)");
    bool isNumber = false;
    const double value = numberFromText(leadingNumber(text, form), &isNumber);
    if (!isNumber)
        return refused(text, "není číslo.",
                       "Tisíce oddělte nejvýše mezerou a desetinná místa čárkou, například 1 500,50.");
    if (range && !(value >= double(range->lowest) && value <= double(range->highest)))
        return outside(*range);
    return {value, {}};
}

Typed typedWhole(const QString &text, WholeRange range)
{
    static const QRegularExpression form = leading(R"([-+]?\d+)");
    const QString digits = leadingNumber(text, form);
    if (digits.isEmpty())
        return refused(text, "není celé číslo.", "Vložte jen číslice, tisíce oddělte nejvýše mezerou.");
    bool fits = false;
    const qint64 value = digits.toLongLong(&fits);
    if (!fits || value < range.lowest || value > range.highest)
        return outside(range);
    return {value, {}};
}

Typed typedDate(const QString &text, const QVariant &before, int lastYear)
{
    const auto earlier = before.value<DateDMY>();
    const DateDMY date = dateFromText(text, earlier.isSet() ? earlier.year : QDate::currentDate().year());
    if (!text.trimmed().isEmpty() && (!date.isSet() || date.year > lastYear))
        return refused(text, "není datum.", "Vložte den, měsíc a rok, například 31.12.2026.");
    return {QVariant::fromValue(date), {}};
}
