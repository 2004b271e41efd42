#include "datacard/cardcreation.h"

#include "cadastre/territory/ruianmanager.h"
#include "datacard/arealayout.h"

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

static void InitFromRUIAN(DKartaParcela &card)
{
    LookupRUIANParcela(card.KU, card.parcelaKN.IdKN, card.parcelaRUIAN);
    card.InitPorovnavaciFromKN();
}

// ---- a card for each kind of property

namespace {

// Makes the card of a property that has none.
class Creator {
public:
    Creator(DKarta_Manager &cards, const CardKey &key)
        : cards(cards)
        , key(key)
    {
    }

    DKartaBase &operator()(const KN_Parcela_Ex *parcel) const
    {
        return parcel->SOUCASTI_STAVBA.exists() ? CreateStavbaFromParcela(*parcel) : CreateParcelaFromKN(*parcel);
    }
    DKartaBase &operator()(const KN_PS *right) const
    {
        return right->SOUCASTI_STAVBA.exists() ? CreateStavbaFromPS(*right) : CreatePSFromKN(*right);
    }
    DKartaBase &operator()(const KN_Stavba_Ex *building) const { return CreateStavbaFromKN(*building); }
    DKartaBase &operator()(const KN_Jednotka *unit) const { return CreateJednotkaFromKN(*unit); }
    DKartaBase &operator()(const KN_Parcela_PZE *parcel) const { return CreateParcelaFromPZE(*parcel); }

private:
    template <class Card> Card &create(CardType type, const QString &name, const KN_ParcelaBase &parcel) const
    {
        Card &card = *cards.Create<Card>(key);
        card.DK_Typ = type;
        card.Nazev = name;
        card.parcelaKN = parcel;
        return card;
    }
    template <class Item> static Item firstOf(const std::vector<Item> &items)
    {
        return items.empty() ? Item() : items.front();
    }

    DKartaBase &CreateStavbaFromKN(const KN_Stavba_Ex &building) const
    {
        auto &card = create<DKartaStavba>(CardType::Building, building.FormatText(), firstOf(building.ParcelyStavby));
        card.stavbaKN = building;
        InitFromRUIAN(card);
        card.PorovnavaciP.InitFromKN(card.parcelaKN);
        return card;
    }
    DKartaBase &CreateStavbaFromParcela(const KN_Parcela_Ex &parcel) const
    {
        auto &card = create<DKartaStavba>(CardType::BuildingOnParcel, parcel.FormatText(true), parcel);
        card.stavbaKN = parcel.SOUCASTI_STAVBA;
        InitFromRUIAN(card);
        card.PorovnavaciP.InitFromKN(card.parcelaKN);
        return card;
    }
    DKartaBase &CreateStavbaFromPS(const KN_PS &right) const
    {
        auto &card = create<DKartaStavba>(CardType::BuildingOfRight, right.FormatText(), firstOf(right.PARCELY));
        card.stavbaKN = right.SOUCASTI_STAVBA;
        InitFromRUIAN(card);
        return card;
    }
    DKartaBase &CreateParcelaFromKN(const KN_Parcela_Ex &parcel) const
    {
        auto &card = create<DKartaParcela>(CardType::Parcel, parcel.FormatText(true), parcel);
        if (parcel.STAVBA_NA_PARCELE.exists())
            card.stavbaKN = parcel.STAVBA_NA_PARCELE;
        InitFromRUIAN(card);
        return card;
    }
    DKartaBase &CreateParcelaFromPZE(const KN_Parcela_PZE &parcel) const
    {
        auto &card = create<DKartaParcela>(CardType::OldParcel, parcel.number(), parcel);
        InitFromRUIAN(card);
        return card;
    }
    DKartaBase &CreateJednotkaFromKN(const KN_Jednotka &unit) const
    {
        const QString name = QString("%1/%2").arg(unit.CISLO_BUDOVY).arg(unit.CISLO_JEDNOTKY);
        auto &card = create<DKartaJednotka>(CardType::Unit, name, firstOf(unit.Parcely));
        card.jednotkaKN = unit;
        card.stavbaKN = firstOf(unit.Stavby);
        InitFromRUIAN(card);
        return card;
    }
    DKartaBase &CreatePSFromKN(const KN_PS &right) const
    {
        auto &card = create<DKartaPS>(CardType::BuildingRight, right.FormatText(), firstOf(right.PARCELY));
        LookupRUIANParcela(card.KU, card.parcelaKN.IdKN, card.parcelaRUIAN);
        return card;
    }

    DKarta_Manager &cards;
    CardKey key;
};

} // namespace

DKartaBase *CreateMissingCard(DKarta_Manager &cards, const CardBasis &basis, const LV_Item &sheet,
                              const NemPointer &property)
{
    const CardKey key = {sheet.KU_Kod, idOf(property)};
    if (!key.KU || !key.IdKN || cards.find(key)) // no file of a card without them would be read again
        return nullptr;
    DKartaBase &card = std::visit(Creator(cards, key), property);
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
