#include "support/sample_roofs.h"

#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "support/gml_file.h"
#include "valuation/open/openvaluation.h"

std::vector<quint64> buildingsOn(const LV_Item &sheet)
{
    std::vector<quint64> ids;
    for (const KN_Parcela_Ex &parcel : sheet.Parcely)
        if (parcel.SOUCASTI_STAVBA.IdKN)
            ids.push_back(parcel.SOUCASTI_STAVBA.IdKN);
    for (const KN_Stavba_Ex &building : sheet.Stavby)
        ids.push_back(building.IdKN);
    return ids;
}

void addRoof(const LV_Item &sheet, quint64 buildingId, const std::function<void(Solar_Nem &)> &change)
{
    const CUZK_RUIAN_Manager::Area area = g_RuianManager.FindKU(sheet.KU_Kod);
    const CUZK_RUIAN_Stavba &building = *area->FindOnParcel(buildingId).at(0);
    const auto [left, bottom] = building.box.min;
    const double width = building.box.max.x - left, half = (building.box.max.y - bottom) / 2;

    Solar_Nem record{.KU = sheet.KU_Kod,
                     .Obec = sheet.Obec,
                     .IdKn_s = buildingId,
                     .Ruian_s = building.Id,
                     .ZPVYBU_KOD = building.Vyuziti,
                     .Stavba_MPoly = building.Poly};
    record.Strechy = {{Solar_Strecha::Sloped, 180, 99.2, rectangle(building.box.min, width, half)},
                      {Solar_Strecha::Sloped, 0, 99.2, rectangle({left, bottom + half}, width, half)}};
    for (int panel = 0; panel < 30; ++panel)
        record.Panely.push_back(
            {rectangle({left + 1 + panel % 10 * 1.8, bottom + 0.8 + panel / 10 * 3.5}, 1.62, 3.25)});
    record.AssignPanels();
    record.Panely[4].switchedOff = true;
    if (change)
        change(record);
    record.path = solarFilePath(g_Posudek.folders.solar, buildingId);
    record.changed = true;
    CreateFolderPath(g_Posudek.folders.solar);
    SaveSolarNem(record);
}
