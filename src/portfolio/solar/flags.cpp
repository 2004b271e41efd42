#include "portfolio/solar/flags.h"

#include "foundation/parallel.h"
#include "portfolio/solar/solarnem.h"
#include "valuation/open/loadjob.h"

quint64 solarBuildingOf(const NemPointer &property)
{
    struct {
        quint64 operator()(const KN_Parcela_Ex *parcel) const
        {
            return parcel->hasBuildingPart ? parcel->SOUCASTI_STAVBA.IdKN : 0;
        }
        quint64 operator()(const KN_Stavba_Ex *building) const { return building->IdKN; }
        quint64 operator()(const KN_PS *right) const { return right->SOUCASTI_STAVBA.IdKN; }
        quint64 operator()(const void *) const { return 0; }
    } building;
    return std::visit(building, property);
}

void LoadSolarFlags(const LoadedSheets &sheets, const QString &solarFolder, Progress2 *job)
{
    std::vector<NemPointer> withBuilding;
    for (const auto &sheet : sheets.items)
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            if (solarBuildingOf(&property))
                withBuilding.push_back(&property);
        });
    if (job)
        job->setRange(1, int(withBuilding.size()));

    std::atomic<int> found = 0;
    forEachInParallel(withBuilding, [&](const NemPointer &property) {
        Solar_Nem record;
        if (readSolarFile(solarFolder, solarBuildingOf(property), record) == FileOk) {
            KN_ItemNotes &notes = notesOf(property);
            notes.hasSolarData = true;
            notes.solarReviewed = record.solar_check;
            notes.solarUnsuitable = record.solar_nevhodne;
            ++found;
        }
        if (job)
            job->advance(1);
    });
    if (job)
        job->AppendLog(QString("   %1 staveb z toho %2 obsahuje solární data ...\r\n\r\n")
                           .arg(withBuilding.size())
                           .arg(found.load()));
}

static void loadFlags(LoadRun &run)
{
    if (!run.valuation.metodika.Solar.ENABLE)
        return;
    run.begin(1, "Načítání solárních dat", 0);
    run.log("\r\nNačítám solární data ...\r\n");
    LoadSolarFlags(run.sheets, run.valuation.folders.solar, &run.progress);
}

void addSolarLoadStep()
{
    loadSteps().add(900, "solar data", loadFlags);
}
