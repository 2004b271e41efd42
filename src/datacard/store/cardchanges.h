// What is done to a card as a whole: a future state beside it, another kind in its place, another card's data in it.
#pragma once

#include "datacard/sheetfacts.h"
#include "datacard/store/cardstore.h"

// Makes, calculates and writes a card of its own for the future state of a current card's property. Null when there is
// one already, or when the kind can't become of the card's: a building can become a parcel, a parcel a building or a
// unit, a building right a building, and each can stay what it is.
DKartaBase *CreateFutureCard(DKarta_Manager &cards, const CardBasis &basis, const DKartaBase &current, CardKind kind);

// The cards of buildings that have become part of a parcel or of a building right become its cards, unless it has some:
// so an imported building keeps its card when its extract comes.
void followBuildings(DKarta_Manager &cards, const LoadedSheets &sheets);

// Replaces the current card of a parcel or building right by that of a building which isn't entered in the cadastre;
// the old card and its file are then gone. Null when nothing has changed: the card is of another kind or state, there is
// such a building already, or the files couldn't be exchanged, and the user knows.
DKartaStavba *ChangeParcelaToStavba(DKarta_Manager &cards, const CardBasis &basis, const DKartaBase &card);

// The same where a newer extract has a building that the card doesn't value, or no longer has the one that it does. The
// new card is of the kind that the extract asks for and has all that both kinds know. The card of an unrecorded building
// stays, and takes over the recorded one.
DKartaBase *changeToRecordedKind(DKarta_Manager &cards, const CardBasis &basis, const DKartaBase &card,
                                 const SheetFacts &facts);

struct OtherCard {
    CardKey key;
    QString text;
};
// The current buildings or units of the card's territory from which it can be copied, and the buildings of future cards:
// a planned one may by now be the card's. None for other kinds.
std::vector<OtherCard> otherCards(const CardLists &cards, const DKartaBase &card);

// Overwrites what is described and valued on a building or unit with another one's, and recalculates it. It stays the
// card of its property, with its share, its storey, its parking places and front garden, and forms a price or none as
// before. A future card stays one, and a current card beside a future one takes no future state. False when the two
// aren't both of one such kind.
bool copyCardData(DKartaBase &card, const DKartaBase &source, const CardBasis &basis, bool hasFutureCard = false);

// A card that can take the same data as the one that is copied into.
struct CopyTarget {
    CardKey key;
    QString text;
    bool hasEntries; // of the appraiser, which the copy would replace
    bool isProposed; // it has none and is used as the source is
    quint32 storey;  // of a unit: its own, or else the source's
    bool isChosen = false;
};
// The other valued properties of the kind and territory; none beside a future card.
std::vector<CopyTarget> copyTargets(const CardLists &cards, const DKartaBase &card, const DKartaBase &source,
                                    const CardBasis &basis);

// Moves a unit to another storey, and with it those of its areas that stand on its present one, unless some are on the
// other one already.
void moveToStorey(DKartaJednotka &unit, quint32 storey);
