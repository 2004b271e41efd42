// What a card offers to the rows of its areas and rents, and how a row of areas begins.
#pragma once

#include "datacard/card.h"

// The storeys that rows may lie on. Land has none, and needs none.
struct CardStoreys {
    std::vector<ComboPodlaziItem> choices;
    bool areMissing = false; // the appraiser has yet to tell how many there are
    quint32 usual = 0;       // for a new row; 0 where it could be any
};
CardStoreys storeysOf(const DKartaBase &card);

// A parcel's kind and use of land in the cadastre; other cards have none.
std::optional<Kategorie> ownCategoryOf(const DKartaBase &card);
// The categories for a building's or a unit's use, or those of land after the parcel's own.
MenuList categoryMenuOf(const DKartaBase &card);
// None for land.
std::span<const CountableType> countableTypesOf(const DKartaBase &card);
// Only dwellings may be valued by their countable areas.
bool permitsCountableAreas(const DKartaBase &card);

// Appends a row. Without a storey it lies where the last one does, and it has that one's category unless countable
// areas make it residential.
void addAreaRow(DKarta_Vymery &areas, quint32 storey);
// Whether the row is valued by its countable area.
bool isCountable(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas);
// Whether the part of it that is lower than 1.3 m is asked for.
bool hasLowPart(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas);
// What keeps a countable row from counting until the appraiser mends it.
enum class CountingGap {
    None,
    NoType,          // the row had another category before
    NoStorey,        // stairs count on the ground floor alone
    LowPartTooLarge, // larger than the room
};
CountingGap countingGap(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas);
// Clears what rows have kept from a former category or type. True when there was any.
bool dropUnusedEntries(DKarta_Vymery &areas);
bool dropUnusedEntries(DKarta_Vynosova &income);
// The names that are usual for rooms of a category.
QStringList roomNames(quint32 kategorie);
