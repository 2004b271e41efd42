#include "datacard/arealayout.h"

#include "datacard/facts/changes.h"

CardStoreys storeysOf(const DKartaBase &card)
{
    if (const auto *building = card.as<DKartaStavba>()) {
        const DKarta_Prostor &space = building->Prostor;
        const bool hasOnlyOne = space.NP_pocet == 1 && space.PP_pocet == 0 && space.podkrovi_pocet == 0;
        return {storeyChoices(space.PP_pocet, space.NP_pocet, space.podkrovi_pocet), space.NP_pocet == 0,
                hasOnlyOne ? groundFloor : 0};
    }
    if (const auto *unit = card.as<DKartaJednotka>()) {
        constexpr quint32 cellars = 2, attics = 2; // a unit's card doesn't count those of its house
        const DKarta_Jednotka_Popis &flat = unit->Jednotka_Popis;
        return {storeyChoices(cellars, flat.dum_np, attics), flat.dum_np == 0 || flat.podlaziKod == 0, flat.podlaziKod};
    }
    return {};
}

std::optional<Kategorie> ownCategoryOf(const DKartaBase &card)
{
    const auto *parcel = card.as<DKartaParcela>();
    if (!parcel)
        return {};
    DKarta_PorovnavaciP undivided;
    undivided.InitFromKN(parcel->parcelaKN);
    return undivided.PlochaZ.kategorie();
}

MenuList categoryMenuOf(const DKartaBase &card)
{
    if (const auto *building = card.as<DKartaStavba>())
        return buildingCategoryMenu(building->stavbaKN.ZPVYBU_KOD);
    if (const auto *unit = card.as<DKartaJednotka>())
        return unitCategoryMenu(unit->jednotkaKN.ZPVYJE_KOD);
    return landCategoryMenu(ownCategoryOf(card), true);
}

std::span<const CountableType> countableTypesOf(const DKartaBase &card)
{
    switch (card.GetKind()) {
    case CardKind::Building: return countableTypesOfBuildings();
    case CardKind::Unit: return countableTypesOfUnits();
    default: return {};
    }
}

bool permitsCountableAreas(const DKartaBase &card)
{
    // Not known, a dwelling, a family house, a holiday home.
    static constexpr quint32 ofBuildings[] = {0, 3, 7, 8};
    // Not known, a flat, a studio, an unfinished unit, and the two groups with flats.
    static constexpr quint32 ofUnits[] = {0, 1, 2, 6, 7, 9};
    if (const auto *building = card.as<DKartaStavba>())
        return std::ranges::count(ofBuildings, building->stavbaKN.ZPVYBU_KOD);
    const auto *unit = card.as<DKartaJednotka>();
    return unit && std::ranges::count(ofUnits, unit->jednotkaKN.ZPVYJE_KOD);
}

void addAreaRow(DKarta_Vymery &areas, quint32 storey)
{
    DKarta_Vymera_Item row;
    if (!areas.Vymery.empty()) {
        const DKarta_Vymera_Item &last = areas.Vymery.back();
        row.umisteni_ID = last.umisteni_ID;
        row.setCategory({last.kategorie, last.podkategorie, last.kategorie_jednotka, last.kategorie_txt});
    }
    if (storey)
        row.umisteni_ID = storey;
    if (areas.zap_plochy)
        row.setCategory(*GetKategorie(category::Residential));
    areas.Vymery.push_back(std::move(row));
}

bool isCountable(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas)
{
    return areas.zap_plochy && row.kategorie == category::Residential;
}

bool hasLowPart(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas)
{
    return isCountable(row, areas) && row.z_calc_flag & CountableType::SlopedCeiling;
}

CountingGap countingGap(const DKarta_Vymera_Item &row, const DKarta_Vymery &areas)
{
    if (!isCountable(row, areas) || row.kategorie_jednotka == AreaUnit::Pieces)
        return CountingGap::None;
    if (row.z_typ_kod == 0 && row.z_koef == 0)
        return CountingGap::NoType;
    if (!row.countsOnItsStorey() && row.umisteni_ID == 0)
        return CountingGap::NoStorey;
    return row.vymera_pod13 > row.vymera ? CountingGap::LowPartTooLarge : CountingGap::None;
}

static void dropUnusedPieces(AreaRow &row, Changes &changes)
{
    if (row.kategorie_jednotka == AreaUnit::SquareMetres)
        changes.store(row.ks, 0);
}

bool dropUnusedEntries(DKarta_Vymery &areas)
{
    Changes changes;
    for (DKarta_Vymera_Item &row : areas.Vymery) {
        dropUnusedPieces(row, changes);
        if (row.kategorie_jednotka == AreaUnit::Pieces || !hasLowPart(row, areas))
            changes.store(row.vymera_pod13, 0);
    }
    return changes.any();
}

bool dropUnusedEntries(DKarta_Vynosova &income)
{
    Changes changes;
    for (AreaRow &row : income.Pronajate)
        dropUnusedPieces(row, changes);
    for (AreaRow &row : income.Nepronajate)
        dropUnusedPieces(row, changes);
    if (income.Nepronajate.empty())
        changes.note(!std::exchange(income.takenOver, {}).empty());
    return changes.any();
}

QStringList roomNames(quint32 kategorie)
{
    switch (kategorie) {
    case category::Residential: return {"", "byt"};
    case category::NonResidential: return {"", "obchody", "prodejní plochy", "kanceláře"};
    case category::Storage: return {"", "sklad vytápěný", "sklad nevytápěný"};
    case category::Production: return {"", "lehká výroba", "těžká výroba", "dílny"};
    default: return {};
    }
}
