// Makes g_DKarty the cards of the open valuation: they are loaded, saved and closed with it, and follow its settings.
//
// A window that changes a setting of all cards sends CardMethodsChanged, CardDateChanged (also for the EUR rate) or
// CardCoefficientsChanged, and one that changes what they are calculated from CardsRecalculate. That is quick enough for
// each keystroke: the cards have their new values at once, and their files follow at the user's next pause.
#pragma once

class QObject;

// The notices are received for as long as the owner lives.
void connectDataCards(QObject *owner);
