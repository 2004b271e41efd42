#include "datacard/store/cardlists.h"

#include "datacard/card.h"

CardPointer makeCard(CardKind kind)
{
    switch (kind) {
    case CardKind::Building: return std::make_shared<DKartaStavba>();
    case CardKind::Parcel: return std::make_shared<DKartaParcela>();
    case CardKind::Unit: return std::make_shared<DKartaJednotka>();
    default: return std::make_shared<DKartaPS>();
    }
}

CardPointer copyOf(const DKartaBase &card)
{
    return card.visit([]<class Card>(const Card &whole) -> CardPointer { return std::make_shared<Card>(whole); });
}

std::size_t CardLists::placeOf(CardKind kind, bool future)
{
    Q_ASSERT(kind != CardKind::None);
    return std::size_t(std::ranges::find(kinds, kind) - kinds) + (future ? std::size(kinds) : 0);
}

DKartaBase *CardLists::find(CardKind kind, const CardKey &key) const
{
    return kind == CardKind::None ? nullptr : listOf(kind, key.future).byKey.value(key);
}

DKartaBase *CardLists::find(const CardKey &key) const
{
    for (const CardKind kind : kinds)
        if (DKartaBase *card = find(kind, key))
            return card;
    return nullptr;
}

DKartaBase *CardLists::FindCard(const CardKey &key, const PosudekMetodika &metodika) const
{
    if (key.future && !metodika.CenaSB)
        return nullptr;
    DKartaBase *card = find(key);
    return card ? card : find(key.inState(false));
}

CardKind CardLists::GetCardKind(const CardKey &key) const
{
    const DKartaBase *card = find(key);
    return card ? card->GetKind() : CardKind::None;
}

CardKey CardLists::keyOf(const DKartaBase &card) const
{
    const CardKey future = {card.KU, card.IdKN, true};
    return future.inState(find(card.GetKind(), future) == &card);
}

std::vector<DKartaBase *> CardLists::all() const
{
    std::vector<DKartaBase *> cards;
    for (const List &list : lists)
        for (const CardPointer &card : list.cards)
            cards.push_back(card.get());
    return cards;
}

DKartaBase *CardLists::add(CardPointer card, const CardKey &key)
{
    List &list = lists[placeOf(card->GetKind(), key.future)];
    Q_ASSERT(!list.byKey.contains(key));
    list.byKey.insert(key, card.get());
    return list.cards.emplace_back(std::move(card)).get();
}

void CardLists::remove(CardKind kind, const CardKey &key)
{
    List &list = lists[placeOf(kind, key.future)];
    std::erase_if(list.cards, [gone = list.byKey.take(key)](const CardPointer &card) { return card.get() == gone; });
}
