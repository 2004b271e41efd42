// The sums over the rooms and areas: by category, by storey and by kind of floor area.
#include "datacard/areas/areas.h"

// From a row, or from another sum.
template <class From> static void addAreas(DKarta_Vymera_Sum &sum, const From &from)
{
    sum.vymera += from.vymera;
    sum.ks += from.ks;
    sum.z_vymera += from.z_vymera;
}

// Both find the first sum that a row belongs to, and append one when there is none.
static DKarta_Vymera_Sum &categorySum(AreaSums &table, const AreaRow &row)
{
    const auto sum = std::ranges::find_if(table, ofCategory(row.kategorie, row.podkategorie));
    if (sum != table.end())
        return *sum;
    return table.emplace_back(DKarta_Vymera_Sum{.kategorie_jednotka = row.kategorie_jednotka,
                                                .kategorie = row.kategorie,
                                                .podkategorie = row.podkategorie,
                                                .text = row.kategorie_txt});
}

static DKarta_Vymera_Sum &storeySum(AreaSums &table, const AreaRow &row)
{
    const auto sum = std::ranges::find(table, row.umisteni_ID, &DKarta_Vymera_Sum::umisteni_ID);
    return sum != table.end() ? *sum : table.emplace_back(DKarta_Vymera_Sum{.umisteni_ID = row.umisteni_ID});
}

static void addToCategories(AreaSums &table, const std::vector<DKarta_Vymera_Item> &rows)
{
    for (const DKarta_Vymera_Item &row : rows) {
        DKarta_Vymera_Sum &sum = categorySum(table, row);
        addAreas(sum, row);
        sum.hodnota += row.hodnota;
    }
}

// The total has neither category nor storey, so rows that have none go straight into it.
static void insertTotal(AreaSums &table)
{
    table.insert(table.begin(), {.isTotal = true, .text = totalRowText});
}

static void completeTotal(AreaSums &table)
{
    DKarta_Vymera_Sum &total = table.front();
    for (const DKarta_Vymera_Sum &sum : std::span(table).subspan(1)) {
        addAreas(total, sum);
        total.hodnota += sum.hodnota;
        total.rows += sum.rows;
    }
}

static void addByCountableType(DKarta_Vymery &areas, const DKarta_Vymera_Item &row)
{
    switch (row.z_typ_kod) {
    case CountableType::StorageInside:
    case CountableType::StorageOutside: areas.PPSklad += row.vymera; break;
    case CountableType::Balcony: areas.PPBalkon += row.vymera; break;
    case CountableType::Terrace: areas.PPTerasa += row.vymera; break;
    case CountableType::Garage:
        areas.PPGaraz += row.vymera;
        areas.GarazPocetStani += row.ks;
        areas.GarazVObjektu = true;
        break;
    default: break;
    }
}

static void sumFloorAreas(DKarta_Vymery &areas)
{
    areas.PodlahovaPlocha = areas.PlochaBytova = areas.PlochaNebytova = areas.Stani_m2 = 0;
    areas.PPBalkon = areas.PPTerasa = areas.PPSklad = areas.PPGaraz = 0;
    areas.GarazPocetStani = areas.Stani_ks = 0;
    areas.GarazVObjektu = false;
    for (const DKarta_Vymera_Item &row : areas.Vymery) {
        areas.PodlahovaPlocha += row.vymera;
        if (row.kategorie == category::Residential) {
            areas.PlochaBytova += row.vymera;
            if (areas.zap_plochy)
                addByCountableType(areas, row);
        } else if (row.kategorie == category::ParkingArea || row.kategorie == category::ParkingPlace) {
            areas.Stani_ks += row.ks;
            areas.Stani_m2 += row.vymera;
        } else {
            areas.PlochaNebytova += row.vymera;
        }
    }
    areas.PPHlavnichMistnosti = areas.PlochaBytova - areas.PPBalkon - areas.PPTerasa - areas.PPSklad;
}

void DKarta_Vymery::RebuildSums()
{
    categorySums.clear();
    storeySums.clear();
    for (const DKarta_Vymera_Item &row : Vymery) {
        categorySum(categorySums, row);
        addAreas(storeySum(storeySums, row), row);
    }
    insertTotal(categorySums);
    addToCategories(categorySums, Vymery);
    completeTotal(categorySums);
    ZapocitatelnaPlocha = categorySums.front().z_vymera;
    sumFloorAreas(*this);
}

bool DKarta_Vymery::BuildStoreySums(AreaSums &table, quint32 kategorie) const
{
    const auto isWanted = [kategorie](const AreaRow &row) { return !kategorie || row.kategorie == kategorie; };
    table.clear();
    for (const DKarta_Vymera_Item &row : Vymery)
        if (isWanted(row))
            storeySum(table, row);
    insertTotal(table);
    for (const DKarta_Vymera_Item &row : Vymery) {
        if (!isWanted(row))
            continue;
        DKarta_Vymera_Sum &sum = storeySum(table, row);
        addAreas(sum, row);
        ++sum.rows;
    }
    completeTotal(table);

    const auto storeys = std::span(table).subspan(1);
    return storeys.size() > 1 && std::ranges::any_of(storeys, [](const auto &sum) { return sum.rows > 1; });
}

AreaSums DKarta_Vymery::BuildCategorySums() const
{
    AreaSums table;
    addToCategories(table, Vymery);
    return table;
}
