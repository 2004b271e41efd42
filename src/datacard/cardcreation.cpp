#include "datacard/cardcreation.h"

#include "cadastre/territory/ruianmanager.h"
#include "datacard/arealayout.h"
#include "datacard/cardparts.h"
#include "datacard/sheetfacts.h"

// ---- what the register adds; without its data the records stay empty

static void LookupRUIANParcela(quint32 KU, quint64 IdKN, CUZK_RUIAN_Parcela &target)
{
    const auto area = IdKN ? g_RuianManager.FindKU(KU) : nullptr;
    if (const CUZK_RUIAN_Parcela *parcel = area ? area->findParcela(IdKN) : nullptr)
        target = *parcel;
}

static void LookupRUIANStavba(quint32 KU, quint64 IdKN, CUZK_RUIAN_Stavba &target)
{
    const auto area = IdKN ? g_RuianManager.FindKU(KU) : nullptr;
    if (const CUZK_RUIAN_Stavba *building = area ? area->FindStavbaOnParcel(IdKN, 0) : nullptr)
        target = *building;
}

// For a building, or the house of a unit.
template <class Card> static void describeHouse(Card &card)
{
    LookupRUIANStavba(card.KU, card.stavbaKN.IdKN, card.stavbaRUIAN);
    LookupRUIANParcela(card.KU, card.parcelaKN.IdKN, card.parcelaRUIAN);
    card.Provedeni.InitKonstrukce(card.stavbaRUIAN);
    if (card.stavbaRUIAN.Dokonceni.day)
        card.TechStav.Dokonceni = card.stavbaRUIAN.Dokonceni;
}

static void InitFromRUIAN(DKartaStavba &card)
{
    describeHouse(card);
    const CUZK_RUIAN_Stavba &building = card.stavbaRUIAN;
    card.Prostor.zplocha_1NP_r = building.ZPlocha ? building.ZPlocha : building.ComputeBuiltUpArea();
    card.Prostor.obestaveny_prostor_r = building.ObProstor;
    if (building.Podlazi == 1) // of more the register doesn't tell how many lie above the ground
        card.Prostor.NP_pocet = 1;
    card.Vymery.zap_plochy = permitsCountableAreas(card);
}

static void InitFromRUIAN(DKartaJednotka &card)
{
    enum : quint32 { WithLift = 1, WithoutLift = 2 };
    describeHouse(card);
    const CUZK_RUIAN_Stavba &house = card.stavbaRUIAN;
    card.Jednotka_Popis.dum_np = house.Podlazi;
    if (house.Vytah == WithLift || house.Vytah == WithoutLift)
        card.Jednotka_Popis.vytah = house.Vytah == WithLift ? "Ano" : "Ne";
    card.Vymery.zap_plochy = permitsCountableAreas(card);
}

template <class Land> static void InitFromRUIAN(Land &card)
{
    LookupRUIANParcela(card.KU, card.parcelaKN.IdKN, card.parcelaRUIAN);
}

void describeByRegister(DKartaBase &card)
{
    card.visit([](auto &own) { InitFromRUIAN(own); });
}

// ---- a card for each property

DKartaBase *CreateMissingCard(DKarta_Manager &cards, const CardBasis &basis, const LV_Item &sheet,
                              const NemPointer &property)
{
    const CardKey key = {sheet.KU_Kod, idOf(property)};
    if (!key.KU || !key.IdKN || cards.find(key)) // no file of a card without them would be read again
        return nullptr;
    const SheetFacts facts = factsOf(property);
    DKartaBase &card = *cards.Create(kindOf(facts.type), key);
    card.DK_Typ = facts.type;
    takeFacts(card, facts);
    describeByRegister(card);
    if (includesLand(facts.type) || facts.type == CardType::Building)
        findPart<DKarta_PorovnavaciP>(card)->InitFromKN(facts.parcel);
    card.SyncWithOceneni(basis);
    return &card;
}

DKartaBase *provideCard(DKarta_Manager &cards, const PosudekData &valuation, const PropertyKey &property)
{
    const auto found = valuation.sheets->findProperty(property);
    if (!found)
        return nullptr;
    const CardKey key = {property.territory, property.id};
    if (DKartaBase *card = CreateMissingCard(cards, valuation, *found->sheet, found->property)) {
        card->inSubject = valuation.sheets->list.ContainsNem(key.KU, key.IdKN);
        card->RecalculateFully(valuation);
        cards.Save(*card);
    }
    return cards.find(key);
}

void CreateMissingDataCards(DKarta_Manager &cards, const PosudekData &valuation)
{
    const CardBasis basis(valuation);
    bool hasCreated = false;
    valuation.sheets->ForEachSubjectItem([&]<class Property>(const LV_Item &sheet, PropertyKind, Property &property) {
        if constexpr (std::same_as<Property, KN_Parcela_Ex>)
            if (property.SOUCASTI_STAVBA.exists())
                return;
        if constexpr (std::derived_from<Property, KN_ParcelaBase>)
            if (DKartaBase *card = CreateMissingCard(cards, basis, sheet, &property)) {
                card->RecalculateFully(basis);
                hasCreated = true;
            }
    });
    if (hasCreated)
        cards.SaveAll();
}
