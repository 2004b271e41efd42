#include "datacard/cardchanges.h"

// ---- from one kind to another

// All that doesn't depend on whether a building stands on the land.
template <class Card, class Source> static void takeLand(Card &card, const Source &source, CardType type)
{
    static_cast<DKartaBase &>(card) = source;
    card.DK_Typ = type;
    card.parcelaKN = source.parcelaKN;
    card.parcelaRUIAN = source.parcelaRUIAN;
    card.Popis = source.Popis;
    if constexpr (requires { source.Vynosova; }) {
        card.NakladovaP = source.NakladovaP;
        card.PorovnavaciP = source.PorovnavaciP;
        card.Vynosova = source.Vynosova;
    }
    card.PorovnavaciP.InitFromKN(card.parcelaKN); // or no analysis could price it

    // No calculation of the new kind would ever replace these.
    DKarta_Ceny &ceny = card.CenyRekap;
    ceny.Porovnavaci_Odpocet_Pozemek = ceny.Porovnavaci_Pripocet_Pozemek = ceny.Porovnavaci_ZapocitatelnaPlocha = 0;
    ceny.obestaveny_prostor = ceny.zplocha_1NP = 0;
    ceny.PorovnavaciCena_IsPrumer = ceny.VecnaJCena_IsPrumer = false;
}

static void buildOn(DKartaStavba &building, const DKartaBase &land)
{
    if (const auto *parcel = land.as<DKartaParcela>())
        takeLand(building, *parcel, CardType::BuildingOnParcel);
    else
        takeLand(building, *land.as<DKartaPS>(), CardType::BuildingOfRight);
    building.Provedeni.InitKonstrukce(building.stavbaRUIAN);
}

static void planUnit(DKartaJednotka &unit, const DKartaParcela &parcel)
{
    unit.DK_Typ = CardType::Unit;
    unit.Nazev = "Budoucí jednotka";
    unit.inSubject = parcel.inSubject;
    unit.parcelaKN = parcel.parcelaKN;
    unit.parcelaRUIAN = parcel.parcelaRUIAN;
    unit.Provedeni.InitKonstrukce(unit.stavbaRUIAN);
}

static bool isVacant(CardKind kind)
{
    return kind == CardKind::Parcel || kind == CardKind::BuildingRight;
}

static bool canBecome(CardKind current, CardKind future)
{
    return future == current || (future == CardKind::Building && isVacant(current))
           || (future == CardKind::Parcel && current == CardKind::Building)
           || (future == CardKind::Unit && current == CardKind::Parcel);
}

static bool writeNew(DKarta_Manager &cards, DKartaBase &card, const CardBasis &basis)
{
    card.SyncWithOceneni(basis);
    card.RecalculateFully(basis);
    card.sortRows();
    card.changed = true;
    return cards.Save(card);
}

DKartaBase *CreateFutureCard(DKarta_Manager &cards, const CardBasis &basis, const DKartaBase &current, CardKind kind)
{
    const CardKey key = {current.KU, current.IdKN, true};
    if (cards.find(key) || !canBecome(current.GetKind(), kind))
        return nullptr;
    DKartaBase &card = *cards.Create(kind, key);
    if (kind == current.GetKind())
        card.visit([&current]<class Card>(Card &whole) { whole = *current.as<Card>(); });
    else if (kind == CardKind::Building)
        buildOn(*card.as<DKartaStavba>(), current);
    else if (kind == CardKind::Parcel)
        takeLand(*card.as<DKartaParcela>(), *current.as<DKartaStavba>(), CardType::Parcel);
    else
        planUnit(*card.as<DKartaJednotka>(), *current.as<DKartaParcela>());

    if (auto *building = card.as<DKartaStavba>())
        building->NazevStavby = "*budoucí*";
    card.CenyRekap.SB_stav = DKarta_Ceny::FutureState;
    writeNew(cards, card, basis);
    return &card;
}

DKartaStavba *ChangeParcelaToStavba(DKarta_Manager &cards, const CardBasis &basis, const DKartaBase &card)
{
    const CardKey key = cards.keyOf(card);
    auto *building = isVacant(card.GetKind()) && !key.future ? cards.Create<DKartaStavba>(key) : nullptr;
    if (!building)
        return nullptr;
    buildOn(*building, card);
    building->Nazev = *card.Nazev + " souč. stavba nezapsaná v KN";
    building->NazevStavby = "Stavba nezapsaná v KN";

    if (!writeNew(cards, *building, basis)) {
        cards.discard(*building);
        return nullptr;
    }
    const bool isTakenBack = !cards.Delete(card.GetKind(), key) && cards.Delete(CardKind::Building, key);
    return isTakenBack ? nullptr : building;
}

// ---- copying

std::vector<OtherCard> otherCards(const CardLists &cards, const DKartaBase &card)
{
    std::vector<OtherCard> others;
    const auto offer = [&](const DKartaBase &other, const QString &text) {
        if (other.KU == card.KU && other.IdKN != card.IdKN)
            others.push_back({{other.KU, other.IdKN}, text});
    };
    if (card.GetKind() == CardKind::Building)
        for (const DKartaStavba &building : cards.current<DKartaStavba>())
            offer(building, building.Nazev);
    if (card.GetKind() == CardKind::Unit)
        for (const DKartaJednotka &unit : cards.current<DKartaJednotka>())
            offer(unit, unit.GetDisplayName());
    return others;
}

// What buildings and units both have.
template <class Card> static void copyHouse(Card &card, const Card &source)
{
    card.CenyRekap = source.CenyRekap;
    card.stavbaRUIAN.Kanal = source.stavbaRUIAN.Kanal;
    card.stavbaRUIAN.Plyn = source.stavbaRUIAN.Plyn;
    card.stavbaRUIAN.Voda = source.stavbaRUIAN.Voda;
    card.PENB = source.PENB;
    card.Provedeni = source.Provedeni;
    card.TechStav = source.TechStav;
    card.Nakladova = source.Nakladova;
    card.Vymery = source.Vymery;
    card.Vynosova = source.Vynosova;
}

static void copyData(DKartaStavba &card, const DKartaStavba &source)
{
    copyHouse(card, source);
    card.NazevStavby = source.NazevStavby;
    card.Popis = source.Popis;
    card.Prostor = source.Prostor;
    card.NakladovaP = source.NakladovaP;
}

static void copyData(DKartaJednotka &card, const DKartaJednotka &source)
{
    copyHouse(card, source);
    card.Jednotka_Popis = source.Jednotka_Popis;
    card.Prislusenstvi = source.Prislusenstvi;
}

bool copyCardData(DKartaBase &card, const DKartaBase &source, const CardBasis &basis, bool hasFutureCard)
{
    if (card.GetKind() != source.GetKind() || isVacant(card.GetKind()))
        return false;
    const bool isFuture = card.isFuture();
    if (auto *building = card.as<DKartaStavba>())
        copyData(*building, *source.as<DKartaStavba>());
    else
        copyData(*card.as<DKartaJednotka>(), *source.as<DKartaJednotka>());
    if (isFuture || hasFutureCard || source.isFuture())
        card.CenyRekap.SB_stav = isFuture ? DKarta_Ceny::FutureState : DKarta_Ceny::CurrentState;
    card.SetValuedShare(basis.valuedShare(card.KU, card.IdKN));
    card.RecalculateFully(basis);
    card.changed = true;
    return true;
}
