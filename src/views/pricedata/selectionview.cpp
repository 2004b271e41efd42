#include "views/pricedata/selectionview.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "pricedata/loading.h"
#include "toolkit/forms/waitcursor.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/commands.h"
#include "valuation/open/openvaluation.h"
#include "views/pricedata/addplacedialog.h"
#include "views/pricedata/territorygrid.h"
#include "wsdp/login.h"
#include "wsdp/orderlists.h"

#include <QLabel>

namespace {

// The box of a year has the year for its id.
enum Control {
    ListedPlaces = 1002,
    Load = 1060,
    Order = 1061,
    Summary = 1092,
    AllDistricts = 1204,
};

constexpr IdText displays[] = {
    {PriceDataSelection::WithData, "jen obce a KÚ s cenovými údaji (+vybrané)"},
    {PriceDataSelection::OnlySelected, "pouze vybrané obce a KÚ"},
    {PriceDataSelection::All, "všechny obce a KÚ (i bez cenových údajů)"},
};

std::vector<SheetPlace> placesOfValuation()
{
    std::vector<SheetPlace> places;
    for (const auto &sheet : g_Posudek.sheets->items)
        places.push_back({sheet->KU_Kod, sheet->allBox});
    return places;
}

} // namespace

// ---- the form

View_CenoveUdajeSel::View_CenoveUdajeSel(const CommandHandlers &program, QWidget *parent)
    : MyFormView(parent)
    , program(program)
    , districtList(new Grid)
    , treeCtrl(new ObecTreeCtrl(tree))
{
    constexpr int districtsWidth = 210;
    form.record([this] { return &selection; });
    form.wide(districtsWidth);
    addDistricts();
    form.column(QWIDGETSIZE_MAX);
    addYears();
    valuationPlaces = form.range([this] { addValuationPlaces(); });
    form.wide(QWIDGETSIZE_MAX);
    addTree();
    addSummary();
    showSelection();

    // Closing a valuation forgets the places together with the records.
    notices::receive(Notice::PriceRecordsReplaced, this, [this] {
        if (selection.districts.empty())
            refresh();
    });
}

void View_CenoveUdajeSel::addYears()
{
    form.label("Roky");
    for (const quint32 year : allPriceYears(tree.today)) {
        years[year] = selection.years.contains(year);
        form.check(int(year), QString::number(year), &years[year]).beside();
    }
}

void View_CenoveUdajeSel::addDistricts()
{
    using Column = GridColumn<ListedDistrict>;
    const auto tickAndFade = [](const ListedDistrict &listed, Cell &cell) {
        cell = listed.isSelected;
        cell.colour = listed.records ? look::Colour::Text : look::Colour::Faint;
    };
    const auto nameOf = [](const ListedDistrict &listed) { return QString(listed.district->nazev); };
    districtList->setRecords(
        [this]() -> auto & { return districts; },
        {Column("Okresy", 130, nameOf).stretch().adapt(tickAndFade), Column("CÚ", 52, &ListedDistrict::records)},
        [](const ListedDistrict &listed, GridRow &row) { row.id = listed.district->kod; });
    districtList->sortBy(0);
    districtList->fitRows(5, 5); // spare height is the tree's
    districtList->setEmptyText("Zatím nemáte žádné cenové údaje.");
    connect(districtList, &Grid::edited, this, &View_CenoveUdajeSel::takeDistrictTick);
    form.add(1084, {}, districtList).named("Okresy").fill();
    form.check(AllDistricts, "zobrazit i okresy bez CÚ ", &PriceDataSelection::showsDistrictsWithoutData);
}

void View_CenoveUdajeSel::addTree()
{
    form.combo(ListedPlaces, "Zobrazovat  ", &PriceDataSelection::display, displays);
    form.button("Najít obec / KÚ ...", "edit-find", [this] { addPlaceByName(); }).beside();
    form.button(1318, "  Vymazat\nvýběr", "edit-delete", changing([this] { OnClearSelection(tree); })).beside();
    treeCtrl->setAccessibleName("Obce a Katastrální území (ve vybraných okresech)");
    treeCtrl->setRoomForRows(4);
    treeCtrl->setEmptyText(
        "Nejdříve vyberte katastrální území: označte okres, nebo použijte Najít obec / KÚ či Zařadit "
        "KÚ z ocenění.");
    form.add(1016, {}, treeCtrl).fill();
    connect(treeCtrl, &ObecTreeCtrl::ticked, this, &View_CenoveUdajeSel::ShowSelectionSummary);
}

void View_CenoveUdajeSel::addSummary()
{
    constexpr int linesOfSummary = 3;
    auto *summary = new QLabel;
    summary->setAccessibleName("Vybrané KÚ");
    summary->setAlignment(Qt::AlignTop);
    summary->setWordWrap(true);
    summary->setMinimumHeight(linesOfSummary * fontMetrics().lineSpacing()); // so that no tick moves the tree
    form.add(Summary, {}, summary).fill();
    form.button(Load, "  Načíst cenové údaje", "document-import",
                [this] {
                    if (OnLoadPriceData(selection))
                        emit loaded();
                })
        .primary();
    form.button(Order, "  Objednat (koupit)\nchybějící cenové údaje", "download", [this] { OnOrderMissing(); })
        .beside();
}

