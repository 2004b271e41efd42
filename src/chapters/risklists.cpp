#include "chapters/risklists.h"

#include "cadastre/registers/territorytables.h"
#include "chapters/access.h"
#include "chapters/floods.h"
#include "foundation/user.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/relationchecks.h"
#include "valuation/risks.h"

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

// ---- what entries rest on

static auto keyOf(const Rizika_LVC_ID &right)
{
    // A relation is known by its id, a notice only by its name.
    return std::tuple(right.HJPV_ID, right.TEL_ID, right.KATUZE_KOD, right.TYPRAV_KOD,
                      right.HJPV_ID ? QString() : *right.NAZEV);
}

static auto keyOf(const Rizika_LVNem_ID &property)
{
    return std::tuple(property.IdKN, property.TEL_ID, property.KATUZE_KOD, property.Type);
}

namespace {

// Finds out anew on which rights or properties the entries of a list rest.
template <class Entry, class Key> class Foundations {
public:
    using Item = typename decltype(Entry::ID)::value_type;

    Foundations(std::vector<Entry> &list, Key Entry::*member, const LoadedSheets &sheets)
        : list(list)
        , entries(list, member)
        , sheets(sheets)
        , found(list.size())
    {
    }

    void add(const Key &key, const LV_Item &sheet, Item item)
    {
        nameSheet(item, sheet);
        const std::size_t place = std::size_t(&entries.support(key, Riziko::NotEvaluated) - list.data());
        found.resize(list.size());
        if (known.insert({place, keyOf(item)}).second)
            found[place].push_back(std::move(item));
    }

    // Gives the entries what was found, and calls prepare(entry, found) before. One that no longer applies keeps what it
    // had, in case that comes back. True when the list has changed.
    bool finish(auto prepare)
    {
        bool hasChanged = false;
        for (std::size_t place = 0; place < list.size(); ++place) {
            Entry &entry = list[place];
            if (!entry.applies)
                continue;
            for (const Item &former : entry.ID)
                if (!known.contains({place, keyOf(former)}) && isUnread(former))
                    found[place].push_back(former);
            prepare(entry, found[place]);
            hasChanged |= !std::ranges::equal(entry.ID, found[place], sameFields<Item>);
            entry.ID = std::move(found[place]);
        }
        return hasChanged;
    }
    bool finish()
    {
        return finish([](const Entry &, const std::vector<Item> &) {});
    }

private:
    // Nobody knows what a listed sheet says that couldn't be loaded.
    bool isUnread(const Item &item) const
    {
        return !sheets.areAllRead() && !sheets.find(item.KATUZE_KOD, item.CISLO_TEL);
    }

    std::vector<Entry> &list;
    Entries<Entry, Key> entries;
    const LoadedSheets &sheets;
    std::vector<std::vector<Item>> found;
    std::set<std::pair<std::size_t, decltype(keyOf(Item()))>> known;
};

// A list of rights: an entry for each proceeding.
class Proceedings : Foundations<Rizika_LVC, Text<25>> {
public:
    Proceedings(std::vector<Rizika_LVC> &list, const LoadedSheets &sheets)
        : Foundations(list, &Rizika_LVC::rizeni, sheets)
    {
    }

    void AddRizikoFromJPV(const KN_JPV &relation, const LV_Item &sheet)
    {
        const auto &deeds = relation.JPV_LISTINY;
        add(deeds.empty() ? "bez řízení" : deeds.front().IDENT_RIZENI.label(), sheet,
            {.HJPV_ID = relation.HJPV_ID, .TYPRAV_KOD = relation.TYP_PRAVNIHO_VZTAHU});
    }
    // A notice may tell of proceedings that have nothing to do with what is valued.
    void AddRizikoFromRizeni(const KN_Upozorneni &notice, const LV_Item &sheet)
    {
        for (const KN_Upozorneni_Rizeni &proceeding : notice.SEZNAM_RIZENI)
            if (concernsSubject(proceeding, sheet))
                add(proceeding.IDENT_RIZENI.label(), sheet, {.NAZEV = notice.NAZEV});
    }

    // Names the entries whose judgement doesn't hold any longer, since it was made before they gained a right.
    bool finish(QStringList &reopened)
    {
        return Foundations::finish([&](Rizika_LVC &entry, const std::vector<Rizika_LVC_ID> &rights) {
            const bool isNew = entry.ID.empty();
            if (!remember(entry, rights) && !isNew)
                return;
            const Riziko::State before = entry.is_riziko;
            entry.judge(stateOfNew(rights));
            if (!isNew && before != entry.is_riziko)
                reopened += QString("%1 (LV %2 %3)")
                                .arg(*entry.rizeni)
                                .arg(rights.front().CISLO_TEL)
                                .arg(KU_Table.name(rights.front().KATUZE_KOD));
        });
    }

private:
    // A notice is a risk until somebody says that it isn't.
    static Riziko::State stateOfNew(const std::vector<Rizika_LVC_ID> &rights)
    {
        return rights.front().HJPV_ID ? Riziko::NotEvaluated : Riziko::Risk;
    }

