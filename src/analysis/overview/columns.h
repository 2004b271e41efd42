// The columns that the overview has in its window and in its workbook.
#pragma once

#include "analysis/overview/values.h"

#include <algorithm>

// Columns that share a heading, and are shown or hidden together.
enum class ValueGroup : quint8 { Prices, BuildingCost, LandCost, Comparative, Income, Count };

struct ValueColumn {
    enum Kind : quint8 {
        Amount,    // crowns, areas and volumes: what can be added up
        UnitPrice, // crowns
        PerCent,
    };

    ValueGroup group;
    const char *title;
    OverviewFigure OverviewValues::*figure;
    Kind kind = Amount;
    int decimals = 0;
};

inline constexpr ValueColumn valueColumns[] = {
    {ValueGroup::Prices, "Tržní/Obvyklá", &OverviewValues::market},
    {ValueGroup::Prices, "Nákladová", &OverviewValues::cost},
    {ValueGroup::Prices, "Porovnávací", &OverviewValues::comparative},
    {ValueGroup::Prices, "Výnosová", &OverviewValues::income},

    {ValueGroup::BuildingCost, "Věcná hod.", &OverviewValues::buildingCost},
    {ValueGroup::BuildingCost, "Reprod. hod.", &OverviewValues::reproduction},
    {ValueGroup::BuildingCost, "Zast.plocha", &OverviewValues::builtUpArea},
    {ValueGroup::BuildingCost, "Ob.prostor", &OverviewValues::enclosedSpace},
    {ValueGroup::BuildingCost, "Cena / m3", &OverviewValues::pricePerM3, ValueColumn::UnitPrice},
    {ValueGroup::BuildingCost, "Plocha", &OverviewValues::costArea},
    {ValueGroup::BuildingCost, "Cena / m2", &OverviewValues::pricePerM2, ValueColumn::UnitPrice},
    {ValueGroup::BuildingCost, "Opotř.", &OverviewValues::wear, ValueColumn::PerCent},

    {ValueGroup::LandCost, "Hodnota", &OverviewValues::landCost},
    {ValueGroup::LandCost, "Směr. cena", &OverviewValues::landPrice, ValueColumn::UnitPrice, 2},

    {ValueGroup::Comparative, "Por. hodnota", &OverviewValues::comparative},
    {ValueGroup::Comparative, "Plocha", &OverviewValues::comparativeArea},
    {ValueGroup::Comparative, "Jedn. cena", &OverviewValues::comparativePrice, ValueColumn::UnitPrice, 2},

    {ValueGroup::Income, "Výn. hodnota", &OverviewValues::income},
    {ValueGroup::Income, "Plocha", &OverviewValues::incomeArea},
    {ValueGroup::Income, "Hrubý výnos", &OverviewValues::grossIncome},
    {ValueGroup::Income, "Obsazen.", &OverviewValues::occupancy, ValueColumn::PerCent},
    {ValueGroup::Income, "Náklady", &OverviewValues::expenses},
    {ValueGroup::Income, "Kapitaliz.", &OverviewValues::capitalisation, ValueColumn::PerCent, 2},
};

// The columns of the facts come first, then the above for the current state, and once more for the future one.
namespace OverviewColumn {
enum {
    Region,
    District,
    Municipality,
    Territory,
    Sheet,
    Type,
    Name,
    Area,
    Kind,
    Use,
    Map,
    Restrictions,
    Protections,
    SoilClass,
    Flood,
    FirstValue
};
}
inline constexpr int valueColumnCount = int(std::size(valueColumns));

constexpr int firstValueColumn(bool future)
{
    return OverviewColumn::FirstValue + (future ? valueColumnCount : 0);
}

constexpr int firstColumnOf(ValueGroup group, bool future)
{
    return firstValueColumn(future) + int(std::ranges::find(valueColumns, group, &ValueColumn::group) - valueColumns);
}
