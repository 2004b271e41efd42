// A report of the office's list together with what the program remembers of it.
#pragma once

#include "wsdp/holdings.h"
#include "wsdp/report.h"

struct WsdpReportRow : WsdpReport {
    std::optional<WsdpOrderRecord> record;
    bool isOwn = false; // otherwise a colleague's, or ordered by other means
    QString savedPath;  // empty: not downloaded
    QString alreadyHad; // why nobody should pay for it; mostly empty

    WsdpReportRow(const WsdpReport &report, const WsdpAccount &account, const WsdpHoldings &known);

    // "LV 352 k.ú. Jáma"; without a record only the office's name for such reports.
    QString subjectText() const;
    // "Výpis z katastru (sestava 85902573011)", for messages.
    QString FormatText() const;
    // What a question says behind a report that isn't the user's own; otherwise empty.
    QString ownerRemark() const { return isOwn ? "" : " - může patřit někomu jinému"; }
    // Empty while it has no price.
    QString priceText() const;

    // What the user has ordered and can fetch now.
    bool isPreselected() const { return isOwn && canBeFetched() && savedPath.isEmpty() && alreadyHad.isEmpty(); }
    // Money is gone, or may be, and the program knows of no file.
    bool isPaidButUnsaved() const { return savedPath.isEmpty() && (state == Paid || (record && record->fetchBegun)); }
};
