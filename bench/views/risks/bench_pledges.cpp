// 10,000 parcels on 200 sheets, all of them pledged to two banks.
#include "largevaluation.h"
#include "views/chapters/risks/pledgeview.h"
#include "windows.h"

#include <benchmark/benchmark.h>

namespace {

void addPledge(LV_Item &sheet, quint64 id, const QString &bank)
{
    constexpr quint32 pledge = 31, legalPerson = 20;
    KN_JPV &relation = sheet.CastC.emplace_back();
    relation.HJPV_ID = id;
    relation.TYP_PRAVNIHO_VZTAHU = pledge;
    relation.PORADI_K = QDateTime(QDate(2015, 1, int(id)), QTime(12, 0));
    relation.concernsOwners = relation.concernsSubject = true;
    KN_OsobaBase &creditor = relation.Opravneni.Osoby.emplace_back();
    creditor.id = id;
    creditor.char_os = legalPerson;
    creditor.nazev = bank;
    relation.Povinni.Parcely.assign(sheet.Parcely.begin(), sheet.Parcely.end());
}

void openPledgeView(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    prepareWindows();
    const QTemporaryDir place;
    createLargeValuation(g_Posudek, place);
    for (const auto &sheet : g_Posudek.sheets->items) {
        addPledge(*sheet, 1, "Spořitelna a záložna Vysočiny, a.s.");
        addPledge(*sheet, 2, "Hypoteční banka Jihlava, a.s.");
    }
    for (auto _ : state) {
        View_Insolvence view;
        view.resize(1366, 768);
        view.show();
        settleWindows();
    }
    g_Posudek.Close();
}
BENCHMARK(openPledgeView)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);

} // namespace
