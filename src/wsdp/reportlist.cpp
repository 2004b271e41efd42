#include "wsdp/reportlist.h"

#include "foundation/user.h"
#include "wsdp/login.h"
#include "wsdp/ordering.h"
#include "wsdp/reportremoval.h"

#include <QDir>
#include <QThread>

#include <algorithm>

struct CUZK_WSDP_Sestavy::Listing {
    WsdpVerdict verdict{WsdpVerdict::NotSent};
    std::vector<WsdpReportRow> rows;

    static Listing of(CUZK_WSDP &client)
    {
        WsdpHoldings known(client.account);
        const WsdpReports listed = known.listReports(client);
        known.refresh();
        Listing listing{listed.verdict};
        for (const WsdpReport &report : listed.reports)
            listing.rows.emplace_back(report, client.account, known);
        std::ranges::sort(listing.rows, std::greater(),
                          [](const WsdpReport &r) { return std::pair(r.datumPozadavku, r.id); });
        return listing;
    }
};

// One listing in the background.
struct CUZK_WSDP_Sestavy::Look {
    CUZK_WSDP client = g_WsdpLogin.context();
    std::atomic<int> stop = 0;
    Listing listing;
    std::unique_ptr<QThread> thread{QThread::create([this] {
        client.stop = &stop;
        listing = Listing::of(client);
    })};
};

CUZK_WSDP_Sestavy::CUZK_WSDP_Sestavy()
{
    pause.setSingleShot(true);
    pause.callOnTimeout([this] { beginLook(); });
}

CUZK_WSDP_Sestavy::~CUZK_WSDP_Sestavy()
{
    stopWatching();
}

WsdpPurchased CUZK_WSDP_Sestavy::refresh()
{
    stopWatching();
    WsdpPurchased sorted{g_WsdpLogin.account().isTrial()};
    if (!list(&sorted))
        return sorted;
    QStringList brokenOff;
    for (const WsdpReportRow &row : shown)
        if (row.isPreselected() && row.record->fetchBegun && row.record->savedName.isEmpty())
            brokenOff += row.FormatText();
    if (!brokenOff.isEmpty())
        user::warn(brokenOff.join("\r\n") + "\r\n\r\nStahování nebylo dokončeno." + wsdpMayBePaid, wsdpCaption);
    watch();
    return sorted;
}

WsdpPurchased CUZK_WSDP_Sestavy::download(const std::vector<quint64> &ids)
{
    stopWatching();
    WsdpPurchased bought = purchaseReports(ids);
    if (g_WsdpLogin.isLoggedIn() && list())
        watch();
    return bought;
}

void CUZK_WSDP_Sestavy::remove(const std::vector<quint64> &ids)
{
    stopWatching();
    removeReports(ids);
    if (g_WsdpLogin.isLoggedIn() && list())
        watch();
}

bool CUZK_WSDP_Sestavy::list(WsdpPurchased *sorted)
{
    Listing listing;
    g_WsdpLogin.run("Seznam sestav", [&](CUZK_WSDP &client, Progress2 &) {
        if (sorted)
            sorted->files = sortWaitingFiles(client.account);
        listing = Listing::of(client);
    });
    if (sorted && !sorted->files.empty()) {
        QString paths;
        for (const WsdpSavedFile &file : sorted->files)
            paths += "\r\n" + QDir::toNativeSeparators(file.path);
        user::tell("Dříve stažené soubory jsou zařazeny:" + paths, wsdpCaption);
    }
    if (listing.verdict.outcome != WsdpVerdict::Nothing)
        listing.verdict.tell();
    return take(std::move(listing));
}

bool CUZK_WSDP_Sestavy::take(Listing listing)
{
    stale = listing.verdict.failed();
    if (!stale)
        shown = std::move(listing.rows);
    if (changed)
        changed();
    return !stale;
}

void CUZK_WSDP_Sestavy::watch()
{
    if (std::ranges::count(shown, WsdpReport::Pending, &WsdpReport::state))
        pause.start(g_WsdpPause);
}

void CUZK_WSDP_Sestavy::beginLook()
{
    if (!g_WsdpLogin.isLoggedIn())
        return;
    look = std::make_unique<Look>();
    QObject::connect(look->thread.get(), &QThread::finished, &pause, [this] { endLook(); });
    look->thread->start();
}

void CUZK_WSDP_Sestavy::endLook()
{
    // The end of a look that was given up is heard, too.
    if (!look || !look->thread->isFinished())
        return;
    const std::unique_ptr<Look> ended = std::move(look);
    ended->thread->wait();
    g_WsdpLogin.takeNoteOf(ended->client);
    if (ended->listing.verdict.failed())
        ended->listing.verdict.tell();
    if (take(std::move(ended->listing)))
        watch();
}

void CUZK_WSDP_Sestavy::stopWatching()
{
    pause.stop();
    if (const std::unique_ptr<Look> ended = std::move(look)) {
        ended->stop = 1;
        ended->thread->wait();
        g_WsdpLogin.takeNoteOf(ended->client);
        if (ended->client.loginEnded())
            ended->client.loginEnd().tell();
    }
}
