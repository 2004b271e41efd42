#include "chapters/risklists.h"

#include "chapters/floods.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/relationchecks.h"

#include <set>
#include <unordered_map>

// ---- what all lists share

namespace {

// The entries of a list by their keys, while it is rebuilt. None of them applies until it is found.
template <class Entry, class Key> class Entries {
public:
    Entries(std::vector<Entry> &list, Key Entry::*member)
        : list(list)
        , member(member)
    {
        for (std::size_t place = 0; place < list.size(); ++place) {
            list[place].applies = false;
            places.emplace(plain(list[place].*member), place);
        }
    }

    // The first entry with that key, or a new one in the given state.
    Entry &support(const Key &key, Riziko::State stateOfNew)
    {
        const auto [place, isNew] = places.emplace(plain(key), list.size());
        if (isNew) {
            list.emplace_back().*member = key;
            list.back().is_riziko = stateOfNew;
        }
        list[place->second].applies = true;
        return list[place->second];
    }

private:
    static quint64 plain(quint64 key) { return key; }
    static QString plain(const LimitedText &key) { return *key; }

    std::vector<Entry> &list;
    Key Entry::*member;
    std::unordered_map<decltype(plain(Key())), std::size_t> places;
};

} // namespace

template <class Record> static void nameSheet(Record &record, const LV_Item &sheet)
{
    record.TEL_ID = sheet.Tel_ID;
    record.CISLO_TEL = sheet.LV_Cislo;
    record.KATUZE_KOD = sheet.KU_Kod;
}

template <class Record> static SheetOrder orderOfSheet(const Record &record)
{
    return sheetOrder(record.KATUZE_KOD, record.CISLO_TEL);
}

// Risks come first, then what is commented, then the rest; equals stay as they were.
template <class Entry, class Order> static void sortByState(std::vector<Entry> &list, Order within)
{
    std::ranges::stable_sort(list, {}, [&within](const Entry &entry) {
        return std::tuple(entry.is_riziko != Riziko::Risk, ~quint32(entry.is_riziko), within(entry));
    });
}

template <class Entry> static void sortByState(std::vector<Entry> &list)
{
    sortByState(list, [](const Entry &) { return 0; });
}

// ---- rights and notices

namespace {

// A list of rights while it is rebuilt: an entry for each proceeding.
class Proceedings {
public:
    explicit Proceedings(std::vector<Rizika_LVC> &list)
        : entries(list, &Rizika_LVC::rizeni)
    {
        for (const Rizika_LVC &entry : list)
            for (const Rizika_LVC_ID &right : entry.ID)
                known.insert(keyOf(entry, right));
    }

    // Both tell whether the list has gained anything.
    bool AddRizikoFromJPV(const KN_JPV &relation, const LV_Item &sheet)
    {
        const auto &deeds = relation.JPV_LISTINY;
        return add(deeds.empty() ? "bez řízení" : deeds.front().IDENT_RIZENI.label(), Riziko::NotEvaluated, sheet,
                   {.HJPV_ID = relation.HJPV_ID, .TYPRAV_KOD = relation.TYP_PRAVNIHO_VZTAHU});
    }
    bool AddRizikoFromRizeni(const KN_Upozorneni &notice, const LV_Item &sheet)
    {
        return !notice.SEZNAM_RIZENI.empty()
               && add(notice.SEZNAM_RIZENI.front().IDENT_RIZENI.label(), Riziko::Risk, sheet, {.NAZEV = notice.NAZEV});
    }

private:
    using Key = std::tuple<quint64, quint64, quint32, quint32, QString, QString>;

    // A relation is known by its id, a notice only by its name.
    static Key keyOf(const Rizika_LVC &entry, const Rizika_LVC_ID &right)
    {
        return {right.HJPV_ID,    right.TEL_ID,  right.KATUZE_KOD,
                right.TYPRAV_KOD, *entry.rizeni, right.HJPV_ID ? QString() : *right.NAZEV};
    }

    bool add(const QString &proceeding, Riziko::State stateOfNew, const LV_Item &sheet, Rizika_LVC_ID right)
    {
        nameSheet(right, sheet);
        Rizika_LVC &entry = entries.support(proceeding, stateOfNew);
        const bool isNew = known.insert(keyOf(entry, right)).second;
        if (isNew)
            entry.ID.push_back(std::move(right));
        return isNew;
    }

