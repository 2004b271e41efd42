// The codes that tell what a data card values.
#pragma once

#include <QtGlobal>

// The class of a card, see card.h.
enum class CardKind : quint8 { None, Building, Parcel, Unit, BuildingRight };

// What of the cadastre a card was made from, and is keyed by.
enum class CardType : quint32 {
    None = 0,
    Parcel = 1,
    OldParcel = 2,         // of the simplified register
    Building = 10,         // a property of its own
    BuildingOnParcel = 11, // part of its parcel, or not entered in the cadastre at all
    BuildingOfRight = 12,  // part of a building right
    Unit = 20,
    BuildingRight = 30,
};

constexpr bool isLand(CardType type)
{
    return type == CardType::Parcel || type == CardType::OldParcel;
}

constexpr bool isBuilding(CardType type)
{
    return type == CardType::Building || type == CardType::BuildingOnParcel || type == CardType::BuildingOfRight;
}

constexpr bool isBuildingOrUnit(CardType type)
{
    return isBuilding(type) || type == CardType::Unit;
}

constexpr CardKind kindOf(CardType type)
{
    return isLand(type)                      ? CardKind::Parcel
           : isBuilding(type)                ? CardKind::Building
           : type == CardType::Unit          ? CardKind::Unit
           : type == CardType::BuildingRight ? CardKind::BuildingRight
                                             : CardKind::None;
}

// Whether land is valued on the card, alone or with its building.
constexpr bool includesLand(CardType type)
{
    return isLand(type) || type == CardType::BuildingOnParcel;
}
