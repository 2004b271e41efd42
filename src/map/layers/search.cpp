#include "map/layers/search.h"

#include <algorithm>

std::vector<const CUZK_RUIAN_Parcela *> parcelsNumbered(const CUZK_RUIAN_Manager_KU &area, const ParcelNumber &number)
{
    const auto isMeant = [&number](const CUZK_RUIAN_Parcela &parcel) {
        return parcel.CIS == number.stem && (number.subdivision == 0 || parcel.PODC == number.subdivision)
               && (!number.isBuildingParcel || parcel.DRUHC == 1);
    };
    std::vector<const CUZK_RUIAN_Parcela *> found;
    for (const CUZK_RUIAN_Parcela &parcel : area.parcely)
        if (number.stem != 0 && isMeant(parcel))
            found.push_back(&parcel);
    std::ranges::stable_sort(found, CompareParcelaByNumbering);
    return found;
}

std::vector<const CUZK_RUIAN_Stavba *> buildingsNumbered(const CUZK_RUIAN_Manager_KU &area, quint32 number)
{
    std::vector<const CUZK_RUIAN_Stavba *> found;
    for (const CUZK_RUIAN_Stavba &building : area.stavby)
        if (number != 0 && std::ranges::count(building.CislaDomovni, number) > 0)
            found.push_back(&building);
    std::ranges::stable_sort(found, CompareStavbaByTyp);
    return found;
}

QString buildingOnParcelText(const CUZK_RUIAN_Manager_KU &area, const CUZK_RUIAN_Parcela &parcel)
{
    const CUZK_RUIAN_Stavba *building = parcel.B_KO ? area.findBuilding(parcel.B_KO) : nullptr;
    return building ? building->FormatNumbers() : QString();
}
