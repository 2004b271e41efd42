#include "server/bank/values.h"

#include "foundation/number.h"
#include "foundation/rounding.h"

#include <cmath>

namespace bank {

QString amount(double value)
{
    return QString::fromLatin1(realToXml(value, 2));
}

QString crowns(double value)
{
    return amount(roundHalfUp(value));
}

QString degrees(double value)
{
    return QString::fromLatin1(realToXml(value, 8));
}

QString measure(double value)
{
    if (!std::isfinite(value))
        return "0";
    const QString text = QString::number(value, 'g', 6);
    return text.contains('e') ? QString::number(value, 'f', 0) : text;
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
