#include "datacard/store/cardcreation.h"

#include "cadastre/territory/ruianmanager.h"
#include "datacard/arealayout.h"
#include "datacard/cardparts.h"
#include "datacard/sheetfacts.h"
#include "foundation/notices.h"
#include "valuation/open/openvaluation.h"

// ---- what the register adds; without its data the records stay empty

static void LookupRUIANParcela(quint32 KU, quint64 IdKN, CUZK_RUIAN_Parcela &target)
{
    const auto area = IdKN ? g_RuianManager.FindKU(KU) : nullptr;
    if (const CUZK_RUIAN_Parcela *parcel = area ? area->findParcel(IdKN) : nullptr)
        target = *parcel;
}

// What the appraiser has entered meanwhile stays.
template <class Value> static void fill(Value &value, const std::type_identity_t<Value> &told)
{
    if (value == Value())
        value = told;
}

static CUZK_RUIAN_Stavba registeredHouse(const CUZK_RUIAN_Manager_KU &area, const DKartaStavba &card)
{
    return area.wholeBuilding(card.stavbaKN.IdKN);
}

// A house may have several entrances, each with its own storeys, lift and number.
static CUZK_RUIAN_Stavba registeredHouse(const CUZK_RUIAN_Manager_KU &area, const DKartaJednotka &card)
{
    const quint32 entrance = card.jednotkaKN.CISLO_BUDOVY;
    const CUZK_RUIAN_Stavba *house = area.FindStavbaOnParcel(card.stavbaKN.IdKN, entrance);
    return house ? house->atHouseNumber(entrance) : CUZK_RUIAN_Stavba();
}

CUZK_RUIAN_Stavba registeredHouse(const DKartaBase &card)
{
    return card.visit([]<class Card>(const Card &own) {
        if constexpr (requires { own.stavbaRUIAN; })
            if (const auto area = own.stavbaKN.exists() ? g_RuianManager.FindKU(own.KU) : nullptr)
                return registeredHouse(*area, own);
        return CUZK_RUIAN_Stavba();
    });
}

template <class Card> static void LookupRUIANStavba(Card &card)
{
    const CUZK_RUIAN_Stavba house = registeredHouse(card);
    if (!house.Id)
        return;
    const CUZK_RUIAN_Stavba entered = std::exchange(card.stavbaRUIAN, house);
    for (const auto connection : {&CUZK_RUIAN_Stavba::Kanal, &CUZK_RUIAN_Stavba::Plyn, &CUZK_RUIAN_Stavba::Voda})
        if (entered.*connection)
            card.stavbaRUIAN.*connection = entered.*connection;
}

// For a building, or the house of a unit.
template <class Card> static void describeHouse(Card &card)
{
    LookupRUIANStavba(card);
    card.Provedeni.InitKonstrukce(card.stavbaRUIAN);
    card.Provedeni.describeWalls(card.stavbaRUIAN);
    if (card.stavbaRUIAN.Dokonceni.day)
        fill(card.TechStav.Dokonceni, card.stavbaRUIAN.Dokonceni);
}

static void describeBuilding(DKartaStavba &card)
{
    describeHouse(card);
    const CUZK_RUIAN_Stavba &building = card.stavbaRUIAN;
    fill(card.Prostor.zplocha_1NP_r, building.builtUpArea());
    fill(card.Prostor.obestaveny_prostor_r, building.ObProstor);
    if (building.Podlazi == 1) // of more the register doesn't tell how many lie above the ground
        fill(card.Prostor.NP_pocet, 1);
}

static void describeBuilding(DKartaJednotka &card)
{
    enum : quint32 { WithLift = 1, WithoutLift = 2 };
    describeHouse(card);
    const CUZK_RUIAN_Stavba &house = card.stavbaRUIAN;
    fill(card.Jednotka_Popis.dum_np, house.Podlazi);
    if (house.Vytah == WithLift || house.Vytah == WithoutLift)
        fill(card.Jednotka_Popis.vytah, house.Vytah == WithLift ? "Ano" : "Ne");
}

void describeByRegister(DKartaBase &card)
{
    card.visit([](auto &own) {
        LookupRUIANParcela(own.KU, own.parcelaKN.IdKN, own.parcelaRUIAN);
        if constexpr (requires { own.stavbaRUIAN; }) {
            describeBuilding(own);
            own.Vymery.zap_plochy = permitsCountableAreas(own);
        }
    });
}

void completeFromRegister(DKartaBase &card)
{
    card.visit([]<class Card>(Card &own) {
        if (!own.parcelaRUIAN.Id) {
            LookupRUIANParcela(own.KU, own.parcelaKN.IdKN, own.parcelaRUIAN);
            own.changed |= own.parcelaRUIAN.Id != 0;
        }
        if constexpr (requires { own.stavbaRUIAN; })
            if (!own.stavbaRUIAN.Id) {
                describeBuilding(own);
                own.changed |= own.stavbaRUIAN.Id != 0;
            }
    });
}

// ---- a card for each property

DKartaBase *CreateMissingCard(DKarta_Manager &cards, const CardBasis &basis, const LV_Item &sheet,
                              const PropertyPointer &property)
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
        notices::post(Notice::ValuesChanged, {.onlyOf = key.IdKN});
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
