#include "server/bank/values.h"

#include "foundation/number.h"

#include <cmath>

namespace bank {

QString amount(double value)
{
    return QString::fromLatin1(realToXml(value, 2));
}

QString degrees(double value)
{
    return QString::fromLatin1(realToXml(value, 8));
}

QString measure(double value)
{
    if (value == 0 || !std::isfinite(value))
        return "0";
    constexpr int digits = 6, leastDecimals = 2;
    const int digitsBeforePoint = int(std::floor(std::log10(std::abs(value)))) + 1;
    QString text = QString::number(value, 'f', std::max(digits - digitsBeforePoint, leastDecimals));
    while (text.endsWith('0'))
        text.chop(1);
    if (text.endsWith('.'))
        text.chop(1);
    return text;
}

QString date(const DateDMY &date)
{
    return QString::fromLatin1(dateToXml(date));
}

void addUnlessZero(XmlNode node, const char *tag, quint64 value)
{
    if (value != 0)
        node.add(tag, QString::number(value));
}

void addUnlessZero(XmlNode node, const char *tag, double value, QString (*form)(double))
{
    if (value != 0)
        node.add(tag, form(value));
}

void addIfSet(XmlNode node, const char *tag, const DateDMY &date)
{
    if (date.isSet())
        node.add(tag, bank::date(date));
}

XmlNode childOf(XmlNode node, const char *tag)
{
    const XmlNode child = node.child(tag);
    return child ? child : node.add(tag);
}

} // namespace bank