    // True when there is a right among them that the entry hasn't had yet.
    static bool remember(Rizika_LVC &entry, const std::vector<Rizika_LVC_ID> &rights)
    {
        std::set<decltype(keyOf(Rizika_LVC_ID()))> seen;
        for (const Rizika_LVC_ID &right : entry.seen)
            seen.insert(keyOf(right));
        const auto note = [&](const std::vector<Rizika_LVC_ID> &list) {
            const std::size_t before = entry.seen.size();
            for (const Rizika_LVC_ID &right : list)
                if (seen.insert(keyOf(right)).second)
                    entry.seen.push_back(right);
            return entry.seen.size() > before;
        };
        note(entry.ID);
        return note(rights);
    }
};

} // namespace

// ---- rights and notices

static void sortRights(std::vector<Rizika_LVC> &list)
{
    sortByState(list, [](const Rizika_LVC &entry) {
        return orderOfSheet(entry.ID.empty() ? Rizika_LVC_ID() : entry.ID.front());
    });
}

static void BuildRizikaLVC(Rizika &risks, const LoadedSheets &sheets, QStringList &reopened)
{
    Proceedings proceedings(risks.rizika_LVC, sheets);
    for (const auto &sheet : sheets.items) {
        for (const auto *part : {&sheet->CastC, &sheet->CastD})
            for (const KN_JPV &relation : *part)
                if (relation.concernsOwners && relation.concernsSubject)
                    proceedings.AddRizikoFromJPV(relation, *sheet);
        for (const KN_Upozorneni &notice : sheet->CastD1)
            proceedings.AddRizikoFromRizeni(notice, *sheet);
    }
    risks.changed |= proceedings.finish(reopened);
    sortRights(risks.rizika_LVC);
}

static void buildRightsInFavour(Rizika &risks, const LoadedSheets &sheets, QStringList &reopened)
{
    Proceedings proceedings(risks.rizika_LVB1, sheets);
    for (const auto &sheet : sheets.items)
        for (const KN_JPV &relation : sheet->CastB1)
            if (relation.concernsSubject)
                proceedings.AddRizikoFromJPV(relation, *sheet);
    risks.changed |= proceedings.finish(reopened);
    sortRights(risks.rizika_LVB1);
}

// ---- protections

