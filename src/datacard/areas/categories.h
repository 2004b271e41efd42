// The categories by which areas, leases, parts of parcels and comparables are priced, and the menus that offer them.
//
//     if (const auto id = ChoiceMenu().add(buildingCategoryMenu(use)).choose(button))
//         if (const auto kategorie = chosenCategory(*id))
//             row.setCategory(*kategorie);
#pragma once

#include "foundation/menulist.h"
#include "foundation/text.h"

#include <optional>

// The codes that have a meaning of their own. Those from 1 to 98 are the cadastre's kinds of land.
namespace category {
enum Code : quint32 {
    None = 0,
    SimplifiedRegister = 99,

    Residential = 100,
    NonResidential = 110,
    Storage = 120,
    Production = 130,
    Catering = 140,
    GuestHouse = 141,
    Hostel = 142,
    Hotel = 143,
    ParkingArea = 180,
    ParkingPlace = 190,

    ResidentialPlot = 200,
    CommercialPlot = 201,
    FrontGarden = 210,
    OutdoorStorage = 220,
    OutdoorProduction = 230,
    OutdoorParkingArea = 280,
    OutdoorParkingPlace = 290,
};
} // namespace category

// What a category's price is for.
enum class AreaUnit : quint8 { SquareMetres, Pieces };

// Where a unit price comes from. One whose lock is open is the appraiser's own.
enum class PriceOrigin : quint32 {
    Entered,
    Analysis,
    LostAnalysis, // which has no price for the category any more: the last one holds until the appraiser decides
};
// Compares a price with that of the analysis, if it has one. True when it has just lost it: only the card remembers that.
bool noteOrigin(PriceOrigin &origin, bool isLocked, double price, std::optional<double> ofAnalysis);

struct Kategorie {
    quint32 code = 0;
    quint32 subcode = 0;
    AreaUnit unit = AreaUnit::SquareMetres;
    Text<70> text;
};

// None for a code that is neither built in nor that of a kind of land.
std::optional<Kategorie> GetKategorie(quint32 code);
// Empty for an unknown code.
QString GetKategorieText(quint32 code);

// The categories that are usual in a building of that use, and the others in a submenu. An item's id is its code.
MenuList buildingCategoryMenu(quint32 ZPVYBU_KOD);
// The same for a unit.
MenuList unitCategoryMenu(quint32 ZPVYJE_KOD);
// The categories of land: on demand after the one that a parcel has, and before the cadastre's kinds of land.
MenuList landCategoryMenu(const std::optional<Kategorie> &current = {}, bool withLandKinds = false);
// The category that an item of these menus stands for.
std::optional<Kategorie> chosenCategory(qint64 id, const std::optional<Kategorie> &current = {});
