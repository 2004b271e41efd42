#include "pricedata/loaded.h"

#include "foundation/notices.h"
#include "pricedata/selection.h"
#include "pricedata/sorting.h"

KN_CenoveUdaje g_CenoveUdaje;
std::vector<quint32> g_CenoveUdajeShown;
PropertyCounts g_CenoveUdajeCounts;

template <class Test> static void showThoseThat(Test passes)
{
    g_CenoveUdajeShown.clear();
    for (quint32 index = 0; index < g_CenoveUdaje.records.size(); ++index) {
        KN_CenovyUdaj &record = g_CenoveUdaje.records[index];
        record.Stav = passes(record) ? KN_CenovyUdaj::Shown : KN_CenovyUdaj::FilteredOut;
        if (record.Stav == KN_CenovyUdaj::Shown)
            g_CenoveUdajeShown.push_back(index);
    }
}

void setLoadedPriceData(KN_CenoveUdaje sales)
{
    g_CenoveUdaje = std::move(sales);
    g_CenoveUdajeCounts = PropertyCounts(g_CenoveUdaje);
    showThoseThat([](const KN_CenovyUdaj &) { return true; });
    notices::send(Notice::PriceRecordsReplaced);
}

void ResetPriceDataSelection()
{
    g_PriceDataSelection.showsDistrictsWithoutData = false;
    g_PriceDataSelection.clearPlaces();
    setLoadedPriceData({});
}

void filterLoadedPriceData(const PriceFilter &filter, int order)
{
    showThoseThat([&](const KN_CenovyUdaj &record) { return filter.passes(record); });
    sortPriceRecords(g_CenoveUdajeShown, g_CenoveUdaje, order);
}

void showAllLoadedPriceData(int order)
{
    showThoseThat([](const KN_CenovyUdaj &) { return true; });
    sortPriceRecords(g_CenoveUdajeShown, g_CenoveUdaje, order);
}

void selectLoadedPriceRecord(std::optional<quint32> index)
{
    for (const quint32 shown : g_CenoveUdajeShown)
        g_CenoveUdaje.records[shown].Stav = shown == index ? KN_CenovyUdaj::Selected : KN_CenovyUdaj::Shown;
}

QString shownPriceRecordsText()
{
    return QString("%1 / %2").arg(g_CenoveUdajeShown.size()).arg(g_CenoveUdaje.records.size());
}
