// Where the valued property lies: its surroundings and inspection, zoning plan and noise.
//
// Codes are stored together with the text that the user chose, which is what reports print.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct Mistopis {
    static constexpr const char *element = "Mistopis";
    static std::span<const Field> fields();

    static const CodeTable VyuzitiTable, PolohaVObciTable, OkoliNemovitostiTable;
    // The ids are the numbers of the bits.
    static const CodeTable DopravniDostupnostTable;

    Text<4000> char_obce;
    Text<4000> popis;
    quint32 Vyuziti = 0;
    Text<60> Vyuziti_txt;
    quint32 PolohaVObci = 0;
    Text<60> PolohaVObci_txt;
    quint32 OkoliNemovitosti = 0;
    Text<60> OkoliNemovitosti_txt;
    quint32 DopravniDostupnost = 0; // bits
    DateDMY prohlidka_datum;
    Text<1000> prohlidka_ucast;
    quint32 Mapa_Okoli = 10; // kilometres around on the overview map; 0 no map

    bool changed = false;
};

struct UzemniPlan {
    static constexpr const char *element = "UzemniPlan";
    static std::span<const Field> fields();

    bool enable = false;
    Text<14> schvalen;
    Text<200> zdroj;
    Text<100> druh_uzemi;
    Text<4000> regulativ;
    Text<4000> dalsi_info;

    bool changed = false;
};

struct Hluk {
    static constexpr const char *element = "Hluk";
    static std::span<const Field> fields();

    static const CodeTable LdvnTable;

    quint32 Enable = 0;
    quint32 Ldvn = 0; // decibels
    Text<10> Ldvn_txt;
    Text<1000> Prohlidka;
    quint32 Mapa_Okoli = 100; // metres around on the map; 0 no map

    bool changed = false;
};
