// How fast the data of the territorial register are loaded and searched.
#include "cadastre/territory/ruianarea.h"
#include "cadastre/territory/ruianareas.h"
#include "support/ruian_world.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

#include <malloc.h>

// The whole country: 13,074 areas with 1.3 million points.
static RuianWorld country(bool packed)
{
    return {.areas = 13074, .packed = packed};
}

// The first load after the program's start has to get its memory from the system.
static void forgetMemory(benchmark::State &state)
{
    state.PauseTiming();
    malloc_trim(0);
    state.ResumeTiming();
}

static void loadCountry(benchmark::State &state)
{
    QTemporaryDir folder;
    country(state.range(0)).writeIndex(folder.path());
    for (auto _ : state) {
        if (state.range(1))
            forgetMemory(state);
        CUZK_RUIAN_KU_ALL areas;
        areas.load(folder.filePath("KU_Poly.xml"), 0);
        if (areas.list().size() != 13074)
            state.SkipWithError("areas are missing");
    }
}
BENCHMARK(loadCountry)->ArgNames({"packed", "first"})->ArgsProduct({{0, 1}, {1, 0}})->Unit(benchmark::kMillisecond);

static void findAreaOfPoint(benchmark::State &state)
{
    QTemporaryDir folder;
    country(false).writeIndex(folder.path());
    CUZK_RUIAN_KU_ALL areas;
    areas.load(folder.filePath("KU_Poly.xml"), 0);
    double x = 0;
    for (auto _ : state) {
        x = x > 700'000 ? 0 : x + 1777;
        benchmark::DoNotOptimize(areas.FindKuAtPoint({1'350'000 + x, 6'200'000 + x / 2}));
    }
}
BENCHMARK(findAreaOfPoint);

// A large area: 20,000 parcels and 8,000 buildings.
static constexpr RuianWorld largeArea{.areas = 1, .parcelRows = 142, .buildings = 8000};

static void loadArea(benchmark::State &state)
{
    QTemporaryDir folder;
    largeArea.writeArea(folder.path(), 0);
    for (auto _ : state) {
        if (state.range(0))
            forgetMemory(state);
        CUZK_RUIAN_Manager_KU area;
        area.KOD = RuianWorld::firstCode;
        if (area.load(folder.path()) != RuianLoaded)
            state.SkipWithError("the area can't be read");
    }
}
BENCHMARK(loadArea)->ArgName("first")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

static void findParcelOfPoint(benchmark::State &state)
{
    QTemporaryDir folder;
    largeArea.writeArea(folder.path(), 0);
    CUZK_RUIAN_Manager_KU area;
    area.KOD = RuianWorld::firstCode;
    area.load(folder.path());
    std::size_t next = 0;
    for (auto _ : state) {
        next = (next + 7919) % area.parcely.size();
        benchmark::DoNotOptimize(area.FindParcelaAtPoint(area.parcely[next].Pos));
    }
}
BENCHMARK(findParcelOfPoint);
