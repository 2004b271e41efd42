// One property of a recorded sale: a parcel, building, unit or building right.
#pragma once

#include "foundation/geo/wkt.h"

// The codes of the cadastre's lists that decide what kind of sale it was.
namespace UnitUse {
enum : quint32 { Flat = 1, Studio, Garage, Workshop, OtherRoom, Unfinished, Flats, Rooms, FlatsAndRooms };
}
namespace BuildingUse {
enum : quint32 { BlockOfFlats = 6, FamilyHouse = 7, Garage = 18 };
}
namespace BuildingType {
enum : quint32 { WithHouseNumber = 1, WithRegistrationNumber = 2, WaterWork = 6 };
}

// Stands beside the area of a unit wherever people see it.
constexpr char estimatedFromShare[] = "odhad z podílu";

struct KN_CenovyUdaj_Nemovitost {
    static constexpr const char *element = "Nemovitost";
    static std::span<const Field> fields();
    enum Kind : quint32 { Unknown, Parcel, Building, Unit, BuildingRight };

    // ---- as the office gives them
    quint64 IdKN = 0;
    Kind typ = Unknown;
    quint32 katuzeKod = 0;
    Text<100> text; // "st. 2336/2", "č.p. 280"
    Text<2000> popis;
    double DEF_X = 0, DEF_Y = 0; // definition point
    quint64 teleso_id = 0;       // ownership sheet
    quint32 teleso_cislo = 0;

    // ---- read from those texts
    quint32 jednotka_cislo = 0;
    quint32 cast_obce_kod = 0;
    quint32 CisloDomovni = 0;
    quint32 vyuziti_kod = 0;                         // of a unit
    quint64 podil_citatel = 0, podil_jmenovatel = 0; // its share of the common parts
    bool SoucastiStavba = false;                     // a building is part of the parcel

    // ---- from the territorial register: the parcel, or that on which the building stands
    quint32 KmenoveCislo = 0, PododdeleniCisla = 0;
    quint32 VymeraParcely = 0;
    quint32 ZpusobyVyuzitiPozemku = 0;
    quint32 DruhCislovaniKod = 0; // 1 building parcel, 2 land parcel
    quint32 DruhPozemkuKod = 0;

    // ---- and the building
    quint64 IdentifikacniParcela = 0;
    quint32 TypStavebnihoObjektuKod = 0;
    quint32 ZpusobVyuzitiKod = 0;
    quint64 IsknBudovaId = 0;
    DateDMY Dokonceni;
    quint32 DruhKonstrukceKod = 0;
    quint32 ObestavenyProstor = 0;
    quint32 PocetBytu = 0, PocetPodlazi = 0;
    quint32 PodlahovaPlocha = 0, ZastavenaPlocha = 0;
    Text<50> Ulice;
    quint32 CisloOrientacni = 0;
    Text<2> CisloOrientacniPismeno;
    geo::MultiPolygon Poly;

    // ---- worked out
    double PlochaJednotky = 0; // m², estimated from the share, as is told beside it; 0 when it can't be told
    geo::Box Box;              // around the outline, else the definition point; none without either

    geo::Point point() const { return {DEF_X, DEF_Y}; }
    // A building, or a parcel of which one is a part.
    bool hasBuilding() const { return typ == Building || (typ == Parcel && SoucastiStavba); }
    bool isUnit(quint32 use) const { return typ == Unit && vyuziti_kod == use; }
    // Whether it is the block of flats in which the unit lies.
    bool isHouseOf(const KN_CenovyUdaj_Nemovitost &unit) const;
    // Whether its building's type is one of those that have a number.
    bool hasNumberedType() const;

    // One or two lines that tell what it is.
    QString FormatDescription() const;
    // "rodinný dům,  Dokončení: 1.6.1985,  Podlaží: 2"
    QString FormatBuildingDetails() const;
    // "Husova 123/5a, Staré Město", without a street "Staré Město 123/5a"
    QString FormatAddress() const;
    // "Husova 123/5a"
    QString shortAddress() const;
    // "123/5a"
    QString houseNumbers() const;
    // "830/9570"
    QString shareText() const;

    void afterRead(XmlNode);
};
