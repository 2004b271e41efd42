// A valuation with over 10,000 filled data cards, a fifth of them buildings: opening it, recalculating it, and typing a
// setting that reaches every card. The counters named "limit" tell what is allowed.
#include "datacard/card.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardcreation.h"
#include "datacard/store/cardwiring.h"
#include "foundation/files.h"
#include "foundation/notices.h"
#include "foundation/parallel.h"
#include "largevaluation.h"
#include "valuation/head.h"
#include "valuation/methodology.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QElapsedTimer>

#include <benchmark/benchmark.h>

namespace {

// Prices have more decimals than files keep of their results.
void fill(DKartaBase &card, int number)
{
    const auto addLease = [&](quint32 kategorie, double area) {
        DKarta_VynosPronajate &lease = card.GetVynosova()->Pronajate.emplace_back();
        lease.setCategory(*GetKategorie(kategorie));
        lease.najemce = QString("Nájemce %1").arg(number % 300);
        lease.smlouva_od = {1, 1, 2015};
        lease.indexace = DKarta_VynosNajemce::ByCSU;
        lease.mena_kod = DKarta_VynosNajemce::EUR;
        lease.vymera = area;
        lease.najem_m2_mesic = 3.17;
    };
    card.GetVynosova()->kapitalizace = 5.5;
    if (auto *land = card.as<DKartaParcela>()) {
        land->NakladovaP.cena_m2 = 12.35;
        land->PorovnavaciP.PlochaZ.cena_m2 = 41.777 + number % 50;
        addLease(category::OutdoorStorage, 120.5);
        return;
    }
    DKartaStavba &building = *card.as<DKartaStavba>();
    building.Prostor.obestaveny_prostor_r = 812.6;
    building.Prostor.Recalculate();
    building.Nakladova.cena_m3 = 6543;
    building.Vymery.Ceny = {{category::Residential, 0, 41234.567}};
    building.Vynosova.Vydaje = {{"pojištění", DKarta_VynosVydaje::PerCentOfReproduction, 0.15}};
    for (int room = 0; room < 10; ++room) {
        DKarta_Vymera_Item &row = building.Vymery.Vymery.emplace_back();
        row.setCategory(*GetKategorie(category::Residential));
        row.nazev = QString("pokoj %1").arg(room);
        row.vymera = 11.37 + room;
        if (room % 3 == 0)
            addLease(category::Residential, row.vymera);
    }
}

// The open valuation, for all benchmarks.
struct World {
    World()
    {
        identity = createLargeValuation(g_Posudek, place);
        g_Posudek.metodika->soucasna.Porovnavaci_poz = g_Posudek.metodika->soucasna.Vynosova_poz = 1;
        g_Posudek.metodika->KursEUR = 24.755;
        g_Posudek.metodika->changed = true;
        connectDataCards(&application);
        g_DKarty.folder = g_Posudek.folders.dkarty;
        const CardBasis basis(g_Posudek);
        int number = 0;
        // The copy of a property can be given a building.
        g_Posudek.sheets->ForEachSubjectItem([&]<class Property>(LV_Item &sheet, PropertyKind, Property property) {
            ++number;
            if constexpr (std::same_as<Property, KN_Parcela_Ex>)
                property.SOUCASTI_STAVBA.IdKN = number % 5 == 0 ? number : 0;
            fill(*CreateMissingCard(g_DKarty, basis, sheet, &property), number);
        });
        cardCount = g_DKarty.all().size();
        RecalculateAll(g_DKarty, basis);
        g_Posudek.Save();
        g_Posudek.Close();
        g_Posudek.Open(identity, "OCENENI"); // the cards follow their sheets, which know nothing of those buildings
    }
    ~World() { g_Posudek.Close(); }

