// The menus for a card as a whole. Each opens below its button, asks, acts and tells the other windows.
#pragma once

#include "datacard/cardkey.h"
#include "datacard/methods/recapitulation.h"

class CardTab;
class QWidget;

// The future state, and deleting the card.
void chooseState(CardTab &tab, QWidget *button);
// The card's kind, where the cadastre asks for another one or a building may be added that it doesn't list.
void chooseKind(CardTab &tab, QWidget *button);
// Another card's data in place of this one's.
void chooseCardToCopy(CardTab &tab, QWidget *button);

QString iconOfState(DKarta_Ceny::State state);
// Offers the cards from which this one can be copied.
std::optional<CardKey> chooseOtherCard(const CardTab &tab, QWidget *button);

// Asks, then writes the chapter of the card's property into a Word document of its own and opens it.
void printForChecking(const CardTab &tab);
