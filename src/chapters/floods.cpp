#include "chapters/floods.h"

#include "cadastre/registers/territorytables.h"
#include "chapters/riskservice.h"
#include "valuation/methodology.h"
#include "valuation/open/loadjob.h"
#include "valuation/risks.h"

#include <QDateTime>
#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QSet>

#include <unordered_map>

QString floodAnswerPath(const QString &folder, const LV_Item &sheet)
{
    return folder + QString("/%1_%2.xml").arg(sheet.KU_Kod).arg(sheet.LV_Cislo);
}

// ---- the land under a property

namespace {
using Ids = std::vector<quint64>;
}

template <class Parcels> static void append(Ids &ids, const Parcels &parcels)
{
    for (const KN_ParcelaBase &parcel : parcels)
        ids.push_back(parcel.IdKN);
}

// The parcel itself comes first, then all that its building stands on.
static Ids landOf(const KN_Parcela_Ex &parcel)
{
    Ids ids = {parcel.IdKN};
    if (parcel.hasBuildingPart || parcel.STAVBA_NA_PARCELE.exists())
        append(ids, parcel.STAVBA_NA_VICE_PARCELACH);
    return ids;
}

static Ids landOf(const KN_Stavba_Ex &building)
{
    Ids ids;
    append(ids, building.ParcelyStavby);
    return ids;
}

static Ids landOf(const KN_Jednotka &unit)
{
    Ids ids;
    for (const KN_Stavba_Ex &building : unit.Stavby)
        append(ids, building.ParcelyStavby);
    append(ids, unit.Parcely);
    return ids;
}

static Ids landOf(const KN_PS &right)
{
    Ids ids;
    append(ids, right.PARCELY);
    return ids;
}

// The simplified register has no outlines, so the service knows nothing of it.
static Ids landOf(const KN_Parcela_PZE &)
{
    return {};
}

std::vector<quint64> CollectDibavodIds(const LV_Item &sheet)
{
    Ids ids;
    QSet<quint64> taken;
    sheet.forEachItem([&](const auto &property) {
        for (const quint64 id : landOf(property))
            if (id != 0 && !taken.contains(id)) {
                taken.insert(id);
                ids.push_back(id);
            }
    });
    return ids;
}

// ---- zones

void ApplyDibavod(const Dibavod_Parcely &answer, LV_Item &sheet)
{
    std::unordered_map<quint64, Dibavod_Parcela> byId;
    for (const Dibavod_Parcela &parcel : answer.parcels)
        byId.emplace(parcel.parcelId, parcel);
    const auto zonesOf = [&byId](quint64 id) {
        const auto found = byId.find(id);
        return found == byId.end() ? nullptr : &found->second;
    };

    sheet.forEachProperty([&](PropertyKind kind, auto &property) {
        // A parcel's land is its own, however far its building reaches.
        const bool isParcel = kind == PropertyKind::Parcel;
        if (const Dibavod_Parcela *own = isParcel ? zonesOf(property.IdKN) : nullptr) {
            property.floodOfLand = own->parcelRiskFlood;
            property.floodOfBuilding = own->buildingRiskFlood;
        }
        for (const quint64 id : landOf(property))
            if (const Dibavod_Parcela *zones = zonesOf(id)) {
                property.floodOfBuilding = std::max(property.floodOfBuilding, zones->buildingRiskFlood);
                if (!isParcel)
                    property.floodOfLand = std::max(property.floodOfLand, zones->parcelRiskFlood);
            }
    });
    sheet.hasFloodAnswer = !answer.parcels.empty();
}

std::vector<const LV_Item *> sheetsWithoutFloodAnswer(const LoadedSheets &sheets)
{
    std::vector<const LV_Item *> unknown;
    for (const auto &sheet : sheets.items)
        if (!sheet->hasFloodAnswer && sheets.CountSubjectItems(*sheet).any())
            unknown.push_back(sheet.get());
    return unknown;
}

void proposeFloodInsurance(PosudekData &valuation)
{
    const LoadedSheets &sheets = *valuation.sheets;
    valuation.rizika->SetRatingFromZaplavy(sheets.areAllRead() && sheetsWithoutFloodAnswer(sheets).empty());
}

// ---- loading

namespace {

// Beside the results of the service's client.
enum DownloadResult { Stored = 0, NotWritten = -2, NoParcels = -3 };

struct SheetAnswer {
    LV_Item *sheet;
    QString path;
    Dibavod_Parcely answer = {};
    bool isStored = false, isOutdated = false;
};

} // namespace

