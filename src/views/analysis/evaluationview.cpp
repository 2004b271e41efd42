#include "views/analysis/evaluationview.h"

#include "analysis/analyses.h"
#include "datacard/store/cardcreation.h"
#include "foundation/number.h"
#include "foundation/unitprice.h"
#include "map/pictures/comparablemaps.h"
#include "reports/sections/analyses.h"
#include "toolkit/forms/menu.h"
#include "toolkit/frame/commandids.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/analysis/evaluationgrid.h"
#include "views/map/pictures/formmap.h"
#include "views/reports/writeandopen.h"
#include "views/shell/shell.h"

using Item = AnalyzaVyhodnoceniItem;

namespace {

enum Control {
    PrintMenu = 1116,
    MeanPrice = 1285,
    MedianPrice = 1286,
    OwnPrice = 1287,
    Legend = 1301,
    PrintIcon = 1408,
    OwnChoice = 6103,
};

constexpr char mapHelp[] =
    "Mapa nemovitostí z analýzy\r\n\r\nPředmět ocenění je na mapě vyznačen červeně.\r\n"
    "Při menším území: přímo geometrie staveb a parcel, při větším území: agregovaně - kolečka s počtem "
    "nemovitostí v oblasti.\r\n\r\n"
    "Při ocenění nemovitostí přes více katastrální území vybere program \"hlavní\" KÚ (podle nejvíce staveb nebo "
    "největší plochy pozemků)\r\na přidá i další nemovitosti z blízkých KÚ (do cca 10 km)\r\n"
    "Mapa tak nemusí zobrazit vzdálenější nemovitosti.\r\n\r\n"
    "Nemovitosti z analýzy jsou vyznačeny modře kolečkem s pořadím.\r\n"
    " (+ geometrií nemovitostí pokud je zdroj cenový údaj z katastru)\r\n"
    "Pořadí je postupně podle záložek STAVBY,PARCELY (inzerce,prodej).\r\nRučně "
    "zadané nemovitosti (bez pozice na mapě) se nezobrazí a jejich číslo se vynechá.\r\nNemovitosti z analýzy příliš "
    "vzdálené (cca 10 km) od oceňovaných se nezobrazí.\r\n\r\nPokud není v analýze žádná nemovitost s pozicí na mapě, "
    "tak se mapa nevytvoří.\r\n";
constexpr char mapLegend[] =
    "Oceňované nemovitosti:\r\n červená geometrie nemovitostí nebo\r\n počet nemovitostí v červeném kruhu "
    "(agregace)\r\n (v závislosti na zvětšení mapy)\r\n\r\nInzerce: \r\n fialový kruh (pořadí dle tabulek v "
    "analýze)\r\n\r\nProdeje: (pouze u analýzy trhu)\r\n modrý kruh (pořadí dle tabulek v analýze)";

} // namespace

static QString titleOf(bool rent)
{
    return rent ? "Analýza nájmu - vyhodnocení" : "Analýza trhu - vyhodnocení";
}

View_AnalyzaVyhodnoceni::View_AnalyzaVyhodnoceni(bool rent, QWidget *parent)
    : MyFormView(parent)
    , rent(rent)
    , evaluation(rent ? *g_Posudek.rentEvaluation : *g_Posudek.marketEvaluation)
    , grid(new AnalyzaVyhodnoceni_GridCtrl(evaluation))
{
    form.record([this] { return grid->selected(); });
    addTitle();
    form.add(1166, {}, grid).fill();
    form.wide();
    panel = form.range([this] { addPanel(); });
    form.column();
    addMap();
    connect(grid, &Grid::selectionChanged, this, [this] { form.showOtherRecord(); });
    refresh();
}

void View_AnalyzaVyhodnoceni::addTitle()
{
    form.label(1267, titleOf(rent)).heading();
    form.button(PrintMenu, "Kontrolní tisk", "application-msword", [this] { OnPrintMenu(); }).beside();
}

