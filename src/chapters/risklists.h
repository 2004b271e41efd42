// The lists of risks that follow from a valuation's sheets. A rebuild finds each entry again by its key, so that it keeps
// what the appraiser has written, and marks it as one that applies; only those are shown and printed.
#pragma once

class LoadedSheets;
struct Rizika;

enum class StaleRisks { Keep, Remove };

// Rebuilds and sorts all lists, and marks the risks as changed when they have gained anything. Nothing is removed while
// a listed sheet isn't loaded, and never a right in favour of the property.
void UpdateRizika(Rizika &risks, const LoadedSheets &sheets, StaleRisks stale);

// From now on each loading of a valuation's sheets finds their flood zones and rebuilds the lists.
void addRiskLoadSteps();
