// Data cards in memory: a list for each kind and state, in the order in which the cards came.
//
//     if (DKartaBase *card = cards.find(key)) ...
//     for (DKartaStavba &building : cards.current<DKartaStavba>()) ...
//
// A pointer to a card is good until the next event is handled; whoever needs the card for longer keeps its key.
#pragma once

#include "datacard/cardkey.h"
#include "datacard/facts/cardtype.h"

#include <QHash>

#include <array>
#include <memory>
#include <ranges>
#include <vector>

struct DKartaBase;
struct PosudekMetodika;

// Owns a card of any kind.
using CardPointer = std::shared_ptr<DKartaBase>;

// An empty card of that kind, and a second one like the given.
CardPointer makeCard(CardKind kind);
CardPointer copyOf(const DKartaBase &card);

class CardLists {
public:
    // In this order a property's card is looked for.
    static constexpr CardKind kinds[] = {CardKind::Building, CardKind::Parcel, CardKind::Unit, CardKind::BuildingRight};

    // ---- finding; null when there is none

    // The card of that very state, of whichever kind.
    DKartaBase *find(const CardKey &key) const;
    DKartaBase *find(CardKind kind, const CardKey &key) const;
    template <class Card> Card *find(const CardKey &key) const { return static_cast<Card *>(find(Card::kind, key)); }
    // The card that speaks for a state. A property without a future card answers with its current one, and none answers
    // for the future while the methodology doesn't value it.
    DKartaBase *FindCard(const CardKey &key, const PosudekMetodika &metodika) const;
    CardKind GetCardKind(const CardKey &key) const;
    // Of a listed card.
    CardKey keyOf(const DKartaBase &card) const;

    // ---- walking

    template <class Card> auto list(bool future) const
    {
        return listOf(Card::kind, future)
               | std::views::transform([](const CardPointer &card) -> Card & { return static_cast<Card &>(*card); });
    }
    template <class Card> auto current() const { return list<Card>(false); }
    // The current buildings, parcels, units and building rights, then the future ones.
    std::vector<DKartaBase *> all() const;

protected:
    using List = std::vector<CardPointer>;
    const List &listOf(CardKind kind, bool future) const { return lists[placeOf(kind, future)]; }
    // The list of the card's kind doesn't hold the key yet.
    DKartaBase *add(CardPointer card, const CardKey &key);
    void remove(CardKind kind, const CardKey &key);
    void reserve(std::size_t cards) { byKey.reserve(qsizetype(cards)); }

private:
    static std::size_t placeOf(CardKind kind, bool future);

    std::array<List, 2 * std::size(kinds)> lists;
    // The cards of a property in one state, in the order of the kinds; null where it has none.
    QHash<CardKey, std::array<DKartaBase *, std::size(kinds)>> byKey;
};