    Entries<Rizika_LVC, Text<25>> entries;
    std::set<Key> known;
};

} // namespace

static void sortRights(std::vector<Rizika_LVC> &list)
{
    sortByState(list, [](const Rizika_LVC &entry) {
        return orderOfSheet(entry.ID.empty() ? Rizika_LVC_ID() : entry.ID.front());
    });
}

static void BuildRizikaLVC(Rizika &risks, const LoadedSheets &sheets)
{
    Proceedings proceedings(risks.rizika_LVC);
    for (const auto &sheet : sheets.items) {
        for (const auto *part : {&sheet->CastC, &sheet->CastD})
            for (const KN_JPV &relation : *part)
                if (relation.concernsOwners && relation.concernsSubject)
                    risks.changed |= proceedings.AddRizikoFromJPV(relation, *sheet);
        for (const KN_Upozorneni &notice : sheet->CastD1)
            risks.changed |= proceedings.AddRizikoFromRizeni(notice, *sheet);
    }
    sortRights(risks.rizika_LVC);
}

static void buildRightsInFavour(Rizika &risks, const LoadedSheets &sheets)
{
    Proceedings proceedings(risks.rizika_LVB1);
    for (const auto &sheet : sheets.items)
        for (const KN_JPV &relation : sheet->CastB1)
            if (relation.concernsSubject)
                risks.changed |= proceedings.AddRizikoFromJPV(relation, *sheet);
    sortRights(risks.rizika_LVB1);
}

// ---- protections

static void BuildRizikaOchrany(Rizika &risks, const LoadedSheets &sheets)
{
    const auto keyOf = [](const Rizika_Ochrany &entry, const Rizika_LVNem_ID &property) {
        return std::tuple(property.IdKN, entry.ZPOCHR_KOD, property.TEL_ID, property.KATUZE_KOD, property.Type);
    };
    std::set<decltype(keyOf({}, {}))> known;
    for (const Rizika_Ochrany &entry : risks.rizika_Ochrany)
        for (const Rizika_LVNem_ID &property : entry.ID)
            known.insert(keyOf(entry, property));

    Entries entries(risks.rizika_Ochrany, &Rizika_Ochrany::ZPOCHR_KOD);
    const auto add = [&](const KN_OchranaNem &protection, const LV_Item &sheet, Rizika_LVNem_ID property) {
        nameSheet(property, sheet);
        Rizika_Ochrany &entry = entries.support(protection.ZPOCHR_KOD, Riziko::NotEvaluated);
        if (known.insert(keyOf(entry, property)).second) {
            entry.ID.push_back(property);
            risks.changed = true;
        }
    };
    for (const auto &sheet : sheets.items)
        sheet->forEachValued([&](PropertyKind kind, const auto &property) {
            if constexpr (requires { property.Ochrany; })
                for (const KN_OchranaNem &protection : property.Ochrany)
                    add(protection, *sheet, {.Type = quint32(kind), .IdKN = property.IdKN});
        });
    sortByState(risks.rizika_Ochrany);
}

// ---- buildings and their land

// Where both are at fault, the building that stands on the parcel is told.
static RelationCheck checkParcel(const RelationChecks &checks, quint32 KU, const KN_Parcela_Ex &parcel)
{
    RelationCheck check;
    if (parcel.STAVBA_NA_PARCELE.exists())
        check = checks.CheckBuildingOnParcel(KU, parcel.IdKN);
    if (check.result != RelationCheck::Reported && parcel.hasBuildingPart)
        check = checks.CheckParcelBuildings(KU, parcel.IdKN);
    return check;
}

