// The way of a building's photovoltaic report from its solar file over the maps to the finished document.
//
//     std::vector<FveBuilding> buildings = valuedFveBuildings(*g_Posudek.sheets);
//     nameFveReports(buildings, g_Posudek);
//     FveRun run{.valuation = g_Posudek, .stop = job.abortRequest()};
//     const FveOutcome outcome = WriteFveReport(buildings[0], run);
#pragma once

#include "map/tiles/buildmap.h"

class PosudekData;
class LoadedSheets;
struct LV_Item;

struct FveBuilding {
    const LV_Item *sheet = nullptr;
    quint64 id = 0;       // in the cadastre
    QString text;         // what the cadastre calls it
    QString reportName{}; // ".docx"; empty without solar data
};

// The valued buildings in the order of their reports: sheet by sheet, first those that are part of a parcel.
std::vector<FveBuilding> valuedFveBuildings(const LoadedSheets &sheets);
// Gives each report a name of its own, which depends on the order of the buildings.
void nameFveReports(std::vector<FveBuilding> &buildings, const PosudekData &valuation);

// What the reports of one run have in common.
struct FveRun {
    const PosudekData &valuation;
    bool onlyNew = false;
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
