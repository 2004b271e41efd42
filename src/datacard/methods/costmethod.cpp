#include "datacard/methods/costmethod.h"

#include "datacard/areas/areas.h"
#include "datacard/areas/enclosedspace.h"
#include "datacard/facts/partofparcel.h"
#include "foundation/rounding.h"

std::span<const Field> DKarta_Nakladova::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Nakladova::casti_cena>("casti_cena"),
        field<&DKarta_Nakladova::cena_m3>("cena_m3"),
        field<&DKarta_Nakladova::cena_m3_cast0>("cena_m3_cast0"),
        field<&DKarta_Nakladova::cena_m3_cast1>("cena_m3_cast1"),
        field<&DKarta_Nakladova::cena_m3_cast2>("cena_m3_cast2"),
        field<&DKarta_Nakladova::cena_m3_cast3>("cena_m3_cast3"),
        field<&DKarta_Nakladova::ncena_cast0>("ncena_cast0"),
        field<&DKarta_Nakladova::ncena_cast1>("ncena_cast1"),
        field<&DKarta_Nakladova::ncena_cast2>("ncena_cast2"),
        field<&DKarta_Nakladova::ncena_cast3>("ncena_cast3"),
        field<&DKarta_Nakladova::reprodukcni_hodnota_stavba>("reprodukcni_hodnota_stavba"),
        field<&DKarta_Nakladova::vecna_hodnota_stavba>("vecna_hodnota_stavba"),
        field<&DKarta_Nakladova::pripojky_proc_set>("pripojky_proc_set"),
        field<&DKarta_Nakladova::pripojky_proc>("pripojky_proc"),
        field<&DKarta_Nakladova::pripojky_opotrebeni_set>("pripojky_opotrebeni_set"),
        field<&DKarta_Nakladova::pripojky_opotrebeni>("pripojky_opotrebeni"),
        field<&DKarta_Nakladova::pripojky_reprodukcni>("pripojky_reprodukcni"),
        field<&DKarta_Nakladova::pripojky_vecna>("pripojky_vecna"),
        field<&DKarta_Nakladova::reprodukcni_hodnota>("reprodukcni_hodnota"),
        field<&DKarta_Nakladova::vecna_hodnota>("vecna_hodnota"),
    };
    return table;
}

std::span<const Field> DKarta_Jedn_Nakladova::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Jedn_Nakladova::vymera>("vymera"),
        field<&DKarta_Jedn_Nakladova::cena_m2>("cena_m2"),
        field<&DKarta_Jedn_Nakladova::reprodukcni_hodnota>("reprodukcni_hodnota"),
        field<&DKarta_Jedn_Nakladova::vecna_hodnota>("vecna_hodnota"),
        field<&DKarta_Jedn_Nakladova::vymera_zdroj>("vymera_zdroj"),
    };
    return table;
}

std::span<const Field> DKarta_NakladovaP::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_NakladovaP::cena_m2>("cena_m2"),
        field<&DKarta_NakladovaP::rozdelit>("rozdelit"),
        field<&DKarta_NakladovaP::cast_vymera>("cast_vymera"),
        field<&DKarta_NakladovaP::cast_vymera_zadana>("cast_vymera_zadana", {.optional = true}),
        field<&DKarta_NakladovaP::cast_cena_m2>("cast_cena_m2"),
        field<&DKarta_NakladovaP::vecna_cena_m2>("vecna_cena_m2"),
        field<&DKarta_NakladovaP::vecna_hodnota_parcela>("vecna_hodnota_parcela"),
        inMemory<&DKarta_NakladovaP::zbyla_vymera>(),
        inMemory<&DKarta_NakladovaP::zbyla_hodnota>(),
        inMemory<&DKarta_NakladovaP::cast_hodnota>(),
    };
    return table;
}

bool DKarta_Nakladova::permitsPartPrices(const DKarta_Prostor &space)
{
    return space.vypocet && space.partCount() != 0;
}

void DKarta_Nakladova::beginPartPrices()
{
    if (cena_m3_cast0 == 0 && cena_m3 > 0)
        cena_m3_cast0 = cena_m3;
}

bool DKarta_Nakladova::hasPrices() const
{
    return cena_m3 != 0 || std::ranges::any_of(partPrices, [this](auto price) { return this->*price != 0; });
}

void DKarta_Nakladova::clearPrices()
{
    cena_m3 = 0;
    for (const auto price : partPrices)
        this->*price = 0;
}

double DKarta_Nakladova::Calculate(const DKarta_Prostor &space, quint32 wear, bool byArea, double commonConnections)
{
    const auto &partQuantities = byArea ? DKarta_Prostor::partAreas : DKarta_Prostor::partVolumes;
    const double quantity = byArea ? space.zplocha : space.obestaveny_prostor;

    double valueOfParts = 0;
    for (std::size_t part = 0; part < buildingParts; ++part) {
        this->*partValues[part] = (space.*partQuantities[part]) * (this->*partPrices[part]);
        valueOfParts += this->*partValues[part];
    }
    if (casti_cena)
        cena_m3 = quantity != 0 ? roundHalfUp(valueOfParts / quantity) : 0;
    reprodukcni_hodnota_stavba = casti_cena ? valueOfParts : quantity * cena_m3;
    vecna_hodnota_stavba = (100.0 - wear) * reprodukcni_hodnota_stavba / 100;

    if (!pripojky_proc_set)
        pripojky_proc = commonConnections;
    if (!pripojky_opotrebeni_set)
        pripojky_opotrebeni = wear;
    pripojky_reprodukcni = pripojky_vecna = 0;
    if (pripojky_proc != 0) {
        pripojky_reprodukcni = pripojky_proc / 100 * reprodukcni_hodnota_stavba;
        pripojky_vecna = (100.0 - pripojky_opotrebeni) * pripojky_reprodukcni / 100;
    }

    reprodukcni_hodnota = roundHalfUp(reprodukcni_hodnota_stavba + pripojky_reprodukcni);
    vecna_hodnota = roundHalfUp(vecna_hodnota_stavba + pripojky_vecna);
    return vecna_hodnota;
}

double DKarta_Jedn_Nakladova::Calculate(const DKarta_Vymery &areas, quint32 wear)
{
    switch (vymera_zdroj) {
    case FloorArea: vymera = areas.PodlahovaPlocha; break;
    case MainRooms: vymera = areas.PPHlavnichMistnosti; break;
    case CountableArea: vymera = areas.ZapocitatelnaPlocha; break;
    default: break;
    }
    reprodukcni_hodnota = roundHalfUp(cena_m2 * vymera);
    vecna_hodnota = roundHalfUp((100.0 - wear) * cena_m2 * vymera / 100);
    return vecna_hodnota;
}

bool DKarta_Jedn_Nakladova::knowsMainRooms(const DKarta_Vymery &areas)
{
    return areas.zap_plochy;
}

double DKarta_NakladovaP::Calculate(quint32 area)
{
    if (rozdelit) {
        fitInto(area, cast_vymera, cast_vymera_zadana);
        cast_hodnota = cast_vymera * cast_cena_m2;
    }
    zbyla_vymera = rozdelit ? area - cast_vymera : area;
    zbyla_hodnota = zbyla_vymera * cena_m2;

    const double value = rozdelit ? zbyla_hodnota + cast_hodnota : zbyla_hodnota;
    if (rozdelit)
        vecna_cena_m2 = area ? value / area : 0;
    else
        vecna_cena_m2 = cena_m2;
    vecna_hodnota_parcela = roundHalfUp(value);
    return vecna_hodnota_parcela;
}
