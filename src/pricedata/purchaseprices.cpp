#include "pricedata/purchaseprices.h"

#include <QRegularExpression>

static bool isPurchaseContract(const KN_JPV_Listina &deed)
{
    return deed.tlist->startsWith("Smlouva") && deed.dalsi_udaje == "kupní";
}

// The cache file of the month in which the deed took effect: "Zápis proveden dne 27.10.2020."
static QString fileOf(CacheListing &cache, quint32 KU, const KN_JPV_Listina &deed)
{
    static const QRegularExpression form(R"(^\D*(\d+)\.\s*(\d+)\.\s*(\d+))");
    const QRegularExpressionMatch date = form.match(*deed.zplatneni_txt);
    const quint32 day = date.capturedView(1).toUInt();
    if (day < 1 || day > 31)
        return {};
    return cache.FindCenoveUdajeFile(KU, date.capturedView(3).toUInt(), date.capturedView(2).toUInt());
}

const KN_CenovyUdaj *PurchasePriceSearch::recordOf(quint32 KU, const KN_JPV_Listina &deed)
{
    const QString path = isPurchaseContract(deed) ? fileOf(cache, KU, deed) : QString();
    if (path.isEmpty())
        return nullptr;
    if (!readFiles.contains(path)) {
        readFiles.insert(path);
        read.LoadFile(path);
    }
    return read.findProceeding(deed.IDENT_RIZENI.label());
}

void PurchasePriceSearch::FindTitlePriceRecords(quint32 KU, std::span<KN_Nabyvaci> titles)
{
    for (KN_Nabyvaci &title : titles) {
        const KN_CenovyUdaj *record = recordOf(KU, title.Listina);
        title.Listina.hasPriceRecord = record != nullptr;
        if (record && !found.findProceeding(record->Rizeni_V))
            found.records.push_back(*record);
    }
}
