#include "pricedata/processing.h"

#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "pricedata/cache.h"
#include "pricedata/completion.h"
#include "pricedata/officearchive.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QSet>

#include <algorithm>

namespace {

const QString jobTitle = "Zpracování cenových údajů";
const QString noConnection = "NELZE SE PŘIPOJIT NA SFTP SERVER RUIAN !\r\n";

enum Bar { Archives, Steps };
constexpr int stepsOfArchive = 3;

struct Archive {
    QString name; // below the folder of archives
    PriceMonths months;
    TerritoryPlace place;

    // District by district, so that the register's data of each are loaded once.
    auto order() const
    {
        return std::tuple(place.district->kod, place.municipality->kod, months.KU, ExtractFileName(name));
    }
};

QString archiveFolder()
{
    return folders().kn.isEmpty() ? QString() : folders().kn + "/CENY";
}

constexpr char archivePattern[] = "CENY-*.zip";

// In the order in which they first appear. A sale may reach into the neighbours of the archive's territory.
QList<quint32> territoriesOf(const KN_CenoveUdaje &sales)
{
    QList<quint32> codes;
    for (const KN_CenovyUdaj &record : sales.records)
        for (const KN_CenovyUdaj_Nemovitost &property : record.Nemovitosti)
            if (property.katuzeKod != 0 && !codes.contains(property.katuzeKod))
                codes += property.katuzeKod;
    return codes;
}

QString territoryLine(const QString &what, quint32 KU)
{
    return what + QString::number(KU) + ' ' + KU_Table.name(KU) + "\r\n";
}

class CenoveUdajeProcessJob {
public:
    CenoveUdajeProcessJob(Progress2 &progress, const SFTPConfigFile &dataServer)
        : progress(progress)
    {
        ruian.setup(folders().ruianCache, dataServer);
    }

    void run()
    {
        QElapsedTimer clock;
        clock.start();
        if (ruian.hasServer() && !connect()) {
            fail(noConnection
                 + "Nelze stahovat nová data RUIAN pro parcely a stavby nebo kontrolovat aktuálnost.\r\n\r\n");
        } else {
            const std::vector<Archive> archives = findNewArchives();
            processAll(archives);
            client.disconnect();
            nameFailed(archives);
            writeAllCountFiles();
        }
        progress.AppendProblem(reasons.join(""));
        progress.AppendLog(doneLine(clock.elapsed()));
        progress.result = hasFailed ? Progress2::DoneWithErrors : Progress2::Done;
        progress.ShowDone(hasFailed ? "HOTOVO - CHYBA !" : "HOTOVO");
    }

private:
    std::vector<Archive> findNewArchives()
    {
        progress.SetLine1(jobTitle);
        progress.AppendLog("Vyhledávám cenové údaje ...\r\n");
        std::vector<Archive> archives;
        const int all =
            WalkFolderMatching(archiveFolder(), archivePattern, [&](const QString &name, const QString &below) {
                const auto months = monthsOfArchive(name);
                if (const auto place = months ? placeOfTerritory(months->KU) : std::nullopt)
                    archives.push_back({below.isEmpty() ? name : below + '/' + name, *months, *place});
            });
        std::erase_if(archives, [this](const Archive &archive) { return isProcessed(archive); });
        std::ranges::stable_sort(archives, {}, &Archive::order);
        progress.AppendLog(QString("Nalezeno %1 nových ZIP souborů (%2 celkem)\r\n\r\n").arg(archives.size()).arg(all));
        return archives;
    }

    bool isProcessed(const Archive &archive)
    {
        return std::ranges::any_of(cache.ofTerritory(archive.months.KU), [&archive](const CacheFile &file) {
            return file.months == archive.months && !file.lacksPrices();
        });
    }

    void processAll(const std::vector<Archive> &archives)
    {
        progress.setRange(Archives, int(archives.size()));
        progress.setPosition(Archives, 0);
        const DistrictRow *district = nullptr;
        for (const Archive &archive : archives) {
            if (std::exchange(district, archive.place.district) != archive.place.district) {
                ruian.ReleaseAll();
                progress.AppendLog(QString("\r\nOkres:  %1\r\n").arg(district->nazev));
            }
            if (!isProcessed(archive)) // by now, from another copy of it
                process(archive);
            progress.advance(Archives);
        }
    }

    // Among hundreds that succeeded, nobody finds them in the log.
    void nameFailed(const std::vector<Archive> &archives)
    {
        QString names;
        for (const Archive &archive : archives)
            if (!isProcessed(archive))
                names += "    " + archive.name + "\r\n";
        if (!names.isEmpty())
            progress.AppendProblem("Archivy, které se nepodařilo zpracovat:\r\n" + names + "\r\n");
    }

