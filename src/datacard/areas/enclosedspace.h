// The enclosed volume and the built-up areas of a building: entered, or summed from a table of its storeys.
#pragma once

#include "datacard/areas/storeys.h"
#include "foundation/record.h"

// A building may be divided into so many parts, each with its own storey heights and price.
constexpr std::size_t buildingParts = 4;

// One storey or a range of equal ones.
struct DKarta_Podlazi {
    static constexpr const char *element = "Podlazi";
    static std::span<const Field> fields();

    quint32 cast = 0; // part of the building, from 1
    quint32 podlazi_kod_od = 0;
    quint32 podlazi_kod_do = 0; // 0 for a single storey
    qint32 podlazi_pocet = 0;   // see storeyCount()
    double vyska = 0;
    Text<100> zastavena_plocha_txt; // as typed, perhaps a formula
    double zastavena_plocha = 0;    // of one storey
    quint32 koef_mode = 0;          // only kept
    double koef = 0;

    // Of the part that it counts for, from 0; a row that names none belongs to the first.
    std::size_t partIndex() const;
    // Attics and roofs fill only a part of their height, which koef tells.
    bool hasCoefficient() const { return storeyKind(podlazi_kod_od) >= StoreyKind::Attic; }
    // Foundations, attics and the roof have no end of a range.
    bool standsAlone() const { return podlazi_kod_od != 0 && !mayFormRange(podlazi_kod_od); }
    // Counts its storeys after an end of the range was chosen. A row that stands alone loses the other end.
    void countStoreys();
    // Of all its storeys; 0 for an invalid range.
    double volume() const;
    // The same; foundations and roofs have none.
    double builtUpArea() const;
};

struct DKarta_Prostor {
    static constexpr const char *element = "Prostor";
    static std::span<const Field> fields();

    quint32 NP_pocet = 0;
    quint32 PP_pocet = 0;
    quint32 podkrovi_pocet = 0;
    bool vypocet = false; // by the table, not by these three:
    double obestaveny_prostor_r = 0;
    double zplocha_1NP_r = 0;
    double zplocha_r = 0;
    quint32 rozdeleni_podlazi = 0; // into how many parts
    std::vector<DKarta_Podlazi> Podlazi;

    // ---- results
    double obestaveny_prostor_cast0 = 0, obestaveny_prostor_cast1 = 0, obestaveny_prostor_cast2 = 0,
           obestaveny_prostor_cast3 = 0;
    double obestaveny_prostor = 0;
    double zplocha_cast0 = 0, zplocha_cast1 = 0, zplocha_cast2 = 0, zplocha_cast3 = 0;
    double zplocha = 0; // of all storeys
    double zplocha_1NP = 0;

    // The results of the parts, by their index.
    static constexpr std::array partVolumes = {
        &DKarta_Prostor::obestaveny_prostor_cast0, &DKarta_Prostor::obestaveny_prostor_cast1,
        &DKarta_Prostor::obestaveny_prostor_cast2, &DKarta_Prostor::obestaveny_prostor_cast3};
    static constexpr std::array partAreas = {&DKarta_Prostor::zplocha_cast0, &DKarta_Prostor::zplocha_cast1,
                                             &DKarta_Prostor::zplocha_cast2, &DKarta_Prostor::zplocha_cast3};

    // Into how many parts the storeys are divided; 0 when they aren't.
    quint32 partCount() const;
    // Fills an empty table with the counted storeys, once for each part. Any other table gets one empty row.
    void addRows();
    // Takes the end of the range from rows that stand alone, as files may have them. True when there were any.
    bool dropStrayEnds();

    // Works out the results. A coefficient outside 0 to 1 becomes 1 in its row.
    void Recalculate();
    // The built-up area of one storey.
    double GetZastavenaPlocha(quint32 storey) const;
};
