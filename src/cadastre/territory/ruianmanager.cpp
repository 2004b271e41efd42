#include "cadastre/territory/ruianmanager.h"

#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruiancache.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/user.h"
#include "platform/platform.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QThread>

CUZK_RUIAN_Manager g_RuianManager;

static QString onServer(const QString &name)
{
    return "/RUIAN/" + name;
}

static QString failureOf(const SFtpClient &client)
{
    QString text;
    client.FormatErrorText(text);
    return text.trimmed();
}

static constexpr const char *damagedOnServer = "Soubory na serveru jsou poškozené.";

CUZK_RUIAN_Manager::CUZK_RUIAN_Manager() = default;

CUZK_RUIAN_Manager::~CUZK_RUIAN_Manager()
{
    StopThread();
}

void CUZK_RUIAN_Manager::setup(const QString &cacheFolder, const SFTPConfigFile &settings)
{
    cache = cacheFolder;
    server = settings;
    if (!cache.isEmpty())
        QDir().mkpath(cache);
}

QString CUZK_RUIAN_Manager::missingServer() const
{
    return hasServer() ? QString()
                       : "Datový server není nastaven. Jeho adresa patří do souboru Config_Services.xml (položka "
                         "DataServer) ve společném adresáři CFG.";
}

// ---- the outlines of all areas

void CUZK_RUIAN_Manager::start()
{
    StopThread();
    stopFlag = 0;
    indexFailure.clear();
    areasState = Loading;
    loader.reset(QThread::create([this] { BackgroundLoad(); }));
    loader->start(QThread::LowPriority);
}

void CUZK_RUIAN_Manager::StopThread()
{
    if (!loader)
        return;
    stopFlag = 1;
    loader->wait();
    loader.reset();
    areasState = NoAreas;
    allAreas.clear();
}

void CUZK_RUIAN_Manager::BackgroundLoad()
{
    const QString index = cache + '/' + ruianIndexName;
    const bool hadIndex = QFile::exists(index);
    SFtpClient client({.stop = &stopFlag});
    const bool connected = !cache.isEmpty() && ConnectAndGetIndexTime(client, &indexFailure) == 0;
    if (connected && isOutdated(index) && DownloadKuPoly(client) == 0) {
        if (hadIndex)
            PurgeRuianCache(cache, RuianAge::SinceDownload, 15);
    } else if (allAreas.load(index, stopFlag) == RuianDamaged && connected) {
        DownloadKuPoly(client);
    }
    platform::releaseFreedMemory(); // reading the index takes many times what is kept of it
    areasState = allAreas.list().empty() ? NoAreas : Ready;
}

// Loads the server's index and keeps it in the cache. The old one stays when the new one makes no sense, as while the
// server is being filled.
int CUZK_RUIAN_Manager::DownloadKuPoly(SFtpClient &client)
{
    const QString arrived = cache + "/KU_Poly.tmp";
    if (client.DownloadFile(arrived, onServer(ruianIndexName)) == 0) {
        const bool usable = allAreas.load(arrived, stopFlag) == RuianLoaded && !allAreas.list().empty();
        if (usable && replaceFile(arrived, cache + '/' + ruianIndexName) == 0)
            return 0;
        QFile::remove(arrived);
        return fail(&indexFailure, damagedOnServer, -1);
    }
    indexFailure = failureOf(client);
    if (stopFlag == 0) {
        QString text;
        client.FormatErrorText(text, "Nelze stáhnout RUIAN data.", true);
        // The loader doesn't wait for the answer: the user may be closing the program.
        QMetaObject::invokeMethod(
            QCoreApplication::instance(), [text] { user::error(text, "Chyba"); }, Qt::QueuedConnection);
    }
    return -1;
}

bool CUZK_RUIAN_Manager::checkAreas(const QString &purpose, const QString &caption) const
{
    const State state = areasState;
    if (state == Ready)
        return true;
    const QString reason =
        state == Loading ? "Ještě probíhá načítání RUIAN dat na pozadí." : "RUIAN data nejsou k dispozici.";
    const QString advice =
        state == Loading
            ? "Zkuste funkci za chvilku."
            : "Stáhnou se při příštím spuštění programu, pokud bude dostupný server.\r\n\r\n" + indexFailure;
    user::error(QString("%1\r\n(nutné %2)\r\n\r\n%3").arg(reason, purpose, advice).trimmed(), caption);
    return false;
}

bool CUZK_RUIAN_Manager::waitForAreas(const std::atomic<int> &stop, QDeadlineTimer deadline) const
{
    while (areasState == Loading && stop == 0 && !deadline.hasExpired())
        QThread::msleep(50);
    return areasState == Ready;
}

// ---- registered areas

