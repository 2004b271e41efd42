// All that the client's database holds on one revaluation.
#pragma once

#include "portfolio/revaluationtables.h"

// The properties of its current or its future state, the used ones first.
struct REV_DataStavu {
    Data<CREV_LV> sheets;
    Data<CREV_Parcela> parcels;
    Data<CREV_Stavba> buildings;
    Data<CREV_Jednotka> units;
    Data<CREV_Pravo> buildingRights;

    int usedBuildings() const;
};

struct REV_Data {
    quint64 REV_ID = 0;
    Data<CREV_Oceneni> head; // of these two the first row holds
    Data<CREV_Kontrola> check;
    REV_DataStavu current, future;
    Data<CREV_Stav> repair;

    // False when the revaluation lacks its head or its check; nothing else is loaded then. A table whose statement
    // fails stays empty.
    bool Load(DBCore &database, quint64 revaluationId);

    // The state that was valued: the future one where the head says so and it has sheets.
    const REV_DataStavu &chosen() const;
};
