// Land in the comparative method: a parcel that is valued in parts, and the land that is deducted from a building.
#pragma once

#include "datacard/areas/categories.h"
#include "foundation/record.h"

#include <map>

class CardBasis;
struct AnalyzaVyhodnoceni;
struct KN_ParcelaBase;

// A part of a parcel with its own category and price.
struct DKarta_PorovnavaciP_Item {
    static constexpr const char *element = "PP_Plocha";
    static std::span<const Field> fields();

    quint32 druh = 0;    // its category; 0 while the part isn't used
    quint32 vyuziti = 0; // the cadastre's use of the land, of the remainder only
    Text<70> kategorie_txt;
    AreaUnit kategorie_jednotka = AreaUnit::SquareMetres;
    quint32 ZPF = 0; // protection class of agricultural land
    quint32 vymera = 0;
    quint32 vymera_zadana = 0; // what was entered, while the parcel has less room for it
    quint32 ks = 0;
    double cena_m2 = 0;
    double hodnota = 0;
    PriceOrigin puvod = PriceOrigin::Entered;

    // Takes over code, use, unit and text. Land that is priced by its area keeps no pieces.
    void setCategory(const Kategorie &chosen);
    // The same four; a part without a text is named by its code.
    Kategorie kategorie() const;
};

struct DKarta_PorovnavaciP {
    enum PriceSource : quint32 { EnteredPrices, MarketAnalysis, AgriculturalPrices };

    static constexpr const char *element = "PorovnavaciP";
    static std::span<const Field> fields();

    PriceSource Ceny_Lock = MarketAnalysis;
    DKarta_PorovnavaciP_Item PlochaZ; // the remainder
    DKarta_PorovnavaciP_Item Plocha1, Plocha2, Plocha3, Plocha4, Plocha5;

    // ---- results
    double porovnavaci_cena_m2 = 0;
    double porovnavaci_hodnota_parcela = 0;
    quint32 Stani_ks = 0;
    double Stani_m2 = 0;

    // The parts without the remainder, by their index.
    static constexpr std::array parts = {&DKarta_PorovnavaciP::Plocha1, &DKarta_PorovnavaciP::Plocha2,
                                         &DKarta_PorovnavaciP::Plocha3, &DKarta_PorovnavaciP::Plocha4,
                                         &DKarta_PorovnavaciP::Plocha5};

    // The remainder and the five.
    std::array<DKarta_PorovnavaciP_Item *, 1 + parts.size()> allParts()
    {
        return {&PlochaZ, &Plocha1, &Plocha2, &Plocha3, &Plocha4, &Plocha5};
    }

    // Gives each part what was entered, but at most what those before it leave, and the remainder the rest.
    void divide(quint32 area);
    // Divides farmland by its protection classes, see areasByClass(), and locks it to the farmland's table of prices.
    void divideFarmland(quint32 druh, const std::map<quint32, quint32> &areas);
    // Values the parcel, whose area limits the parts. True when a locked price changed.
    bool Calculate(quint32 area, quint64 IdKN, const CardBasis &basis);
    // Gives a part the price of the source that is locked, if that has one. True when it changed.
    bool UpdateCena(DKarta_PorovnavaciP_Item &part, quint64 IdKN, const CardBasis &basis) const;
    // Whether the part's price can't be typed.
    bool isLocked(const DKarta_PorovnavaciP_Item &part, const AnalyzaVyhodnoceni &market) const;
    // noteOrigin() for all parts that are used.
    bool noteOrigins(const AnalyzaVyhodnoceni &market);
    // Whether it keeps a price of the analysis, or of the farmland's table, for which the analysis has no ground any more.
    bool hasLostPrice(const DKarta_PorovnavaciP_Item &part, const AnalyzaVyhodnoceni &market) const;
    // Locks entered prices to the market analysis, and frees locked ones. Farmland is then one undivided part again.
    void toggleLock();
    // Gives a remainder without a category the parcel's kind and use of land. True when it did.
    bool InitFromKN(const KN_ParcelaBase &parcel);
    // Whether several prices make porovnavaci_cena_m2, judged by the remainder and the first two parts.
    bool isAverage() const;
};

// The land under a building that is not valued with it. It lowers the comparative value, not the cost value.
struct DKarta_PozOdpocet {
    static constexpr const char *element = "PozOdpocet";
    static std::span<const Field> fields();

    bool Odpocet = false;
    double vymera = 0;
    double cena_m2 = 0;
    double odpocet_hodnota = 0; // negative

    // Works out the deduction after an input changed.
    void Calculate();
};
