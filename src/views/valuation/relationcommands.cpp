#include "views/valuation/relationcommands.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "toolkit/frame/commandids.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *everything = "<vše>";

// ---- counts

void RelationCommands::Count::add(bool isShown)
{
    ++all;
    shown += isShown;
}

QString RelationCommands::Count::text(const char *section) const
{
    return shown == all ? QString("%1 - (%2 záznamů)").arg(section).arg(all)
                        : QString("%1 - (%2 / %3 záznamů)").arg(section).arg(shown).arg(all);
}

RelationCommands::Part RelationCommands::count(const std::vector<KN_JPV> &relations, const LV_Item &sheet) const
{
    Part part;
    for (const KN_JPV &relation : relations) {
        const bool isShown =
            sheet.filter.MatchesOwner(relations, relation, sheet) && !sheet.filter.isOutsideSubject(relation);
        part.count.add(isShown);
        part.categories[relation.category].add(isShown);
    }
    return part;
}

void RelationCommands::update(LV_Item &sheet)
{
    listOwners(sheet);
    b1 = d1 = e = {};
    for (const KN_JPV &relation : sheet.CastB1)
        b1.add(!sheet.filter.isOutsideSubject(relation));
    c = count(sheet.CastC, sheet);
    d = count(sheet.CastD, sheet);
    d1.all = d1.shown = int(sheet.CastD1.size());
    for (const KN_Nabyvaci &title : sheet.CastE)
        e.add(sheet.filter.MatchesOwnerE(title, sheet));
    listPeople(sheet);
}

void RelationCommands::listOwners(LV_Item &sheet)
{
    if (sheet.filter.owner < JPV_Filter::ValuedOwners && std::size_t(sheet.filter.owner) >= sheet.Vlastnici.size())
        sheet.filter.owner = JPV_Filter::ValuedOwners;
    owners.clear();
    ownerChoices.clear();
    if (sheet.ownerCount() <= 1)
        return;
    const auto offer = [this](const QString &text, int choice) {
        owners += text;
        ownerChoices.push_back(choice);
    };
    offer(everything, JPV_Filter::AllOwners);
    offer("<podle podílu na LV>", JPV_Filter::ValuedOwners);
    for (std::size_t number = 0; number < sheet.Vlastnici.size(); ++number)
        if (const KN_Vlastnik &owner = sheet.Vlastnici[number]; owner.owns())
            offer(owner.FormatText(KN_OsobaBase::AllIds, false), int(number));
}

void RelationCommands::listPeople(LV_Item &sheet)
{
    sheet.filter.CollectPersons(sheet);
    people.clear();
    if (!sheet.filter.people.empty())
        people += everything;
    for (const KN_OsobaBase &person : sheet.filter.people)
        people += person.FormatText(KN_OsobaBase::AllIds, false);
}

// ---- commands

RelationCommands::RelationCommands(CommandHandlers &commands, const PropertyKey &sheet, std::function<void()> shown)
    : commands(commands)
    , key(sheet)
    , shown(std::move(shown))
{
    addSection(ID_LV_B1, "B1", &JPV_Filter::showB1, b1, false);
    addSection(ID_LV_C, "C", &JPV_Filter::showC, c.count, true);
    addSection(ID_LV_D, "D", &JPV_Filter::showD, d.count, true);
    addSection(ID_LV_D1, "D1", &JPV_Filter::showD1, d1, false);
    addSection(ID_LV_E, "E", &JPV_Filter::showE, e, true);
    addCategories(ID_LV_C_FILTR, categoryNamesC, &JPV_Filter::categoryC, &JPV_Filter::showC, c);
    addCategories(ID_LV_D_FILTR, categoryNamesD, &JPV_Filter::categoryD, &JPV_Filter::showD, d);
    add(
        ID_LV_VLASTNIK, [this](JPV_Filter &filter, int line) { filter.owner = ownerChoices.at(std::size_t(line)); },
        [this](CommandState &state, const LV_Item &sheet) {
            state.enabled = !owners.isEmpty();
            state.whyNot = "LV nemá více vlastníků.";
            state.choices = owners;
            state.value = int(std::ranges::find(ownerChoices, sheet.filter.owner) - ownerChoices.begin());
        });
    add(
        ID_LV_PRO_OS, [](JPV_Filter &filter, int line) { filter.person = line; },
        [this](CommandState &state, const LV_Item &sheet) {
            state.enabled = !people.isEmpty();
            state.whyNot = "Při tomto výběru LV žádnou oprávněnou osobu neobsahuje.";
            state.choices = people;
            state.value = sheet.filter.person;
        });
    add(
        ID_LV_PREDMET, [](JPV_Filter &filter, int) { filter.subjectOnly = !filter.subjectOnly; },
        [](CommandState &state, const LV_Item &sheet) { state.checked = sheet.filter.subjectOnly; });
    add(
        ID_LV_MAPSHOW, [](JPV_Filter &filter, int) { filter.onMap = !filter.onMap; },
        [](CommandState &state, const LV_Item &sheet) { state.checked = sheet.filter.onMap; });
    addOthersOnMap(ID_LV_HIDE, "Skrýt zobrazení právních vztahů všech ostatních LV ?", false);
    addOthersOnMap(ID_LV_SHOW, "Zobrazit právní vztahy všech ostatních LV ?", true);
}

