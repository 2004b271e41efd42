// A large valuation: 200 ownership sheets with 10,000 parcels, and how long the user waits until it is open. Once
// without the territorial register, and once with a large area of it on the disk, which holds every one of the parcels.
// Then what he doesn't notice while he types: the save of every half a minute, after a change of one part or of all.
#include "cadastre/territory/ruianmanager.h"
#include "largevaluation.h"
#include "support/ruian_world.h"
#include "valuation/conclusion.h"
#include "valuation/head.h"
#include "valuation/noise.h"

#include <QCoreApplication>

#include <benchmark/benchmark.h>

namespace {

// An area of 20,000 parcels and 8,000 buildings, among which those of the sheets are strewn.
void writeRegister(const QString &folder, const LoadedSheets &sheets)
{
    constexpr int number = territory - RuianWorld::firstCode;
    const RuianWorld world{.areas = number + 1, .parcelRows = 142, .buildings = 8000, .packed = true};
    CUZK_RUIAN_Manager_KU area = world.records(number);
    constexpr std::size_t stride = 7919; // a prime, so no record is taken twice
    std::size_t parcels = 0, buildings = 0;
    for (const auto &sheet : sheets.items)
        for (const KN_Parcela_Ex &parcel : sheet->Parcely) {
            CUZK_RUIAN_Parcela &registered = area.parcely[parcels++ * stride % area.parcely.size()];
            registered.Id = parcel.IdKN;
            registered.VYM = parcel.VYMERA_PARCELY;
            registered.DRUPOZ = parcel.DRUPOZ_KOD;
            registered.ZPVYPA = parcel.ZPVYPA_KOD;
            if (parcel.SOUCASTI_STAVBA.exists())
                area.stavby[buildings++ * stride % area.stavby.size()].IsKnId = parcel.SOUCASTI_STAVBA.IdKN;
        }
    world.writeArea(folder, area);
}

std::ptrdiff_t parcelsInRegister(const LoadedSheets &sheets)
{
    std::ptrdiff_t count = 0;
    for (const auto &sheet : sheets.items)
        count += std::ranges::count(sheet->Parcely, RuianMatch::Complete, &KN_Parcela_Ex::ruianMatch);
    return count;
}

void openValuation(benchmark::State &state)
{
    static int count = 1;
    static char name[] = "bench_open_valuation", *arguments[] = {name, nullptr};
    if (!qApp)
        new QCoreApplication(count, arguments); // which main deletes
    const QTemporaryDir place;
    const QString cache = place.path() + "/register";
    g_RuianManager.setup(cache, {});
    PosudekData valuation;
    const PosudekBase identity = createLargeValuation(valuation, place);
    const bool withRegister = state.range(0);
    if (withRegister)
        writeRegister(cache, *valuation.sheets);

    for (auto _ : state) {
        state.PauseTiming();
        valuation.Close();
        state.ResumeTiming();
        valuation.Open(identity, "OCENENI");
    }
    const SubjectCounts counts = valuation.sheets->CountSubjectItems(*valuation.sheets->items.back());
    if (valuation.sheets->items.size() != sheetCount || counts.parcels != parcelsOfSheet)
        state.SkipWithError("not all sheets were loaded");
    if (withRegister && parcelsInRegister(*valuation.sheets) != sheetCount * parcelsOfSheet)
        state.SkipWithError("not all parcels were found in the register");
    valuation.Close();
}
BENCHMARK(openValuation)->ArgName("register")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

void keepValuation(benchmark::State &state)
{
    const QTemporaryDir place;
    PosudekData valuation;
    createLargeValuation(valuation, place);
    const bool all = state.range(0);
    int number = 0;
    for (auto _ : state) {
        valuation.zaver->komentar = valuation.hluk->Prohlidka = valuation.head->Nazev_dlouhy =
            QString::number(++number);
        valuation.zaver->changed = true;
        valuation.hluk->changed = valuation.head->changed = valuation.sheets->list.changed = all;
        if (!valuation.Keep(OnFailure::KeepSilent))
            state.SkipWithError("not saved");
    }
    valuation.Close();
}
BENCHMARK(keepValuation)->ArgName("all")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
