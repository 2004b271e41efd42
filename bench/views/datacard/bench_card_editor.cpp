// The window of a large building's card, with 200 rows of areas and 100 leases: how long the user waits for it to open,
// and for all values to be new and painted after a keystroke.
#include "datacard/unleasedareas.h"
#include "toolkit/forms/formview.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/cardtab.h"
#include "views/datacard/cardwindow.h"
#include "windows.h"

#include <benchmark/benchmark.h>

#include <QKeyEvent>
#include <QLineEdit>

namespace {

constexpr CardKey key = {612952, 1000000};
constexpr quint32 areaRows = 200, leases = 100, storeys = 10;
constexpr quint32 categories[] = {category::Residential, category::NonResidential, category::Storage};

void place(AreaRow &row, quint32 number)
{
    row.umisteni_ID = storeyCode(StoreyKind::AboveGround, 1 + number % storeys);
    row.setCategory(*GetKategorie(categories[number % std::size(categories)]));
    row.vymera = 20 + number % 70 * 1.25;
}

void makeBuilding()
{
    g_DKarty.DeleteAll();
    g_Posudek.head->ke_dni = {1, 6, 2025};
    DKartaStavba &card = *g_DKarty.Create<DKartaStavba>(key);
    card.DK_Typ = CardType::BuildingOnParcel;
    card.Nazev = "St. 301  souč. stavba Brtnice, č.p. 12";
    card.Prostor.NP_pocet = storeys;
    card.Provedeni.InitKonstrukce(card.stavbaRUIAN);
    card.Vymery.K1 = true;
    for (quint32 number = 0; number < areaRows; ++number) {
        DKarta_Vymera_Item &row = card.Vymery.Vymery.emplace_back();
        place(row, number);
        row.nazev = QString("místnost %1").arg(number);
        row.vymera_txt = QString::number(row.vymera);
    }
    for (const quint32 kategorie : categories)
        card.Vymery.Ceny.push_back({.kategorie = kategorie, .jcena = 52'000});
    for (quint32 number = 0; number < leases; ++number) {
        DKarta_VynosPronajate &lease = card.Vynosova.Pronajate.emplace_back();
        place(lease, number);
        lease.najemce = QString("Nájemce %1 s.r.o.").arg(number);
        lease.smlouva_od = {1, 1, quint16(2010 + number % 15)};
        lease.indexace = DKarta_VynosNajemce::ByCSU;
        lease.najem_m2_mesic = 240;
    }
    fillUnleased(card, UnleasedFill::RowByRow);
    for (const quint32 kategorie : categories)
        card.Vynosova.Ceny.push_back({.kategorie = kategorie, .jcena = 220});
    card.Vynosova.Vydaje = {{"pojištění", DKarta_VynosVydaje::Amount, 0, 90'000},
                            {"správa", DKarta_VynosVydaje::PerCentOfIncome, 4}};
    card.Vynosova.kapitalizace = 5.5;
}

class Window {
public:
    explicit Window(TabId tab = TabId::Information)
    {
        view.resize(1320, 900);
        view.show();
        view.showPage(int(tab));
        view.OnActivateView(true);
        settleWindows();
    }
    // Of the shown tab, scrolled into sight as for someone who works in it.
    template <class Widget> Widget &control(int id)
    {
        auto *found = view.currentTab()->findChild<Widget *>(QString("c%1").arg(id));
        view.currentTab()->findChild<MyFormView *>()->ensureWidgetVisible(found);
        return *found;
    }

    View_DKarta_Tabs view{key};
};

void press(QWidget &box, Qt::Key code, const QString &text = {})
{
    QKeyEvent event(QEvent::KeyPress, code, Qt::NoModifier, text);
    QApplication::sendEvent(&box, &event);
}

// Each one is another than the last, so that every value changes.
void typeDigit(QLineEdit &box, int &count)
{
    box.selectAll();
    press(box, Qt::Key_unknown, QString::number(1 + ++count % 9));
}

void prepare()
{
    prepareWindows();
    makeBuilding();
}

// The first card after the start, when fonts, icons and the style sheet are still to be read.
void openFirstCard(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    prepare();
    for (auto _ : state)
        const Window window;
}
BENCHMARK(openFirstCard)->Iterations(1)->Unit(benchmark::kMillisecond);

// With another tab than the first, both are made.
void openCard(benchmark::State &state, TabId tab)
{
    state.counters["limit_ms"] = 100;
    prepare();
    for (auto _ : state)
        const Window window(tab);
}
BENCHMARK_CAPTURE(openCard, information, TabId::Information)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openCard, areas, TabId::Areas)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openCard, income, TabId::Income)->Unit(benchmark::kMillisecond);

void keystroke(benchmark::State &state, TabId tab, int boxId)
{
    state.counters["limit_ms"] = 16;
    prepare();
    Window window(tab);
    int count = 0;
    for (auto _ : state) {
        typeDigit(window.control<QLineEdit>(boxId), count);
        settleWindows();
    }
}
BENCHMARK_CAPTURE(keystroke, correction, TabId::Areas, 1226)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(keystroke, vacancy, TabId::Income, 2265)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(keystroke, rate, TabId::Income, 1375)->Unit(benchmark::kMillisecond);

// Opening a cell, a digit and Enter.
void entryInCell(benchmark::State &state, TabId tab, int gridId, int column)
{
    state.counters["limit_ms"] = 32;
    prepare();
    Window window(tab);
    Grid &grid = window.control<Grid>(gridId);
    int count = 0;
    for (auto _ : state) {
        grid.edit(0, column);
        QLineEdit &box = *grid.findChildren<QLineEdit *>().last();
        typeDigit(box, count);
        settleWindows();
        press(box, Qt::Key_Return);
        settleWindows();
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}
BENCHMARK_CAPTURE(entryInCell, area, TabId::Areas, 1166, 4)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(entryInCell, unitPrice, TabId::Areas, 1167, 4)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(entryInCell, agreedRent, TabId::Income, 1166, 9)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(entryInCell, usualRent, TabId::Income, 1082, 1)->Unit(benchmark::kMillisecond);

} // namespace
