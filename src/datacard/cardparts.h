// The parts that several kinds of cards have, found by their type: findPart<DKarta_TechStav>(anyCard).
#pragma once

#include "datacard/card.h"

#include <tuple>

namespace cardparts_detail {

inline auto partsOf(DKartaStavba &c)
{
    return std::tie(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.stavbaRUIAN, c.PENB, c.Provedeni, c.TechStav, c.Prostor,
                    c.Nakladova, c.NakladovaP, c.Vymery, c.Vynosova, c.PorovnavaciP, c.PozOdpocet);
}
inline auto partsOf(DKartaParcela &c)
{
    return std::tie(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.NakladovaP, c.PorovnavaciP, c.Vynosova);
}
inline auto partsOf(DKartaJednotka &c)
{
    return std::tie(c.CenyRekap, c.parcelaKN, c.stavbaKN, c.stavbaRUIAN, c.Jednotka_Popis, c.PENB, c.Provedeni,
                    c.TechStav, c.Prislusenstvi, c.Vymery, c.Nakladova, c.Vynosova);
}
inline auto partsOf(DKartaPS &c)
{
    return std::tie(c.CenyRekap, c.parcelaKN, c.stavbaKN);
}

template <class Part, class... Parts> Part *pick(std::tuple<Parts &...> parts)
{
    if constexpr ((std::same_as<Part, Parts> || ...))
        return &std::get<Part &>(parts);
    else
        return nullptr;
}

} // namespace cardparts_detail

// Null when that kind of card has none.
template <class Part> Part *findPart(DKartaBase &card)
{
    return card.visit([](auto &own) { return cardparts_detail::pick<Part>(cardparts_detail::partsOf(own)); });
}
template <class Part> const Part *findPart(const DKartaBase &card)
{
    return findPart<Part>(const_cast<DKartaBase &>(card));
}
