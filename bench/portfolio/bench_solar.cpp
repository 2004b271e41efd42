// How fast a GML file of 1,000 buildings with 50,000 panels is imported. A slow disk hides the import's own work, so
// run it with TMPDIR=/dev/shm too.
#include "foundation/files.h"
#include "foundation/job.h"
#include "portfolio/solar/flags.h"
#include "portfolio/solar/gmlimport.h"
#include "support/gml_file.h"
#include "support/ruian_world.h"
#include "valuation/open/loadedsheets.h"

#include <QDir>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

#include <climits>
#include <cmath>
#include <thread>

#include <malloc.h>

namespace {

constexpr int buildings = 1000, roofsEach = 2, panelsOnRoof = 25;

// A hundred buildings in each of ten areas of 1,600 parcels, none of them in the valuation or in memory yet.
class Portfolio {
public:
    Portfolio()
    {
        // Only prepareRun gives memory back.
        mallopt(M_MMAP_MAX, 0);
        mallopt(M_TRIM_THRESHOLD, INT_MAX);

        const RuianWorld world{.areas = 10, .parcelRows = 40, .buildings = 480};
        world.writeIndex(cache.path());
        GmlFile file;
        for (int number = 0; number < world.areas; ++number) {
            world.writeArea(cache.path(), number);
            const auto area = world.records(number);
            for (std::size_t i = 82; i < area.stavby.size(); i += 4) // the outer parcels reach over the area's border
                addRoofs(file, area.stavby[i]);
        }
        writeFileSafely(gml, file.bytes());
        g_RuianManager.setup(cache.path(), {});
        g_RuianManager.start();
        g_RuianManager.waitForAreas(0);
    }
    ~Portfolio() { g_RuianManager.StopThread(); }

    void import(benchmark::State &state) const
    {
        Progress2 job;
        SolarGmlImport import(LoadedSheets(), solar);
        import.run({gml}, job);
        if (import.written != buildings || !import.problems.isEmpty())
            state.SkipWithError("buildings are missing");
    }

    const QTemporaryDir cache, work;
    const QString gml = work.filePath("strechy.gml"), solar = work.filePath("SOLAR");
    std::vector<quint64> ids;

private:
    void addRoofs(GmlFile &file, const CUZK_RUIAN_Stavba &building)
    {
        const double angle = double(ids.size());
        const auto placed = [&](geo::Polygon outline) {
            for (geo::Point &p : outline.outer)
                p = {building.Pos.x + p.x * std::cos(angle) - p.y * std::sin(angle),
                     building.Pos.y + p.x * std::sin(angle) + p.y * std::cos(angle)};
            return outline;
        };
        for (int roof = 0; roof < roofsEach; ++roof) {
            std::vector<geo::Polygon> panels;
            for (int i = 0; i < panelsOnRoof; ++i)
                panels.push_back(placed(rectangle({0.3 + i % 5 * 3.3, roof * 9 + 0.3 + i / 5 * 1.7}, 3.26, 1.61)));
            file.roof(building.Id, building.IdParc, placed(rectangle({0, roof * 9.0}, 17, 9)));
            file.panels(building.Id, building.IdParc, panels);
        }
        ids.push_back(building.IsKnId);
    }
};

} // namespace

// "first": there are no old solar files to read and replace.
// "warm": memory that was used once stays with the process. The user's import gets its memory from the system, but where
// that is dear it makes up most of both times.
static void underAllConditions(benchmark::internal::Benchmark *benchmark)
{
    benchmark->ArgNames({"first", "warm"})->ArgsProduct({{1, 0}, {0, 1}})->Unit(benchmark::kMillisecond)->UseRealTime();
}

static void prepareRun(benchmark::State &state, const Portfolio &portfolio)
{
    const bool first = state.range(0), warm = state.range(1);
    state.PauseTiming();
    g_RuianManager.ReleaseAll();
    if (first)
        QDir(portfolio.solar).removeRecursively();
    if (!warm)
        malloc_trim(0);
    state.ResumeTiming();
}

static void importGml(benchmark::State &state)
{
    const Portfolio portfolio;
    portfolio.import(state);
    for (auto _ : state) {
        prepareRun(state, portfolio);
        portfolio.import(state);
    }
    state.counters["limit_times parseAndWrite"] = 5;
}
BENCHMARK(importGml)->Apply(underAllConditions);

// The measure of the import: the XML parser alone, and the finished files written as many at a time as the import does.
static void parseAndWrite(benchmark::State &state)
{
    constexpr std::size_t writers = 8;
    const Portfolio portfolio;
    portfolio.import(state);
    std::vector<QByteArray> contents(portfolio.ids.size());
    for (std::size_t i = 0; i < contents.size(); ++i)
        ReadFileBytes(solarFilePath(portfolio.solar, portfolio.ids[i]), contents[i]);

    for (auto _ : state) {
        prepareRun(state, portfolio);
        XmlDocument document;
        if (document.load(portfolio.gml) != XmlDocument::Loaded)
            state.SkipWithError("the file can't be read");
        CreateFolderPath(portfolio.solar);
        std::vector<std::jthread> threads;
        for (std::size_t first = 0; first < writers; ++first)
            threads.emplace_back([&, first] {
                for (std::size_t i = first; i < contents.size(); i += writers)
                    writeFileSafely(solarFilePath(portfolio.solar, portfolio.ids[i]), contents[i]);
            });
    }
}
BENCHMARK(parseAndWrite)->Apply(underAllConditions);

// What the solar view and each report do first: one building's file, with its panels put on their roofs.
static void loadBuilding(benchmark::State &state)
{
    const Portfolio portfolio;
    portfolio.import(state);
    std::size_t next = 0;
    for (auto _ : state) {
        Solar_Nem record;
        LoadSolarNem(portfolio.solar, portfolio.ids[next++ % buildings], record);
        if (record.Panely.empty() || record.Panely.back().roof != roofsEach - 1)
            state.SkipWithError("a panel is on no roof");
    }
}
BENCHMARK(loadBuilding)->Unit(benchmark::kMillisecond);

// What ticking the solar assessment takes in a valuation of 10,000 buildings, each with its roofs and panels.
static void loadFlags(benchmark::State &state)
{
    const Portfolio portfolio;
    portfolio.import(state);
    LoadedSheets sheets;
    LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
    for (std::size_t i = 0; i < 10'000; ++i)
        sheet.Stavby.emplace_back().IdKN = portfolio.ids[i % buildings];
    for (auto _ : state) {
        LoadSolarFlags(sheets, portfolio.solar);
        if (!sheet.Stavby.back().hasSolarData)
            state.SkipWithError("a building has no data");
    }
}
BENCHMARK(loadFlags)->Unit(benchmark::kMillisecond)->UseRealTime();
