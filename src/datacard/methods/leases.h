// Leased areas: the rent that a contract agrees, in crowns and raised by the inflation since it was last adjusted.
#pragma once

#include "datacard/areas/arearow.h"
#include "foundation/codetable.h"

// A tenant and his contract.
struct DKarta_VynosNajemce {
    enum Currency : quint32 { CZK, EUR };
    enum Indexation : quint32 { NotIndexed, ByCSU, ByEurostat };

    static constexpr const char *element = "VynosNajemce";
    static std::span<const Field> fields();

    Text<100> najemce;
    DateDMY smlouva_od;
    DateDMY smlouva_do;
    DateDMY uprava_najmu; // the last adjustment of the rent
    bool do_urcita = false;
    Currency mena_kod = CZK;
    Indexation indexace = NotIndexed;
    Text<4> mena;
    double index = 0; // the factor of the last calculation

    // The tenant with his dates and terms, as a menu offers him.
    QString FormatText() const;
};

inline constexpr IdText leaseCurrencies[] = {{DKarta_VynosNajemce::CZK, "Kč"}, {DKarta_VynosNajemce::EUR, "EUR"}};
inline constexpr IdText indexationSources[] = {{DKarta_VynosNajemce::NotIndexed, ""},
                                               {DKarta_VynosNajemce::ByCSU, "ČSÚ"},
                                               {DKarta_VynosNajemce::ByEurostat, "Eurostat"}};

struct DKarta_VynosPronajate : AreaRow, DKarta_VynosNajemce {
    static constexpr const char *element = "VynosPronajate";
    static std::span<const Field> fields();

    bool najem_zadane = false; // the monthly rent is entered, not that of a square metre
    quint32 ob_mena_kod = 0;   // only kept
    double najem_m2_mesic = 0;
    double najem_mesic = 0;
    double ob_najem_m2_mesic = 0; // a usual rent in crowns, which counts in place of the agreed one
    double najem_rok = 0;
    Text<1000> komentar;

    // A rent for the whole needs no area: a mast on the roof has none. That of a unit brings nothing without one.
    bool needsSize() const { return !najem_zadane || najem_mesic == 0 || ob_najem_m2_mesic != 0; }
    bool counts() const { return vymera != 0 || ks != 0 || !needsSize(); }
    // Returns the yearly rent in the year of the valuation; works out the index and the rent that isn't entered.
    double CalculateNajem(int year, double rateOfEUR);
};

// How consumer prices rose in a year, in per cent.
struct InflationRate {
    int year;
    double csu;
    double eurostat;
};
// From the first year to the last one that is known.
std::span<const InflationRate> inflationRates();

// By how many per cent the contract's source raises its rent in a year.
struct RentRise {
    int year;
    double perCent;
};
// The rises of which a contract's index is made in the year of the valuation.
std::vector<RentRise> rentRises(const DKarta_VynosNajemce &contract, int year);
// The first year before that of the valuation for which the contract's index lacks a rate; 0 when it has them all.
int missingRateYear(const DKarta_VynosNajemce &contract, int year);
