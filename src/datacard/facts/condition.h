// The technical state of a building or a unit: its age, wear, defects and past reconstructions.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

// A unit's card tells of its house, and with the members that have a 2 of the unit itself.
struct DKarta_TechStav {
    enum Reconstruction : quint8 { NoReconstruction, Partial, Complete };
    // The positions of the bits in Rek_flag and in Rek2_flag.
    enum BuildingBit { RoofBit = 1, FacadeBit, WindowsAndDoorsBit, InteriorBit };
    enum UnitBit { SanitaryBit = 1, KitchenBit, FloorsBit, WindowsBit, OtherBit };

    static constexpr const char *element = "TechStav";
    static std::span<const Field> fields();

    static const CodeTable StavTable, NedostatkyTable;
    // What a partial reconstruction may have renewed, by the bits.
    static constexpr IdText buildingWorks[] = {{RoofBit, "střecha"},
                                               {FacadeBit, "fasáda, zateplení"},
                                               {WindowsAndDoorsBit, "okna, dveře"},
                                               {InteriorBit, "interiér"}};
    static constexpr IdText unitWorks[] = {{SanitaryBit, "soc. zařízení"},
                                           {KitchenBit, "kuchyňská linka"},
                                           {FloorsBit, "podlahy"},
                                           {WindowsBit, "okna"},
                                           {OtherBit, "ostatní"}};

    quint32 StavKod = 0, StavKod2 = 0;
    Text<45> Stav, Stav2;

    bool odhadem = false; // only the year of completion is known
    DateDMY Dokonceni;
    quint32 Dokonceni_odhad = 0;
    quint32 stari = 0;      // whole years
    quint32 opotrebeni = 0; // per cent

    quint32 NedostatkyKod = 0;
    Text<15> Nedostatky;
    Text<400> nedostatky_popis;

    Reconstruction Rekonstrukce = NoReconstruction, Rekonstrukce2 = NoReconstruction;
    quint32 Rek_rok = 0, Rek2_rok = 0;
    quint32 Rek_flag = 0, Rek2_flag = 0;

    bool hasDefects() const { return NedostatkyKod > 1; }
    // Works out the age on the day of the valuation, 0 while a date is missing. True when it changed.
    bool UpdateStari(const DateDMY &ke_dni);
};
