// Where the valued property lies: its surroundings, and when it was inspected.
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
