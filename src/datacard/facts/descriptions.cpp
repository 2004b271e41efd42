#include "datacard/facts/descriptions.h"

#include "cadastre/registers/buildingattributes.h"

namespace {

using Element = DKarta_Provedeni_Konstrukce;

// ---- heating, by the codes that banks ask for

constexpr IdText gasBoilers[] = {{1, "Plynový kondenzační kotel (novější)"}, {2, "Plynový standardní kotel (starší)"}};
constexpr IdText electricHeaters[] = {
    {1, "Elektrokotel"}, {2, "Elektrické přímotopy"}, {3, "Elektrické podlahové vytápění"}};
constexpr IdText coalBoilers[] = {
    {1, "Kotel na černé uhlí (instalován před r. 2000)"},
    {2, "Kotel na černé uhlí (instalován po r. 2000)"},
    {3, "Kotel na hnědé uhlí (instalován před r. 2000)"},
    {4, "Kotel na hnědé uhlí (instalován po r. 2000)"},
};
constexpr IdText heatPumps[] = {
    {1, "Plynové tepelné čerpadlo"},
    {2, "Elektrické tepelné čerpadlo vzduch / voda"},
    {3, "Elektrické tepelné čerpadlo země / voda"},
    {4, "Elektrické tepelné čerpadlo vzduch / vzduch"},
};
constexpr IdText woodBoilers[] = {
    {1, "Kotel na dřevěné pelety"},
    {2, "Kotel na kusové dřevo (nedávno instalovaný)"},
    {3, "Kotel na dřevo (instalován před r. 2000)"},
    {4, "Kotel na dřevo (instalován po r. 2000)"},
};

// Where there are appliances, one of them must be chosen; its digit follows the code of the source.
struct HeatSource {
    const char *name;
    int central, local;
    CodeTable appliances;
};
constexpr HeatSource heatSources[] = {
    {"plyn", 2, 5, gasBoilers},
    {"elektřina", 3, 6, electricHeaters},
    {"tuhá paliva", 4, 7, coalBoilers},
    {"tepelné čerpadlo", 8, 12, heatPumps},
    {"biomasa", 9, 13, {}},
    {"solární energie", 10, 14, {}},
    {"dřevo", 11, 15, woodBoilers},
};

MenuList itemsOf(CodeTable table, int firstId = 0)
{
    MenuList items;
    for (const IdText &entry : table)
        items.push_back(MenuEntry::item(firstId + entry.id, entry.text));
    return items;
}

MenuEntry heatingSystem(const QString &system, int HeatSource::*code)
{
    MenuList sources;
    for (const HeatSource &source : heatSources) {
        const QString name = system + " - " + source.name;
        sources.push_back(source.appliances.empty()
                              ? MenuEntry::item(source.*code, name)
                              : MenuEntry::submenu(name, itemsOf(source.appliances, source.*code * 10)));
    }
    return MenuEntry::submenu(system, sources);
}

MenuList heatingMenu()
{
    return {
        MenuEntry::item(1, "dálkový (zdroj mimo budovu)"), heatingSystem("ústřední", &HeatSource::central),
        heatingSystem("lokální", &HeatSource::local),      MenuEntry::item(16, "geotermální zdroj vytápění"),
        MenuEntry::item(17, "rekuperace odpadního tepla"), MenuEntry::item(99, "bez vytápění"),
    };
}

// An appliance is named after its source, whose name tells the system already.
QString textOf(const MenuList &menu, int id, int depth = 0)
{
    for (const MenuEntry &entry : menu) {
        if (entry.kind == MenuEntry::Item && entry.id == id)
            return entry.text;
        if (const QString below = textOf(entry.entries, id, depth + 1); !below.isEmpty())
            return depth == 0 ? below : entry.text + " - " + below;
    }
    return {};
}

} // namespace

MenuList descriptionMenu(const Element &element)
{
    switch (element.DataType) {
    case Element::Listed: return itemsOf(elementDescriptions(element.ID));
    case Element::Walls: return itemsOf(DruhKonstrukceTable);
    case Element::Heating: return heatingMenu();
    default: return {};
    }
}

void setDescription(Element &element, int id)
{
    element.Popis = textOf(descriptionMenu(element), id);
    if (element.DataType != Element::Listed)
        element.PopisKod = quint32(id);
}

void appendDescription(Element &element, int id)
{
    const QString before = element.Popis;
    element.Popis = (before.isEmpty() ? before : before + ", ") + textOf(descriptionMenu(element), id);
}

// No blank stood before their brackets.
static QHash<QString, QString> formerHeatings()
{
    constexpr int endOfCodes = 200;
    QHash<QString, QString> texts;
    const MenuList menu = heatingMenu();
    for (int code = 1; code < endOfCodes; ++code)
        if (const QString text = textOf(menu, code); text.contains(" ("))
            texts.insert(text, QString(text).replace(" (", "("));
    return texts;
}

QString formerWording(const QString &text)
{
    static const QHash<QString, QString> heatings = formerHeatings();
    if (text == "ostatní vnitřní vybavení (výtahy, VZT, EPS apod.)")
        return "ost.vnitř.vybavení (výtahy, VZT,EPS a pod.)";
    return heatings.value(text, text);
}
