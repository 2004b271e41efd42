// What is chosen once for a whole valuation: methods, rounding, central values and how its reports look.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

// Which methods are used for which kind of property, and which one gives the market value.
struct MetodikaCena {
    enum PriceType : quint32 { MarketValue, UsualPrice, CostValue, LiquidationValue }; // codes of Cena_typ

    static constexpr const char *element = "MetodikaCena";
    static std::span<const Field> fields();

    static const CodeTable Cena_typTable, Cena_trzniTable, Nakladova_jednotkaTable, Vynosova_pozTable;

    quint32 Cena_typ = 0;
    quint32 Cena_trzni_stavby = 0;
    quint32 Cena_trzni_pozemky = 0;
    quint32 Cena_trzni_jednotky = 0;
    quint32 Cena_trzni_ps = 0;
    quint32 Nakladova = 1;
    quint32 Nakladova_jednotka = 0;
    quint32 Vynosova = 1;
    quint32 Vynosova_poz = 0;
    quint32 Porovnavaci = 1;
    quint32 Porovnavaci_poz = 0;

    bool operator==(const MetodikaCena &) const = default;
};

// One expense of the income method.
struct DKarta_VynosVydaje {
    enum Type : quint32 { Amount, PerCentOfIncome, PerCentOfReproduction }; // codes of vydaj_typ

    static constexpr const char *element = "VynosVydaje";
    static std::span<const Field> fields();

    Text<60> vydaj_nazev;
    quint32 vydaj_typ = Amount;
    double vydaj_proc = 0;
    double vydaj_castka = 0; // a year

    // Works out an expense that is given in per cent, to hundreds, and below 1 000 crowns to crowns. An entered amount
    // stays.
    void Calculate(double totalIncome, double reproductionValue);
};

// Values of the income method that hold for all data cards where they are switched on.
struct VynosNaklady {
    static constexpr const char *element = "VynosNaklady";
    static std::span<const Field> fields();

    bool kapitalizace_hromadne = false;
    double kapitalizace = 0;
    bool vydaje_hromadne = false;
    quint32 vydaje_vypocet = 0; // amounts are divided by the cards' 0 area, 1 gross income
    std::vector<DKarta_VynosVydaje> Vydaje;
};

// What a Word document tells about the valued property, once for each ownership sheet and once for each property.
struct PM_PredmetExport {
    // The whole valuation, or properties picked in the overview. It decides some defaults and outlives a reset.
    enum Mode : quint8 { WholeValuation, PickedProperties };

    static constexpr const char *element = "PredmetExport";
    static std::span<const Field> fields();

    static const CodeTable OkoliTable;

    explicit PM_PredmetExport(Mode mode = WholeValuation);
    void Reset() { *this = PM_PredmetExport(mode); }

    Mode mode;

    bool LV_VLASTNIK = true;
    bool LV_VLASTNIK_PODIL = false;
    bool LV_JPV = true;
    quint32 LV_MAP = 0; // 0 large, 1 small, 2 none
    bool LV_OSM = true;
    bool LV_ZM = false;
    bool LV_OFOTO = true;
    bool LV_DIBAVOD = true;
    quint32 LV_MAP_M = 50; // metres shown around
    bool LV_MAP_KEEP = false;

    bool NEM_KRAJ;
    bool NEM_VLASTNIK;
    bool NEM_VLASTNIK_PODIL;
    bool NEM_JPV;
    quint32 NEM_MAP;
    bool NEM_OSM = true;
    bool NEM_ZM = false;
    bool NEM_OFOTO = true;
    bool NEM_DIBAVOD = true;
    quint32 NEM_MAP_M;
    bool NEM_MAP_KEEP = false;

    // short lists without maps
    bool ZPOZEMKY = false;
    bool LES_POZEMKY = false;
    bool OST_POZEMKY = false;
};

// Settings of the solar assessment.
struct PM_Solar {
    static constexpr const char *element = "Solar";
    static std::span<const Field> fields();

    static const CodeTable file_itemTable, report_identTable, report_formatTable;

    bool ENABLE = false;
    quint32 nominal_Wp = 500;
    quint32 rozmer_x = 2094; // of a panel, in mm
    quint32 rozmer_y = 1038;
    // the price up to 10 kWp, above, and from kWpX on
    quint32 realizace_kc_fix = 160455;
    quint32 realizace_kc = 34571;
    Text<200> realizace_txt = "včetně DPH s hybridním střídačem a baterií";
    quint32 realizace10_kc_fix = 160455;
    quint32 realizace10_kc = 34571;
    Text<200> realizace10_txt = "včetně DPH s hybridním střídačem a baterií";
    quint32 kWpX = 0;
    quint32 realizaceX_kc_fix = 0;
    quint32 realizaceX_kc = 0;
    Text<200> realizaceX_txt;
    Text<6> file_prefix = "FVE";
    std::array<quint32, 5> file_item = {9, 0, 0, 0, 1};
    quint32 report_ident = 0;
    quint32 report_format = 0;
    bool report_timing = false;
};

struct PosudekMetodika {
    static constexpr const char *element = "Metodika";
    static constexpr const char *fileRoot = "Metodika";
    static std::span<const Field> fields();

    static const CodeTable zaokrouhlovaniTable;

    bool CenaSB = false; // the future state is valued too
    bool DeveloperskyProjekt = false;
    bool ZemedelskePozemky = false;
    MetodikaCena soucasna;
    MetodikaCena budouci;
    quint32 zaokrouhlovani = 0;
    Text<30> K1, K2, K3; // names of the coefficients
    double KursEUR = 0;
    double pripojky_proc = 0;
    ::VynosNaklady VynosNaklady;
    bool Dibavod_disable = false;
    PM_PredmetExport SetupPrintPosudek{PM_PredmetExport::WholeValuation};
    PM_PredmetExport SetupPrintPrehled{PM_PredmetExport::PickedProperties};
    PM_Solar Solar;
    bool Monitoring_ENABLE = false;

    bool showWord = false; // while a report is written
    bool changed = false;
};
