// What an ownership sheet tells of a property for its data card. New cards begin with it, and those that are there
// follow it when a newer extract says something else (sheetupdate.h).
#pragma once

#include "datacard/card.h"

struct SheetFacts {
    CardType type = CardType::None; // of the card that it asks for
    QString name;
    KN_ParcelaBase parcel;  // the property, or the first one that it stands on
    KN_StavbaBase building; // the property, part of it, or on it; doesn't exist() where there is none
    const KN_Jednotka *unit = nullptr;
    std::vector<KN_Bpej> soils; // of a parcel
};
SheetFacts factsOf(const PropertyPointer &property);

// Copies name and records into a card of that kind.
void takeFacts(DKartaBase &card, const SheetFacts &facts);

// What a card is called that values a building on this land which the cadastre doesn't list.
QString nameWithUnrecordedBuilding(const QString &land);
