// How the fields of records get into controls and cells, and back.
#pragma once

#include "foundation/date.h"
#include "foundation/text.h"

#include <QVariant>

#include <algorithm>
#include <concepts>
#include <limits>
#include <type_traits>

template <class T>
concept TextField = std::derived_from<T, LimitedText> || std::same_as<T, QString>;
template <class T>
concept WholeField = std::integral<T> || std::is_enum_v<T>;

// How much text a field holds, 0 for any length.
template <class T> constexpr int maxLengthOf()
{
    if constexpr (requires { T::maxLength; })
        return T::maxLength;
    else
        return 0;
}

// The numbers that a field can hold and people can type.
template <class T> constexpr qint64 lowestOf()
{
    if constexpr (std::is_enum_v<T>)
        return lowestOf<std::underlying_type_t<T>>();
    else
        return qint64(std::numeric_limits<T>::min());
}
template <class T> constexpr qint64 highestOf()
{
    if constexpr (std::is_enum_v<T>)
        return highestOf<std::underlying_type_t<T>>();
    else
        return qint64(std::min<quint64>(std::numeric_limits<T>::max(), std::numeric_limits<qint64>::max()));
}

// The nearest whole number.
qint64 wholeNumber(const QVariant &value);

// A text as QString, a whole number as qlonglong or qulonglong, a real one as double, a day as DateDMY.
template <class T> QVariant toVariant(const T &field)
{
    if constexpr (std::same_as<T, DateDMY>)
        return QVariant::fromValue(field);
    else if constexpr (std::floating_point<T>)
        return double(field);
    else if constexpr (std::unsigned_integral<T>)
        return qulonglong(field);
    else if constexpr (WholeField<T>)
        return qlonglong(field);
    else
        return QString(field);
}

// Stores such a value. Whole numbers are rounded and stay within their type.
template <class T> void fromVariant(const QVariant &value, T &field)
{
    if constexpr (std::same_as<T, DateDMY>)
        field = value.value<DateDMY>();
    else if constexpr (std::floating_point<T>)
        field = T(value.toDouble());
    else if constexpr (WholeField<T>)
        field = T(std::clamp(wholeNumber(value), lowestOf<T>(), highestOf<T>()));
    else
        field = value.toString();
}
