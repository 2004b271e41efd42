// Prices outside the data cards: those of agricultural land, and the summary that monitoring reports.
#pragma once

#include "foundation/record.h"

#include <optional>

struct AnalyzaVyhodnoceni;

// One kind of land of one protection class, in the whole valuation, one territory or one ownership sheet.
struct ZPCena {
    static constexpr const char *element = "ZPCENA";
    static std::span<const Field> fields();

    quint32 KATUZE_KOD = 0;
    quint32 CISLO_TEL = 0;
    quint32 DRUPOZ_KOD = 0;
    quint32 ZPF = 0;
    double koeficient = 0; // per cent added to the price of the market analysis
    quint32 vymera = 0;    // summed area in m², no file holds it

    // By territory, sheet, kind of land and protection class.
    friend bool operator<(const ZPCena &a, const ZPCena &b);
};

// The cost price of one kind of land.
struct ZPCenaNakl {
    static constexpr const char *element = "ZPCENA_NAKL";
    static std::span<const Field> fields();

    quint32 DRUPOZ_KOD = 0;
    double cena_m2 = 0;
};

struct ZemedelskePozemkyCeny {
    enum Grouping : quint32 { WholeValuation, ByTerritory, BySheet };

    static constexpr const char *element = "ZEMEDELSKE_POZEMKY";
    static std::span<const Field> fields();

    Grouping Metodika = WholeValuation;
    std::vector<ZPCenaNakl> CenyNakl;
    std::vector<ZPCena> Ceny;

    bool changed = false;

    // The key of the row that covers such land in the present grouping.
    ZPCena keyOf(quint32 KU, quint32 LV, quint32 druh, quint32 ZPF) const;
    // The price of a square metre by the market analysis of land. None when no row covers that land, or the analysis has
    // no price for its kind.
    std::optional<double> GetCena(quint32 KU, quint32 LV, quint32 druh, quint32 ZPF,
                                  const AnalyzaVyhodnoceni &analysis) const;
};

// The result of a valuation as the monitoring report shows it. Amounts are whole CZK, areas m².
struct PosudekCeny {
    static constexpr const char *element = "CENY";
    static constexpr const char *fileRoot = "Ceny";
    static std::span<const Field> fields();

    quint32 PredmetKod = 0;
    Text<60> PredmetText;
    DateDMY DatumKeDni;

    // the main building
    Text<6> KrajKod;
    Text<7> OkresKod;
    quint32 ObecKod = 0;
    quint32 KatastrKod = 0;
    quint32 CastObce = 0;
    Text<81> Ulice;
    quint32 CisloDomovni = 0;
    quint32 CisloOrientacni = 0;
    Text<2> CisloOrientacniPismeno;
    double def_x = 0;
    double def_y = 0;

    quint64 ObvyklaCena = 0;
    quint64 CenaModel = 0;
    quint64 VecnaHodnota = 0;
    quint64 ReprodukcniHodnota = 0;
    quint32 ZastavenaPlocha = 0;
    quint32 ObestavenyProstor = 0; // m³
    quint32 PodlahovaPlocha = 0;
    quint32 VecnaOpotrebeni = 0; // per cent
    quint64 PorovnavaciHodnota = 0;
    quint32 PorovnavaciPlocha = 0;
    double PorovnavaciJCena = 0;
    quint64 VynosovaHodnota = 0;
    quint32 VynosovaPlocha = 0;
    quint64 VynosovaHrubyVynos = 0;
    double VynosovaObsazenost = 0; // per cent
    quint64 VynosovaNaklady = 0;
    double VynosovaKapitalizace = 0; // per cent
    quint64 PozemkyHodnota = 0;
    quint64 PozemkyVymera = 0;
    quint64 KupniCena = 0;
    DateDMY KupniCenaDatum;

    bool changed = false;
};
