// One house may count twice. It was valued before the cadastre had it, as an unrecorded or planned one on the card of its
// land; then it is entered on a plot split off from there, and that plot gets a card of its own. Only the appraiser can
// tell whether the two are one, so he is told.
#pragma once

#include "datacard/store/cardlists.h"

#include <QSet>
#include <QStringList>

class LoadedSheets;

// Whether the card values a building or unit that the cadastre doesn't list: not yet, or no longer.
bool isUnrecorded(const DKartaBase &card);

// For the loading window, in whole lines: the sheets where one of the added properties has a building, and an unrecorded
// one is valued besides.
QString housesBesideUnrecorded(const CardLists &cards, const LoadedSheets &sheets, const PosudekMetodika &metodika,
                               const QSet<CardKey> &added);

// For the report's log: the unrecorded houses that are as large as a recorded one of their sheet. A shed isn't.
QStringList housesValuedTwice(const CardLists &cards, const LoadedSheets &sheets, const PosudekMetodika &metodika);
