#include "valuation/open/farmland.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "reports/sections/sections.h"
#include "reports/sections/sheetblocks.h"
#include "valuation/open/openvaluation.h"

QString protectionClass(quint32 ZPF)
{
    static const QStringList numerals = {"bez třídy", "I.", "II.", "III.", "IV.", "V."};
    return numerals.value(ZPF, QString::number(ZPF));
}

static QString groupOf(const ZPCena &row)
{
    if (row.CISLO_TEL)
        return sheetTitle(row.KATUZE_KOD, row.CISLO_TEL);
    return row.KATUZE_KOD ? "Katastrální území " + KU_Table.name(row.KATUZE_KOD) : QString();
}

static void writeMarketPrices(Report &report, const PosudekData &valuation)
{
    ZemedelskePozemkyCeny prices = valuation.zemedelskeCeny;
    BuildZPozemkySummary(prices, *valuation.sheets);
    std::erase_if(prices.Ceny, [](const ZPCena &row) { return row.vymera == 0; });

    const AnalyzaVyhodnoceni &analysis = valuation.marketEvaluation;
    Table table({"Druh pozemku", "Třída ochrany", figures("Výměra [m²]"), figures("Základní cena [Kč/m²]"),
                 figures("Úprava [%]"), figures("Cena [Kč/m²]")});
    double area = 0;
    for (QString group; const ZPCena &row : prices.Ceny) {
        if (std::exchange(group, groupOf(row)) != group)
            table.group(group);
        const double base = analysis.chosenPrice(row.DRUPOZ_KOD).value_or(0);
        const double price =
            prices.GetCena(row.KATUZE_KOD, row.CISLO_TEL, row.DRUPOZ_KOD, row.ZPF, analysis).value_or(0);
        table.row({DRUPOZ_Table.name(row.DRUPOZ_KOD), protectionClass(row.ZPF), print::number(row.vymera),
                   print::unlessZero(base, print::unitPrice), print::withSign(print::unlessZero(row.koeficient)),
                   base == 0 ? "nestanovena" : print::unitPrice(price)});
        area += row.vymera;
    }
    if (prices.Ceny.size() > 1)
        table.sum({"Celkem", {}, print::number(area)});
    report.label("Ceny pro porovnávací hodnotu");
    report.table(table);
}

static void writeCostPrices(Report &report, const ZemedelskePozemkyCeny &prices)
{
    Table table({"Druh pozemku", figures("Cena [Kč/m²]")});
    for (const ZPCenaNakl &row : prices.CenyNakl)
        if (row.cena_m2 != 0)
            table.row({DRUPOZ_Table.name(row.DRUPOZ_KOD), print::unitPrice(row.cena_m2)});
    report.label("Ceny pro věcnou hodnotu");
    report.table(table);
}

void WriteZemedelskePozemky(Report &report, const PosudekData &valuation, int level)
{
    if (!valuation.metodika.ZemedelskePozemky)
        return;
    report.heading(level, "Ceny zemědělských pozemků");
    writeMarketPrices(report, valuation);
    writeCostPrices(report, valuation.zemedelskeCeny);
}
