#include "datacard/areas/categories.h"

#include "cadastre/codelists.h"

#include <algorithm>

namespace {

using namespace category;

struct BuiltIn {
    Code code;
    const char *text;
    AreaUnit unit = AreaUnit::SquareMetres;
};

constexpr BuiltIn builtIn[] = {
    {None, ""},
    {SimplifiedRegister, "zjednodušená evidence"},
    {Residential, "bytové"},
    {NonResidential, "nebytové"},
    {Storage, "skladovací"},
    {Production, "výrobní"},
    {Catering, "provozní - hromadné stravování"},
    {GuestHouse, "provozní - penzion"},
    {Hostel, "provozní - ubytovna"},
    {Hotel, "provozní - hotel"},
    {ParkingArea, "parkovací plochy"},
    {ParkingPlace, "parkovací stání", AreaUnit::Pieces},
    {ResidentialPlot, "pozemek pro výstavbu-bydlení"},
    {CommercialPlot, "pozemek pro výstavbu-komerční"},
    {FrontGarden, "předzahrádka"},
    {OutdoorStorage, "venkovní skladování"},
    {OutdoorProduction, "venkovní výrobní plochy"},
    {OutdoorParkingArea, "parkovací plochy"},
    {OutdoorParkingPlace, "parkovací stání", AreaUnit::Pieces},
};

constexpr qint64 currentCategoryId = 10000;

// Codes in groups, with a line between two groups.
using Groups = std::vector<std::vector<quint32>>;

struct Layout {
    std::vector<quint32> uses;
    Groups usual, unusual;
};

MenuList itemsOf(const Groups &groups)
{
    MenuList menu;
    for (const auto &group : groups) {
        if (&group != &groups.front())
            menu.push_back(MenuEntry::line());
        for (const quint32 code : group)
            if (const auto kategorie = GetKategorie(code))
                menu.push_back(
                    MenuEntry::item(code, *kategorie->text + (kategorie->unit == AreaUnit::Pieces ? "  (ks)" : "")));
    }
    return menu;
}

// The first layout also serves the uses that none names.
MenuList menuOfUse(const std::vector<Layout> &layouts, quint32 use)
{
    const auto found =
        std::ranges::find_if(layouts, [use](const Layout &layout) { return std::ranges::count(layout.uses, use) > 0; });
    const Layout &layout = found != layouts.end() ? *found : layouts.front();
    MenuList menu = itemsOf(layout.usual);
    if (!layout.unusual.empty()) {
        menu.push_back(MenuEntry::line());
        menu.push_back(MenuEntry::submenu("Ostatní (neobvyklé)", itemsOf(layout.unusual)));
    }
    return menu;
}

const std::vector<quint32> rooms = {Residential, NonResidential};
const std::vector<quint32> halls = {Storage, Production};
const std::vector<quint32> services = {Catering, GuestHouse, Hostel, Hotel};
const std::vector<quint32> parking = {ParkingArea, ParkingPlace};

} // namespace

std::optional<Kategorie> GetKategorie(quint32 code)
{
    if (code > None && code < SimplifiedRegister)
        return Kategorie{.code = code, .text = DRUPOZ_Table.name(code)};
    for (const BuiltIn &row : builtIn)
        if (row.code == code)
            return Kategorie{.code = code, .unit = row.unit, .text = row.text};
    return {};
}

QString GetKategorieText(quint32 code)
{
    return GetKategorie(code).value_or(Kategorie()).text;
}

MenuList buildingCategoryMenu(quint32 ZPVYBU_KOD)
{
    static const std::vector<Layout> layouts = {
        {{0, 5}, {rooms, halls, services, parking}, {}},
        {{1, 2, 16, 19, 20}, {rooms, halls, parking}, {services}},
        {{3, 6}, {rooms, halls, {Catering, Hostel}, parking}, {{GuestHouse, Hotel}}},
        {{4, 12, 13}, {{NonResidential}, halls, parking}, {{Residential}, services}},
        {{7, 8, 9, 14, 15, 17, 30}, {rooms, parking}, {halls, services}},
        {{10}, {rooms, {Storage}, parking}, {{Production}, services}},
        {{11}, {rooms, services, parking}, {halls}},
        {{18}, {{}, parking}, {rooms, halls, services}},
        {{21}, {{NonResidential}, {Storage}}, {{Production}, services}},
        {{22, 23, 24, 25, 26, 27, 29}, {{NonResidential}}, {halls}},
        {{28}, {{NonResidential}, parking}, {halls}},
    };
    return menuOfUse(layouts, ZPVYBU_KOD);
}

MenuList unitCategoryMenu(quint32 ZPVYJE_KOD)
{
    static const std::vector<Layout> layouts = {
        {{0}, {rooms, halls, services, parking}, {}},
        {{1, 2, 6, 7}, {rooms}, {halls, services}},
        {{3}, {{NonResidential}, parking}, {halls}},
        {{4}, {{NonResidential}}, {halls}},
        {{5, 8}, {{NonResidential}, parking}, {{Residential}, halls, services}},
        {{9}, {rooms, parking}, {halls, services}},
    };
    return menuOfUse(layouts, ZPVYJE_KOD);
}

MenuList landCategoryMenu(const std::optional<Kategorie> &current, bool withLandKinds)
{
    MenuList menu = itemsOf({{ResidentialPlot, CommercialPlot},
                             {FrontGarden},
                             {OutdoorStorage, OutdoorProduction},
                             {OutdoorParkingArea, OutdoorParkingPlace}});
    if (current)
        menu.insert(menu.begin(), {MenuEntry::item(currentCategoryId, current->text), MenuEntry::line()});
    if (withLandKinds) {
        menu.push_back(MenuEntry::line());
        menu.push_back(MenuEntry::heading("**** Druh pozemku: ****"));
        for (const CodeRow &kind : DRUPOZ_Table.rows())
            if (kind.isValid())
                menu.push_back(MenuEntry::item(kind.code, kind.name));
    }
    return menu;
}

std::optional<Kategorie> chosenCategory(qint64 id, const std::optional<Kategorie> &current)
{
    return id == currentCategoryId ? current : GetKategorie(quint32(id));
}

bool noteOrigin(PriceOrigin &origin, bool isLocked, double price, std::optional<double> ofAnalysis)
{
    if (!isLocked)
        origin = PriceOrigin::Entered;
    else if (ofAnalysis == price)
        origin = PriceOrigin::Analysis;
    if (ofAnalysis || origin != PriceOrigin::Analysis)
        return false;
    origin = PriceOrigin::LostAnalysis;
    return true;
}
