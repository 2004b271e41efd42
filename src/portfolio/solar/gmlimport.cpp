#include "portfolio/solar/gmlimport.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/changedfiles.h"
#include "foundation/files.h"
#include "foundation/geo/polygons.h"
#include "foundation/job.h"
#include "portfolio/solar/gml.h"

static quint32 municipalityOf(const CUZK_RUIAN_Stavba &building, quint32 KU)
{
    const auto of = [](const auto *row) { return row ? row->obec : 0; };
    return building.CastObce != 0 ? of(CASTOBCE_Table.find(building.CastObce)) : of(KU_Table.find(KU));
}

static void fillFromRegister(Solar_Nem &record, const BuildingFinder::Found &found)
{
    const CUZK_RUIAN_Stavba &building = *found.building;
    record.KU = found.area->KOD;
    record.Obec = municipalityOf(building, record.KU);
    record.CastObce = building.CastObce;
    record.IdKn_s = building.IsKnId;
    record.TYPBUD_KOD = building.Typ;
    record.ZPVYBU_KOD = building.Vyuziti;
    record.Stavba_MPoly = building.Poly;
    if (const CUZK_RUIAN_Parcela *parcel = found.area->findParcela(record.IdKn_p))
        record.Parcela_Poly = parcel->Poly;
}

static KN_Stavba_Ex asProperty(const BuildingFinder::Found &found, quint64 parcelId)
{
    KN_Stavba_Ex building;
    building.IdKN = found.building->IsKnId;
    building.CAOBCE_KOD = found.building->CastObce;
    building.TYPBUD_KOD = found.building->Typ;
    building.CISLO_DOMOVNI = found.building->houseNumbers();
    building.ZPVYBU_KOD = found.building->Vyuziti;
    building.KATUZE_KOD = found.area->KOD;
    building.inSubject = true;
    if (const CUZK_RUIAN_Parcela *parcel = found.area->findParcela(parcelId))
        building.ParcelyStavby.push_back(
            {.IdKN = parcel->Id, .druh_cis = parcel->DRUHC, .par_cis = parcel->CIS, .podd_cis = parcel->PODC});
    return building;
}

// False when the building has a file that can't be read, and therefore must not be written over.
static bool carryOverReview(Solar_Nem &record, const QString &folder)
{
    Solar_Nem old;
    if (readSolarFile(folder, record.IdKn_s, old) == FileForeign)
        return false;
    record.PanelMark = std::move(old.PanelMark);
    record.ShiftX = old.ShiftX;
    record.ShiftY = old.ShiftY;
    record.solar_check = old.solar_check;
    record.solar_nevhodne = old.solar_nevhodne;
    return true;
}

SolarGmlImport::SolarGmlImport(const LoadedSheets &sheets, const QString &solarFolder)
    : finder(sheets)
    , folder(solarFolder)
{
}

void SolarGmlImport::run(const QStringList &paths, Progress2 &job, std::chrono::seconds patience)
{
    g_RuianManager.waitForAreas(job.abortRequest(), QDeadlineTimer(patience));
    if (job.aborted() || !g_RuianManager.checkAreas("k určení katastrálních území staveb"))
        return;
    for (const QString &path : paths)
        if (!job.aborted())
            importFile(path, job);
}

void SolarGmlImport::importFile(const QString &path, Progress2 &job)
{
    const QString name = ExtractFileName(path);
    job.SetLine1(name);
    SolarGml gml = ReadSolarGml(path);
    const auto note = [&](const QString &problem) { problems += name + ": " + problem; };
    const auto skip = [&](const Solar_Nem &record, const QString &reason) {
        note(QString("Stavba RUIAN %1: %2").arg(record.Ruian_s).arg(reason));
    };
    if (!gml.refusal.isEmpty())
        return note(gml.refusal);
    std::ranges::for_each(gml.skipped, note);

    job.setRange(0, int(gml.buildings.size()));
    job.setPosition(0, 0);
    // Several buildings of the register can be one of the cadastre, which has one file.
    std::unordered_map<quint64, Solar_Nem *> byFile;
    for (Solar_Nem &record : gml.buildings) {
        if (job.aborted())
            break;
        const QString obstacle = CompleteSolarNem(record, job.abortRequest());
        record.changed = obstacle.isEmpty();
        if (!record.changed) {
            if (!job.aborted()) // or it was only the download that was stopped
                skip(record, obstacle);
        } else if (Solar_Nem *earlier = std::exchange(byFile[record.IdKn_s], &record)) {
            earlier->changed = false;
            skip(*earlier, QString("v katastru je totožná se stavbou RUIAN %1, jejíž data platí.").arg(record.Ruian_s));
        }
        job.advance(0);
    }
    write(gml.buildings);
}

// Makes the record ready for its file, or returns why it gets none.
QString SolarGmlImport::CompleteSolarNem(Solar_Nem &record, const std::atomic<int> &stop)
{
    if (record.Strechy.empty())
        return "nemá žádnou střechu.";
    BuildingFinder::Found found = finder.FindRUIANStavba(record.Ruian_s);
    const bool isNew = !found.building;
    if (isNew)
        found = finder.findAround(centroid(record.Strechy.front().Strecha_Poly), record.Ruian_s, stop);
    if (!found.building)
        return "nebyla nalezena v datech RUIAN.";
    if (found.building->IsKnId == 0)
        return "nemá identifikátor v katastru.";

    fillFromRegister(record, found);
    if (!carryOverReview(record, folder))
        return QString("dosavadní soubor %1 nelze přečíst, zůstává beze změny.")
            .arg(ExtractFileName(solarFilePath(folder, record.IdKn_s)));
    if (isNew && newIds.insert(record.IdKn_s).second)
        newBuildings.push_back(asProperty(found, record.IdKn_p));
    return {};
}

void SolarGmlImport::write(std::vector<Solar_Nem> &records)
{
    const auto waiting = [&] { return int(std::ranges::count(records, true, &Solar_Nem::changed)); };
    const int wanted = waiting();
    if (wanted == 0)
        return;
    CreateFolderPath(folder);
    ChangedFiles files;
    for (Solar_Nem &record : records)
        files.add(record, solarFilePath(folder, record.IdKn_s));
    files.save();
    written += wanted - waiting();
}