    int count = 1;
    char name[12] = "bench_cards", *arguments[2] = {name, nullptr};
    QCoreApplication application{count, arguments};
    QTemporaryDir place;
    PosudekBase identity;
    std::size_t cardCount = 0;
};

double millisecondsOf(const std::function<void()> &work)
{
    QElapsedTimer time;
    time.start();
    work();
    return double(time.nsecsElapsed()) / 1e6;
}

QStringList pathsIn(const QString &folder)
{
    QStringList paths;
    for (QDirIterator files(folder, QDir::Files); files.hasNext();)
        paths << files.next();
    return paths;
}

double cardsWrittenSince(const QDateTime &time)
{
    const auto isNewer = [&time](const QString &path) { return QFileInfo(path).lastModified() >= time; };
    return double(std::ranges::count_if(pathsIn(g_DKarty.folder), isNewer));
}

// A moment that the file system's coarse clock puts after all that was written, and before all that will be.
QDateTime momentBetweenWrites()
{
    QThread::msleep(30);
    const QDateTime moment = QDateTime::currentDateTime();
    QThread::msleep(30);
    return moment;
}

void openValuation(benchmark::State &state, const World *world)
{
    const QStringList paths = pathsIn(g_Posudek.folders.lv) + pathsIn(g_Posudek.folders.dkarty);
    const auto parse = [&paths](std::size_t index) { XmlDocument().load(paths[qsizetype(index)]); };
    const QDateTime start = momentBetweenWrites();
    double opening = 0, parsing = 0;
    for (auto _ : state) {
        g_Posudek.Close();
        parsing += millisecondsOf([&] { inParallel(std::size_t(paths.size()), parse); }); // on the same cores
        const double time = millisecondsOf([world] { g_Posudek.Open(world->identity, "OCENENI"); });
        opening += time;
        state.SetIterationTime(time / 1000);
    }
    if (g_DKarty.all().size() != world->cardCount)
        state.SkipWithError("not all cards were loaded");
    state.counters = {{"cards", double(world->cardCount)},
                      {"cores", QThread::idealThreadCount()},
                      {"parser_ms", parsing / double(state.iterations())},
                      {"times_parser", opening / parsing},
                      {"times_parser_limit", 3},
                      {"written", cardsWrittenSince(start)}};
}

void recalculate(benchmark::State &state)
{
    for (auto _ : state)
        RecalculateAll(g_DKarty, g_Posudek);
    state.counters = {{"limit_ms", 50}};
}

void changeNoCard(benchmark::State &state)
{
    const QDateTime start = momentBetweenWrites();
    for (auto _ : state) {
        notices::send(Notice::CardDateChanged);
        g_Posudek.Save();
    }
    state.counters = {{"written", cardsWrittenSince(start)}, {"written_limit", 0}};
}

// The time is that of the keystroke; the counters tell of the writing that follows it.
void typeRate(benchmark::State &state)
{
    double untilWriting = 0, untilWritten = 0, longestStall = 0;
    QDateTime start;
    for (auto _ : state) {
        const std::vector<DKartaBase *> cards = g_DKarty.all();
        start = momentBetweenWrites();
        g_Posudek.metodika->KursEUR += 0.1;
        state.SetIterationTime(millisecondsOf([] { notices::send(Notice::CardDateChanged); }) / 1000);
        const auto waitFor = [&longestStall](const DKartaBase &card) {
            for (; card.changed; QThread::usleep(200))
                longestStall = std::max(longestStall, millisecondsOf([] { QCoreApplication::processEvents(); }));
        };
        untilWriting = millisecondsOf([&] { waitFor(*cards.front()); });
        untilWritten = untilWriting + millisecondsOf([&] {
                           waitFor(*cards.back());
                           g_DKarty.stopSaving();
                       });
    }
    if (cardsWrittenSince(start) != double(g_DKarty.all().size()))
        state.SkipWithError("not all cards were written");
    state.counters = {{"begins_ms", untilWriting},
                      {"begins_limit_ms", 1000},
                      {"ends_ms", untilWritten},
                      {"longest_stall_ms", longestStall}};
}

} // namespace

int main(int count, char **arguments)
{
    benchmark::Initialize(&count, arguments);
    QDir::setCurrent(PROJECT_FOLDER);
    const World world;
    benchmark::SetDefaultTimeUnit(benchmark::kMillisecond);
    benchmark::RegisterBenchmark("openValuation", openValuation, &world)->UseManualTime()->Iterations(5);
    benchmark::RegisterBenchmark("recalculate", recalculate)->UseRealTime();
    benchmark::RegisterBenchmark("changeNoCard", changeNoCard)->UseRealTime();
    benchmark::RegisterBenchmark("typeRate", typeRate)->UseManualTime()->Iterations(2);
    benchmark::RunSpecifiedBenchmarks();
}
