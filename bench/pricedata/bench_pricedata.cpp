// How fast 100,000 price records are loaded, filtered, sorted, grouped and exported. They have two properties each on
// average, with outlines of 5 to 30 corners, and lie in the cache as 20 territories of 10 years.
#include "foundation/parallel.h"
#include "platform/platform.h"
#include "pricedata/exports.h"
#include "pricedata/groups.h"
#include "pricedata/loaded.h"
#include "pricedata/loading.h"
#include "pricedata/sorting.h"
#include "pricedata/territorytree.h"
#include "support/price_samples.h"

#include <QElapsedTimer>
#include <QFileInfo>

#include <benchmark/benchmark.h>

#include <ctime>
#include <numeric>
#include <random>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

static constexpr std::size_t allRecords = 100'000;

static const PriceDataSelection &cachedSelection()
{
    static const PriceFolders folders;
    static const PriceDataSelection selection = [] {
        PriceDataSelection all{.years = allPriceYears({2023, 12, 31}), .yearsInitialised = true};
        for (const KuRow &territory : KU_Table.rows().first(20)) {
            all.territories += territory.kod;
            for (const quint32 year : all.years)
                cacheInventedSales({territory.kod, year, 1, 12}, 500);
        }
        all.DeriveDistrictsAndMunicipalities();
        return all;
    }();
    return selection;
}

static KN_CenoveUdaje load(const PriceDataSelection &selection)
{
    Progress2 progress;
    return LoadPriceDataJob(selection, progress).sales;
}

static void loadForBrowsing()
{
    if (g_CenoveUdaje.records.empty())
        setLoadedPriceData(load(cachedSelection()));
}

// ---- loading

// The measure of loading: the same files are parsed by the same threads, and each is forgotten at once.
static bool parseOnly()
{
    QStringList paths;
    for (const quint32 KU : cachedSelection().territories)
        for (const CacheFile &file : CacheListing().ofTerritory(KU))
            paths += file.path;
    std::atomic<bool> areSound = true;
    forEachInParallel(std::as_const(paths), [&areSound](const QString &path) {
        platform::expectAllocations(QFileInfo(path).size());
        if (XmlDocument().load(path) != XmlDocument::Loaded)
            areSound = false;
    });
    return areSound;
}

static bool loadFromCache()
{
    loadForBrowsing();
    return g_CenoveUdaje.records.size() == allRecords;
}

static void limitLoading(benchmark::State &state, bool (*readAll)())
{
    if (readAll == loadFromCache)
        state.counters["limit_times parseOnly"] = 4;
}

// Each time in a process of its own, which has to get its memory from the system. These come before all others, while
// this process has no threads.
static void first(benchmark::State &state, bool (*readAll)())
{
    cachedSelection();
    struct Seconds {
        double elapsed = 0, processors = 0;
    };
    void *shared = mmap(nullptr, sizeof(Seconds), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Seconds &spent = *new (shared) Seconds;
    for (auto _ : state) {
        if (fork() == 0) {
            QElapsedTimer timer;
            timer.start();
            const std::clock_t before = std::clock();
            const bool isComplete = readAll();
            spent = {double(timer.nsecsElapsed()) / 1e9, double(std::clock() - before) / CLOCKS_PER_SEC};
            _exit(!isComplete);
        }
        if (int status = 0; wait(&status) < 0 || status != 0)
            state.SkipWithError("something is missing");
        state.SetIterationTime(spent.elapsed);
        state.counters["CPU_ms"].value += spent.processors * 1000 / double(state.max_iterations);
    }
    munmap(shared, sizeof(Seconds));
    limitLoading(state, readAll);
}
BENCHMARK_CAPTURE(first, parseOnly, parseOnly)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(first, loadFromCache, loadFromCache)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// With the memory that the time before has left. The column "CPU" holds the times of all processors together.
static void again(benchmark::State &state, bool (*readAll)())
{
    readAll();
    for (auto _ : state) {
        state.PauseTiming();
        setLoadedPriceData({});
        state.ResumeTiming();
        if (!readAll())
            state.SkipWithError("something is missing");
    }
    limitLoading(state, readAll);
}
static void onAllProcessors(benchmark::internal::Benchmark *run)
{
    run->Iterations(5)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(again, parseOnly, parseOnly)->Apply(onAllProcessors);
BENCHMARK_CAPTURE(again, loadFromCache, loadFromCache)->Apply(onAllProcessors);

// ---- browsing

// All records pass, so every property is looked at and all are sorted.
static void filterAndSort(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    loadForBrowsing();
    PriceFilter filter;
    filter.mode = PriceFilter::Only;
    for (const FilterRow &group : filterRows(g_CenoveUdajeCounts))
        for (const FilterRow &row : group.children)
            filter.want(row.id);
    for (auto _ : state)
        filterLoadedPriceData(filter, priceOrders[0].id);
    if (g_CenoveUdajeShown.size() != allRecords)
        state.SkipWithError("records are missing");
}
BENCHMARK(filterAndSort)->Unit(benchmark::kMillisecond);

// From any order.
static void sortShuffled(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    loadForBrowsing();
    std::vector<quint32> shuffled = g_CenoveUdajeShown;
    std::ranges::shuffle(shuffled, std::mt19937());
    for (auto _ : state) {
        std::vector<quint32> indices = shuffled;
        sortPriceRecords(indices, g_CenoveUdaje, int(state.range(0)));
    }
}
BENCHMARK(sortShuffled)->ArgName("order")->Arg(1)->Arg(30)->Arg(90)->Unit(benchmark::kMillisecond);

// What one step of the arrow keys in the table costs.
static void selectRecord(benchmark::State &state)
{
    loadForBrowsing();
    for (auto _ : state) {
        selectLoadedPriceRecord(1);
        benchmark::DoNotOptimize(relatedSales(g_CenoveUdaje, 1, g_CenoveUdajeShown));
    }
}
BENCHMARK(selectRecord)->Unit(benchmark::kMillisecond);

// A map window at the least zoom that draws outlines.
static void groupForMap(benchmark::State &state)
{
    loadForBrowsing();
    for (auto _ : state)
        benchmark::DoNotOptimize(
            GroupCenoveUdajeInBox(g_CenoveUdaje, {{1'556'000, 6'275'000}, {1'560'500, 6'277'500}}));
}
BENCHMARK(groupForMap)->Unit(benchmark::kMillisecond);

// All territories of ten districts.
static void fillTree(benchmark::State &state)
{
    PriceDataSelection selection = cachedSelection();
    selection.display = PriceDataSelection::All;
    for (const DistrictRow &district : OKRES_Table.rows().subspan(1, 9))
        selection.districts.insert(district.kod);
    TerritoryTree tree(selection);
    for (auto _ : state)
        tree.fill();
}
BENCHMARK(fillTree)->Unit(benchmark::kMillisecond);

static void exportUnits(benchmark::State &state)
{
    state.counters["limit_ms"] = 1000;
    platform::setProgramFolder(PROGRAM_FOLDER);
    const KN_CenoveUdaje sales = inventedSales({KU_Table.rows()[0].kod, 2023, 1, 12}, 50'000);
    std::vector<quint32> indices(sales.records.size());
    std::iota(indices.begin(), indices.end(), 0);
    const QTemporaryDir folder;
    for (auto _ : state)
        if (!ExportUnits(sales, indices, folder.filePath("units.xlsx"), nullptr))
            state.SkipWithError("the workbook can't be written");
}
BENCHMARK(exportUnits)->Unit(benchmark::kMillisecond);
