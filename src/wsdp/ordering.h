// Sends an order list of the logged-in account to the office, which then makes the reports. That costs nothing yet:
// they are paid for when they are fetched (purchase.h).
//
// What was accepted leaves its list and gets an order record; the rest stays, each with its message. Nothing is sent
// again by itself, and what may have been ordered before is sent only after a question.
#pragma once

#include "foundation/date.h"
#include "foundation/text.h"

#include <chrono>

// The terms of an order.
struct WsdpDate {
    bool isSet = false; // sheets and overviews are to be valid to the date
    DateDMY date = DateDMY::today();
    // A free account needs both; a paying one sends neither.
    quint32 ucelKod = 0;
    Text<40> cisloJednaci;

    // The day that goes to the office; not set for the present state. An extract to a past day has no seal.
    DateDMY datumK() const;
};

struct WsdpOrdered {
    int accepted = 0; // reports
    bool uncertain = false;

    // Whether the list of reports is what the user has to see next.
    bool showsReports() const { return accepted > 0 || uncertain; }
};

// The PDF of a sheet is a second report with a price of its own.
WsdpOrdered orderSheets(const WsdpDate &terms, bool withPdf);
WsdpOrdered orderOverviews(const WsdpDate &terms);
WsdpOrdered orderPrices(const WsdpDate &terms);
WsdpOrdered orderDeeds(const WsdpDate &terms);

// The office wants so much time between two orders, and between two looks at pending reports. Tests shorten it.
inline std::chrono::milliseconds g_WsdpPause = std::chrono::seconds(2);
