// The parts that several kinds of cards have, found by their type: findPart<DKarta_TechStav>(anyCard).
#pragma once

#include "datacard/card.h"

#include <concepts>

namespace cardPartsDetail {

// Much quicker to compile than a tuple of them, which would offer as much.
template <class Part, class First, class... Others> Part *pick(First &first, Others &...others)
{
    if constexpr (std::same_as<Part, First>)
        return &first;
    else if constexpr (sizeof...(Others) != 0)
        return pick<Part>(others...);
    else
        return nullptr;
}

template <class Part> Part *find(DKartaStavba &c)
{
    return pick<Part>(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.stavbaRUIAN, c.PENB, c.Provedeni, c.TechStav, c.Prostor,
                      c.Nakladova, c.NakladovaP, c.Vymery, c.Vynosova, c.PorovnavaciP, c.PozOdpocet);
}
template <class Part> Part *find(DKartaParcela &c)
{
    return pick<Part>(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.NakladovaP, c.PorovnavaciP, c.Vynosova);
}
template <class Part> Part *find(DKartaJednotka &c)
{
    return pick<Part>(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.stavbaRUIAN, c.Jednotka_Popis, c.PENB, c.Provedeni,
                      c.TechStav, c.Prislusenstvi, c.Vymery, c.Nakladova, c.Vynosova);
}
template <class Part> Part *find(DKartaPS &c)
{
    return pick<Part>(c.CenyRekap, c.parcelaKN, c.stavbaKN);
}

} // namespace cardPartsDetail

// Null when that kind of card has none.
template <class Part> Part *findPart(DKartaBase &card)
{
    return card.visit([](auto &own) { return cardPartsDetail::find<Part>(own); });
}
template <class Part> const Part *findPart(const DKartaBase &card)
{
    return findPart<Part>(const_cast<DKartaBase &>(card));
}
