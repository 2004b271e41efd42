// What the appraiser may do to a card as a whole, and what he is asked before. cardchanges.h does it.
#pragma once

#include "datacard/sheetfacts.h"
#include "foundation/user.h"
#include "valuation/open/relationchecks.h"

// A way to value the future state, or to stop doing so.
struct StateChoice {
    DKarta_Ceny::State state; // that the card gets; FutureState leaves it alone and makes another one
    CardKind futureKind;      // of that other card
    QString text;             // in a menu
    QString question;
    user::Icon icon = user::Icon::Question;
};
// A future state can be added where the methodology values it and the property has none yet.
std::vector<StateChoice> stateChoices(const DKartaBase &card, bool mayAddFuture);

QString deleteQuestion(const DKartaBase &card);

// The kind of card that another one may give way to, or the cadastre's building that it may take over.
struct KindChoice {
    // None: that of a building which the cadastre doesn't list. Otherwise what the property's sheet asks for by now.
    SheetFacts facts;
    QString reason; // why the card is of the wrong kind; empty when it isn't
    QString text;   // in a menu
    QString question;
};
std::optional<KindChoice> kindChoice(const DKartaBase &card, const LoadedSheets &sheets);

// Names the source that would be copied into the card, with its price as it is shown. One that the cadastre doesn't list
// may be the card's own building, and then counts twice unless it goes.
QString copyQuestion(const DKartaBase &card, const DKartaBase &source, const PosudekMetodika &metodika);

// Whether the land under a building, or the building on a parcel, is valued with it. Other cards are consistent.
RelationCheck checkRelations(const DKartaBase &card, const LoadedSheets &sheets);
// Whether land may be deducted from a building's comparative value. A deduction that is on can always be reached.
bool offersLandDeduction(const DKartaBase &card, const LoadedSheets &sheets);
