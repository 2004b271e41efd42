#include "portfolio/table.h"

#include "foundation/number.h"

#include <algorithm>
#include <cmath>

// Decimal and real columns come as texts: "12.00", "1.5e+15".
quint64 DbValue::integer() const
{
    if (value.typeId() == QMetaType::Bool)
        return value.toBool();
    const QByteArray digits = value.toString().toLatin1().toLower();
    if (!digits.contains('e'))
        return uint64FromXml(digits.constData());
    return uint64FromXml(realToXml(std::trunc(value.toDouble()), 0).constData());
}

// Columns of the type uniqueidentifier come as bytes.
QString DbValue::text() const
{
    return value.typeId() == QMetaType::QByteArray ? QString::fromLatin1(value.toByteArray().toHex())
                                                   : value.toString();
}

DbValue::operator DateDMY() const
{
    return DateDMY::from(value.toDateTime().date());
}

DbValue DbRow::column(const char *name) const
{
    const auto found = std::ranges::find_if(source->columns, [name = QLatin1String(name)](const QString &column) {
        return column.compare(name, Qt::CaseInsensitive) == 0;
    });
    if (found == source->columns.end())
        source->missing += name;
    return DbValue(source->values.value(found - source->columns.begin()));
}
