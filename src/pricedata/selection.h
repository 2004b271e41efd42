// Which price data the user wants: territories and years. It lasts for the program's run and is never saved.
#pragma once

#include "pricedata/coverage.h"

#include <QList>

// Kilometres around the subject that the user can choose from.
constexpr int priceSearchDistances[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 20};

struct PriceDataSelection {
    // Which municipalities and territories the tree lists.
    enum Display { WithData, OnlySelected, All };

    bool showsDistrictsWithoutData = false;
    Display display = WithData;
    int distance = 2; // km
    std::set<quint32> districts;
    std::set<quint32> municipalities; // listed also when they have no data
    QList<quint32> territories;
    PriceYears years;
    bool yearsInitialised = false;

    // Makes the districts and municipalities those of the territories.
    void DeriveDistrictsAndMunicipalities();
    // Forgets the places; years and distance stay.
    void clearPlaces();
};

extern PriceDataSelection g_PriceDataSelection;

// One row of the list of districts. Only one with records can be ticked by hand.
struct ListedDistrict {
    const DistrictRow *district;
    quint32 records;
    bool isSelected;
};
// Those with records, the selected ones, and all others when the selection asks for them.
std::vector<ListedDistrict> listedDistricts(const PriceDataSelection &selection);