// An answer outlives the extract that it was asked for. A newer one may name land of which it says nothing.
static bool lacksNewLand(const SheetAnswer &stored, const QString &extract)
{
    if (QFileInfo(extract).lastModified() <= QFileInfo(stored.path).lastModified())
        return false;
    QSet<quint64> known;
    for (const Dibavod_Parcela &parcel : stored.answer.parcels)
        known.insert(parcel.parcelId);
    const auto isKnown = [&known](quint64 id) { return known.contains(id); };
    return !std::ranges::all_of(CollectDibavodIds(*stored.sheet), isKnown);
}

static int DownloadDibavod(const Ids &ids, SheetAnswer &wanted, Progress2 &progress, QString &reason)
{
    RiskServiceClient client;
    if (const int result = client.GetRisks(ids, &progress.abortRequest())) {
        reason = client.error;
        return result;
    }
    Dibavod_Parcely answer;
    answer.ParseResponse(client.response);
    if (answer.parcels.empty())
        return NoParcels;
    wanted.answer = std::move(answer);
    wanted.isOutdated = false;
    QString error;
    wanted.isStored = client.response.save(wanted.path, &error);
    if (wanted.isStored)
        return Stored;
    reason = QString("Nelze zapsat %1: %2").arg(QDir::toNativeSeparators(wanted.path), error);
    return NotWritten;
}

static int downloadAndLog(LoadRun &run, SheetAnswer &wanted, const Ids &ids)
{
    const quint32 KU = wanted.sheet->KU_Kod, LV = wanted.sheet->LV_Cislo;
    run.log(QString("  KÚ %1 %2, LV %3\r\n").arg(KU).arg(KU_Table.name(KU)).arg(LV));
    QElapsedTimer time;
    time.start();
    QString reason;
    const int result = DownloadDibavod(ids, wanted, run.progress, reason);
    const QString amount = QString("%1 parcel  (%2 s)\r\n").arg(ids.size()).arg(time.elapsed() / 1000.0, 0, 'f', 1);
    if (result == Stored) {
        run.log("    OK  " + amount);
        return result;
    }
    run.log(QString("    Chyba stahování (%1)  ").arg(result) + amount);
    run.fail(QString("Dibavod - chyba (%1) stahování KU %2, LV %3,  parcel %4\r\n")
                 .arg(result)
                 .arg(KU)
                 .arg(LV)
                 .arg(ids.size()));
    if (!reason.isEmpty())
        run.fail("  " + reason + "\r\n");
    return result;
}

static void downloadMissing(LoadRun &run, std::vector<SheetAnswer> &answers)
{
    if (!RiskServiceClient::isConfigured())
        return run.log("\r\nDibavod se nestahuje - není nastavena adresa služby.\r\n");
    run.begin(1, "Stahování Dibavod", int(answers.size()));
    run.log("\r\nStahuji dibavod z internetu ...\r\n\r\n");
    for (SheetAnswer &wanted : answers) {
        const bool isNeeded = !wanted.isStored || wanted.isOutdated;
        const Ids ids = isNeeded ? CollectDibavodIds(*wanted.sheet) : Ids();
        const int result = ids.empty() ? Stored : downloadAndLog(run, wanted, ids);
        // A sheet that the service doesn't know says nothing about the next one; any other failure would come again.
        if (result != Stored && result != NoParcels)
            return;
        run.progress.advance(1);
    }
}

static void applyAnswers(LoadRun &run, const std::vector<SheetAnswer> &answers)
{
    run.begin(1, "Načítání Dibavod", int(answers.size()));
    run.log("\r\nNačítám dibavod z disku ...\r\n");
    for (const SheetAnswer &each : answers) {
        ApplyDibavod(each.answer, *each.sheet);
        each.sheet->hasFloodAnswer &= !each.isOutdated;
        run.progress.advance(1);
    }
    if (const auto stored = std::ranges::count(answers, true, &SheetAnswer::isStored))
        run.log(QString("    OK  načteny údaje pro %1 LV\r\n").arg(stored));
}

void loadFloods(LoadRun &run)
{
    std::vector<SheetAnswer> answers;
    for (const auto &sheet : run.sheets.items) {
        SheetAnswer stored = {sheet.get(), floodAnswerPath(run.valuation.folders.dibavod, *sheet)};
        stored.isStored = stored.answer.LoadResponseFile(stored.path);
        stored.isOutdated = stored.isStored && lacksNewLand(stored, run.valuation.folders.lv + '/' + sheet->fileName);
        answers.push_back(std::move(stored));
    }
    if (!run.valuation.metodika->Dibavod_disable)
        downloadMissing(run, answers);
    applyAnswers(run, answers);
}
