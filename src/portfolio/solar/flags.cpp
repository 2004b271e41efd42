#include "portfolio/solar/flags.h"

#include "foundation/parallel.h"
#include "portfolio/solar/solarrecord.h"
#include "valuation/methodology.h"
#include "valuation/open/loadjob.h"

const KN_StavbaBase &solarBuildingOf(const PropertyPointer &property)
{
    static const KN_StavbaBase none;
    struct {
        const KN_StavbaBase &operator()(const KN_Parcela_Ex *parcel) const
        {
            return parcel->hasBuildingPart ? parcel->SOUCASTI_STAVBA : none;
        }
        const KN_StavbaBase &operator()(const KN_Stavba_Ex *building) const { return *building; }
        const KN_StavbaBase &operator()(const KN_PS *right) const { return right->SOUCASTI_STAVBA; }
        const KN_StavbaBase &operator()(const void *) const { return none; }
    } building;
    return std::visit(building, property);
}

void LoadSolarFlags(const LoadedSheets &sheets, const QString &solarFolder, Progress2 *job)
{
    std::vector<PropertyPointer> withBuilding;
    for (const auto &sheet : sheets.items)
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            if (solarBuildingOf(&property).IdKN)
                withBuilding.push_back(&property);
        });
    if (job)
        job->setRange(1, int(withBuilding.size()));

    std::atomic<int> found = 0;
    forEachInParallel(withBuilding, [&](const PropertyPointer &property) {
        Solar_Nem record;
        if (readSolarFile(solarFolder, solarBuildingOf(property).IdKN, record) == FileOk) {
            PropertyNotes &notes = notesOf(property);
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
    if (!run.valuation.metodika->Solar.ENABLE)
        return;
    run.begin(1, "Načítání solárních dat", 0);
    run.log("\r\nNačítám solární data ...\r\n");
    LoadSolarFlags(run.sheets, run.valuation.folders.solar, &run.progress);
}

void addSolarLoadStep()
{
    loadSteps().add(900, "solar data", loadFlags);
}
