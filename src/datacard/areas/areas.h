// The rooms and areas of a building or a unit, and its value by the comparative method: each row's area times the
// unit price of its category, summed and corrected by some per cent.
#pragma once

#include "datacard/areas/arearow.h"
#include "datacard/areas/countabletypes.h"

struct AnalyzaVyhodnoceni;
struct DKarta_Vymery;

struct DKarta_Vymera_Item : AreaRow {
    static constexpr const char *element = "Vymera_Item";
    static std::span<const Field> fields();

    Text<50> nazev;
    Text<200> vymera_txt;    // as typed, perhaps a formula
    double vymera_pod13 = 0; // lower than 1.3 m
    double K1 = 1, K2 = 1, K3 = 1;
    double hodnota = 0;

    // The countable area of a residential row, see CountableType.
    quint32 z_typ_kod = 0;
    quint32 z_calc_flag = 0;
    Text<70> z_typ_txt;
    double z_koef = 1;
    double z_vymera = 0;
    bool z_redukce = false; // the 20 % rule has reduced it

    // Takes over a type's code, flags, text and coefficient.
    void setCountableType(const CountableType &type);
    // Stairs count on the ground floor alone.
    bool countsOnItsStorey() const;
    // Values one row of the list. True when the 20 % rule has a hand in it, now or until now: other rows change too.
    bool Calculate(DKarta_Vymery &areas, const AnalyzaVyhodnoceni &market);
};

// The sums of a category or of a storey.
struct DKarta_Vymera_Sum {
    bool isTotal = false;
    AreaUnit kategorie_jednotka = AreaUnit::SquareMetres;
    quint32 umisteni_ID = 0;
    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    Text<70> text;
    double vymera = 0;
    quint32 ks = 0;
    int rows = 0; // only in BuildStoreySums()
    double z_vymera = 0;
    double hodnota = 0; // storeys have none
};
using AreaSums = std::vector<DKarta_Vymera_Sum>;

struct DKarta_Vymery {
    static constexpr const char *element = "Vymery_Dispozice";
    static std::span<const Field> fields();

    Text<80> zdroj;
    bool zap_plochy = false; // residential rows are valued by their countable area, without K1 to K3
    bool K1 = false, K2 = false, K3 = false;
    bool Ceny_Lock = true; // the unit prices follow the market analysis
    std::vector<DKarta_Vymera_Item> Vymery;
    std::vector<DKarta_Vymera_Cena> Ceny;
    double korekce_proc = 0;
    Text<1000> komentar;
    double celkem_hodnota = 0; // only kept

    // ---- results
    AreaSums categorySums; // the total first; no file holds these two
    AreaSums storeySums;
    double PodlahovaPlocha = 0;
    double PlochaBytova = 0;
    double PlochaNebytova = 0; // without parking
    double PPHlavnichMistnosti = 0;
    double PPBalkon = 0, PPTerasa = 0, PPSklad = 0, PPGaraz = 0;
    bool GarazVObjektu = false;
    quint32 GarazPocetStani = 0;
    double ZapocitatelnaPlocha = 0;
    quint32 Stani_ks = 0;
    double Stani_m2 = 0;
    double korekce = 0;
    double PorovnavaciHodnota = 0;
    double PorovnavaciPlocha = 0;
    double PorovnavaciCena = 0;

    // The whole method: all rows, the sums and the value. True when the value changed.
    bool Calculate(const AnalyzaVyhodnoceni &market);

    // The unit price of a category, null for none. It is added when missing, which moves the others in memory.
    DKarta_Vymera_Cena *GetJCena(quint32 kategorie, quint32 podkategorie, const AnalyzaVyhodnoceni &market);
    // Makes both tables of sums and the floor areas from the rows as they stand.
    void RebuildSums();
    // Corrects the total; true when the comparative value changed.
    bool CalculateHodnota();

    // For reports, the storeys after their total; of all categories or of one. True when it tells more than the rows.
    bool BuildStoreySums(AreaSums &table, quint32 kategorie = 0) const;
    // For reports, the categories without a total.
    AreaSums BuildCategorySums() const;

    // By storey, category and name; true when the order changed.
    bool sortRows();
};

bool CompareVymeraItems(const DKarta_Vymera_Item &a, const DKarta_Vymera_Item &b);
