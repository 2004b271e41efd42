// Finds the members that a record's table has forgotten, and fields that don't survive a file. Each subsystem has one
// test that names all its records, those in their lists too:
//
//     TEST(ValuationRecords, KeepEveryField) { expectEveryFieldKept<PosudekHead, Pristup, Pristupy ...>(); }
#pragma once

#include "foundation/geo/wkt.h"
#include "foundation/record.h"

#include <gmock/gmock.h>

#include <map>

namespace recordCheck {

// How a record that holds the defaults writes itself, for the items of lists.
inline std::map<const RecordType *, void (*)(XmlNode)> writeDefaults;

template <class T> bool holds(const Field &field)
{
    return field.type == &recordDetail::fieldType<T>;
}

// Another value for every field of a written record, each as different as its type allows.
class Changer {
public:
    void change(XmlNode node, const RecordType &type)
    {
        pugi::xml_node before;
        for (const auto &row : type.rows) {
            const Field &field = *row.field;
            if (field.form.optional && !field.form.item && !node.child(field.name)) { // the defaults write none
                node.handle().insert_child_after(field.name, before);
                if (field.type->nested)
                    node.child(field.name).setAttribute("ArrayCount", 0);
            }
            XmlNode element = node.child(field.name);
            if (element)
                before = element.handle();
            if (field.form.use == FieldForm::Repeated) // where it has the name of the first, it gets its value too
                element.handle().next_sibling(field.name).text().set(element.raw());
            if (field.form.use != FieldForm::Stored)
                continue;
            if (*element.attribute("ArrayCount"))
                changeList(element, field);
            else if (field.type->nested)
                change(element, *field.type->nested());
            else
                element.handle().text().set(value(field, element.raw()).constData());
        }
    }
    QByteArray value(const Field &field, const QByteArray &before = {})
    {
        ++count;
        if (holds<bool>(field))
            return before == "1" ? "0" : "1";
        if (holds<DateDMY>(field))
            return "2024-03-" + QByteArray::number(10 + count % 20);
        if (holds<QDateTime>(field) || before == dateTimeToXml({}))
            return "05.03.2024 12:30:" + QByteArray::number(10 + count % 50);
        if (holds<QUuid>(field))
            return "0f8fad5b-d9cb-469f-a165-" + QByteArray::number(100000000000 + count);
        if (holds<geo::Point>(field))
            return geo::PointToWkt({1.5, double(count)});
        if (holds<geo::Polygon>(field))
            return geo::PolygonToWkt({{{0, 0}, {5, 0}, {5, double(count)}, {0, 0}}, {}});
        if (holds<geo::MultiPolygon>(field))
            return geo::FormatMultiPolygonWkt({{{{0, 0}, {5, 0}, {5, double(count)}, {0, 0}}, {}}});
        if (holds<geo::Box>(field))
            return geo::BoxToWkt({{1, 2}, {30, double(count)}});
        if (field.form.decimals > 0)
            return QByteArray::number(count) + "." + QByteArray(field.form.decimals, '5');
        // short enough for every text, small enough for a byte
        return field.type->size == 1 || !isNumber(field) ? QByteArray::number(2 + count % 8)
                                                         : QByteArray::number(count);
    }

private:
    static bool isNumber(const Field &field) { return field.type->size <= 8; }

    void changeList(XmlNode element, const Field &field)
    {
        element.handle().remove_children();
        if (element.handle().attribute("ArrayCount").as_int() == 0) // an array keeps its length
            element.setAttribute("ArrayCount", 2);
        for (int i = element.handle().attribute("ArrayCount").as_int(); i > 0; --i) {
            if (!field.type->nested) {
                element.add(field.form.item, QByteArray::number(++count).constData());
                continue;
            }
            const RecordType &type = *field.type->nested();
            ASSERT_TRUE(writeDefaults.count(&type)) << "the list of records lacks " << type.element;
            XmlNode item = element.add(type.element);
            writeDefaults[&type](item);
            change(item, type);
        }
    }

    int count = 100;
};

// Every byte of a record belongs to a field of its table, or fills up to the alignment of the next one.
template <class R> bool allMembersAreListed()
{
    const R record{};
    std::map<std::ptrdiff_t, const FieldType *> members;
    for (const auto &row : recordType<R>().rows)
        members[static_cast<const char *>(recordType<R>().member(&record, row))
                - reinterpret_cast<const char *>(&record)] = row.field->type;
    const auto aligned = [](std::size_t offset, std::size_t alignment) {
        return (offset + alignment - 1) / alignment * alignment;
    };
    std::size_t end = 0;
    for (const auto &[offset, type] : members) {
        if (std::size_t(offset) != aligned(end, type->alignment))
            return false;
        end = std::size_t(offset) + type->size;
    }
    return aligned(end, alignof(R)) == sizeof(R);
}

template <class R> void check()
{
    const RecordType &type = recordType<R>();
    SCOPED_TRACE(typeid(R).name());
    EXPECT_TRUE(allMembersAreListed<R>());

    XmlDocument document;
    XmlNode node = document.createRoot("Zaznam");
    WriteXml(R(), node);
    Changer changer;
    changer.change(node, type);
    R record;
    ReadXml(record, node);
    const R defaults;
    for (const auto &row : type.rows) {
        if (row.field->form.use != FieldForm::Stored)
            continue;
        EXPECT_FALSE(row.field->type->equal(type.member(&record, row), type.member(&defaults, row)))
            << row.field->name << " was not read";
    }

    XmlDocument again;
    WriteXml(record, again.createRoot("Zaznam"));
    EXPECT_EQ(again.toBytes(), document.toBytes());

    R copy = record;
    EXPECT_TRUE(sameFields(copy, record));
    Reset(copy);
    EXPECT_FALSE(sameFields(copy, record));

    // Names of earlier versions are read where the present one is missing.
    for (const auto &row : type.rows) {
        if (row.field->form.use != FieldForm::Older)
            continue;
        XmlDocument older;
        older.createRoot("Zaznam").add(row.field->name, changer.value(*row.field).constData());
        R read;
        ReadXml(read, older.root());
        EXPECT_FALSE(row.field->type->equal(type.member(&read, row), type.member(&defaults, row))) << row.field->name;
    }
}

} // namespace recordCheck

// Names the records of another subsystem that lie in the lists of those to be checked.
template <class... R> void knowListItems()
{
    ((recordCheck::writeDefaults[&recordType<R>()] = [](XmlNode node) { WriteXml(R(), node); }), ...);
}

template <class... R> void expectEveryFieldKept()
{
    knowListItems<R...>();
    (recordCheck::check<R>(), ...);
}
