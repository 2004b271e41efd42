// Comparables of the market and rent analyses, their adjustment to the valued property, and what the analyses give.
#pragma once

#include "foundation/record.h"

#include <optional>

// An advertised or sold property. Each has a file of its own.
struct PorovnavaciDB {
    static constexpr const char *element = "PorovnavaciDB";
    static std::span<const Field> fields();

    quint32 obec_kod = 0;
    QUuid ID;
    quint32 licence = 0;
    Text<100> autor;
    QDateTime vytvoreno;
    QDateTime upraveno;
    DateDMY datum;   // of the offer or sale
    quint32 typ = 0; // 0 share of a property, 1 sale, 2 rent
    quint32 kategorie_druh = 0;
    quint32 kategorie_vyuziti = 0;
    Text<70> kategorie_txt;
    quint8 kategorie_jednotka = 0;
    quint32 KatuzeKod = 0;
    quint32 CastObce = 0;
    quint32 Momc = 0;
    double POS_lat = 0, POS_lon = 0; // degrees
    double BOX_lb_lat = 0, BOX_lb_lon = 0;
    double BOX_rt_lat = 0, BOX_rt_lon = 0;
    Text<50> zdroj;
    Text<100> nazev;
    Text<100> lokalita;
    Text<100> dispozice;
    Text<8000> popis;
    Text<200> url;
    Text<60> penb;
    Text<100> penb_vyhlaska;
    quint32 vyber_cena = 0; // what was entered: 0 the total price, 1 the price of a square metre
    double vymera = 0;
    bool vymera_zadana = false; // typed, so it is no estimate from a share, even when it equals one
    double cena = 0;
    double cena_m2 = 0;
    double ob_prostor = 0;
    double zast_plocha = 0;
    double pozemek = 0;
    quint32 osm_okoli = 20; // metres shown around on the maps
    quint32 orto_okoli = 20;

    bool changed = false;
};

// How one comparable is adjusted to the valued property. Each has a file of its own.
struct PorovnavaciUpr {
    static constexpr const char *element = "PorovnavaciUpr";
    static std::span<const Field> fields();

    quint32 obec_kod = 0;
    QUuid ID; // of the comparable
    double K1 = 1, K2 = 1, K3 = 1, K4 = 1, K5 = 1, K6 = 1, K7 = 1;
    Text<300> K1_popis, K2_popis, K3_popis, K4_popis, K5_popis, K6_popis, K7_popis;
    Text<4000> zduvodneni;
    double KC = 1;
    double cena_m2 = 0;
    quint32 disabled = 0;

    bool changed = false;
};

// What an analysis gives for one category of areas.
struct AnalyzaVyhodnoceniItem {
    enum Price : quint32 { Mean, Median, Own };

    static constexpr const char *element = "Vyhodnoceni";
    static std::span<const Field> fields();

    quint32 kategorie_druh = 0;
    quint32 kategorie_vyuziti = 0;
    double cena_m2_1 = 0; // lowest and highest
    double cena_m2_2 = 0;
    double cena_prumer = 0;
    double cena_median = 0;
    Price cena_vyber = Mean;
    double cena_user = 0;
    Text<2000> vyhodnoceni;
    quint32 print_mode = 0; // 0 with the comparables' maps, 1 without

    // how many of the category there are
    int offers = 0;
    int sales = 0;
    int dataCards = 0;
    bool isInCards = false; // also where a card isn't counted, such as in the later parts of a parcel

    // Only then it is shown and printed.
    bool isUsed() const { return offers || sales || dataCards || isInCards; }
    // Whether the appraiser has chosen or written anything in it.
    bool isEdited() const { return cena_vyber != Mean || cena_user != 0 || !vyhodnoceni.isEmpty() || print_mode != 0; }
};

struct AnalyzaVyhodnoceni {
    static constexpr const char *element = "AnalyzaVyhodnoceni";
    static std::span<const Field> fields();

    std::vector<AnalyzaVyhodnoceniItem> List; // also what isn't used now, but has been edited
    quint32 osm_okoli = 50;                   // metres shown around on the map; 0 no map

    // The price that the appraiser chose for the category; none while it stands on no comparable.
    std::optional<double> chosenPrice(quint32 kategorie_druh) const;
};