void View_AnalyzaVyhodnoceni::addPanel()
{
    constexpr int priceWidth = 9, countWidth = 6;
    const auto ofSelected = [this](auto text) {
        return [this, text] { return grid->selected() ? text(*grid->selected()) : QString(); };
    };
    const auto addPrice = [&](int id, const QString &label, double Item::*price) -> FormItem & {
        const auto text = [price](const Item &item) {
            const double shown = item.*price;
            return shown == 0 ? QString() : FormatGroupedPrec(shown, decimalsOfUnitPrice(shown));
        };
        return form.computed(id, label, ofSelected(text)).alignRight().columns(priceWidth);
    };
    form.group("Vybraná kategorie");
    form.computed(1336, "Kategorie ploch",
                  ofSelected([](const Item &item) { return GetKategorieText(item.kategorie_druh); }))
        .columns(30);
    form.computed(1008, "Počet nemovitostí v analýze",
                  ofSelected([](const Item &item) { return comparableCounts(item, " + "); }))
        .alignRight()
        .columns(countWidth);
    form.computed(1009, "Počet datových karet", &Item::dataCards).columns(countWidth).beside();
    addPrice(1431, "Rozpětí cen", &Item::cena_m2_1);
    addPrice(1432, "-", &Item::cena_m2_2).beside();

    form.label("Cena stanovená analýzou:");
    form.radio(1018, "průměr z cen", &Item::cena_vyber, Item::Mean);
    addPrice(MeanPrice, {}, &Item::cena_prumer).beside();
    form.radio(1019, "medián z cen", &Item::cena_vyber, Item::Median).beside();
    addPrice(MedianPrice, {}, &Item::cena_median).beside();
    form.radio(OwnChoice, "vlastní hodnota", &Item::cena_vyber, Item::Own);
    form.edit(OwnPrice, {}, &Item::cena_user).blankZero().alignRight().columns(priceWidth).beside();

    form.longText(1288, "Vyhodnocení", &Item::vyhodnoceni).lines(2);
    form.label("Tisk nemovitostí v této kategorii analýzy:");
    form.combo(1053, {}, &Item::print_mode, QStringList{"tisknout mapy", "NETISKNOUT mapy"}).beside();
    form.label(PrintIcon, {}).beside();
}

// Changes whenever a mark on the map would.
static QString placesOfComparables(bool rent)
{
    QString places;
    for (const AnalyzaList *list : g_Analyzy.listsInUse(rent, g_Posudek.metodika->soucasna))
        for (const AnalyzaItem &item : list->items)
            if (const auto position = item.position(); position && item.isActive())
                places += QString("%1 %2 %3;").arg(item.number).arg(item.id().toString(), geo::PointToWkt(*position));
    return places;
}

void View_AnalyzaVyhodnoceni::addMap()
{
    const auto shown = [this] {
        const QString places = placesOfComparables(rent);
        return ShownMap{
            .fileName = rent ? "V_Vynosova.png" : "V_Porovnavaci.png",
            .distance = evaluation.osm_okoli,
            .subject = places.isEmpty() ? QString() : places + valuedOnMap(*g_Posudek.sheets),
            .unknownPlace = "V analýze není žádná nemovitost s pozicí na mapě.",
            .sketch = [this] { return (rent ? rentMap : marketMap)(g_Posudek, g_Analyzy); },
            .emptySketch =
                "Nemovitosti z analýzy jsou od předmětu ocenění příliš daleko, nebo jeho poloha není známa."};
    };
    form.group("Mapa předmětu ocenění a nemovitostí z analýzy", 1298).info(mapHelp);
    map = new FormMap(form, {.unit = "m",
                             .distances = {50, 100, 200, 300, 500, 1000},
                             .shown = shown,
                             .setDistance = [this](quint32 metres) { evaluation.osm_okoli = metres; }});
    form.info(Legend, "Legenda mapy", mapLegend);
    connect(map, &FormMap::pictureShown, this, [this](bool shown) { form[Legend].setVisible(shown); });
}

// Whoever has chosen a category works in the panel below, which many categories must not push out of sight. Else the table
// is as high as its rows.
void View_AnalyzaVyhodnoceni::shareHeight()
{
    constexpr int fewest = 6;
    const QWidget *lastInPanel = form[PrintIcon].widget();
    if (!grid->selected() || !lastInPanel->isVisible())
        return grid->fitRows(2);
    const int end = lastInPanel->mapTo(widget(), lastInPanel->rect().bottomLeft()).y() + look::spacing;
    grid->fitRowsInto(viewport()->height() - (end - grid->height()), fewest);
}

