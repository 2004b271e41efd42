// The two tables of land prices: that of farmland by kind and protection class, and the cost prices by kind. Cards get
// them in cardfilling.h.
#pragma once

#include "analysis/land/landsummary.h"
#include "valuation/prices.h"

class CardLists;
class PosudekData;

// A row of the farmland's table with what it comes to.
struct FarmlandPrice : ZPCena {
    double analysisPrice = 0; // what the market analysis gives for the kind of land
    double cena_m2 = 0;

    double cena() const { return vymera * cena_m2; }
};

// The rows of the table's present grouping. Those of the whole valuation are never filtered.
std::vector<FarmlandPrice> listFarmlandPrices(const PosudekData &valuation, const LandFilter &filter = {});
// The same rows with the areas that cards price by them; the others are left out.
std::vector<FarmlandPrice> usedFarmlandPrices(const PosudekData &valuation, const CardLists &cards);
// Gives the coefficient to the table's row for the same land.
void setCoefficient(ZemedelskePozemkyCeny &prices, const ZPCena &row);
// The price of a square metre of one of the parcel's soil qualities; 0 where the table has none.
double soilPrice(const PosudekData &valuation, const ValuedParcel &parcel, const KN_Bpej &soil);

// None for a kind of land that has none, which 0 takes away.
std::optional<double> costPrice(const ZemedelskePozemkyCeny &prices, quint32 druh);
void setCostPrice(ZemedelskePozemkyCeny &prices, quint32 druh, double cena_m2);
