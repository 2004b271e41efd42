#include "datacard/areas/countabletypes.h"

#include <algorithm>

namespace {

constexpr IdText line = {separatorId, ""};

constexpr IdText mainRooms[] = {
    {1, "obývací pokoj"},
    {2, "pokoj"},
    {3, "dětský pokoj"},
    {4, "ložnice"},
    {5, "kuchyně"},
    {6, "kuchyně s jídel. koutem"},
    {7, "jídelna"},
    {8, "obývací pokoj s kuchyňským koutem"},
    line,
    {9, "koupelna"},
    {10, "koupelna s WC"},
    {11, "WC"},
    line,
    {12, "chodba"},
    {13, "zádveří"},
    {14, "předsíň"},
    {15, "hala"},
    line,
    {16, "šatna"},
    {17, "spíž"},
    {18, "úklidová místnost"},
    {19, "prádelna"},
    {20, "sušárna"},
};
constexpr IdText ancillaryRooms[] = {
    {1, "komora"}, {2, "sklep"}, {3, "technická místnost"}, {4, "kotelna"},     {5, "sklad"},
    {6, "hobby"},  {7, "sauna"}, {8, "vest. bazén"},        {9, "fit centrum"},
};
constexpr IdText galleries[] = {{1, "galerie"}};
constexpr IdText separateStairs[] = {{1, "schodiště samostatné"}};
constexpr IdText openStairs[] = {{1, "schodiště otevřené v místnosti"}};
constexpr IdText balconies[] = {{1, "balkon"}, {2, "lodžie zasklená"}, {3, "lodžie nezasklená"}};
constexpr IdText terraces[] = {{1, "terasa (pochozí střecha)"}};
constexpr IdText winterGardens[] = {{1, "zimní zahrada"}};
constexpr IdText passages[] = {{1, "průjezd budovou"}};

using T = CountableType;
constexpr CountableType allTypes[] = {
    {1, 1.0, "obytné/hlavní", "obytná/hlavní místnost", 0, mainRooms},
    {2, 1.0, "zkosené", "se zkoseným stropem", T::SlopedCeiling, mainRooms},
    {10, 0.5, "galerie", "galerie o výšce min. 1,7 m", 0, galleries},
    {20, 1.0, "schodiště samostatné", "schodiště samostatné vnitřní", T::GroundFloorOnly, separateStairs},
    {21, 0.0, "schodiště otevřené", "schodiště otevřené v místnosti", 0, openStairs},
    {T::StorageInside, 1.0, "zázemí (uvnitř)", "komory, sklepy, tech. místnosti (uvnitř)", 0, ancillaryRooms},
    {T::StorageOutside, 0.5, "zázemí (mimo)", "komory, sklepy, tech. místnosti (mimo)", 0, ancillaryRooms},
    {T::Balcony, 0.5, "balkony", "balkony, lodžie", T::BalconyLike, balconies},
    {T::Terrace, 0.5, "terasy", "terasa", T::BalconyLike, terraces},
    {50, 1.0, "zimní zahrada", "zimní zahrada", 0, winterGardens},
    {60, 0.0, "průjezdy", "průjezdy budovou", 0, passages},
    {90, 0.0, "ostatní neupravené", "místnosti stavebně neupravené", 0, {}},
};
constexpr std::size_t typesOfUnits = 10;

// A menu item's id is the type's code times this, plus the room's number.
constexpr qint64 idsPerType = 1000;

} // namespace

std::span<const CountableType> countableTypesOfBuildings()
{
    return allTypes;
}

std::span<const CountableType> countableTypesOfUnits()
{
    return std::span(allTypes).first(typesOfUnits);
}

MenuList countableTypeMenu(std::span<const CountableType> types)
{
    MenuList menu;
    for (const CountableType &type : types) {
        const qint64 typeId = type.code * idsPerType;
        MenuList rooms;
        for (const IdText &room : type.rooms)
            rooms.push_back(room.id == separatorId ? MenuEntry::line() : MenuEntry::item(typeId + room.id, room.text));
        menu.push_back(rooms.empty() ? MenuEntry::item(typeId, type.menuText)
                                     : MenuEntry::submenu(type.menuText, rooms));
    }
    return menu;
}

std::optional<CountableChoice> chosenCountableType(std::span<const CountableType> types, qint64 id)
{
    const auto type = std::ranges::find(types, id / idsPerType, &CountableType::code);
    if (type == types.end())
        return {};
    const int number = int(id % idsPerType);
    const QString room = codeText(type->rooms, number);
    if (number != 0 && room.isEmpty() && !type->rooms.empty())
        return {};
    return CountableChoice{&*type, room};
}
