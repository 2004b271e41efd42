// What a valuation does to all its cards, and what it gathers from them. Cards that change are marked, and nothing is
// written. Windows that change a setting send its notice instead, see cardwiring.h.
#pragma once

#include "datacard/areas/categorylist.h"
#include "datacard/card.h"
#include "datacard/store/cardlists.h"

// ---- settings

// Notes on each card whether its property is valued.
void UpdateUsedFlags(CardLists &cards, const PosudekLV &list);
// All of the following four.
void SyncAllWithOceneni(CardLists &cards, const CardBasis &basis);
void SetMetodikaCenaAll(CardLists &cards, const MetodikaCena &current, const MetodikaCena &future);
void SetValuationDateAll(CardLists &cards, const DateDMY &date, double rateOfEUR);
void SetKNamesAll(CardLists &cards, const Text<30> &K1, const Text<30> &K2, const Text<30> &K3);
// The valued shares in one territory, or in all for 0.
void UpdateShares(CardLists &cards, const CardBasis &basis, quint32 KU);

// The buildings that have unit prices of the cost method, in both states.
std::vector<DKartaStavba *> pricedBuildings(const CardLists &cards);

// Gives the cards the central rate and expenses where the methodology has them, and works out all values.
void RecalculateAll(CardLists &cards, const CardBasis &basis);

// Whether RecalculateAll() would give a card another rate, or a building another part of the central expenses.
bool lacksCentralSettings(const CardLists &cards, const VynosNaklady &central);
// The area or the gross income of all buildings among which the central amounts are divided.
double centralKeyTotal(const CardLists &cards, const VynosNaklady &central);
// The central expenses that lower no value: no building is there to take them, or none has what they are divided by.
std::vector<DKarta_VynosVydaje> unborneExpenses(const CardLists &cards, const VynosNaklady &central);
// What the central expenses would take from each building that has others of its own.
std::vector<std::vector<DKarta_VynosVydaje>> replacedExpenses(const CardLists &cards, const VynosNaklady &central);

// ---- gathering

// The contracts of a card's leases and then of all current cards, each once.
std::vector<DKarta_VynosNajemce> CollectTenants(const CardLists &cards, const DKartaBase &first);

// The categories that the cards of valued properties need prices for.
struct CardCategories {
    KategorieList comparedRooms; // of buildings and units
    KategorieList comparedLand;
    KategorieList unleasedRooms;
    KategorieList unleasedLand;
};
CardCategories BuildKategorie(const CardLists &cards);
