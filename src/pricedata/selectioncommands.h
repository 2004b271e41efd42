// What the buttons around the tree of territories do. Each asks the user what has to be asked and leaves the tree
// filled; the list of districts and the choice of display may have changed with it.
#pragma once

#include "cadastre/territory/ruianmanager.h"
#include "pricedata/territorytree.h"

// ---- adding what the user has found by name. False when nothing was added.
bool OnAddMunicipality(TerritoryTree &tree, quint32 municipality);
bool OnAddTerritory(TerritoryTree &tree, quint32 KU);
bool OnAddTerritoryAndNeighbours(TerritoryTree &tree, quint32 KU, const CUZK_RUIAN_Manager &ruian = g_RuianManager);

// ---- replacing the selection by the surroundings of the subject, with or without data
// Where one ownership sheet of the valuation lies.
struct SheetPlace {
    quint32 KU;
    geo::Box box;
};
void OnAddValuationTerritories(TerritoryTree &tree, std::span<const SheetPlace> sheets);
void OnAddValuationTerritoriesAndNeighbours(TerritoryTree &tree, std::span<const SheetPlace> sheets,
                                            const CUZK_RUIAN_Manager &ruian = g_RuianManager);
// Within the selection's distance, measured as a square.
void OnAddTerritoriesWithinDistance(TerritoryTree &tree, std::span<const SheetPlace> sheets,
                                    const CUZK_RUIAN_Manager &ruian = g_RuianManager);

void OnClearSelection(TerritoryTree &tree);

// What has to be ordered so that the cache covers the selection. Empty when nothing is missing or the user says no.
std::vector<PriceMonths> OnOrderMissing(const TerritoryTree &tree);
