// The flood zones of the properties on a valuation's sheets. The risk service is asked once for each sheet; its answer
// stays in the valuation's folder DIBAVOD. Deleting it there has the sheet asked for again, and so has a newer extract
// with other land.
#pragma once

#include "valuation/open/loadedsheets.h"

class LoadRun;
class PosudekData;
struct Dibavod_Parcely;

// Where the answer for a sheet is kept.
QString floodAnswerPath(const QString &folder, const LV_Item &sheet);

// The parcels of a sheet and those that its other properties stand on, valued or not, each once.
std::vector<quint64> CollectDibavodIds(const LV_Item &sheet);
// Gives each property of the sheet the worst zones of its parcels.
void ApplyDibavod(const Dibavod_Parcely &answer, LV_Item &sheet);

// The sheets with valued properties of which nobody knows whether they lie in a flood zone.
std::vector<const LV_Item *> sheetsWithoutFloodAnswer(const LoadedSheets &sheets);

// Recommends an insurance where the valuation's zones call for it, and takes that back with the last of them.
void proposeFloodInsurance(PosudekData &valuation);

// A step of loading: fetches the answers that are missing, and applies all that there are.
void loadFloods(LoadRun &run);
