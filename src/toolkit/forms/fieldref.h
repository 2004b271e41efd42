// Where a control finds its value: a field of a record that is looked up anew each time, or a variable.
#pragma once

#include "toolkit/forms/fieldvalue.h"

#include <cstring>
#include <functional>
#include <optional>
#include <span>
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

// The types of fields that forms can show.
template <class T>
concept FormValue = TextField<T> || WholeField<T> || std::same_as<T, double> || std::same_as<T, DateDMY>;

namespace fieldRefDetail {

template <class T> constexpr FieldKind kindOf()
{
    FieldKind kind{.kind = FieldKind::Date,
                   .read = [](const void *field) { return toVariant(*static_cast<const T *>(field)); },
                   .write = [](void *field, const QVariant &value) { fromVariant(value, *static_cast<T *>(field)); }};
    if constexpr (TextField<T>) {
        kind.kind = FieldKind::Text;
        kind.maxLength = maxLengthOf<T>();
    } else if constexpr (WholeField<T>) {
        kind.kind = FieldKind::Integer;
        kind.lowest = lowestOf<T>();
        kind.highest = highestOf<T>();
    } else if constexpr (std::same_as<T, double>)
        kind.kind = FieldKind::Real;
    return kind;
}
template <class T> inline constexpr FieldKind kind = kindOf<T>();

template <class R> RecordKind recordKind()
{
    if constexpr (requires { R::fields(); })
        return {typeid(R), R::fields};
    else
        return {typeid(R)};
}

} // namespace fieldRefDetail

class FieldRef {
public:
    FieldRef() = default;
    // A member of the record that the form looks up.
    template <FormValue T, class R>
    FieldRef(T R::*member)
        : type(&fieldRefDetail::kind<T>)
        , owner(fieldRefDetail::recordKind<R>())
        , member([member](void *record) -> void * { return &(static_cast<R *>(record)->*member); })
    {
        static_assert(sizeof member <= sizeof identity);
        std::memcpy(&identity, &member, sizeof member);
    }
    // A variable that outlives the form.
    template <FormValue T>
    FieldRef(T *variable)
        : type(&fieldRefDetail::kind<T>)
        , record([variable]() -> void * { return variable; })
        , member([](void *variable) { return variable; })
        , identity(quintptr(variable))
    {
    }

    // What a function returns each time the value is asked for.
    template <class Compute, FormValue T = std::remove_cvref_t<std::invoke_result_t<Compute>>>
    static FieldRef resultOf(Compute compute)
    {
        FieldRef field(static_cast<T *>(nullptr));
        field.record = [compute, result = T()]() mutable -> void * { return &(result = compute()); };
        return field;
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
