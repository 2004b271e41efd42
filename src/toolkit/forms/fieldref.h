// Where a control finds its value: a field of a record that is looked up anew each time, or a variable.
#pragma once

#include "foundation/date.h"
#include "foundation/text.h"

#include <QVariant>

#include <cstring>
#include <functional>
#include <limits>
#include <optional>
#include <span>
#include <type_traits>
#include <typeindex>

struct Field;

// What forms have to know about a record: its type, and its table of fields when it has one, which also names the
// records that it inherits.
struct RecordKind {
    std::type_index type = typeid(void);
    std::span<const Field> (*fields)() = nullptr;

    // Where the other record begins within this one: 0 for the same type, nothing when it isn't part of it.
    std::optional<std::ptrdiff_t> offsetOf(const RecordKind &other) const;
};

// What forms have to know about the C++ type of a field.
struct FieldKind {
    enum Kind { Text, Integer, Real, Date } kind;
    int maxLength = 0; // of a text, 0 for any
    qint64 lowest = 0, highest = 0;
    QVariant (*read)(const void *field) = nullptr;
    void (*write)(void *field, const QVariant &value) = nullptr;
};

namespace fieldref_detail {

template <class T> constexpr bool isText = std::is_base_of_v<LimitedText, T> || std::is_same_v<T, QString>;
template <class T> constexpr bool isWhole = std::is_integral_v<T> || std::is_enum_v<T>;
template <class T>
constexpr bool isValue = isText<T> || isWhole<T> || std::is_same_v<T, double> || std::is_same_v<T, DateDMY>;

template <class T> constexpr int maxLength()
{
    if constexpr (requires { T::maxLength; })
        return T::maxLength;
    else
        return 0;
}
template <class T> constexpr qint64 limit(bool highest)
{
    if constexpr (std::is_enum_v<T>)
        return limit<std::underlying_type_t<T>>(highest);
    else if constexpr (std::is_same_v<T, quint64>)
        return highest ? std::numeric_limits<qint64>::max() : 0;
    else if constexpr (std::is_integral_v<T>)
        return highest ? qint64(std::numeric_limits<T>::max()) : qint64(std::numeric_limits<T>::min());
    else
        return 0;
}

template <class T> QVariant read(const void *field)
{
    const T &value = *static_cast<const T *>(field);
    if constexpr (isText<T>)
        return QString(value);
    else if constexpr (isWhole<T>)
        return qint64(value);
    else
        return QVariant::fromValue(value);
}
template <class T> void write(void *field, const QVariant &value)
{
    T &target = *static_cast<T *>(field);
    if constexpr (isText<T>)
        target = value.toString();
    else if constexpr (isWhole<T>)
        target = static_cast<T>(value.toLongLong());
    else
        target = value.value<T>();
}

template <class T>
inline constexpr FieldKind kind = {isText<T>                   ? FieldKind::Text
                                   : isWhole<T>                ? FieldKind::Integer
                                   : std::is_same_v<T, double> ? FieldKind::Real
                                                               : FieldKind::Date,
                                   maxLength<T>(),
                                   limit<T>(false),
                                   limit<T>(true),
                                   read<T>,
                                   write<T>};

template <class R> RecordKind recordKind()
{
    if constexpr (requires { R::fields(); })
        return {typeid(R), R::fields};
    else
        return {typeid(R)};
}

} // namespace fieldref_detail

// The types of fields that forms can show.
template <class T>
concept FormValue = fieldref_detail::isValue<T>;

class FieldRef {
public:
    FieldRef() = default;
    // A member of the record that the form looks up.
    template <FormValue T, class R>
    FieldRef(T R::*member)
        : type(&fieldref_detail::kind<T>)
        , owner(fieldref_detail::recordKind<R>())
        , member([member](void *record) -> void * { return &(static_cast<R *>(record)->*member); })
    {
        static_assert(sizeof member <= sizeof identity);
        std::memcpy(&identity, &member, sizeof member);
    }
    // A variable that outlives the form.
    template <FormValue T>
    FieldRef(T *variable)
        : type(&fieldref_detail::kind<T>)
        , record([variable]() -> void * { return variable; })
        , member([](void *variable) { return variable; })
        , identity(quintptr(variable))
    {
    }

    bool isSet() const { return type; }
    const FieldKind &kind() const { return *type; }

    // A member's record has to be set before the value can be found.
    bool isMissingRecord() const { return !record; }
    const RecordKind &missingRecord() const { return owner; }
    void setRecord(const std::function<void *()> &lookUp, int number)
    {
        record = lookUp;
        recordNumber = number;
    }
    // Whether both are the same field of the same record.
    bool operator==(const FieldRef &other) const
    {
        return owner.type == other.owner.type && recordNumber == other.recordNumber && identity == other.identity;
    }

    // Without a record there is no value, and nothing is written.
    QVariant value() const
    {
        void *found = record();
        return found ? type->read(member(found)) : QVariant();
    }
    void setValue(const QVariant &value) const
    {
        if (void *found = record())
            type->write(member(found), value);
    }

private:
    const FieldKind *type = nullptr;
    RecordKind owner;
    std::function<void *()> record;
    std::function<void *(void *)> member;
    quint64 identity = 0;
    int recordNumber = 0;
};
