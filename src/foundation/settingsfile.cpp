#include "foundation/settingsfile.h"

#include "foundation/files.h"
#include "foundation/user.h"

#include <QDir>

#include <set>
#include <sstream>

QString sharedSettingsPath(const QString &folder, const QString &name)
{
    const QString own = folder + '/' + name, office = MakeAbsolutePath("CFG/" + name);
    return !FileExists(own) && FileExists(office) ? office : own;
}

void reportDamagedSettings(const QString &path)
{
    user::error("Soubor s nastavením je poškozený, jeho údaje chybí:\r\n\r\n" + QDir::toNativeSeparators(path)
                    + "\r\n\r\nNež ho program přepíše, uschová jeho kopii.",
                "Nastavení programu");
}

// ---- what others have changed

namespace {

// The value of one field as files hold it.
struct StoredValue {
    StoredValue(const Field &field, const void *value)
    {
        field.type->write(value, document.createRoot("r"), field);
        node = document.root().child(field.name);
    }
    bool isList() const { return *node.attribute("ArrayCount"); }

    XmlDocument document;
    XmlNode node;
};

} // namespace

static std::string textOf(XmlNode item)
{
    std::ostringstream text;
    item.handle().print(text, "", pugi::format_raw);
    return text.str();
}

static std::set<std::string> itemsOf(const StoredValue &list)
{
    std::set<std::string> items;
    for (const XmlNode item : list.node.children())
        items.insert(textOf(item));
    return items;
}

static void mergeItems(StoredValue &own, const StoredValue &before, const StoredValue &present)
{
    const std::set<std::string> old = itemsOf(before), theirs = itemsOf(present);
    std::vector<XmlNode> removed;
    for (const XmlNode item : own.node.children())
        if (const std::string text = textOf(item); old.contains(text) && !theirs.contains(text))
            removed.push_back(item);
    for (const XmlNode item : removed)
        own.node.handle().remove_child(item.handle());
    const std::set<std::string> kept = itemsOf(own);
    for (const XmlNode item : present.node.children())
        if (const std::string text = textOf(item); !old.contains(text) && !kept.contains(text))
            own.node.handle().append_copy(item.handle());
}

// Whether both have entered something else in the same place, such as their names.
static bool isDisputed(const RecordType &type, const void *own, const void *before, const void *present)
{
    return std::ranges::any_of(type.rows, [&](const RecordType::Row &row) {
        const FieldType &value = *row.field->type;
        const void *mine = type.member(own, row), *old = type.member(before, row), *theirs = type.member(present, row);
        const bool isPlain = !value.clear;
        return row.field->form.use == FieldForm::Stored && isPlain && !value.equal(mine, old)
               && !value.equal(theirs, old) && !value.equal(mine, theirs);
    });
}

void takeOthersChanges(const RecordType &type, void *own, const void *before, const void *present)
{
    const bool staysOwn = isDisputed(type, own, before, present);
    for (const RecordType::Row &row : type.rows) {
        const Field &field = *row.field;
        void *mine = type.member(own, row);
        const void *old = type.member(before, row), *theirs = type.member(present, row);
        if (field.form.use != FieldForm::Stored || field.type->equal(old, theirs))
            continue;
        const StoredValue taken(field, theirs);
        StoredValue kept(field, mine);
        if (field.type->equal(mine, old)) {
            if (!staysOwn || kept.isList())
                field.type->read(mine, taken.node, field);
        } else if (kept.isList()) {
            mergeItems(kept, StoredValue(field, old), taken);
            field.type->read(mine, kept.node, field);
        } else if (field.type->nested)
            takeOthersChanges(*field.type->nested(), mine, old, theirs);
    }
}
