#include "datacard/methods/landcomparison.h"

#include "cadastre/codelists.h"
#include "datacard/facts/cardbasis.h"
#include "datacard/facts/changes.h"
#include "datacard/facts/partofparcel.h"
#include "foundation/rounding.h"
#include "valuation/comparables.h"
#include "valuation/open/openvaluation.h"

#include <algorithm>

std::span<const Field> DKarta_PorovnavaciP_Item::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_PorovnavaciP_Item::druh>("druh"),
        field<&DKarta_PorovnavaciP_Item::vyuziti>("vyuziti"),
        field<&DKarta_PorovnavaciP_Item::kategorie_txt>("kategorie_txt"),
        field<&DKarta_PorovnavaciP_Item::kategorie_jednotka>("kategorie_jednotka"),
        field<&DKarta_PorovnavaciP_Item::ZPF>("ZPF"),
        field<&DKarta_PorovnavaciP_Item::vymera>("vymera"),
        field<&DKarta_PorovnavaciP_Item::vymera_zadana>("vymera_zadana", {.optional = true}),
        field<&DKarta_PorovnavaciP_Item::ks>("ks"),
        field<&DKarta_PorovnavaciP_Item::cena_m2>("cena_m2"),
        field<&DKarta_PorovnavaciP_Item::hodnota>("hodnota"),
        field<&DKarta_PorovnavaciP_Item::puvod>("puvod", {.optional = true}),
    };
    return table;
}

std::span<const Field> DKarta_PorovnavaciP::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_PorovnavaciP::Ceny_Lock>("Ceny_Lock"),
        field<&DKarta_PorovnavaciP::PlochaZ>("PlochaZ"),
        field<&DKarta_PorovnavaciP::Plocha1>("Plocha1"),
        field<&DKarta_PorovnavaciP::Plocha2>("Plocha2"),
        field<&DKarta_PorovnavaciP::Plocha3>("Plocha3"),
        field<&DKarta_PorovnavaciP::Plocha4>("Plocha4"),
        field<&DKarta_PorovnavaciP::Plocha5>("Plocha5"),
        field<&DKarta_PorovnavaciP::porovnavaci_cena_m2>("porovnavaci_cena_m2", {.decimals = 4}),
        field<&DKarta_PorovnavaciP::porovnavaci_hodnota_parcela>("porovnavaci_hodnota_parcela", {.decimals = 2}),
        field<&DKarta_PorovnavaciP::Stani_ks>("Stani_ks"),
        field<&DKarta_PorovnavaciP::Stani_m2>("Stani_m2"),
    };
    return table;
}

std::span<const Field> DKarta_PozOdpocet::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_PozOdpocet::Odpocet>("Odpocet"),
        field<&DKarta_PozOdpocet::vymera>("vymera"),
        field<&DKarta_PozOdpocet::cena_m2>("cena_m2"),
        field<&DKarta_PozOdpocet::odpocet_hodnota>("odpocet_hodnota"),
    };
    return table;
}

void DKarta_PorovnavaciP_Item::setCategory(const Kategorie &chosen)
{
    druh = chosen.code;
    vyuziti = chosen.subcode;
    kategorie_jednotka = chosen.unit;
    kategorie_txt = chosen.text;
    if (chosen.unit == AreaUnit::SquareMetres)
        ks = 0;
}

Kategorie DKarta_PorovnavaciP_Item::kategorie() const
{
    return {druh, vyuziti, kategorie_jednotka, kategorie_txt.isEmpty() ? GetKategorieText(druh) : *kategorie_txt};
}

void DKarta_PorovnavaciP::divide(quint32 area)
{
    for (const auto member : parts) {
        DKarta_PorovnavaciP_Item &part = this->*member;
        if (part.druh == category::None) {
            part.vymera = part.vymera_zadana = 0;
            part.cena_m2 = part.hodnota = 0;
        }
        fitInto(area, part.vymera, part.vymera_zadana);
        if (Ceny_Lock == AgriculturalPrices)
            part.vymera_zadana = 0; // nobody entered it
        area -= part.vymera;
    }
    PlochaZ.vymera = area;
}

void DKarta_PorovnavaciP::divideFarmland(quint32 kind, const std::map<quint32, quint32> &areas)
{
    *this = {};
    Ceny_Lock = AgriculturalPrices;
    const Kategorie category = GetKategorie(kind).value_or(Kategorie());
    std::size_t used = 0;
    for (const auto &[ZPF, area] : areas) {
        DKarta_PorovnavaciP_Item &part = *allParts().at(used++); // as many as there are classes
        part.druh = kind;
        part.kategorie_txt = ZPF ? QString("%1 (%2)").arg(*category.text).arg(ZPF) : *category.text;
        part.kategorie_jednotka = category.unit;
        part.ZPF = ZPF;
        part.vymera = area;
    }
}

