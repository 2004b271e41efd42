// What only the card of a unit has: its description, and the accessories that the cadastre doesn't list.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct DKarta_Jednotka_Popis {
    static constexpr const char *element = "Jednotka_Popis";
    static std::span<const Field> fields();

    static const CodeTable byt_velikostTable;

    Text<2000> Popis;
    quint32 podlaziKod = 0; // a storey code
    quint32 dum_np = 0;     // the house's storeys above the ground
    quint32 byt_velikostKod = 0;
    Text<20> byt_velikost;
    Text<4> vytah; // "Ano" or "Ne"
    // where its windows face
    bool okna_s = false, okna_j = false, okna_v = false, okna_z = false;
    bool okna_sz = false, okna_sv = false, okna_jz = false, okna_jv = false;
};

// Parking places.
struct DKarta_Jedn_Stani {
    static constexpr const char *element = "Jednotka_Stani";
    static std::span<const Field> fields();

    bool used = false; // they are valued with the unit
    quint32 stani = 0;
    quint32 cena = 0;      // of all
    quint32 zajisteni = 0; // how their use is secured
    Text<100> nemovitost;  // in which they are
    quint64 nem_IdKN = 0;
    Text<100> popis;
    Text<200> dokument;
};

struct DKarta_Predzahradka {
    static constexpr const char *element = "Predzahradka";
    static std::span<const Field> fields();

    bool used = false;
    quint32 vymera = 0;
    double cena_m2 = 0;
    double cena = 0;
    quint32 zajisteni = 0;
    Text<200> nemovitost;
    quint64 nem_IdKN = 0;
    Text<300> popis;
    Text<300> dokument;

    // Works out the price after the area or the price of a square metre changed.
    void Calculate();
};

struct DKarta_Jedn_Prislusenstvi {
    static constexpr const char *element = "Jednotka_Prislusenstvi";
    static std::span<const Field> fields();

    static const CodeTable zajisteniTable;
    // What the owners' declaration secures lies in a property of the unit itself, and needs no other document.
    static bool isSecuredApart(quint32 zajisteni) { return zajisteni > 1; }

    DKarta_Jedn_Stani Stani_vnitrni, Stani_venkovni;
    DKarta_Predzahradka Predzahradka;
};
