#include "datacard/accessoryplaces.h"

#include "cadastre/codelists.h"

std::vector<AccessoryPlace> buildingPlaces(const KN_Jednotka &unit)
{
    std::vector<AccessoryPlace> places;
    for (const KN_Stavba_Ex &building : unit.Stavby)
        places.push_back({building.IdKN, building.FormatText() + "  (" + ZPVYBU_Table.name(building.ZPVYBU_KOD) + ')'});
    return places;
}

std::vector<AccessoryPlace> parcelPlaces(const KN_Jednotka &unit)
{
    std::vector<AccessoryPlace> places;
    for (const KN_Parcela_Ex &parcel : unit.Parcely) {
        QString kind = DRUPOZ_Table.name(parcel.DRUPOZ_KOD);
        if (parcel.ZPVYPA_KOD)
            kind += " - " + ZPVYPA_Table.name(parcel.ZPVYPA_KOD);
        places.push_back({parcel.IdKN, parcel.FormatText(false) + "  (" + kind + ')'});
    }
    return places;
}
