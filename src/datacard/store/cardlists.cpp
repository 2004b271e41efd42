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

static std::size_t indexOf(CardKind kind)
{
    Q_ASSERT(kind != CardKind::None);
    return std::size_t(std::ranges::find(CardLists::kinds, kind) - CardLists::kinds);
}

std::size_t CardLists::placeOf(CardKind kind, bool future)
{
    return indexOf(kind) + (future ? std::size(kinds) : 0);
}

DKartaBase *CardLists::find(CardKind kind, const CardKey &key) const
{
    const auto found = byKey.find(key);
    return kind == CardKind::None || found == byKey.end() ? nullptr : (*found)[indexOf(kind)];
}

DKartaBase *CardLists::find(const CardKey &key) const
{
    const auto found = byKey.find(key);
    if (found == byKey.end())
        return nullptr;
    const auto first = std::ranges::find_if(*found, std::identity());
    return first == found->end() ? nullptr : *first;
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
        for (const CardPointer &card : list)
            cards.push_back(card.get());
    return cards;
}

DKartaBase *CardLists::add(CardPointer card, const CardKey &key)
{
    DKartaBase *&place = byKey[key][indexOf(card->GetKind())];
    Q_ASSERT(!place);
    place = card.get();
    return lists[placeOf(card->GetKind(), key.future)].emplace_back(std::move(card)).get();
}

void CardLists::remove(CardKind kind, const CardKey &key)
{
    const DKartaBase *gone = find(kind, key);
    if (!gone)
        return;
    byKey[key][indexOf(kind)] = nullptr;
    std::erase_if(lists[placeOf(kind, key.future)], [gone](const CardPointer &card) { return card.get() == gone; });
}
