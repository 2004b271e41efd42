// The data of the territorial register: parcels, buildings and boundaries of cadastral areas.
//
// The outlines of all areas are loaded in the background when the program starts. The records of single areas are
// fetched from the program's data server when the computer has none or older ones, and loaded on request:
//
//     g_RuianManager.provideKU(code, ForMap);
//     if (const auto area = g_RuianManager.FindKU(code); area && area->loaded)
//         ... area->FindParcelaAtPoint(point) ...
//
// A job that wants to write its own log takes the steps one by one: AddKU, IsKuOutdated, ConnectAndGetIndexTime,
// DownloadKuFiles and LoadRuianKuGuarded. All of them may be called from several threads for different areas.
#pragma once

#include "cadastre/territory/ruianarea.h"
#include "cadastre/territory/ruianareas.h"
#include "foundation/net/sftp.h"

#include <QDeadlineTimer>
#include <QMutex>
#include <QSet>

class QThread;

// Who needs an area. It stays loaded until all of its users have released it.
enum RuianUser : quint32 { ForValuation = 1, ForMap = 2, ForPriceData = 4 };

class CUZK_RUIAN_Manager {
public:
    using Area = std::shared_ptr<const CUZK_RUIAN_Manager_KU>;

    CUZK_RUIAN_Manager();
    ~CUZK_RUIAN_Manager();

    // Where the data come from and where they are kept. The folder is created when it is missing.
    void setup(const QString &cacheFolder, const SFTPConfigFile &server);
    const QString &cacheFolder() const { return cache; }
    bool hasServer() const { return !server.SFTP_SERVER.isEmpty(); }
    // What people read below "isn't loaded": that no server is set, and where it is. Empty when one is.
    QString missingServer() const;

    // ---- the outlines of all areas
    enum State { NoAreas = 0, Loading = 1, Ready = 2 };
    State state() const { return areasState; }
    // Loads them on a thread of its own, newer ones from the server when it has them.
    void start();
    // Ends that thread and forgets the outlines.
    void StopThread();
    // Only while the state is Ready.
    const CUZK_RUIAN_KU_ALL &areas() const { return allAreas; }
    // True when they are ready. Otherwise the user is told why not, and what they are needed for:
    // "k určení pozic na mapě".
    bool checkAreas(const QString &purpose, const QString &caption = {}) const;
    // Waits while they are being loaded. False when they can't be had or the flag is set, or the time is up.
    bool waitForAreas(const std::atomic<int> &stop, QDeadlineTimer deadline = QDeadlineTimer::Forever) const;

    // ---- single areas
    // Registers an area: 1, or 0 when it is registered already.
    int AddKU(quint32 KOD);
    // Null when the area isn't registered.
    Area FindKU(quint32 KOD) const;
    // Damaged files that nothing can replace stay, and are told once.
    bool mayTellOfDamage(quint32 KOD);
    // All registered areas in the order in which they came.
    std::vector<Area> registered() const;
    // Registers, downloads and loads whatever is missing of an area, and says once why the server gives nothing.
    RuianResult provideKU(quint32 KOD, RuianUser user, const std::atomic<int> *stop = nullptr);
    void ReleaseForUser(quint32 users);
    void ReleaseAll();

    // Whether the cache lacks the area or the server has newer data: 1 or 0, -1 without a cache folder.
    int IsKuOutdated(quint32 KOD) const;
    // 0 when the client is connected; -2 when no server is set, otherwise the client's state or -1. Here and below
    // error tells people why.
    int ConnectAndGetIndexTime(SFtpClient &client, QString *error = nullptr);
    // Puts the area's files into the cache once all have arrived and make sense: 0, otherwise -1 and the old ones stay.
    int DownloadKuFiles(SFtpClient &client, quint32 KOD, QString *error = nullptr);
    // Loads a registered area from the cache and notes its user.
    RuianResult LoadKuFiles(quint32 KOD, RuianUser user);

private:
    struct Entry {
        Area area;
        quint32 users = 0;
    };

    void BackgroundLoad();
    int DownloadKuPoly(SFtpClient &client);
    bool isOutdated(const QString &path) const;
    void markIssue(const QString &path) const;
    void fetchKU(quint32 KOD, const std::atomic<int> *stop);
    Entry *findEntry(quint32 KOD);

    QString cache;
    SFTPConfigFile server;
    std::atomic<qint64> indexTime = 0;    // of the server's index in seconds, 0 not asked yet
    std::atomic<qint64> offlineSince = 0; // when the server last could not be reached, 0 never
    std::atomic<bool> hasToldOfDownload = false;
    QSet<quint32> toldDamaged;

    CUZK_RUIAN_KU_ALL allAreas;
    std::atomic<State> areasState = NoAreas;
    QString indexFailure; // why the server gave no outlines; the loader's own while the state is Loading
    std::unique_ptr<QThread> loader;
    std::atomic<int> stopFlag = 0;

    mutable QMutex mutex; // guards the entries, whose areas never change
    std::vector<Entry> entries;
};

// The one of the program. A job that must not disturb it makes its own.
extern CUZK_RUIAN_Manager g_RuianManager;

// As LoadKuFiles. Damaged files are named to the user and deleted, so that they are fetched again next time.
RuianResult LoadRuianKuGuarded(CUZK_RUIAN_Manager &manager, quint32 KOD, RuianUser user);

// Grows the box by that of a parcel when the area has it: 0, or -1 when the area isn't registered.
int AddRuianParcelBox(quint32 KOD, quint64 parcelId, geo::Box &box);
// The built-up area in m² of all building objects with that identifier of the cadastre, 0 while the area isn't loaded.
quint32 GetBuiltUpAreaOnParcel(quint32 KOD, quint64 IsKnId);
