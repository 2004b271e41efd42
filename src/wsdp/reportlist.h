// The reports of the logged-in account, for the window that lists them:
//
//     CUZK_WSDP_Sestavy list;
//     list.changed = [this] { showRows(); };
//     list.refresh();
//     ...
//     const WsdpPurchased bought = list.download(checkedIds);
//
// While a report is still being made, it looks again every two seconds in the background, until a look fails. It
// belongs to the user-interface thread.
#pragma once

#include "wsdp/purchase.h"
#include "wsdp/reportrow.h"

#include <QTimer>

#include <functional>

class CUZK_WSDP_Sestavy {
public:
    CUZK_WSDP_Sestavy();
    ~CUZK_WSDP_Sestavy();

    // Called whenever the rows are new or have become stale; rows are known by their ids.
    std::function<void()> changed;
    // The newest first. They stay as they were when the office doesn't answer.
    const std::vector<WsdpReportRow> &rows() const { return shown; }
    // The last listing has failed, so the rows may be old or missing, and nobody watches them.
    bool isStale() const { return stale; }
    bool isWatching() const { return pause.isActive() || look; }

    // Lists the reports, and names those whose download once broke off. Returns what was bought before and has only now
    // come to its place.
    WsdpPurchased refresh();
    // Buys the reports (purchase.h) and lists again.
    WsdpPurchased download(const std::vector<quint64> &ids);
    // Asks, deletes the reports at the office and lists again.
    void remove(const std::vector<quint64> &ids);

private:
    struct Listing;
    struct Look;

    bool list(WsdpPurchased *sorted = nullptr);
    bool take(Listing listing);
    void watch();
    void beginLook();
    void endLook();
    void stopWatching();

    std::vector<WsdpReportRow> shown;
    bool stale = false;
    QTimer pause;
    std::unique_ptr<Look> look;
};
