// Evaluates 300 adjusted comparables of twelve categories, as after each keystroke in a price, beside no data cards and
// beside 10,000. Aim: under 5 ms. Reading them, half with their recorded sale, has no limit of its own.
#include "analysis/analyses.h"
#include "datacard/card.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardstore.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

constexpr int comparables = 300;
constexpr quint32 ofBuildings[] = {100, 110, 120, 130, 180, 190}, ofLand[] = {2, 5, 7, 14, 200, 220};

void addComparables(Analyzy &analyses)
{
    for (int number = 0; number < comparables; ++number) {
        AnalyzaList &list = *analyses.marketLists()[number % 4];
        PorovnavaciDB data{
            .popis = QString(1500, u'ž'), .vymera = 40.0 + number * 37 % 90, .cena = 3e6 + number * 7919};
        const quint32 code = list.kind.land ? ofLand[number / 4 % 6] : ofBuildings[number / 4 % 6];
        setCategory(data, GetKategorie(code).value());
        KN_CenovyUdaj sale;
        if (list.kind.sales)
            sale = {.Rizeni_id = quint64(number), .Nemovitosti = {4, {.Poly = {{.outer = geo::Ring(30, {1e6, 6e6})}}}}};

        PorovnavaciUpr &upr = list.add(data, sale).upr;
        for (const Coefficient &coefficient : coefficients) {
            upr.*coefficient.value = 0.95 + number % 11 * 0.01;
            upr.*coefficient.reason = "zdůvodnění koeficientu";
        }
        upr.changed = true;
    }
}

void addParcelCards(DKarta_Manager &cards, qint64 count, const MetodikaCena &methods)
{
    for (qint64 number = 1; number <= count; ++number) {
        DKartaParcela &card = *cards.Create<DKartaParcela>({612952, quint64(number), false});
        card.DK_Typ = CardType::Parcel;
        card.inSubject = true;
        card.PorovnavaciP.PlochaZ.druh = ofLand[number % 6];
    }
    SetMetodikaCenaAll(cards, methods, methods);
}

void evaluateAll(benchmark::State &state)
{
    PosudekData valuation;
    valuation.metodika->soucasna.Porovnavaci_poz = 1;
    DKarta_Manager cards;
    addParcelCards(cards, state.range(), valuation.metodika->soucasna);
    Analyzy analyses;
    addComparables(analyses);
    for (auto _ : state) {
        analyses.EvaluatePorovnavaci(valuation, cards);
        analyses.EvaluateVynosova(valuation, cards);
    }
    for (const AnalyzaVyhodnoceniItem &row : valuation.marketEvaluation->List) {
        state.counters["comparables"] += row.offers + row.sales;
        state.counters["cards"] += row.dataCards;
    }
    state.counters["limit_ms"] = 5;
}
BENCHMARK(evaluateAll)->Arg(0)->Arg(10'000)->Unit(benchmark::kMillisecond);

void readComparables(benchmark::State &state)
{
    const QTemporaryDir folder;
    Analyzy analyses;
    analyses.readFiles(folder.path());
    addComparables(analyses);
    analyses.Save(PosudekData());
    for (auto _ : state)
        analyses.readFiles(folder.path());
}
BENCHMARK(readComparables)->Unit(benchmark::kMillisecond);

} // namespace
