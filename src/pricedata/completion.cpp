#include "pricedata/completion.h"

#include <QHash>

#include <algorithm>

namespace {

using Property = KN_CenovyUdaj_Nemovitost;

void takeLand(Property &property, const CUZK_RUIAN_Parcela &parcel)
{
    property.VymeraParcely = parcel.VYM;
    property.ZpusobyVyuzitiPozemku = parcel.ZPVYPA;
    property.DruhCislovaniKod = parcel.DRUHC;
    property.DruhPozemkuKod = parcel.DRUPOZ;
    if (isEmpty(property.Poly) && !isEmpty(parcel.Poly))
        property.Poly = {parcel.Poly};
}

void takeParcel(Property &property, const CUZK_RUIAN_Parcela &parcel)
{
    property.KmenoveCislo = parcel.CIS;
    property.PododdeleniCisla = parcel.PODC;
    takeLand(property, parcel);
}

void takeBuilding(Property &property, const CUZK_RUIAN_Stavba &building)
{
    property.IdentifikacniParcela = building.IdParc;
    property.TypStavebnihoObjektuKod = building.Typ;
    property.ZpusobVyuzitiKod = building.Vyuziti;
    property.IsknBudovaId = building.IsKnId;
    property.Dokonceni = building.Dokonceni;
    property.DruhKonstrukceKod = building.Konst;
    property.ObestavenyProstor = building.ObProstor;
    property.PocetBytu = building.Bytu;
    property.PocetPodlazi = building.Podlazi;
    property.PodlahovaPlocha = building.PPlocha;
    property.ZastavenaPlocha = building.ZPlocha;
    property.Ulice = building.Ulice;
    property.CisloOrientacni = building.CO;
    property.CisloOrientacniPismeno = building.COP;
    if (property.typ != Property::Parcel) // which keeps its own outline
        property.Poly = building.Poly;
}

class Completion {
public:
    explicit Completion(const CUZK_RUIAN_Manager_KU &area)
        : area(area)
    {
        for (const CUZK_RUIAN_Stavba &building : area.stavby)
            buildings.insert(building.Id, &building);
        for (const CUZK_RUIAN_Parcela &parcel : area.parcely)
            parcels.insert({parcel.DRUHC, {parcel.CIS, parcel.PODC}}, &parcel);
    }

    void complete(Property &property) const
    {
        switch (property.typ) {
        case Property::Parcel: completeParcel(property); break;
        case Property::Building: completeBuilding(property); break;
        case Property::Unit: completeUnit(property); break;
        default: break;
        }
    }

private:
    using ParcelNumber = std::pair<quint32, std::pair<quint32, quint32>>;

    void completeParcel(Property &property) const
    {
        if (const CUZK_RUIAN_Parcela *parcel = area.findParcel(property.IdKN)) {
            takeParcelWithBuilding(property, *parcel);
        } else if (const CUZK_RUIAN_Stavba *building = buildingByNumber(property)) {
            // The parcel has been divided or joined since the sale, but its house still stands.
            takeBuilding(property, *building);
            if (const CUZK_RUIAN_Parcela *present = area.findParcel(building->IdParc))
                takeLand(property, *present);
        }
    }

    void completeBuilding(Property &property) const
    {
        const CUZK_RUIAN_Stavba *building = area.FindStavbaOnParcel(property.IdKN, property.CisloDomovni);
        if (!building)
            return;
        takeBuilding(property, *building);
        if (const CUZK_RUIAN_Parcela *parcel = area.findParcel(building->IdParc))
            takeParcel(property, *parcel);
    }

    void completeUnit(Property &unit) const
    {
        const ParcelNumber number{unit.DruhCislovaniKod, {unit.KmenoveCislo, unit.PododdeleniCisla}};
        if (const CUZK_RUIAN_Parcela *parcel = parcels.value(number))
            takeParcelWithBuilding(unit, *parcel);
    }

    void takeParcelWithBuilding(Property &property, const CUZK_RUIAN_Parcela &parcel) const
    {
        if (const CUZK_RUIAN_Stavba *building = parcel.B_KO ? buildings.value(parcel.B_KO) : nullptr)
            takeBuilding(property, *building);
        takeParcel(property, parcel);
    }

    const CUZK_RUIAN_Stavba *buildingByNumber(const Property &parcel) const
    {
        if (!parcel.SoucastiStavba || !parcel.hasNumberedType())
            return nullptr;
        const auto found = std::ranges::find_if(area.stavby, [&](const CUZK_RUIAN_Stavba &building) {
            // Each part of a municipality numbers its houses from 1, and a territory may have several.
            const bool inOtherPart =
                parcel.cast_obce_kod && building.CastObce && building.CastObce != parcel.cast_obce_kod;
            return building.Typ == parcel.TypStavebnihoObjektuKod && !inOtherPart
                   && std::ranges::count(building.CislaDomovni, parcel.CisloDomovni) > 0;
        });
        return found == area.stavby.end() ? nullptr : &*found;
    }

    const CUZK_RUIAN_Manager_KU &area;
    QHash<quint64, const CUZK_RUIAN_Stavba *> buildings;
    QHash<ParcelNumber, const CUZK_RUIAN_Parcela *> parcels;
};

} // namespace

void completeFromRegister(KN_CenoveUdaje &sales, const CUZK_RUIAN_Manager_KU &area)
{
    const Completion completion(area);
    for (KN_CenovyUdaj &record : sales.records)
        for (Property &property : record.Nemovitosti)
            if (property.katuzeKod == area.KOD)
                completion.complete(property);
}
