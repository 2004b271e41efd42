// The way of a building's photovoltaic report from its solar file over the maps to the finished document.
//
//     const std::vector<FveBuilding> buildings = fveBuildings(g_Posudek);
//     FveRun run{.valuation = g_Posudek, .stop = job.abortRequest()};
//     const FveOutcome outcome = WriteFveReport(buildings[0], run);
//     discardFormerReports(buildings, g_Posudek);
#pragma once

#include "map/tiles/buildmap.h"

class PosudekData;
struct LV_Item;

struct FveBuilding {
    const LV_Item *sheet = nullptr;
    quint64 id = 0; // in the cadastre
    bool isValued = false;
    QString text;                // what the cadastre calls it
    QString reportName{};        // ".docx", of this building alone; empty without solar data
    QStringList possibleNames{}; // that its report had or will have, as the roofs are judged and names are shared
};

// All buildings in the order of their reports: sheet by sheet, first those that are part of a parcel. One that stands on
// several sheets comes once, with a sheet on which it is valued.
std::vector<FveBuilding> fveBuildings(const PosudekData &valuation);

// Moves reports under earlier names to the recycle bin, once each building that they can be of has its present one. What
// was edited in another program stays. A line for the user for each of them. With a building's id only its own.
QString discardFormerReports(const std::vector<FveBuilding> &buildings, const PosudekData &valuation,
                             quint64 onlyOf = 0);

// What the reports of one run have in common.
struct FveRun {
    const PosudekData &valuation;
    bool onlyNew = false;
    bool keepsEdited = false; // what another program has signed or changed
    const std::atomic<int> &stop;
    SilentLayers silent = {};
};

struct FveOutcome {
    enum Result {
        Written = 0,
        WrittenBefore = 1,
        NoSolarData = -1,
        NotInRegister = -2,
        NoTiles = -3,
        NoPicture = -4,
        NotWritten = -5,
        Stopped = -6,
    };
    Result result = Stopped;
    QString log = {};  // lines for the user
    QString file = {}; // to be opened
};

// Writes one report, unless it is there and only new ones are wanted. The flag ends the wait for maps; a report whose
// maps are drawn is finished. Shows no message. Any number of threads may call it.
FveOutcome WriteFveReport(const FveBuilding &building, FveRun &run);