    void process(const Archive &archive)
    {
        progress.AppendLog("\r\nCÚ:  " + archive.name + "\r\n");
        progress.SetLine2(archive.name);
        progress.setRange(Steps, stepsOfArchive);
        progress.setPosition(Steps, 0);

        QString error;
        auto sales = LoadZip(archiveFolder() + '/' + archive.name, &error);
        if (!sales)
            return fail("    Archiv nelze přečíst a zůstává nezpracovaný:  " + error + "\r\n");
        const QList<quint32> territories = territoriesOf(*sales);
        progress.advance(Steps);

        if (!std::ranges::all_of(territories, [this](quint32 KU) { return fetch(KU); }))
            return;
        progress.advance(Steps);

        if (!std::ranges::all_of(territories, [this](quint32 KU) { return load(KU); }))
            return;
        progress.AppendLog("    Zpracování CÚ\r\n");
        for (const quint32 KU : territories)
            completeFromRegister(*sales, *ruian.FindKU(KU));
        progress.advance(Steps);

        const QString path = cacheFilePath(archive.months, sales->records.size());
        if (save(*sales, path))
            removeOthers(archive.months, path);
        cache = {};
    }

    bool connect() { return ruian.ConnectAndGetIndexTime(client) == 0; }

    // Brings the territory's files up to date. One that the server doesn't give keeps back the archives that need it.
    bool fetch(quint32 KU)
    {
        ruian.AddKU(KU);
        if (!ruian.hasServer() || ruian.IsKuOutdated(KU) == 0)
            return true;
        if (!hasLostServer && !unavailable.contains(KU) && download(KU))
            return true;
        unavailable += KU;
        fail("      Selhalo stažení RUIAN dat ze serveru.\r\n      Archiv zůstává nezpracovaný.\r\n");
        return false;
    }

    bool download(quint32 KU)
    {
        progress.AppendLog(territoryLine("    Stahuji    ", KU));
        if (tryDownload(KU))
            return true;
        // The connection may have been idle for too long.
        if (!hasLostServer && !connect())
            loseServer();
        return !hasLostServer && tryDownload(KU);
    }

    bool tryDownload(quint32 KU)
    {
        if (ruian.DownloadKuFiles(client, KU) == 0) {
            silences = 0;
            return true;
        }
        // Each silence costs many seconds, and hundreds of territories may still have to come.
        constexpr int mostSilences = 2;
        if (!client.isConnected() && ++silences == mostSilences)
            loseServer();
        return false;
    }

    void loseServer()
    {
        hasLostServer = true;
        fail(noConnection);
    }

    // Records cached without the register's data would lack their areas for ever.
    bool load(quint32 KU)
    {
        progress.AppendLog(territoryLine("    Načítám ", KU));
        if (LoadRuianKuGuarded(ruian, KU, ForPriceData) == RuianLoaded)
            return true;
        fail("      Data RUIAN tohoto KÚ nejsou k dispozici, archiv zůstává nezpracovaný.\r\n");
        if (const QString missing = ruian.missingServer(); !missing.isEmpty() && !reasons.contains(missing + "\r\n"))
            reasons += missing + "\r\n";
        return false;
    }

    bool save(const KN_CenoveUdaje &sales, const QString &path)
    {
        QString error;
        if (const int code = CreateFolderPath(QFileInfo(path).path()); code != 0)
            error = platform::errorText(code);
        else if (sales.save(path, &error))
            return true;
        fail("    Nelze uložit " + path + ", archiv zůstává nezpracovaný:  " + error + "\r\n");
        return false;
    }

    // What an earlier version made of the archive may have another number of records in its name.
    void removeOthers(const PriceMonths &months, const QString &path)
    {
        for (const CacheFile &file : cache.ofTerritory(months.KU))
            if (file.months == months && file.path != path && !QFile::remove(file.path))
                fail("    Nelze smazat zastaralý soubor " + file.path + "\r\n");
    }

    void fail(const QString &logLine)
    {
        progress.AppendLog(logLine);
        if (!reasons.contains(logLine))
            reasons += logLine;
        hasFailed = true;
    }

    Progress2 &progress;
    CUZK_RUIAN_Manager ruian; // not the program's, whose areas the map and the valuation hold
    SFtpClient client;
    CacheListing cache;
    QSet<quint32> unavailable; // territories that the server didn't give
    QStringList reasons;       // lines of the log, each once
    bool hasFailed = false;
    bool hasLostServer = false;
    int silences = 0; // how often in a row the server didn't answer
};

} // namespace

QList<PriceMonths> archivedMonths()
{
    QList<PriceMonths> archived;
    WalkFolderMatching(archiveFolder(), archivePattern, [&archived](const QString &name, const QString &) {
        if (const auto months = monthsOfArchive(name))
            archived += *months;
    });
    return archived;
}

void processPriceArchives(Progress2 &progress, const SFTPConfigFile &dataServer)
{
    const platform::KeepAwake awake(true);
    CenoveUdajeProcessJob(progress, dataServer).run();
}

bool askAndProcessPriceArchives()
{
    if (!user::confirm("Nově stažené cenové údaje je nutné nejdříve zpracovat.\r\n(jinak je nelze prohlížet)\r\n\r\n"
                       "Může se jednat o časově náročnou operaci (záleží na množství dat).\r\n\r\n"
                       "V síťové instalaci nespouštějte z více PC současně.\r\n\r\nZpracovat nové cenové údaje ?",
                       "Zpracovat CÚ"))
        return false;
    const SFTPConfigFile dataServer = services().dataServer;
    runJob({.title = jobTitle, .bars = {JobWindow::Normal, JobWindow::Normal}, .log = true},
           [&](Progress2 &progress) { processPriceArchives(progress, dataServer); });
    return true;
}