static auto hasCode(quint32 KOD)
{
    return [KOD](const auto &entry) { return entry.area->KOD == KOD; };
}

CUZK_RUIAN_Manager::Entry *CUZK_RUIAN_Manager::findEntry(quint32 KOD)
{
    const auto found = std::find_if(entries.begin(), entries.end(), hasCode(KOD));
    return found == entries.end() ? nullptr : &*found;
}

int CUZK_RUIAN_Manager::AddKU(quint32 KOD)
{
    const QMutexLocker lock(&mutex);
    if (findEntry(KOD))
        return 0;
    auto area = std::make_shared<CUZK_RUIAN_Manager_KU>();
    area->KOD = KOD;
    entries.push_back({std::move(area)});
    return 1;
}

CUZK_RUIAN_Manager::Area CUZK_RUIAN_Manager::FindKU(quint32 KOD) const
{
    const QMutexLocker lock(&mutex);
    const auto found = std::find_if(entries.begin(), entries.end(), hasCode(KOD));
    return found == entries.end() ? nullptr : found->area;
}

std::vector<CUZK_RUIAN_Manager::Area> CUZK_RUIAN_Manager::registered() const
{
    const QMutexLocker lock(&mutex);
    std::vector<Area> areas;
    for (const Entry &entry : entries)
        areas.push_back(entry.area);
    return areas;
}

void CUZK_RUIAN_Manager::ReleaseForUser(quint32 users)
{
    const QMutexLocker lock(&mutex);
    std::erase_if(entries, [&](Entry &entry) {
        const bool concerned = entry.users & users;
        entry.users &= ~users;
        return concerned && entry.users == 0;
    });
}

void CUZK_RUIAN_Manager::ReleaseAll()
{
    const QMutexLocker lock(&mutex);
    entries.clear();
}

// ---- the cache and the server

// The server's data are a new issue when its index is three days newer than that of which the file came.
bool CUZK_RUIAN_Manager::isOutdated(const QString &path) const
{
    constexpr qint64 threeDays = 3 * 24 * 60 * 60;
    const QFileInfo file(path);
    return file.size() == 0 || indexTime - file.lastModified().toSecsSinceEpoch() >= threeDays;
}

int CUZK_RUIAN_Manager::IsKuOutdated(quint32 KOD) const
{
    if (cache.isEmpty())
        return -1;
    const auto path = [&](RuianFile file) { return cache + '/' + ruianFileName(KOD, file); };
    const bool complete = std::all_of(std::begin(allRuianFiles), std::end(allRuianFiles),
                                      [&](RuianFile file) { return QFileInfo(path(file)).size() > 0; });
    return !complete || isOutdated(path(RuianFile::Parcels));
}

int CUZK_RUIAN_Manager::ConnectAndGetIndexTime(SFtpClient &client, QString *error)
{
    if (server.SFTP_SERVER.isEmpty())
        return fail(error, "Datový server není nastaven.", -2);
    if (const int failure = client.Connect(server))
        return fail(error, failureOf(client), failure);
    if (indexTime == 0) {
        const QDateTime time = client.fileTime(onServer(ruianIndexName));
        if (!time.isValid())
            return fail(error, failureOf(client), -1);
        indexTime = time.toSecsSinceEpoch();
    }
    return 0;
}

// An area that hasn't changed for long is older on the server than its index, and would be fetched again and again.
void CUZK_RUIAN_Manager::markIssue(const QString &path) const
{
    QFile file(path);
    const QDateTime index = QDateTime::fromSecsSinceEpoch(indexTime);
    if (QFileInfo(path).lastModified() < index && file.open(QIODevice::ReadWrite))
        file.setFileTime(index, QFileDevice::FileModificationTime);
}

int CUZK_RUIAN_Manager::DownloadKuFiles(SFtpClient &client, quint32 KOD, QString *error)
{
    if (cache.isEmpty())
        return fail(error, "Adresář pro RUIAN data není nastaven.", -1);
    const QTemporaryDir arriving(cache + '/' + ruianArrivals + "XXXXXX");
    if (!arriving.isValid())
        return fail(error, QDir::toNativeSeparators(cache) + "\r\n" + arriving.errorString(), -1);
    for (const RuianFile file : allRuianFiles) {
        const QString name = ruianFileName(KOD, file);
        if (client.DownloadFile(arriving.filePath(name), onServer(name)) != 0)
            return fail(error, failureOf(client), -1);
    }
    CUZK_RUIAN_Manager_KU area;
    area.KOD = KOD;
    if (area.load(arriving.path()) != RuianLoaded)
        return fail(error, damagedOnServer, -1);
    markIssue(arriving.filePath(ruianFileName(KOD, RuianFile::Parcels)));
    const QWriteLocker lock(&ruianCacheLock());
    for (const RuianFile file : allRuianFiles) {
        const QString name = ruianFileName(KOD, file);
        // In one step: another copy of the program may read the same cache.
        if (const int code = replaceFile(arriving.filePath(name), cache + '/' + name))
            return fail(error, platform::errorText(code), -1);
    }
    return 0;
}

