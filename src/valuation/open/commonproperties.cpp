#include "valuation/open/commonproperties.h"

#include "cadastre/registers/territorytables.h"

#include <algorithm>
#include <map>

using Ids = std::unordered_set<quint64>;

static bool areOfDifferentDates(const LV_Item &a, const LV_Item &b)
{
    const bool areExtracts = a.source == SheetSource::Extract && b.source == SheetSource::Extract;
    return areExtracts && a.KU_Kod == b.KU_Kod && a.Platnost != b.Platnost;
}

static QStringList namesOf(const std::vector<PropertyPointer> &properties)
{
    QStringList names;
    std::ranges::transform(properties, std::back_inserter(names), FormatNemText);
    return names;
}

QString firstOf(const QStringList &names)
{
    constexpr qsizetype mostNamed = 10;
    const QString more = names.size() > mostNamed ? QString(" a další (celkem %1)").arg(names.size()) : QString();
    return names.mid(0, mostNamed).join(", ") + more;
}

// ---- once

static Ids valuedOn(LV_Item &sheet)
{
    Ids valued;
    sheet.forEachValued([&valued](PropertyKind, const auto &property) { valued.insert(property.IdKN); });
    return valued;
}

static std::vector<PropertyPointer> valuedAmong(LV_Item &sheet, const Ids &ids)
{
    std::vector<PropertyPointer> found;
    sheet.forEachValued([&](PropertyKind, auto &property) {
        if (ids.contains(property.IdKN))
            found.push_back(&property);
    });
    return found;
}

NamedProperties valueOnce(LoadedSheets &sheets, LV_Item &added)
{
    NamedProperties left;
    const Ids valued = valuedOn(added);
    for (const auto &other : sheets.items) {
        if (!areOfDifferentDates(*other, added))
            continue;
        std::vector<PropertyPointer> repeated = valuedAmong(*other, valued);
        if (repeated.empty())
            continue;
        const bool isOlder = other->Platnost < added.Platnost;
        if (!isOlder)
            repeated = valuedAmong(added, valuedOn(*other));
        LV_Item &older = isOlder ? *other : added;
        sheets.setValued(older, repeated, false);
        if (!repeated.empty()) // an even newer one may have them already
            left.emplace_back(older.key(), namesOf(repeated));
    }
    return left;
}

// The extracts that value or list a property, by its id.
using SheetsOf = std::unordered_map<quint64, std::vector<const LV_Item *>>;

static SheetsOf valuingSheets(const LoadedSheets &sheets)
{
    SheetsOf valuing;
    sheets.ForEachSubjectItem([&valuing](const LV_Item &sheet, PropertyKind, const auto &property) {
        valuing[property.IdKN].push_back(&sheet);
    });
    return valuing;
}

NamedProperties valueAll(LoadedSheets &sheets, const std::function<bool(const PropertyPointer &)> &isWanted)
{
    NamedProperties leftOut;
    SheetsOf valuing = valuingSheets(sheets), newer;
    for (LV_Item *sheet : sheets.newestFirst()) {
        const auto isOn = [sheet](const std::vector<const LV_Item *> &others) {
            return std::ranges::any_of(others,
                                       [sheet](const LV_Item *other) { return areOfDifferentDates(*sheet, *other); });
        };
        std::vector<PropertyPointer> added, repeated;
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            const quint64 id = property.IdKN;
            const bool isOutdated = isOn(newer[id]); // it may be of another kind by now, which isn't wanted
            newer[id].push_back(sheet);
            if (property.inSubject || !isWanted(&property))
                return;
            if (isOn(valuing[id])) {
                repeated.push_back(&property);
            } else if (!isOutdated) {
                added.push_back(&property);
                valuing[id].push_back(sheet);
            }
        });
        if (!added.empty())
            sheets.setValued(*sheet, added, true);
        if (!repeated.empty())
            leftOut.emplace_back(sheet->key(), namesOf(repeated));
    }
    return leftOut;
}

NamedProperties passOn(LoadedSheets &sheets, const LV_Item &leaving)
{
    Ids orphaned;
    for (const auto &[id, valuing] : valuingSheets(sheets))
        if (valuing.size() == 1 && valuing.front() == &leaving)
            orphaned.insert(id);
    NamedProperties passed;
    for (LV_Item *other : sheets.newestFirst()) {
        if (other == &leaving || other->source != SheetSource::Extract || other->KU_Kod != leaving.KU_Kod)
            continue;
        std::vector<PropertyPointer> taken;
        other->forEachProperty([&](PropertyKind, auto &property) {
            if (orphaned.erase(property.IdKN))
                taken.push_back(&property);
        });
        if (taken.empty())
            continue;
        sheets.setValued(*other, taken, true);
        passed.emplace_back(other->key(), namesOf(taken));
    }
    return passed;
}

// ---- several times all the same

bool RepeatedProperties::areOfDifferentDates() const
{
    return std::ranges::any_of(sheets, [this](const LV_Item *sheet) { return sheet->Platnost != sheets[0]->Platnost; });
}

QString RepeatedProperties::sheetNames() const
{
    QStringList numbers;
    for (const LV_Item *sheet : sheets)
        numbers += QString("LV %1").arg(sheet->LV_Cislo);
    return numbers.join(", ") + ' ' + KU_Table.name(sheets[0]->KU_Kod);
}

// Mostly nothing is, and that is found out many times faster than where what stands.
static bool isAnyRepeated(const LoadedSheets &sheets)
{
    std::vector<quint64> ids;
    sheets.ForEachSubjectItem(
        [&ids](const LV_Item &, PropertyKind, const auto &property) { ids.push_back(property.IdKN); });
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) != ids.end();
}

std::vector<RepeatedProperties> repeatedProperties(const LoadedSheets &sheets)
{
    if (!isAnyRepeated(sheets))
        return {};
    const SheetsOf valuing = valuingSheets(sheets);
    std::vector<RepeatedProperties> repeated;
    sheets.ForEachSubjectItem([&](const LV_Item &sheet, PropertyKind, auto &property) {
        const std::vector<const LV_Item *> &common = valuing.at(property.IdKN);
        if (common.size() < 2 || common.front() != &sheet)
            return;
        auto group = std::ranges::find(repeated, common, &RepeatedProperties::sheets);
        if (group == repeated.end())
            group = repeated.insert(group, {.sheets = common, .names = {}});
        group->names += FormatNemText(&property);
    });
    return repeated;
}
