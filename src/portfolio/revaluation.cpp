#include "portfolio/revaluation.h"

#include <algorithm>

// Other versions than 0 are those of the archive.
static QString rowsOf(const char *table, quint64 revaluationId)
{
    return QString("SELECT * FROM dbo.%1 WHERE REV_ID=%2 AND ARCH_ID=0").arg(table).arg(revaluationId);
}

enum State { Current = 0, Future = 1 };

static REV_DataStavu loadState(DBCore &database, quint64 revaluationId, State state)
{
    const auto load = [&](auto &data, const char *table, const char *order) {
        data.Load(database, rowsOf(table, revaluationId) + QString(" AND Stav=%1 ORDER BY ").arg(state) + order);
    };
    REV_DataStavu set;
    load(set.sheets, "REV_LV", "Katastr,LV");
    load(set.parcels, "REV_Parcela", "IsUsed DESC, Katastr,parc_druh_cislovani,parc_cislo,parc_poddeleni");
    load(set.buildings, "REV_Stavba", "IsUsed DESC,Katastr,LV");
    load(set.units, "REV_Jednotka", "IsUsed DESC,Katastr,LV");
    load(set.buildingRights, "REV_Pravo", "IsUsed DESC, Katastr,LV");
    return set;
}

int REV_DataStavu::usedBuildings() const
{
    return int(std::ranges::count_if(buildings.rows, &CREV_Stavba::IsUsed));
}

bool REV_Data::Load(DBCore &database, quint64 revaluationId)
{
    *this = {.REV_ID = revaluationId};
    head.Load(database, rowsOf("REV_Oceneni", REV_ID));
    check.Load(database, rowsOf("REV_Kontrola", REV_ID) + " AND Typ=2");
    if (head.rows.empty() || check.rows.empty())
        return false;
    current = loadState(database, REV_ID, Current);
    future = loadState(database, REV_ID, Future);
    repair.Load(database, rowsOf("REV_Stav", REV_ID));
    return true;
}

const REV_DataStavu &REV_Data::chosen() const
{
    return !head.rows.empty() && head.rows.front().BudouciStav && !future.sheets.rows.empty() ? future : current;
}
