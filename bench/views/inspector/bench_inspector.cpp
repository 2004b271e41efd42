// The inspector in a pane of 300 px while the user walks through the list of properties: each step builds, lays out and
// paints another page.
#include "datacard/store/cardwiring.h"
#include "largevaluation.h"
#include "pricedata/loaded.h"
#include "support/price_samples.h"
#include "views/inspector/inspector.h"
#include "windows.h"

#include <benchmark/benchmark.h>

namespace {

void walkThrough(benchmark::State &state, const std::vector<PropertyKey> &properties)
{
    state.counters["limit_ms"] = 16;
    CPropertiesWnd pane;
    pane.resize(300, 900);
    std::size_t step = 0;
    for (auto _ : state) {
        g_Selected = {.property = properties[++step % properties.size()]};
        pane.ShowSelection();
        benchmark::DoNotOptimize(pane.grab());
    }
}

// With their cards and legal relations, and 100,000 loaded sales to look through.
void parcelsOfLargeValuation(benchmark::State &state)
{
    prepareWindows();
    const QTemporaryDir place;
    QObject receiver;
    connectDataCards(&receiver);
    createLargeValuation(g_Posudek, place);
    setLoadedPriceData(inventedSales({territory, 2024, 1, 12}, 100'000));
    std::vector<PropertyKey> parcels;
    for (const auto &sheet : g_Posudek.sheets->items)
        for (KN_Parcela_Ex &parcel : sheet->Parcely)
            parcels.push_back(sheet->key(&parcel));
    walkThrough(state, parcels);
    g_Posudek.Close();
}
BENCHMARK(parcelsOfLargeValuation)->Iterations(2000)->Unit(benchmark::kMillisecond);

// People, couples and companies, with names and streets of which many need two lines.
KN_Vlastnik inventOwner(quint32 number)
{
    static constexpr const char *surnames[] = {"Novák", "Procházková", "Kratochvílová Svobodová", "Šťastný",
                                               "Bělohlávek"},
                                *streets[] = {"Dlouhá", "náměstí Československé armády", "Bohuslava Martinů"},
                                *towns[] = {"Ostrava", "Brandýs nad Labem-Stará Boleslav", "Frýdek-Místek", "Praha"};
    constexpr quint32 couple = 1, person = 2, company = 11;
    const QString surname = surnames[number % std::size(surnames)];
    KN_Vlastnik owner{{.id = number + 1}, KN_Vlastnik::VlastnickePravo, 400 + number % 417, 312'456};
    owner.char_os = number % 10 == 0 ? company : number % 3 == 0 ? couple : person;
    owner.nazev = QString("Stavební bytové družstvo Budoucnost %1, družstvo").arg(number);
    owner.ico = 99'900'000 + number;
    owner.titul_pred = number % 4 == 0 ? "Ing. arch." : "";
    owner.prijmeni = owner.bsm1.prijmeni = owner.bsm2.prijmeni = surname;
    owner.jmeno = owner.bsm1.jmeno = owner.bsm2.jmeno = number % 2 ? "Jan" : "Květoslava";
    owner.rc6 = 510'230 + number % 40 * 10'000;
    owner.rc7 = QString::number(1000 + number);
    owner.adresa[0] = {.nazev_ulice = streets[number % std::size(streets)],
                       .cislo_domovni = 1000 + number,
                       .cislo_orientacni = QString::number(1 + number % 60),
                       .obec = towns[number % std::size(towns)]};
    return owner;
}

void sheetsWith500Owners(benchmark::State &state)
{
    prepareWindows();
    LoadedSheets &sheets = *g_Posudek.sheets;
    std::vector<PropertyKey> keys;
    for (const quint32 number : {1, 2}) {
        sheets.list.LV.push_back({.KU = territory, .LV = number});
        LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
        sheet.KU_Kod = territory;
        sheet.LV_Cislo = number;
        for (quint32 owner = 0; owner < 500; ++owner)
            sheet.Vlastnici.push_back(inventOwner(500 * number + owner));
        keys.push_back(sheet.key());
    }
    walkThrough(state, keys);
    g_Posudek.Close();
}
BENCHMARK(sheetsWith500Owners)->Unit(benchmark::kMillisecond);

} // namespace
