// For how much the present owners bought: the price records of purchase contracts among acquisition titles.
#pragma once

#include "cadastre/relation.h"
#include "pricedata/cache.h"
#include "pricedata/pricerecord.h"

#include <QSet>

// One search through any number of ownership sheets, which reads each cache file once. It may run in a job.
class PurchasePriceSearch {
public:
    // Looks up the titles of one sheet and sets the flag hasPriceRecord of their deeds.
    void FindTitlePriceRecords(quint32 KU, std::span<KN_Nabyvaci> titles);

    // The record of each title that has one; findProceeding(deed.IDENT_RIZENI.label()) gives it.
    KN_CenoveUdaje found;

private:
    const KN_CenovyUdaj *recordOf(quint32 KU, const KN_JPV_Listina &deed);

    CacheListing cache;
    QSet<QString> readFiles;
    KN_CenoveUdaje read;
};
