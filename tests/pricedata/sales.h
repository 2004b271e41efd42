// Short ways to put a sale together.
#pragma once

#include "pricedata/pricerecord.h"

using Property = KN_CenovyUdaj_Nemovitost;

constexpr quint32 prachatice = 732630, starePrachatice = 732711; // one municipality
constexpr quint32 abertamy = 600016, hrebecna = 600024;          // another one, in another district
constexpr quint64 ownHouse = 77;

inline Property parcel(quint32 kind, quint32 area = 0)
{
    return {.typ = Property::Parcel, .VymeraParcely = area, .DruhPozemkuKod = kind};
}

inline Property building(quint32 use, quint32 floorArea = 0, quint64 id = 1)
{
    return {.typ = Property::Building, .ZpusobVyuzitiKod = use, .IsknBudovaId = id, .PodlahovaPlocha = floorArea};
}

inline Property builtParcel(quint32 use, quint32 floorArea = 0, quint64 id = 1)
{
    Property property = building(use, floorArea, id);
    property.typ = Property::Parcel;
    property.SoucastiStavba = true;
    property.DruhPozemkuKod = 13;
    return property;
}

inline Property unit(quint32 use, quint64 numerator = 7250, quint64 denominator = 184'317)
{
    return {.typ = Property::Unit,
            .vyuziti_kod = use,
            .podil_citatel = numerator,
            .podil_jmenovatel = denominator,
            .IsknBudovaId = ownHouse};
}

inline Property buildingRight()
{
    return {.typ = Property::BuildingRight};
}

inline KN_CenovyUdaj sale(std::vector<Property> properties, quint64 price = 5'800'000, const char *currency = "CZK")
{
    KN_CenovyUdaj record{.KU = prachatice,
                         .Rizeni_V = "V-12/2024-306",
                         .datumZplatneni = {{5, 3, 2024}},
                         .cena = price,
                         .mena = currency,
                         .listinaTyp = "Smlouva kupní",
                         .Nemovitosti = std::move(properties)};
    record.Classify();
    return record;
}
