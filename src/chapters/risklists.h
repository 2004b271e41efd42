// The lists of risks that follow from a valuation's sheets. A rebuild finds each entry again by its key, so that it keeps
// what the appraiser has written, and marks it as one that applies; only those are shown and printed.
#pragma once

#include <QStringList>

class LoadedSheets;
struct Rizika;

enum class StaleRisks { Keep, Remove };

// Rebuilds and sorts all lists, and marks the risks as changed when they have. Nothing is removed while a listed sheet
// isn't loaded, and never a right in favour of the property or what is written on a sheet that is still there. An entry
// that gains a right is to be judged again: returns the proceedings whose judgement was taken back.
QStringList UpdateRizika(Rizika &risks, const LoadedSheets &sheets, StaleRisks stale);
// Names those proceedings to the user, if there are any.
void tellOfReopened(const QStringList &proceedings);

// From now on each loading of a valuation's sheets finds their flood zones, rebuilds the lists and rates the ways of
// access; the latter two also follow each change of what is valued.
void addRiskLoadSteps();
