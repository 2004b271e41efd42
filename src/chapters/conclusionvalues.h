// The figures that the conclusion states for the whole subject in one of its states.
#pragma once

#include <QString>

struct DKarta_Ceny;
struct PosudekMetodika;

struct ConclusionValues {
    QString priceName; // "Tržní hodnota"
    double price = 0;  // rounded

    // Unrounded; 0 where the method is switched off.
    double buildingsCost = 0, buildingsReproduction = 0, landCost = 0;
    double comparative = 0, income = 0;
};

// As they are listed below the price.
inline constexpr std::pair<const char *, double ConclusionValues::*> methodValues[] = {
    {"Věcná hodnota staveb", &ConclusionValues::buildingsCost},
    {"Reprodukční hodnota staveb", &ConclusionValues::buildingsReproduction},
    {"Věcná hodnota pozemků", &ConclusionValues::landCost},
    {"Porovnávací hodnota", &ConclusionValues::comparative},
    {"Výnosová hodnota", &ConclusionValues::income},
};

// The totals are the sum of that state's cards, which holds their shares already.
ConclusionValues conclusionValues(const DKarta_Ceny &totals, const PosudekMetodika &metodika, bool future);