RuianResult CUZK_RUIAN_Manager::LoadKuFiles(quint32 KOD, RuianUser user)
{
    {
        const QMutexLocker lock(&mutex);
        Entry *entry = findEntry(KOD);
        if (!entry || cache.isEmpty())
            return RuianMissing;
        entry->users |= user;
        if (entry->area->loaded)
            return RuianLoaded;
    }
    auto area = std::make_shared<CUZK_RUIAN_Manager_KU>();
    area->KOD = KOD;
    {
        const QReadLocker lock(&ruianCacheLock());
        if (const RuianResult result = area->load(cache); result != RuianLoaded)
            return result;
        markRuianAreaUsed(cache, KOD);
    }
    const QMutexLocker lock(&mutex);
    if (Entry *entry = findEntry(KOD))
        entry->area = std::move(area);
    return RuianLoaded;
}

bool CUZK_RUIAN_Manager::mayTellOfDamage(quint32 KOD)
{
    const QMutexLocker lock(&mutex);
    const bool isKnown = toldDamaged.contains(KOD);
    if (!hasServer())
        toldDamaged.insert(KOD);
    return !isKnown;
}

RuianResult LoadRuianKuGuarded(CUZK_RUIAN_Manager &manager, quint32 KOD, RuianUser user)
{
    const RuianResult result = manager.LoadKuFiles(KOD, user);
    if (result != RuianDamaged || !manager.mayTellOfDamage(KOD))
        return result;
    const QString what =
        QString("Soubory RUIAN pro KÚ %1  %2 jsou poškozené.\r\n\r\n").arg(KOD).arg(KU_Table.name(KOD));
    if (manager.hasServer()) {
        user::error(what + "Vadné soubory budou vymazány a při příštím načtení ocenění se stáhnou znovu z internetu.",
                    "Chyba");
        deleteRuianArea(manager.cacheFolder(), KOD);
    } else {
        user::error(
            what + "Datový server není nastaven, nové soubory tedy není odkud stáhnout. Vadné zůstávají v adresáři\r\n"
                + QDir::toNativeSeparators(manager.cacheFolder()),
            "Chyba");
    }
    return result;
}

RuianResult CUZK_RUIAN_Manager::provideKU(quint32 KOD, RuianUser user, const std::atomic<int> *stop)
{
    AddKU(KOD);
    const Area known = FindKU(KOD);
    if (!(known && known->loaded) && IsKuOutdated(KOD) == 1)
        fetchKU(KOD, stop);
    return LoadRuianKuGuarded(*this, KOD, user);
}

void CUZK_RUIAN_Manager::fetchKU(quint32 KOD, const std::atomic<int> *stop)
{
    // A silent server costs many seconds, which a job of many areas doesn't spend on each of them.
    constexpr qint64 pause = 60;
    const qint64 now = QDateTime::currentSecsSinceEpoch();
    if (std::abs(now - offlineSince) < pause)
        return;
    SFtpClient client({.stop = stop});
    QString error;
    const bool connected = ConnectAndGetIndexTime(client, &error) == 0;
    if ((connected && DownloadKuFiles(client, KOD, &error) == 0) || (stop && *stop))
        return;
    const bool isFirst = connected && client.isConnected() // it may have fallen silent only now
                             ? !hasToldOfDownload.exchange(true)
                             : offlineSince.exchange(QDateTime::currentSecsSinceEpoch()) == 0;
    if (isFirst)
        user::warn(
            QString("%1\r\n\r\nProgram pracuje s daty o parcelách a stavbách, která už jsou v počítači.\r\n\r\n%2")
                .arg(connected ? "Nelze stáhnout RUIAN data." : "Nelze se připojit na server RUIAN.", error));
}

// ---- parcels and buildings of the program's areas

int AddRuianParcelBox(quint32 KOD, quint64 parcelId, geo::Box &box)
{
    const auto area = g_RuianManager.FindKU(KOD);
    if (!area)
        return -1;
    if (const CUZK_RUIAN_Parcela *parcel = area->findParcel(parcelId))
        extend(box, parcel->box);
    return 0;
}

quint32 GetBuiltUpAreaOnParcel(quint32 KOD, quint64 IsKnId)
{
    const auto area = g_RuianManager.FindKU(KOD);
    if (!area || IsKnId == 0)
        return 0;
    quint32 sum = 0;
    for (const CUZK_RUIAN_Stavba *building : area->FindOnParcel(IsKnId))
        sum += building->builtUpArea();
    return sum;
}
