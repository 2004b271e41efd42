// The figures that the conclusion states for the whole subject in one of its states.
#pragma once

#include <QString>

struct PosudekMetodika;
struct SubjectSums;

struct ConclusionValues {
    QString priceName; // "Tržní hodnota"
    double price = 0;  // rounded
    QString remark;    // what it leaves out, unlike the values of the methods
    QString omission;  // how many properties have no value yet; empty when all have one
    QString advice;    // for the appraiser alone: where some of them can get it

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

// The sums are those of that state's cards, which hold their shares already.
ConclusionValues conclusionValues(const SubjectSums &sums, const PosudekMetodika &metodika, bool future);
