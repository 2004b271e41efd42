// Further kinds of rows for the tables of foundation/xmldata.h.
#pragma once

#include "foundation/date.h"
#include "foundation/xmldata.h"

#include <QDateTime>

namespace settingsrows_detail {
QString realText(double value, int decimals);
QString dateText(const DateDMY &date);
DateDMY readDate(const QString &text);
QString dateTimeText(const QDateTime &time);
QDateTime readDateTime(const QString &text);
} // namespace settingsrows_detail

template <class R, class T> XMLdataField xmlHexadecimal(const char *name, T R::*member)
{
    return xmlValue(
        name, member,
        [](T v) { return QString::number(quint64(std::make_unsigned_t<T>(v)), 16).toUpper().rightJustified(8, '0'); },
        [](const QString &v) { return T(v.trimmed().toULongLong(nullptr, 16)); });
}
template <class R> XMLdataField xmlReal(const char *name, double R::*member, int decimals)
{
    return xmlValue(
        name, member, [=](double v) { return settingsrows_detail::realText(v, decimals); },
        [](const QString &v) { return v.trimmed().toDouble(); });
}
template <class R> XMLdataField xmlDate(const char *name, DateDMY R::*member)
{
    return xmlValue(name, member, settingsrows_detail::dateText, settingsrows_detail::readDate);
}
template <class R> XMLdataField xmlDateTime(const char *name, QDateTime R::*member)
{
    return xmlValue(name, member, settingsrows_detail::dateTimeText, settingsrows_detail::readDateTime);
}

// The items of a std::array or std::vector of texts, one element each. Items beyond the list's length are skipped.
template <class R, class L> XMLdataField xmlTexts(const char *name, L R::*list)
{
    return {name, [=](const void *record, int i) { return QString((static_cast<const R *>(record)->*list)[i]); },
            [=](void *record, int i, const QString &value) { (static_cast<R *>(record)->*list)[i] = value; },
            [=](const void *record) { return int((static_cast<const R *>(record)->*list).size()); }};
}
// As xmlTexts, for records with a table of their own.
template <class R, class L> XMLdataField xmlRecords(const char *name, L R::*list, const XMLdataTable &table)
{
    return {name,
            {},
            {},
            [=](const void *record) { return int((static_cast<const R *>(record)->*list).size()); },
            [=](void *record, int i) -> void * { return &(static_cast<R *>(record)->*list)[i]; },
            &table};
}
// The length of a std::vector whose items follow: reading it makes room for them.
template <class R, class L> XMLdataField xmlCount(const char *name, L R::*list)
{
    return {name,
            [=](const void *record, int) { return QString::number((static_cast<const R *>(record)->*list).size()); },
            [=](void *record, int, const QString &value) {
                auto &items = static_cast<R *>(record)->*list;
                items.clear();
                items.resize(std::min<quint64>(xmlDataDetail::readUnsigned(value), 1'000'000));
            }};
}
