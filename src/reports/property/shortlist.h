// Plain land of one group and one sheet in a single table, in place of a chapter for each parcel.
#pragma once

#include "datacard/store/cardlists.h"
#include "reports/report.h"
#include "valuation/methodology.h"
#include "valuation/open/loadedsheet.h"

class PosudekData;
struct DKartaParcela;

namespace propertyreport {

class ShortList {
public:
    struct Group {
        const char *title;
        bool PM_PredmetExport::*isOn;
        quint32 firstKind, lastKind; // of land
    };
    struct Entry {
        const KN_Parcela_Ex *parcel;
        const DKartaParcela *card; // or null
    };

    explicit ShortList(const Group &group)
        : group(group)
    {
    }

    // Adds a parcel of the group unless it has more to tell: a building, an income or a future card.
    bool take(const PropertyPointer &property, const CardLists &cards, const CardKey &key);
    bool isEmpty() const { return entries.empty(); }
    QString title() const { return group.title; }
    const std::vector<Entry> &parcels() const { return entries; }
    // All that stands below its heading.
    void write(Report &report, const PosudekData &valuation, const LV_Item &sheet,
               const PM_PredmetExport &options) const;

private:
    Group group;
    std::vector<Entry> entries;
};

// An empty list for each group that the options shorten.
std::vector<ShortList> shortListsOf(const PM_PredmetExport &options);

} // namespace propertyreport
