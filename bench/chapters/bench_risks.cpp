// Rebuilds the lists of risks for 200 sheets of one territory with 10,000 parcels and 5,000 relations. Every parcel is
// protected, every fifth has a house that reaches onto the next parcel, every tenth a foreign building, and every other
// sheet is flooded. From nothing and again.
#include "chapters/risklists.h"
#include "valuation/open/loadedsheets.h"
#include "valuation/risks.h"

#include <benchmark/benchmark.h>

namespace {

constexpr quint32 sheetCount = 200, parcelsOfSheet = 50, relationsOfSheet = 25, territory = 612952;

// The cadastre's ids follow no order.
quint64 idOf(quint32 number)
{
    return 3000000000 + quint64(number) * 7919 % 100003;
}

KN_Parcela_Ex parcelOf(quint32 number, bool isFlooded)
{
    KN_Parcela_Ex parcel;
    parcel.IdKN = idOf(number);
    parcel.par_cis = number;
    parcel.inSubject = true;
    parcel.floodOfLand = isFlooded ? qint32(number % 5) : 0;
    parcel.Ochrany = {{.ZPOCHR_KOD = 27}, {.ZPOCHR_KOD = 1 + number % 7}};
    if (number % 5 == 0) {
        parcel.hasBuildingPart = true;
        parcel.SOUCASTI_STAVBA = {.IdKN = idOf(number + 20000), .TYPBUD_KOD = 1, .CISLO_DOMOVNI = "12"};
        const quint32 next = number % 25 == 0 ? number + 60000 : number + 1; // now and then a neighbour's
        parcel.STAVBA_NA_VICE_PARCELACH = {parcel, {.IdKN = idOf(next), .par_cis = next}};
    }
    if (number % 10 == 3)
        parcel.STAVBA_NA_PARCELE = {.IdKN = idOf(number + 40000), .TYPBUD_KOD = 1, .CISLO_DOMOVNI = "7"};
    return parcel;
}

void fill(LoadedSheets &sheets)
{
    for (quint32 place = 0; place < sheetCount; ++place) {
        LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
        sheet.KU_Kod = territory;
        sheet.LV_Cislo = place + 1;
        sheet.Tel_ID = idOf(place);
        for (quint32 parcel = 0; parcel < parcelsOfSheet; ++parcel)
            sheet.Parcely.push_back(parcelOf(place * parcelsOfSheet + parcel, place % 2));
        for (quint32 each = 0; each < relationsOfSheet; ++each) {
            const quint32 number = place * relationsOfSheet + each;
            KN_JPV &relation = (each % 10 == 9 ? sheet.CastB1 : sheet.CastC).emplace_back();
            relation.HJPV_ID = idOf(number);
            relation.TYP_PRAVNIHO_VZTAHU = 31 + each % 8;
            relation.concernsOwners = relation.concernsSubject = true;
            // One pledge lies on all sheets.
            relation.JPV_LISTINY.emplace_back().IDENT_RIZENI = {"V", each == 0 ? 0 : number, 2024, 707};
        }
    }
}

void rebuildRisks(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    LoadedSheets sheets;
    fill(sheets);
    const bool isAgain = state.range(0);
    Rizika risks;
    UpdateRizika(risks, sheets, StaleRisks::Remove);
    for (auto _ : state) {
        if (!isAgain)
            Reset(risks);
        UpdateRizika(risks, sheets, StaleRisks::Remove);
    }
    if (risks.rizika_LVC.size() + risks.rizika_LVB1.size() != 4801 || risks.rizika_KN.size() != 1400
        || risks.rizika_zaplavy.size() != 100)
        state.SkipWithError("not all risks were found");
}
BENCHMARK(rebuildRisks)->ArgName("again")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