void View_CenoveUdajeSel::addValuationPlaces()
{
    ComboItems distances;
    for (const int km : priceSearchDistances)
        distances.append({km, QString::number(km)});

    form.group("Výběr katastrálních území podle načteného ocenění", 1343);
    form.button(1316, "  Zařadit KÚ z ocenění", "list-add",
                changing([this] { OnAddValuationTerritories(tree, placesOfValuation()); }))
        .tip("Zařadit KÚ z ocenění\r\n\r\nZařadí všechna katastrální území z ocenění.\r\n"
             "(ukáže i KÚ bez cenových údajů)");
    form.button(1317, "  Zařadit KÚ z ocenění\n + sousední KÚ", "list-add",
                changing([this] { OnAddValuationTerritoriesAndNeighbours(tree, placesOfValuation()); }))
        .tip("Zařadit KÚ z ocenění + sousední KÚ\r\n\r\nZařadí všechna katastrální území z ocenění a jejich "
             "sousedící KÚ.\r\n(ukáže i KÚ bez cenových údajů)")
        .beside();
    form.combo(1053, "Všechny KÚ do vzdálenosti  ", &PriceDataSelection::distance, distances);
    form.label("km od předmětu ocenění").beside();
    form.button(1315, "  Zařadit KÚ", "list-add",
                changing([this] { OnAddTerritoriesWithinDistance(tree, placesOfValuation()); }))
        .beside()
        .tip("Zařadit KÚ do vzdálenosti\r\n\r\nZařadí všechna katastrální území do zadané vzdálenosti od předmětu "
             "ocenění.\r\n(ukáže i KÚ bez cenových údajů)\r\n\r\nPro jednodušší výpočet hledá ve čtverci kolem "
             "předmětu (nikoli kruhu).");
}

// ---- showing

std::function<void()> View_CenoveUdajeSel::changing(std::function<void()> command)
{
    return [this, command = std::move(command)] {
        const WaitCursor wait;
        command();
        showSelection();
    };
}

void View_CenoveUdajeSel::refresh()
{
    const WaitCursor wait;
    tree.fill();
    showSelection();
}

void View_CenoveUdajeSel::showSelection()
{
    treeCtrl->showTree();
    FillDistrictList();
    ShowSelectionSummary();
    valuationPlaces.setEnabled(g_Posudek.isOpen(), "Nejdříve otevřete ocenění.");
    form.DataToControls();
}

void View_CenoveUdajeSel::FillDistrictList()
{
    districts = listedDistricts(selection);
    districtList->refresh();
}

void View_CenoveUdajeSel::ShowSelectionSummary()
{
    // One line for each of its paragraphs.
    form[Summary].setText(tree.summary().replace("\r\n    ", "").replace("\r\n\r\n", "\n"));
    form.between(Load, Order)
        .setEnabled(!selection.territories.isEmpty() && !selection.years.empty(),
                    selection.territories.isEmpty() ? "Nejdříve označte katastrální území." : "Nejdříve označte roky.");
}

// ---- what the user does

void View_CenoveUdajeSel::OnDataChanged(int id)
{
    if (id == AllDistricts) {
        FillDistrictList();
    } else if (id == ListedPlaces) {
        const WaitCursor wait;
        tree.setDisplay(selection.display);
        showSelection();
    } else if (const auto year = years.find(quint32(id)); year != years.end()) {
        if (year->second)
            selection.years.insert(year->first);
        else
            selection.years.erase(year->first);
        refresh();
    }
}

// A district without records can be given up, but not chosen.
void View_CenoveUdajeSel::takeDistrictTick(int row)
{
    const ListedDistrict listed = districts[std::size_t(row)];
    if (listed.isSelected)
        selection.districts.erase(listed.district->kod);
    else if (listed.records)
        selection.districts.insert(listed.district->kod);
    refresh();
}

void View_CenoveUdajeSel::addPlaceByName()
{
    AddPlaceDialog dialog(tree, this);
    if (dialog.exec() != QDialog::Accepted)
        return;
    showSelection();
    treeCtrl->showMunicipality(dialog.municipality());
}

void View_CenoveUdajeSel::OnOrderMissing()
{
    g_WsdpPreparedPrices.clear();
    for (const PriceMonths &months : ::OnOrderMissing(tree))
        if (const auto place = placeOfTerritory(months.KU))
            g_WsdpPreparedPrices.push_back(
                {place->municipality->kod, months.KU, months.year, months.firstMonth, months.lastMonth});
    if (g_WsdpPreparedPrices.empty())
        return;
    if (g_WsdpLogin.isLoggedIn()) // not from here: a sheet that is bought there may close this view
        QTimer::singleShot(0, this, [&commands = program] { commands.run(ID_WDSP_CENY); });
    else
        user::error("Bez přihlášení ke službám WSDP nelze uskutečnit objednávku !", "Objednávka CÚ");
}