static void BuildRizikaKN(Rizika &risks, const LoadedSheets &sheets)
{
    Entries entries(risks.rizika_KN, &Rizika_KN::IdKN);
    const auto add = [&](const LV_Item &sheet, PropertyKind kind, quint64 IdKN, const Text<300> &property,
                         const Text<500> &problem) {
        const std::size_t before = risks.rizika_KN.size();
        Rizika_KN &entry = entries.support(IdKN, Riziko::Risk);
        if (risks.rizika_KN.size() > before) {
            nameSheet(entry, sheet);
            entry.Type = quint32(kind);
        }
        risks.changed |= entry.nemovitost_text != property || entry.problem != problem;
        entry.nemovitost_text = property;
        entry.problem = problem;
    };
    const RelationChecks checks(sheets);
    for (const auto &sheet : sheets.items) {
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            if (const auto check = checkParcel(checks, sheet->KU_Kod, parcel);
                parcel.inSubject && check.result == RelationCheck::Reported)
                add(*sheet, PropertyKind::Parcel, parcel.IdKN, parcel.FormatText(false), check.text);
        for (const KN_Stavba_Ex &building : sheet->Stavby)
            if (const auto check = checks.CheckBuildingParcels(sheet->KU_Kod, building.IdKN);
                building.inSubject && check.result == RelationCheck::Reported)
                add(*sheet, PropertyKind::Building, building.IdKN, building.FormatText(), check.text);
    }
    sortByState(risks.rizika_KN, orderOfSheet<Rizika_KN>);
}

// ---- floods

static void AddRizikoZaplavy(std::vector<Rizika_Zaplavy> &list, const LV_Item &sheet, quint32 stage)
{
    Rizika_Zaplavy fresh;
    nameSheet(fresh, sheet);
    fresh.is_riziko = Riziko::Risk;
    auto entry = std::ranges::find_if(list, [&](const Rizika_Zaplavy &each) { return onSameSheet(each, fresh); });
    if (entry == list.end())
        entry = list.insert(entry, fresh);
    entry->applies = true;
    entry->found = std::max(entry->found, stage);
}

static void BuildRizikaZaplavy(Rizika &risks, const LoadedSheets &sheets)
{
    for (Rizika_Zaplavy &entry : risks.rizika_zaplavy) {
        entry.applies = false;
        entry.found = 0;
    }
    for (const auto &sheet : sheets.items) {
        qint32 worst = -1;
        sheet->forEachValued([&worst](PropertyKind, const KN_ItemNotes &property) {
            worst = std::max({worst, property.floodOfLand, property.floodOfBuilding});
        });
        if (worst >= Rizika_Zaplavy::Q100)
            AddRizikoZaplavy(risks.rizika_zaplavy, *sheet, quint32(worst));
    }
    for (Rizika_Zaplavy &entry : risks.rizika_zaplavy)
        risks.changed |= std::exchange(entry.Stupen, entry.found) != entry.found;
    sortByState(risks.rizika_zaplavy, orderOfSheet<Rizika_Zaplavy>);
}

// ---- all of them

static void removeStale(Rizika &risks, const LoadedSheets &sheets)
{
    const auto isStale = [](const Riziko &entry) { return !entry.applies; };
    std::erase_if(risks.rizika_LVC, isStale);
    std::erase_if(risks.rizika_Ochrany, isStale);
    std::erase_if(risks.rizika_KN, isStale);
    // A damaged answer that can't be fetched again is no reason to lose what was written about the flood.
    std::erase_if(risks.rizika_zaplavy, [&](const Rizika_Zaplavy &entry) {
        const LV_Item *sheet = sheets.find(entry.KATUZE_KOD, entry.CISLO_TEL);
        const bool isWritten = !entry.r_text.isEmpty() || !entry.p_text.isEmpty();
        return isStale(entry) && !(isWritten && sheet && !sheet->hasFloodAnswer);
    });
}

void UpdateRizika(Rizika &risks, const LoadedSheets &sheets, StaleRisks stale)
{
    BuildRizikaLVC(risks, sheets);
    buildRightsInFavour(risks, sheets);
    BuildRizikaOchrany(risks, sheets);
    BuildRizikaKN(risks, sheets);
    BuildRizikaZaplavy(risks, sheets);
    risks.InitOstatni();
    sortByState(risks.rizika_ostatni);
    if (stale == StaleRisks::Remove && std::ranges::all_of(sheets.list.LV, &PosudekLVitem::loaded))
        removeStale(risks, sheets);
}

void addRiskLoadSteps()
{
    loadSteps().add(600, "floods", loadFloods);
    loadSteps().add(700, "risks", [](LoadRun &run) {
        run.handOver(
            [](PosudekData &valuation) { UpdateRizika(valuation.rizika, *valuation.sheets, StaleRisks::Remove); });
    });
}
