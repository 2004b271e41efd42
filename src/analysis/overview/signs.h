// What the overview tells by signs: icons in its window, words in tips and in the workbook.
#pragma once

#include <QString>

#include <vector>

enum class OverviewSign : quint8 {
    None, // keeps a place free

    // what a property is
    Land,
    OldRegister,
    Building,
    StandingBuilding, // on a parcel of which it is no part
    BuildingOfRight,
    UnrecordedBuilding, // that only its card knows
    Unit,
    BuildingRight,

    // how the territorial register agrees with it
    OnMap,
    NotOnMap,
    Differs,
    PointOnly,

    // what burdens it
    Seal,
    BankPledge,
    OtherPledge,
    Execution,
    OtherRestriction,
    RightsUnknown,

    // flood zones
    FloodUnknown,
    NoFlood,
    FloodQ100,
    FloodQ20,
    FloodQ5,

    // beside a figure
    Share,
    Average,
    NotPriceForming,
};

// A sign, and the part of the property that it speaks of where there are two.
struct OverviewMark {
    enum Part : quint8 { Whole, OfLand, OfBuilding };

    OverviewSign sign = OverviewSign::None;
    Part part = Whole;

    bool operator==(const OverviewMark &) const = default;
};
using OverviewMarks = std::vector<OverviewMark>;

// "zástavní právo banky"
QString wordsOf(OverviewSign sign);
// "pozemek: Q100, stavba: bez rizika", or "Q100" when it holds for both
QString wordsOf(const OverviewMarks &marks);
