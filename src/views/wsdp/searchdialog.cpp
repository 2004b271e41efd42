#include "views/wsdp/searchdialog.h"

#include "toolkit/grid/grid.h"
#include "wsdp/login.h"
#include "wsdp/search.h"

WsdpSearchDialog::WsdpSearchDialog(const QString &title, WSDP_ObecKU_Dlg_Part::Mode mode, QWidget *parent)
    : WsdpDialog(title, parent)
{
    addPicker(mode);
}

void WsdpSearchDialog::addResults(std::vector<GridColumn<>> columns)
{
    addEnterButton(Find, "Vyhledat", "edit-find", [this] { find(); }).beside();
    addValidity("Hledá se v minulém stavu katastru.");
    grid = addGrid(Hits, "Nalezené nemovitosti", 6);
    stateColumn = int(columns.size());
    columns.emplace_back("List vlastnictví", 130);
    grid->setColumns(columns);

    const auto add = alone([this] { addSelected(); });
    connect(grid, &Grid::doubleClicked, this, add);
    connect(grid, &Grid::selectionChanged, this, &WsdpSearchDialog::enableButtons);
    lowerButton(Add, "Zařadit LV do objednávky", "list-add", add);
    lowerButton(Order, "Přejít k objednávce", "go-next", [this] { accept(); });
    finish();
    enableButtons();
}

void WsdpSearchDialog::find()
{
    hits = search();
    grid->clearSelection();
    showHits();
    if (hits.empty())
        return;
    grid->select(0);
    grid->setFocus();
    enableButtons();
}

static bool isOnList(const WSDP_LV_Item &sheet)
{
    return std::ranges::any_of(wsdpOrderLists().sheets.items,
                               [&](const WSDP_LV_Item &item) { return item.subject().overlaps(sheet.subject()); });
}

void WsdpSearchDialog::showHits()
{
    grid->refill([this] {
        for (const Hit &hit : hits) {
            GridRow &row = grid->addRow();
            for (int column = 0; column < hit.cells.size(); ++column)
                row[column] = hit.cells[column];
            if (hit.isOfHitAbove) {
                row[0].span = stateColumn;
                row[0].italic = true;
            }
            Cell &state = row[stateColumn];
            if (isOnList(hit.sheet)) {
                state = QString("v objednávce");
                state.icons = {look::icon("dialog-ok", look::Colour::Safe)};
            } else if (!hit.sheet.lvId) {
                state = QString("bez LV");
                state.colour = look::Colour::Muted;
            }
        }
    });
    enableButtons();
}

void WsdpSearchDialog::addSelected()
{
    for (const int row : grid->selectedRows()) {
        const WSDP_LV_Item &sheet = hits[std::size_t(row)].sheet;
        if (!addSheetOfHit(sheet) && sheet.lvId)
            note("List vlastnictví už v objednávce je.");
        if (!g_WsdpLogin.isLoggedIn())
            return;
    }
    showHits();
    form[Order].setFocus();
}

void WsdpSearchDialog::enableButtons()
{
    const std::vector<int> selected = grid->selectedRows();
    const bool canAdd = std::ranges::any_of(selected, [this](int row) {
        const WSDP_LV_Item &sheet = hits[std::size_t(row)].sheet;
        return sheet.lvId && !isOnList(sheet);
    });
    form[Add].setEnabled(canAdd, selected.empty() ? "Nejdříve vyberte, co jste našli."
                                                  : "List vlastnictví už v objednávce je, nebo není známý.");
    form[Order].setEnabled(!wsdpOrderLists().sheets.items.empty(), "V objednávce zatím není žádný list vlastnictví.");
}