void RelationCommands::add(CommandId id, const Change &change, const Show &show)
{
    commands.onValue(
        id,
        [this, change](int value) {
            LV_Item *sheet = g_Posudek.sheets->find(key);
            if (!sheet)
                return;
            change(sheet->filter, value);
            listPeople(*sheet); // another owner has other people, among whom the filter finds the chosen one
            sheet->filter.Apply(*sheet);
            notices::send(Notice::ShowOnMap,
                          {.property = sheet->key(PropertyKind::SheetRights), .flags = CreateMap | RefreshMap});
            shown();
        },
        [this, show](CommandState &state) {
            const LV_Item *sheet = g_Posudek.sheets->find(key);
            state.enabled = sheet;
            if (sheet)
                show(state, *sheet);
        });
}

static constexpr char nothingThere[] = "Při tomto výběru LV nic takového neobsahuje.";

// Nothing can be chosen where the choice of the owner leaves nothing.
static bool hasAny(int all, int shown, const LV_Item &sheet)
{
    return (sheet.filter.owner == JPV_Filter::AllOwners ? all : shown) > 0;
}

void RelationCommands::addSection(CommandId id, const char *name, bool JPV_Filter::*isShown, const Count &count,
                                  bool byOwner)
{
    add(
        id, [isShown](JPV_Filter &filter, int) { filter.*isShown = !(filter.*isShown); },
        [name, isShown, &count, byOwner](CommandState &state, const LV_Item &sheet) {
            state.enabled = byOwner ? hasAny(count.all, count.shown, sheet) : count.all > 0;
            state.whyNot = nothingThere;
            state.checked = sheet.filter.*isShown;
            state.text = count.text(name);
        });
}

void RelationCommands::addCategories(CommandId id, std::span<const char *const> names, int JPV_Filter::*category,
                                     bool JPV_Filter::*isShown, const Part &part)
{
    add(
        id, [category](JPV_Filter &filter, int line) { filter.*category = line; },
        [names, category, isShown, &part](CommandState &state, const LV_Item &sheet) {
            const JPV_Filter &filter = sheet.filter;
            const bool choosesSome = filter.owner != JPV_Filter::AllOwners || filter.subjectOnly;
            state.enabled = filter.*isShown && hasAny(part.count.all, part.count.shown, sheet);
            state.whyNot =
                hasAny(part.count.all, part.count.shown, sheet) ? "Nejdříve tuto část LV zobrazte." : nothingThere;
            state.value = filter.*category;
            state.choices = {everything};
            for (std::size_t number = 1; number <= names.size(); ++number) {
                const Count &count = part.categories[number];
                const QString counts =
                    choosesSome ? QString("%1 / %2").arg(count.shown).arg(count.all) : QString::number(count.all);
                state.choices += QString("%1 (%2)").arg(names[number - 1], counts);
            }
        });
}

void RelationCommands::addOthersOnMap(CommandId id, const char *question, bool onMap)
{
    const auto showOthers = [this, question, onMap] {
        if (!user::confirm(question, "Zobrazení právních vztahů"))
            return;
        const LV_Item *own = g_Posudek.sheets->find(key);
        for (const auto &sheet : g_Posudek.sheets->items)
            if (sheet.get() != own)
                sheet->filter.onMap = onMap;
        notices::send(Notice::MapChanged);
    };
    commands.on(id, showOthers, enabledWhen([this] { return g_Posudek.sheets->find(key) != nullptr; }));
}
