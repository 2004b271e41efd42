// The cost method: what it would cost to build a building or a unit anew, less its wear, and the price of its land.
#pragma once

#include "foundation/record.h"

struct DKarta_Prostor;
struct DKarta_Vymery;

// Of a building. The prices are those of a cubic metre, or of a square metre where it is priced by area.
struct DKarta_Nakladova {
    static constexpr const char *element = "Nakladova";
    static std::span<const Field> fields();

    bool casti_cena = false; // each part has its price, and cena_m3 is their average
    double cena_m3 = 0;
    double cena_m3_cast0 = 0, cena_m3_cast1 = 0, cena_m3_cast2 = 0, cena_m3_cast3 = 0;
    double ncena_cast0 = 0, ncena_cast1 = 0, ncena_cast2 = 0, ncena_cast3 = 0;
    double reprodukcni_hodnota_stavba = 0;
    double vecna_hodnota_stavba = 0;

    // Connections and outdoor works. Unless they are set, their per cent are the methodology's and the building's wear.
    bool pripojky_proc_set = false;
    double pripojky_proc = 0;
    bool pripojky_opotrebeni_set = false;
    quint32 pripojky_opotrebeni = 0;
    double pripojky_reprodukcni = 0;
    double pripojky_vecna = 0;

    double reprodukcni_hodnota = 0;
    double vecna_hodnota = 0;

    // The prices and reproduction values of the parts, by their index.
    static constexpr std::array partPrices = {&DKarta_Nakladova::cena_m3_cast0, &DKarta_Nakladova::cena_m3_cast1,
                                              &DKarta_Nakladova::cena_m3_cast2, &DKarta_Nakladova::cena_m3_cast3};
    static constexpr std::array partValues = {&DKarta_Nakladova::ncena_cast0, &DKarta_Nakladova::ncena_cast1,
                                              &DKarta_Nakladova::ncena_cast2, &DKarta_Nakladova::ncena_cast3};

    // Only the table of storeys knows the quantities of parts.
    static bool permitsPartPrices(const DKarta_Prostor &space);
    // When the parts get prices of their own, the first one begins with that of the whole building.
    void beginPartPrices();
    bool hasPrices() const;
    void clearPrices();

    // Returns the value after wear, which is given in per cent like the methodology's connections.
    double Calculate(const DKarta_Prostor &space, quint32 wear, bool byArea, double commonConnections);
};

// Of a unit.
struct DKarta_Jedn_Nakladova {
    enum AreaSource : quint32 { FloorArea, MainRooms, CountableArea, EnteredArea };

    static constexpr const char *element = "Jednotka_Nakladova";
    static std::span<const Field> fields();

    AreaSource vymera_zdroj = FloorArea;
    double vymera = 0;
    double cena_m2 = 0;
    double reprodukcni_hodnota = 0;
    double vecna_hodnota = 0;

    // Returns the value after wear, which is given in per cent.
    double Calculate(const DKarta_Vymery &areas, quint32 wear);
    // Only the countable types tell cellars, storage and balconies from the main rooms.
    static bool knowsMainRooms(const DKarta_Vymery &areas);
};

// Of land.
struct DKarta_NakladovaP {
    static constexpr const char *element = "NakladovaP";
    static std::span<const Field> fields();

    double cena_m2 = 0;
    bool rozdelit = false; // a part has a price of its own
    quint32 cast_vymera = 0;
    quint32 cast_vymera_zadana = 0; // what was entered, while the parcel has less room for it
    double cast_cena_m2 = 0;
    double vecna_cena_m2 = 0;
    double vecna_hodnota_parcela = 0;

    // in memory only
    quint32 zbyla_vymera = 0;
    double zbyla_hodnota = 0;
    double cast_hodnota = 0;

    // Returns the value of a parcel of that area. A larger part is cut to it.
    double Calculate(quint32 area);
    // Whether vecna_cena_m2 comes from two prices.
    bool isAverage() const { return rozdelit && cast_vymera != 0 && cast_cena_m2 != 0; }
};
