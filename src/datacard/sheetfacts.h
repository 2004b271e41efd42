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

// What messages call a building: "č.p. 12", on demand "stavba č.p. 12", and without a number "rozestavěná budova".
QString messageName(const KN_StavbaBase &building, bool withWord = false);

// What new cards call a building that is planned, and one that the cadastre doesn't list.
inline constexpr char nameOfPlanned[] = "*budoucí*";
inline constexpr char nameOfUnrecorded[] = "Stavba nezapsaná v KN";

// Gives the card the building that the cadastre has by now. With another one go what the register told of the former,
// until completeFromRegister(), and the name of an unrecorded one; what was entered stays. True when the card changed.
bool takeBuilding(DKartaBase &card, const KN_StavbaBase &building);

// What became of a building that the property no longer has: "už není v katastru".
QString fateOf(const KN_StavbaBase &building, const SheetFacts &property, const LoadedSheets &sheets);