void View_AnalyzaVyhodnoceni::resizeEvent(QResizeEvent *event)
{
    MyFormView::resizeEvent(event);
    shareHeight();
}

void View_AnalyzaVyhodnoceni::refresh()
{
    g_Analyzy.Renumber();
    grid->refresh();
    form.DataToControls();
    map->update();
}

static std::map<quint32, double> chosenPrices(const AnalyzaVyhodnoceni &evaluation)
{
    std::map<quint32, double> prices;
    for (const Item &item : evaluation.List)
        if (const auto price = evaluation.chosenPrice(item.kategorie_druh))
            prices[item.kategorie_druh] = *price;
    return prices;
}

// Prices that are new must not be shown here and be missing in the cards.
void View_AnalyzaVyhodnoceni::evaluate()
{
    const auto before = chosenPrices(evaluation);
    if (rent) {
        g_Analyzy.EvaluateVynosova(g_Posudek, g_DKarty);
    } else {
        if (g_Posudek.metodika->soucasna.Porovnavaci_poz)
            CreateMissingDataCards(g_DKarty, g_Posudek);
        g_Analyzy.EvaluatePorovnavaci(g_Posudek, g_DKarty);
    }
    const auto &told = chosenPrices(evaluation) == before ? Notice::CardsChanged : Notice::CardsRecalculate;
    notices::post(told);
    refresh();
}

void View_AnalyzaVyhodnoceni::OnActivateView(bool active)
{
    if (active)
        evaluate();
    else
        g_Analyzy.Save(g_Posudek);
}

void View_AnalyzaVyhodnoceni::OnDataChanged(int id)
{
    const Item *item = grid->selected();
    panel.setVisible(item);
    QMetaObject::invokeMethod(this, &View_AnalyzaVyhodnoceni::shareHeight,
                              Qt::QueuedConnection); // once it has its place
    if (!item)
        return;
    showChoices();
    const std::optional<double> price = evaluation.chosenPrice(item->kategorie_druh);
    const bool isRepriced = std::exchange(shownPrice, price) != price;
    if (id == 0)
        return;
    grid->refresh();
    if (id == OwnChoice && item->cena_user == 0)
        form[OwnPrice].setFocus();
    if (isRepriced)
        notices::post(Notice::CardsRecalculate);
}

// The chosen price stands out by its weight alone, so that the form doesn't move under the mouse.
void View_AnalyzaVyhodnoceni::showChoices()
{
    static constexpr std::pair<Item::Price, Control> prices[] = {
        {Item::Mean, MeanPrice}, {Item::Median, MedianPrice}, {Item::Own, OwnPrice}};
    const Item &item = *grid->selected();
    for (const auto &[choice, id] : prices)
        form[id].font(1, item.cena_vyber == choice ? QFont::Bold : QFont::Normal);
    form[OwnPrice].setEnabled(item.cena_vyber == Item::Own);
    form[PrintIcon].icon(printModeIcon(item), 22);
}

void View_AnalyzaVyhodnoceni::OnPrintMenu()
{
    if (ChoiceMenu()
            .add(1, "Vypsat do Wordu", "application-msword")
            .choose(form[PrintMenu].widget(), ChoiceMenu::Below))
        PrintCheck();
}

void View_AnalyzaVyhodnoceni::PrintCheck()
{
    if (!confirmCheckPrint(" Analýzy", "Kontrolní výpis analýzy"))
        return;
    const auto write = rent ? WriteAnalyzaNajmu : WriteAnalyzaTrhu;
    writeCheckPrint("Analyzy", [write](Report &report) { write(report, g_Posudek, g_Analyzy, 1); });
}

void addEvaluationViews(Shell &shell)
{
    using View = View_AnalyzaVyhodnoceni;
    for (const bool rent : {false, true}) {
        const char *kind = rent ? View::rentKind : View::marketKind;
        shell.documents().add({.name = kind,
                               .title = titleOf(rent),
                               .icon = "view-statistics",
                               .create = [rent](const QString &) { return new View(rent); },
                               .refreshOn = {Notice::AnalysesChanged, Notice::SubjectChanged}});
        shell.addViewCommand(rent ? ID_NAJEM_VYHODNOCENI : ID_SROVN_VYHODNOCENI, kind, shell.withValuation());
    }
}
