// The one place where the user's money is spent. Nothing is fetched whose present price he hasn't agreed to, nothing
// twice, and nothing that couldn't be saved. What goes wrong is never mended by a new order: the same report can be
// fetched again for nothing.
#pragma once

#include "wsdp/reportfile.h"

// Ends every message about a fetch that brought no file.
inline constexpr const char *wsdpMayBePaid = "\r\nSestava už může být zaplacena. Neobjednávejte ji znovu: stáhněte "
                                             "tutéž sestavu ze seznamu, podruhé se neplatí.";

// What a purchase has saved, in the order of its fetches, and what a colleague had saved meanwhile.
struct WsdpPurchased {
    bool trial = false;
    std::vector<WsdpSavedFile> files;

    QStringList paths(WsdpKind kind) const;
    bool has(WsdpKind kind) const { return !paths(kind).isEmpty(); }
};

// Asks once for all, then fetches and saves the reports of the logged-in account. The user has then been told of every
// failure, of files that the program can't use, and that prices have to be processed.
WsdpPurchased purchaseReports(const std::vector<quint64> &ids);
