#include "toolkit/grid/cell.h"

#include "foundation/number.h"

#include <QLocale>
#include <QStringList>

static bool isReal(const QVariant &value)
{
    return value.typeId() == QMetaType::Double;
}

static bool isUnsigned(const QVariant &value)
{
    return value.typeId() == QMetaType::ULongLong;
}

bool Cell::isNumber() const
{
    return isReal(value) || isUnsigned(value) || value.typeId() == QMetaType::LongLong;
}

bool Cell::isDate() const
{
    return value.typeId() == qMetaTypeId<DateDMY>();
}

bool Cell::isEmpty() const
{
    if (isNumber())
        return value.toDouble() == 0;
    if (isDate())
        return !value.value<DateDMY>().isSet();
    return value.toString().isEmpty();
}

static QString dateInCell(const DateDMY &date)
{
    return date.isSet() ? QString::asprintf("%02u.%02u.%04u", date.day, date.month, date.year) : QString();
}

static QString number(const QVariant &value, int decimals)
{
    if (isReal(value))
        return QString::number(value.toDouble(), 'f', decimals);
    return isUnsigned(value) ? QString::number(value.toULongLong()) : QString::number(value.toLongLong());
}

QString Cell::text() const
{
    QString text;
    if (isNumber()) {
        if (showZero || !isEmpty())
            text = grouped ? groupDigits(number(value, decimals)) : number(value, decimals);
    } else if (isDate()) {
        text = dateInCell(value.value<DateDMY>());
    } else {
        text = value.toString();
    }
    return text.isEmpty() ? text : text + suffix;
}

QString Cell::textToEdit() const
{
    if (isNumber())
        return isEmpty() && !showZero ? QString() : number(value, QLocale::FloatingPointShortest);
    return isDate() ? dateInCell(value.value<DateDMY>()) : value.toString();
}

// A day typed as 5.3.2024, also with blanks; without any digit it means no date.
static QVariant dateFromTyped(QString typed)
{
    typed.remove(' ');
    const QStringList parts = typed.split('.');
    const auto part = [&](int index) { return parts.value(index).toInt(); };
    if (part(0) == 0 && part(1) == 0 && part(2) == 0)
        return QVariant::fromValue(DateDMY());
    const QDate date(part(2), part(1), part(0));
    const bool usable = parts.size() == 3 && date.isValid() && date.year() >= 1000 && date.year() <= 2100;
    return usable ? QVariant::fromValue(DateDMY::from(date)) : QVariant();
}

QVariant Cell::valueOf(const QString &typed) const
{
    if (isDate())
        return dateFromTyped(typed);
    if (!isNumber())
        return typed;
    bool readable = typed.trimmed().isEmpty();
    const double number = readable ? 0 : numberFromText(typed, &readable);
    if (!readable)
        return {};
    if (isReal(value))
        return number;
    const qint64 whole = wholeNumber(number);
    return isUnsigned(value) ? QVariant(qulonglong(std::max<qint64>(0, whole))) : QVariant(whole);
}
