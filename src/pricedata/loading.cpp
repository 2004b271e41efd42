#include "pricedata/loading.h"

#include "foundation/user.h"
#include "platform/platform.h"
#include "pricedata/loaded.h"

#include <QFileInfo>
#include <QSet>
#include <QtConcurrentRun>

namespace {

// A cache file that is being read by one of the computer's processors.
struct Reading {
    QString path;
    QFuture<std::optional<KN_CenoveUdaje>> content;
};

std::optional<KN_CenoveUdaje> readFile(const QString &path)
{
    platform::expectAllocations(QFileInfo(path).size());
    KN_CenoveUdaje sales;
    if (!sales.LoadFile(path))
        return {};
    return sales;
}

// Awaits the files of one territory and appends what they hold, but for the records that an earlier one has had.
void collect(std::span<Reading> files, std::vector<KN_CenoveUdaje> &read, QStringList &unreadable)
{
    QSet<std::pair<quint64, quint64>> earlier;
    const auto keyOf = [](const KN_CenovyUdaj &record) { return std::pair(record.Rizeni_id, record.Listina_id); };
    for (Reading &file : files) {
        std::optional<KN_CenoveUdaje> sales = file.content.takeResult();
        if (!sales) {
            unreadable += file.path;
            continue;
        }
        std::erase_if(sales->records, [&](const KN_CenovyUdaj &record) { return earlier.contains(keyOf(record)); });
        for (const KN_CenovyUdaj &record : sales->records)
            earlier.insert(keyOf(record));
        read.push_back(std::move(*sales));
    }
}

KN_CenoveUdaje joined(std::vector<KN_CenoveUdaje> parts)
{
    std::size_t count = 0;
    for (const KN_CenoveUdaje &part : parts)
        count += part.records.size();
    KN_CenoveUdaje all;
    all.records.reserve(count);
    platform::useLargePages(all.records.data(), qsizetype(count * sizeof(KN_CenovyUdaj)));
    for (KN_CenoveUdaje &part : parts)
        std::ranges::move(part.records, std::back_inserter(all.records));
    return all;
}

void reportUnreadable(const QStringList &paths)
{
    constexpr int mostNamed = 10;
    user::warn("Tyto soubory cenových údajů nelze přečíst a jejich údaje ve výběru chybí:\r\n\r\n"
                   + paths.mid(0, mostNamed).join("\r\n") + (paths.size() > mostNamed ? "\r\n..." : "")
                   + "\r\n\r\nPoškozený soubor smažte a znovu zpracujte stažené cenové údaje.",
               "Cenové údaje");
}

} // namespace

ReadPriceData LoadPriceDataJob(const PriceDataSelection &selection, Progress2 &progress)
{
    const platform::KeepAwake awake(true);
    progress.setRange(0, int(selection.territories.size()));
    progress.setPosition(0, 0);
    CacheListing cache;
    std::vector<std::vector<Reading>> readings;
    for (const quint32 KU : selection.territories) {
        readings.emplace_back();
        for (const CacheFile &file : cache.ofTerritory(KU))
            if (selection.years.contains(file.months.year))
                readings.back().push_back({file.path, QtConcurrent::run(readFile, file.path)});
    }
    std::vector<KN_CenoveUdaje> read;
    QStringList unreadable;
    for (auto files = readings.begin(); const quint32 KU : selection.territories) {
        progress.SetLine1(QString::number(KU) + "  " + KU_Table.name(KU));
        collect(*files++, read, unreadable);
        progress.advance(0);
    }
    return {joined(std::move(read)), unreadable};
}

bool OnLoadPriceData(const PriceDataSelection &selection)
{
    if (selection.territories.isEmpty() || selection.years.empty()
        || !user::confirm(QString("K načtení vybráno %1 KÚ.\r\n\r\nZahájit načítání ?\r\n\r\n(Při výběru velkého "
                                  "množství KÚ a cenových údajů bude načítání trvat delší dobu a spotřebuje více "
                                  "operační paměti)")
                              .arg(selection.territories.size()),
                          "Cenové údaje"))
        return false;
    setLoadedPriceData({}); // there may be no room for both
    ReadPriceData data;
    runJob({.title = "Načítání cenových údajů", .bars = {JobWindow::Normal, JobWindow::Hidden}},
           [&data, selection](Progress2 &progress) { data = LoadPriceDataJob(selection, progress); });
    setLoadedPriceData(std::move(data.sales));
    if (!data.unreadable.isEmpty())
        reportUnreadable(data.unreadable);
    return !g_CenoveUdaje.records.empty();
}
