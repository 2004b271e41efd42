#include "portfolio/solar/buildingfinder.h"

#include "valuation/open/loadedsheets.h"

static BuildingFinder::Found findIn(const auto &index, quint64 code)
{
    const auto found = index.find(code);
    return found == index.end() ? BuildingFinder::Found() : found->second;
}

BuildingFinder::BuildingFinder(const LoadedSheets &sheets)
{
    for (const auto &sheet : sheets.items) {
        const auto area = g_RuianManager.FindKU(sheet->KU_Kod);
        const auto note = [&](const KN_StavbaBase &listed) {
            if (area && listed.exists())
                for (const CUZK_RUIAN_Stavba *building : area->FindOnParcel(listed.IdKN))
                    ofSheets.try_emplace(building->Id, Found{area, building});
        };
        for (const KN_Stavba_Ex &building : sheet->Stavby)
            note(building);
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            note(parcel.SOUCASTI_STAVBA);
    }
}

BuildingFinder::Found BuildingFinder::FindRUIANStavba(quint64 code) const
{
    return findIn(ofSheets, code);
}

BuildingFinder::Found BuildingFinder::findAround(const geo::Point &point, quint64 code, const std::atomic<int> &stop)
{
    const quint32 KU = g_RuianManager.areas().FindKuAtPoint(point);
    // An area that can't be had is asked for only once.
    const auto [index, isNew] = ofAreas.try_emplace(KU);
    if (isNew && KU != 0) {
        g_RuianManager.provideKU(KU, ForMap, &stop);
        if (const auto area = g_RuianManager.FindKU(KU))
            for (const CUZK_RUIAN_Stavba &building : area->stavby)
                index->second.try_emplace(building.Id, Found{area, &building});
    }
    return findIn(index->second, code);
}