bool DKarta_PorovnavaciP::Calculate(quint32 area, quint64 IdKN, const CardBasis &basis)
{
    divide(area);

    bool priceChanged = UpdateCena(PlochaZ, IdKN, basis);
    PlochaZ.hodnota = PlochaZ.vymera * PlochaZ.cena_m2;
    double total = PlochaZ.hodnota;
    Stani_ks = 0;
    Stani_m2 = 0;
    for (const auto member : parts) {
        DKarta_PorovnavaciP_Item &part = this->*member;
        priceChanged |= UpdateCena(part, IdKN, basis);
        if (part.kategorie_jednotka == AreaUnit::SquareMetres)
            part.hodnota = part.vymera * part.cena_m2;
        else if (part.kategorie_jednotka == AreaUnit::Pieces)
            part.hodnota = part.ks * part.cena_m2;
        total += part.hodnota;
        if (part.druh == category::OutdoorParkingArea || part.druh == category::OutdoorParkingPlace) {
            Stani_ks += part.ks;
            Stani_m2 += part.vymera;
        }
    }

    porovnavaci_hodnota_parcela = roundHalfUp(total, 0.01);
    porovnavaci_cena_m2 = area ? roundHalfUp(total / area, 0.0001) : 0;
    return priceChanged;
}

bool DKarta_PorovnavaciP::UpdateCena(DKarta_PorovnavaciP_Item &part, quint64 IdKN, const CardBasis &basis) const
{
    std::optional<double> price;
    if (Ceny_Lock == MarketAnalysis)
        price = basis.valuation.marketEvaluation->chosenPrice(part.druh);
    else if (Ceny_Lock == AgriculturalPrices)
        price = basis.agriculturalPrice(IdKN, part.druh, part.ZPF);
    return price && Changes().store(part.cena_m2, *price);
}

bool DKarta_PorovnavaciP::isLocked(const DKarta_PorovnavaciP_Item &part, const AnalyzaVyhodnoceni &market) const
{
    return Ceny_Lock == AgriculturalPrices || (Ceny_Lock == MarketAnalysis && market.chosenPrice(part.druh));
}

bool DKarta_PorovnavaciP::hasLostPrice(const DKarta_PorovnavaciP_Item &part, const AnalyzaVyhodnoceni &market) const
{
    return part.puvod == PriceOrigin::LostAnalysis
           || (Ceny_Lock == AgriculturalPrices && !market.chosenPrice(part.druh));
}

bool DKarta_PorovnavaciP::noteOrigins(const AnalyzaVyhodnoceni &market)
{
    bool hasLost = false;
    for (DKarta_PorovnavaciP_Item *part : allParts()) {
        std::optional<double> price = market.chosenPrice(part->druh);
        if (price && Ceny_Lock == AgriculturalPrices)
            price = part->cena_m2; // which the table has made of it
        if (part->druh != category::None)
            hasLost |= noteOrigin(part->puvod, Ceny_Lock != EnteredPrices, part->cena_m2, price);
    }
    return hasLost;
}

void DKarta_PorovnavaciP::toggleLock()
{
    if (Ceny_Lock == AgriculturalPrices) {
        for (const auto member : parts)
            this->*member = {};
        const Kategorie kind = GetKategorie(PlochaZ.druh).value_or(Kategorie());
        PlochaZ.ZPF = 0;
        PlochaZ.kategorie_txt = kind.text;
        PlochaZ.kategorie_jednotka = kind.unit;
    }
    Ceny_Lock = Ceny_Lock == EnteredPrices ? MarketAnalysis : EnteredPrices;
}

bool DKarta_PorovnavaciP::InitFromKN(const KN_ParcelaBase &parcel)
{
    if (PlochaZ.druh || PlochaZ.vyuziti)
        return false;
    if (!parcel.DRUPOZ_KOD) {
        PlochaZ.druh = category::SimplifiedRegister;
        return true;
    }
    PlochaZ.druh = parcel.DRUPOZ_KOD;
    PlochaZ.vyuziti = parcel.ZPVYPA_KOD;
    const QString kind = DRUPOZ_Table.name(parcel.DRUPOZ_KOD);
    PlochaZ.kategorie_txt = parcel.ZPVYPA_KOD ? kind + " - " + ZPVYPA_Table.name(parcel.ZPVYPA_KOD) : kind;
    return true;
}

bool DKarta_PorovnavaciP::isAverage() const
{
    const auto isPriced = [](const DKarta_PorovnavaciP_Item *part) { return part->vymera != 0 && part->hodnota != 0; };
    return std::ranges::count_if(std::array{&PlochaZ, &Plocha1, &Plocha2}, isPriced) > 1;
}

void DKarta_PozOdpocet::Calculate()
{
    // Taken from zero, since a minus sign would make "-0" of nothing.
    odpocet_hodnota = Odpocet ? 0 - cena_m2 * vymera : 0;
}