static void BuildRizikaOchrany(Rizika &risks, const LoadedSheets &sheets)
{
    Foundations protections(risks.rizika_Ochrany, &Rizika_Ochrany::ZPOCHR_KOD, sheets);
    for (const auto &sheet : sheets.items)
        sheet->forEachValued([&](PropertyKind kind, const auto &property) {
            if constexpr (requires { property.Ochrany; })
                for (const KN_OchranaNem &protection : property.Ochrany)
                    protections.add(protection.ZPOCHR_KOD, *sheet, {.Type = quint32(kind), .IdKN = property.IdKN});
        });
    risks.changed |= protections.finish();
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
    std::set<quint64> found;
    const auto add = [&](const LV_Item &sheet, PropertyKind kind, quint64 IdKN, const Text<300> &property,
                         const Text<500> &problem) {
        Rizika_KN &entry = entries.support(IdKN, Riziko::Risk);
        const Rizika_KN before = entry;
        if (found.insert(IdKN).second) { // it may have moved to another sheet
            nameSheet(entry, sheet);
            entry.Type = quint32(kind);
        }
        entry.nemovitost_text = property;
        entry.problem = problem;
        risks.changed |= !sameFields(entry, before);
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

// Nobody knows better while the answer on which a zone rests is gone and none has come in its place. What isn't valued or
// can't be read at present keeps its stage, for the day it is back.
static void keepUnanswered(Rizika_Zaplavy &entry, const LoadedSheets &sheets)
{
    if (entry.applies)
        return;
    LV_Item *sheet = sheets.find(entry.KATUZE_KOD, entry.CISLO_TEL);
    const auto isAnswered = [](PropertyKind, const PropertyNotes &property) {
        return property.floodOfLand >= 0 || property.floodOfBuilding >= 0;
    };
    if (sheet && (sheet->hasFloodAnswer || sheet->anyProperty(isAnswered)))
        return;
    entry.found = entry.Stupen;
    entry.applies = entry.found >= Rizika_Zaplavy::Q100 && sheet && sheets.CountSubjectItems(*sheet).any();
}

static void BuildRizikaZaplavy(Rizika &risks, const LoadedSheets &sheets)
{
    for (Rizika_Zaplavy &entry : risks.rizika_zaplavy) {
        entry.applies = false;
        entry.found = 0;
    }
    for (const auto &sheet : sheets.items) {
        qint32 worst = -1;
        sheet->forEachValued([&worst](PropertyKind, const PropertyNotes &property) {
            worst = std::max({worst, property.floodOfLand, property.floodOfBuilding});
        });
        if (worst >= Rizika_Zaplavy::Q100)
            AddRizikoZaplavy(risks.rizika_zaplavy, *sheet, quint32(worst));
    }
    for (Rizika_Zaplavy &entry : risks.rizika_zaplavy) {
        keepUnanswered(entry, sheets);
        risks.changed |= std::exchange(entry.Stupen, entry.found) != entry.found;
    }
    sortByState(risks.rizika_zaplavy, orderOfSheet<Rizika_Zaplavy>);
}

// ---- all of them

// What was written on a right or property that isn't valued at present waits for it, as long as its sheet is there.
static void removeStale(Rizika &risks, const LoadedSheets &sheets)
{
    const auto isLoaded = [&sheets](const auto &item) {
        return sheets.find(item.KATUZE_KOD, item.CISLO_TEL) != nullptr;
    };
    const auto restsOnLoaded = [&isLoaded](const auto &entry) { return std::ranges::any_of(entry.ID, isLoaded); };
    const auto remove = [](auto &list, const auto &isOnSheets) {
        std::erase_if(list,
                      [&](const auto &entry) { return !entry.applies && !(entry.isWritten() && isOnSheets(entry)); });
    };
    remove(risks.rizika_LVC, restsOnLoaded);
    remove(risks.rizika_Ochrany, restsOnLoaded);
    remove(risks.rizika_KN, isLoaded);
    // A damaged answer that can't be fetched again is no reason to lose what was written about the flood.
    remove(risks.rizika_zaplavy, [&sheets](const Rizika_Zaplavy &entry) {
        const LV_Item *sheet = sheets.find(entry.KATUZE_KOD, entry.CISLO_TEL);
        return sheet && !sheet->hasFloodAnswer;
    });
}

static constexpr char reopenedText[] = "Přibylo právo nebo upozornění, riziko vyhodnoťte znovu:\r\n";

QStringList UpdateRizika(Rizika &risks, const LoadedSheets &sheets, StaleRisks stale)
{
    QStringList reopened;
    BuildRizikaLVC(risks, sheets, reopened);
    buildRightsInFavour(risks, sheets, reopened);
    BuildRizikaOchrany(risks, sheets);
    BuildRizikaKN(risks, sheets);
    BuildRizikaZaplavy(risks, sheets);
    risks.InitOstatni();
    sortByState(risks.rizika_ostatni);
    if (stale == StaleRisks::Remove && sheets.areAllRead())
        removeStale(risks, sheets);
    return reopened;
}

void tellOfReopened(const QStringList &proceedings)
{
    if (!proceedings.isEmpty())
        user::warn(reopenedText + proceedings.join("\r\n"), "Rizika");
}

// ---- following the sheets

static void findRisks(LoadRun &run)
{
    QStringList reopened, routes;
    const StaleRisks stale = std::exchange(run.sheets.keepsWritten, false) ? StaleRisks::Keep : StaleRisks::Remove;
    run.handOver([&](PosudekData &valuation) {
        reopened = UpdateRizika(*valuation.rizika, *valuation.sheets, stale);
        routes = followSheets(*valuation.pristupy, *valuation.sheets);
    });
    if (!reopened.isEmpty())
        run.tell(reopenedText + reopened.join("\r\n") + "\r\n");
    if (!routes.isEmpty())
        run.tell("Podle LV se změnilo riziko přístupu:\r\n" + routes.join("\r\n") + "\r\n");
}

void addRiskLoadSteps()
{
    loadSteps().add(600, "floods", loadFloods);
    loadSteps().add(700, "risks", findRisks);
    valuationSteps().subjectChanged.add(200, "risks", [](PosudekData &valuation) {
        followSheets(*valuation.pristupy, *valuation.sheets);
        tellOfReopened(UpdateRizika(*valuation.rizika, *valuation.sheets, StaleRisks::Keep));
    });
}
