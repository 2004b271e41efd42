#include "reports/solar/fvereport.h"

#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "foundation/parallel.h"
#include "foundation/unattended.h"
#include "map/pictures/solarpictures.h"
#include "portfolio/solar/reportname.h"
#include "reports/solar/solarreport.h"
#include "valuation/open/openvaluation.h"

#include <QElapsedTimer>
#include <QTemporaryDir>

// ---- the buildings

std::vector<FveBuilding> valuedFveBuildings(const LoadedSheets &sheets)
{
    std::vector<FveBuilding> buildings;
    for (const auto &sheet : sheets.items) {
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            if (parcel.inSubject && parcel.SOUCASTI_STAVBA.IdKN)
                buildings.push_back({sheet.get(), parcel.SOUCASTI_STAVBA.IdKN, parcel.FormatText(false)});
        for (const KN_Stavba_Ex &building : sheet->Stavby)
            if (building.inSubject)
                buildings.push_back({sheet.get(), building.IdKN, building.FormatText()});
    }
    return buildings;
}

void nameFveReports(std::vector<FveBuilding> &buildings, const PosudekData &valuation)
{
    const QString &folder = valuation.folders.solar;
    forEachInParallel(buildings, [&](FveBuilding &building) {
        Solar_Nem record;
        if (readSolarFile(folder, building.id, record) != FileMissing)
            building.reportName = BuildReportFileName(record, loadClientFile(folder, building.id), *building.sheet,
                                                      valuation.metodika.Solar);
    });
    ReportNames names;
    for (FveBuilding &building : buildings)
        if (!building.reportName.isEmpty())
            building.reportName = names.take(building.reportName, building.id);
}

// ---- one report

static FveOutcome failure(const MapPicture &picture, const char *layer, const FveRun &run)
{
    if (run.stop)
        return {FveOutcome::Stopped};
    switch (picture.map) {
    case BuiltMap::Unreachable:
    case BuiltMap::MissingTiles: return {FveOutcome::NoTiles, QString(" %1 MAP timeout error\r\n").arg(layer)};
    case BuiltMap::TooLarge: return {FveOutcome::NoPicture, QString(" %1 ZOOM error\r\n").arg(layer)};
    case BuiltMap::EmptyBox: return {FveOutcome::NoPicture, " Vadná mapová data - nelze zobrazit\r\n"};
    default: return {FveOutcome::NotWritten, ' ' + picture.error + "\r\n"};
    }
}

// Writes the files. Otherwise a line for each thing that went wrong with them.
static QString problemsOf(const std::function<Progress2::Result(Progress2 &)> &writing)
{
    const Unattended messages;
    Progress2 job;
    if (writing(job) == Progress2::Done)
        return {};
    QString lines = job.log();
    for (const QString &message : messages.heard)
        lines += ' ' + message.simplified() + "\r\n";
    return lines.isEmpty() ? " Zprávu se nepodařilo vypsat.\r\n" : lines;
}

static qint64 millisecondsOf(const std::function<void()> &work)
{
    QElapsedTimer clock;
    clock.start();
    work();
    return clock.elapsed();
}

static FveOutcome drawAndWrite(const FveBuilding &building, const Solar_Nem &record, const CUZK_RUIAN_Stavba &known,
                               const QString &path, FveRun &run)
{
    const PosudekData &valuation = run.valuation;
    const QTemporaryDir folder(valuation.folders.work + "/FVE-XXXXXX");
    const PictureFile map{.path = folder.filePath("OSM.jpg"), .stop = &run.stop, .silent = &run.silent};
    const PictureFile roofs{.path = folder.filePath("SOL.jpg"), .stop = &run.stop, .silent = &run.silent};
    MapPicture drawn;
    const qint64 mapTime = millisecondsOf([&] { drawn = renderBuildingMap(record, known, map); });
    if (!drawn.isWritten())
        return failure(drawn, "OSM", run);
    const qint64 roofsTime = millisecondsOf([&] { drawn = renderRoofPicture(record, roofs); });
    if (!drawn.isWritten())
        return failure(drawn, "ORTOFOTO", run);

    const PM_Solar &settings = valuation.metodika.Solar;
    const Solar_DORN client = loadClientFile(valuation.folders.solar, building.id);
    QString problems;
    const qint64 wordTime = millisecondsOf([&] {
        const SolarReport solar{path,     building.text, record,    client, known, *building.sheet,
                                settings, map.path,      roofs.path};
        problems = problemsOf([&](Progress2 &job) { return WriteSolarReport(solar, job); });
    });
    if (!problems.isEmpty())
        return {FveOutcome::NotWritten, problems};
    const QString times = QString("    celkem %1 ms (OSM %2 ms, OFOTO %3 ms, Word %4 ms)\r\n\r\n")
                              .arg(mapTime + roofsTime + wordTime)
                              .arg(mapTime)
                              .arg(roofsTime)
                              .arg(wordTime);
    return {FveOutcome::Written, settings.report_timing ? times : QString()};
}

FveOutcome WriteFveReport(const FveBuilding &building, FveRun &run)
{
    const PosudekData &valuation = run.valuation;
    Solar_Nem record;
    if (building.reportName.isEmpty() || LoadSolarNem(valuation.folders.solar, building.id, record) == FileMissing)
        return {FveOutcome::NoSolarData};

    const QString path = valuation.folders.exports + '/' + building.reportName;
    const QStringList files = solarReportFiles(path, valuation.metodika.Solar);
    if (run.onlyNew && std::ranges::all_of(files, FileExists))
        return {FveOutcome::WrittenBefore, "  vypsáno dříve\r\n"};
    if (run.onlyNew && FileExists(files.first())) { // a Word document without its PDF
        const QString problems = problemsOf([&](Progress2 &job) { return ConvertSolarReport(path, job); });
        return {problems.isEmpty() ? FveOutcome::Written : FveOutcome::NotWritten, problems, files.first()};
    }

    const CUZK_RUIAN_Manager::Area area = g_RuianManager.FindKU(record.KU);
    const CUZK_RUIAN_Stavba *known = area ? area->findStavba(record.Ruian_s) : nullptr;
    if (!known)
        return {FveOutcome::NotInRegister, " RUIAN stavby nenalezen\r\n"};
    FveOutcome outcome = drawAndWrite(building, record, *known, path, run);
    if (outcome.result == FveOutcome::Written)
        outcome.file = files.first();
    return outcome;
}
