// The income method: the yearly rents of leased and unleased areas, less losses and expenses, capitalised.
#pragma once

#include "datacard/areas/areas.h"
#include "datacard/methods/leases.h"
#include "valuation/methodology.h"

// An area that would bring the usual rent of its category.
struct DKarta_VynosNepronajate : AreaRow {
    static constexpr const char *element = "VynosNepronajate";
    static std::span<const Field> fields();

    quint32 ob_mena_kod = 0; // only kept
    Text<50> nazev;
    double K1 = 1, K2 = 1, K3 = 1;
    double ob_najem_m2_mesic = 0; // with the coefficients
    double najem_rok = 0;
};

// What the rooms and areas of one category measured when the unleased rows were made from them, in square metres or
// pieces.
struct TakenOverArea {
    static constexpr const char *element = "PrevzataVymera";
    static std::span<const Field> fields();

    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    double quantity = 0;
};

// The areas and incomes of one category.
struct DKarta_VynosSumK_Item {
    struct Figures {
        double vymera = 0;
        quint32 ks = 0;
        double prijem = 0; // a year

        Figures &operator+=(const Figures &other);
    };

    bool isTotal = false;
    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    Text<70> text;
    Figures comparative; // what the list of rooms and areas has; without income
    Figures leased, unleased;
};

// The names by which the recapitulation sums expenses. Those with any other name count as investments.
namespace expense {
constexpr QStringView maintenance = u"běžná údržba a opravy";
constexpr QStringView administration = u"správa";
constexpr QStringView insurance = u"pojištění";
constexpr QStringView propertyTax = u"daň z nemovitosti";
constexpr QStringView investments = u"investice (ve smyslu obnovovacích investic)";
} // namespace expense

struct DKarta_Vynosova {
    static constexpr const char *element = "VynosovaMetoda";
    static std::span<const Field> fields();

    bool K1 = false, K2 = false, K3 = false; // of the unleased rows
    bool Ceny_Lock = true;                   // the usual rents follow the rent analysis
    std::vector<DKarta_VynosPronajate> Pronajate;
    std::vector<DKarta_VynosNepronajate> Nepronajate;
    std::vector<TakenOverArea> takenOver; // empty for unleased rows that were typed
    std::vector<DKarta_VynosVydaje> Vydaje;
    std::vector<DKarta_Vymera_Cena> Ceny; // usual rents for a month
    double ztraty_neobsazenost_proc = 0;
    double ztraty_slevy_proc = 0;
    double kapitalizace = 0; // per cent
    Text<2000> komentar;

    // ---- results
    std::vector<DKarta_VynosSumK_Item> SumK; // the total first; no file holds it
    double pronajate_m2 = 0, nepronajate_m2 = 0;
    double pronajate_prijem = 0, nepronajate_prijem = 0;
    double prijem_celkem = 0;
    double ztraty_neobsazenost = 0;
    double ztraty_slevy = 0;
    double prijem_hruby = 0;
    double vydaje = 0;
    double prijem_cisty = 0;
    double vynosova_hodnota = 0;

    // The yearly rents of all leased rows.
    void CalculatePronajate(int year, double rateOfEUR);
    // Returns the yearly rent of an unleased row.
    double CalculateNepronajate(DKarta_VynosNepronajate &row, const AnalyzaVyhodnoceni &rents);
    // Returns the income value from the rows as they stand. Parcels have no sums of rooms and areas.
    double Calculate(std::span<const DKarta_Vymera_Sum> categorySums, double reproductionValue);
    // What the net income is worth at a rate of capitalisation, which isn't 0.
    double valueAt(double rate) const;
    // Makes the table of categories.
    void BuildSumK(std::span<const DKarta_Vymera_Sum> categorySums);

    // The usual rent of a category, or null.
    DKarta_Vymera_Cena *GetJCena(quint32 kategorie, quint32 podkategorie, const AnalyzaVyhodnoceni &rents);
    // Leaves one usual rent for each category of the unleased rows; true when one was added or removed. Those that go
    // are put among the former ones, from where a category that returns has its rent again.
    bool SyncCeny(const AnalyzaVyhodnoceni &rents, std::vector<DKarta_Vymera_Cena> &former);

    // One list or both, by storey and category; true when an order changed.
    bool sortLeased();
    bool sortUnleased();
    bool sortRows();
};
