// Rows of data cards in few words.
#pragma once

#include "datacard/card.h"
#include "valuation/comparables.h"

#include <gmock/gmock.h>

constexpr quint32 NP(quint32 number)
{
    return storeyCode(StoreyKind::AboveGround, number);
}
constexpr quint32 PP(quint32 number)
{
    return storeyCode(StoreyKind::Underground, number);
}
constexpr quint32 foundations = storeyCode(StoreyKind::Foundations);
constexpr quint32 attic = storeyCode(StoreyKind::Attic, 1);
constexpr quint32 roof = storeyCode(StoreyKind::Roof);

inline DKarta_Podlazi storeys(quint32 from, quint32 to, double height, double area, double koef = 0, quint32 part = 0)
{
    return {.cast = part,
            .podlazi_kod_od = from,
            .podlazi_kod_do = to,
            .podlazi_pocet = storeyCount(from, to),
            .vyska = height,
            .zastavena_plocha = area,
            .koef = koef};
}

template <class Row = DKarta_Vymera_Item>
Row areaOf(quint32 kategorie, double area, quint32 pieces = 0, quint32 storey = NP(1))
{
    Row row;
    row.setKategorie(GetKategorie(kategorie).value());
    row.umisteni_ID = storey;
    row.vymera = area;
    row.ks = pieces;
    return row;
}

// The countable types that the model has no name for.
enum : quint32 { MainRoom = 1, SlopedRoom = 2, Stairs = 20 };

inline DKarta_Vymera_Item room(quint32 type, double area, double tooLow = 0, quint32 storey = NP(1))
{
    DKarta_Vymera_Item row = areaOf(category::Residential, area, 0, storey);
    row.setCountableType(*std::ranges::find(countableTypesStavba(), type, &CountableType::code));
    row.vymera_pod13 = tooLow;
    return row;
}

inline DKarta_PorovnavaciP_Item landPart(quint32 kategorie, quint32 area, double price, quint32 pieces = 0)
{
    DKarta_PorovnavaciP_Item part{.vymera = area, .ks = pieces, .cena_m2 = price};
    part.setKategorie(GetKategorie(kategorie).value());
    return part;
}

// What an analysis gives for a category that has comparables.
inline AnalyzaVyhodnoceniItem median(quint32 kategorie, double price)
{
    return {.kategorie_druh = kategorie,
            .cena_prumer = 1,
            .cena_median = price,
            .cena_vyber = AnalyzaVyhodnoceniItem::Median,
            .offers = 3};
}
