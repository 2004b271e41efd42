#include "reports/print.h"

#include "foundation/number.h"
#include "foundation/rounding.h"
#include "foundation/unitprice.h"

#include <QRegularExpression>

namespace printed {

static constexpr QChar hardBlank(0x00A0), minus(0x2212);

QString number(double value, int decimals)
{
    if (!std::isfinite(value))
        return "?";
    // 1.005 is stored as a little less, and is meant as a half.
    const double scaled = (value * std::pow(10.0, decimals));
    const double rounded = roundHalfUp(decimals > 0 ? scaled + std::abs(scaled) * 1e-15 : scaled);
    const QString digits = groupDigits(QString::number(std::abs(rounded) / std::pow(10.0, decimals), 'f', decimals));
    return (rounded < 0 ? QString(minus) : QString()) + QString(digits).replace(' ', hardBlank).replace('.', ',');
}

static QString withoutEndingZeros(QString figure, int leastDecimals)
{
    const qsizetype comma = figure.indexOf(',');
    while (comma >= 0 && figure.size() > comma + 1 + leastDecimals && figure.endsWith('0'))
        figure.chop(1);
    return figure.endsWith(',') ? figure.chopped(1) : figure;
}

QString decimal(double value, int mostDecimals)
{
    return withoutEndingZeros(number(value, mostDecimals), 0);
}

QString unitPrice(double value)
{
    const QString figure = number(value, decimalsOfUnitPrice(value));
    return figure.endsWith(",00") ? figure.chopped(3) : figure;
}

QString factor(double value)
{
    return withoutEndingZeros(number(value, 6), 2);
}

QString withSign(const QString &figure)
{
    const bool isZero = std::ranges::none_of(figure, [](QChar letter) { return letter >= '1' && letter <= '9'; });
    return isZero || figure.startsWith(minus) ? figure : '+' + figure;
}

QString withUnit(const QString &figure, const QString &unit)
{
    return figure.isEmpty() || unit.isEmpty() ? figure : figure + hardBlank + unit;
}

QString crowns(double value)
{
    return withUnit(number(value), "Kč");
}

QString squareMetres(double value)
{
    return withUnit(decimal(value), "m²");
}

QString percent(double value)
{
    return withUnit(decimal(value, 4), "%");
}

QString date(const DateDMY &date)
{
    return date.isSet() ? QString("%1.\u00A0%2.\u00A0%3").arg(date.day).arg(date.month).arg(date.year) : QString();
}

QString dateAndTime(const QDateTime &time)
{
    const QString day = date(DateDMY::from(time.date()));
    return time.time().msecsSinceStartOfDay() == 0 ? day : day + hardBlank + time.toString("H:mm");
}

QString unlessZero(double value)
{
    return value == 0 ? QString() : decimal(value);
}

QString prose(const QString &text)
{
    static const QRegularExpression blank("(?:(?<=\\b[kosuvzKOSUVZ])|(?<=\\bč\\.)|(?<=§)|(?<=\\bLV)|(?<=\\bodst\\.)) | "
                                          "(?<=\\d )(?=Kč|%|m[²³]?(?!\\p{L})|km\\b)",
                                          QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(' ') ? QString(text).replace(blank, hardBlank) : text;
}

} // namespace printed
