#include "pricedata/selection.h"

PriceDataSelection g_PriceDataSelection;

void PriceDataSelection::DeriveDistrictsAndMunicipalities()
{
    districts.clear();
    municipalities.clear();
    for (const quint32 KU : std::as_const(territories))
        if (const auto place = placeOfTerritory(KU)) {
            districts.insert(place->district->kod);
            municipalities.insert(place->municipality->kod);
        }
}

void PriceDataSelection::clearPlaces()
{
    display = WithData;
    districts.clear();
    municipalities.clear();
    territories.clear();
}

std::vector<ListedDistrict> listedDistricts(const PriceDataSelection &selection)
{
    std::vector<ListedDistrict> list;
    for (const DistrictRow &district : OKRES_Table.rows()) {
        const ListedDistrict row{&district, countedRecords(district), selection.districts.contains(district.kod)};
        if (!district.skryty && (row.records || row.isSelected || selection.showsDistrictsWithoutData))
            list.push_back(row);
    }
    return list;
}
