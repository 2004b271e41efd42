// A newer extract reaches the cards: they take over what it says of their properties, and what the appraiser entered
// stays.
#pragma once

#include "datacard/store/cardlists.h"
#include "valuation/comparables.h"

class LoadedSheets;

// Brings all cards up to date with the sheets and marks those that change. Their kind stays, too, whatever the sheets
// ask for; kindChoice() offers the right one. Returns what nobody may overlook, in whole lines: buildings that came or
// went, and parts of parcels that no longer fit.
QString followSheets(CardLists &cards, const LoadedSheets &sheets, const AnalyzaVyhodnoceni &market);

// Names the properties that were valued and that no sheet has any more, with their last price. Those whose cards followed
// them into another property aren't lost.
QString lostProperties(const CardLists &former, const CardLists &cards, const LoadedSheets &sheets,
                       const PosudekMetodika &metodika);
