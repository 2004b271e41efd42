#include "views/wsdp/orderdialog.h"

#include "views/cadastre/purposecombo.h"
#include "wsdp/login.h"

static constexpr char noneFound[] = "Nejdříve vyberte, co jste našli.";

RowCommands &WsdpOrderDialog::addListGrid(std::function<void(int row)> remove)
{
    const QString name = "Seznam k objednání";
    form.label(name).heading();
    grid = addGrid(Items, name, 4);
    const auto removeAndShow = [this, remove = std::move(remove)](int row) {
        remove(row);
        // Once the grid has lost all the rows that go.
        QMetaObject::invokeMethod(this, &WsdpOrderDialog::enableButtons, Qt::QueuedConnection);
    };
    auto *rows = new RowCommands(grid, {.caption = windowTitle(), .remove = removeAndShow});
    connect(grid, &Grid::selectionChanged, this, &WsdpOrderDialog::enableButtons);
    lowerButton(Remove, "Odebrat ze seznamu", "list-remove", [rows] { rows->removeSelected(); });
    return *rows;
}

std::function<void()> WsdpOrderDialog::addHits(const std::function<void(Grid &)> &setRecords,
                                               std::function<bool(int row)> add)
{
    Grid *hits = addGrid(Hits, "Nalezeno", 4);
    setRecords(*hits);
    const auto addSelected = [this, hits, add] { showAdded(std::ranges::count_if(hits->selectedRows(), add) > 0); };
    const auto enableAdding = [this, hits] { form[Add].setEnabled(!hits->selectedRows().empty(), noneFound); };
    form.button(Add, "Zařadit do seznamu", "list-add", addSelected).setEnabled(false, noneFound);
    connect(hits, &Grid::doubleClicked, this, addSelected);
    connect(hits, &Grid::selectionChanged, this, enableAdding);
    return [hits, enableAdding] {
        hits->clearSelection();
        hits->refresh();
        if (hits->rowCount() > 0) {
            hits->select(0);
            hits->setFocus();
        }
        enableAdding();
    };
}

void WsdpOrderDialog::addSending(std::function<WsdpOrdered()> send)
{
    if (g_WsdpLogin.account().isFree()) {
        form.edit(CaseNumber, "Číslo jednací", &terms.cisloJednaci).columns(20).needed();
        FillUcelKodCombo(form.combo(Purpose, "Účel", &terms.ucelKod).keepUnknown().beside().fill().needed(),
                         terms.ucelKod);
    }
    const auto order = alone([this, send = std::move(send)] {
        note({});
        const WsdpOrdered ordered = send();
        grid->refresh();
        enableButtons();
        if (ordered.showsReports() && g_WsdpLogin.isLoggedIn())
            accept();
    });
    lowerButton(Order, "Objednat", "document-send", order)
        .primary()
        .tip("Platí se až při stažení hotové sestavy, po potvrzení její ceny.");
    finish();
    enableButtons();
}

void WsdpOrderDialog::showAdded(bool isNew)
{
    note(isNew ? "" : "To už v seznamu je.");
    grid->refresh();
    if (isNew)
        grid->select(grid->rowCount() - 1);
    enableButtons();
}

void WsdpOrderDialog::enableButtons()
{
    form[Order].setText(hasItems() ? QString("Objednat (%1)").arg(grid->rowCount()) : "Objednat");
    form[Order].setEnabled(hasItems(), "Seznam k objednání je prázdný.");
    form[Remove].setEnabled(!grid->selectedRows().empty(), "Nejdříve vyberte řádek seznamu.");
}
