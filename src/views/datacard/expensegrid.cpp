#include "views/datacard/expensegrid.h"

#include "datacard/expenses.h"
#include "toolkit/forms/menu.h"
#include "views/datacard/tabcontrols.h"

using Expense = DKarta_VynosVydaje;

DKarta_VVydaje_GridCtrl::DKarta_VVydaje_GridCtrl(LookUp expenses)
    : expenses(std::move(expenses))
    , commands(new RowCommands(this,
                               {.caption = "Výdaje",
                                .add = [this] { AddRow(); },
                                .remove = [this](int row) { removeRow(row); },
                                .emptyText = "Zatím žádné výdaje. Obvyklé vloží tlačítko Předvyplnit / přidat řádek."}))
{
    SetupColumns();
    fitRows(2);
}

void DKarta_VVydaje_GridCtrl::SetupColumns()
{
    using Column = GridColumn<Expense>;
    const auto isFree = [this](const Expense &) { return !isLocked; };
    // Of the two figures one is entered, and the other follows or has no meaning.
    const auto figure = [this](bool isAmount) {
        return [this, isAmount](const Expense &item, Cell &cell) {
            cell.editable = false;
            const bool isEntered = (item.vydaj_typ == Expense::Amount) == isAmount;
            if (isEntered)
                showEnteredOrLocked(cell, isLocked);
            if (!isEntered || (isLocked && cell.isEmpty())) // no part of it falls to this building
                cell.ground = computedGround;
        };
    };
    const auto isLeftOut = [this](const Expense &item) {
        return reproductionValue && lacksReproductionValue(item, reproductionValue());
    };
    const auto markLeftOut = [isLeftOut](const Expense &item, Cell &cell) {
        if (isLeftOut(item))
            cell.ground = look::Colour::RedMark;
    };
    const auto whyLeftOut = [isLeftOut](const Expense &item) {
        return isLeftOut(item) ? "Nákladová metoda nestanovila reprodukční hodnotu, výdaj se nezapočítá." : "";
    };
    const auto forgetOtherFigure = [](Expense &item) { item.Calculate(0, 0); };
    const auto hideWhenLocked = [this](const Expense &, Cell &cell) {
        if (isLocked)
            cell = Cell();
    };
    setRecords(expenses,
               {
                   Column("Výdaje", 200, &Expense::vydaj_nazev).stretch().editIf(isFree),
                   Column("Typ zadání", 140, &Expense::vydaj_typ)
                       .choices(expenseTypes)
                       .editIf(isFree)
                       .onEdit(forgetOtherFigure),
                   Column("Procento", 74, &Expense::vydaj_proc).orBelow().suffix(" %").edit().adapt(figure(false)),
                   Column("Kč/rok", 86, &Expense::vydaj_castka)
                       .decimals(0)
                       .edit()
                       .adapt(figure(true))
                       .adapt(markLeftOut)
                       .tip(whyLeftOut),
                   commands->bin<Expense>().adapt(hideWhenLocked),
               });
}

FormItem &DKarta_VVydaje_GridCtrl::addButton(Form &form, int id)
{
    FormItem &button = commands->addButton(form, id);
    button.setText("Předvyplnit / přidat řádek");
    menuPlace = button.widget();
    return button;
}

void DKarta_VVydaje_GridCtrl::setLocked(bool locked)
{
    isLocked = locked;
    commands->setEnabled(!locked, sharedByAll);
}

void DKarta_VVydaje_GridCtrl::AddRow()
{
    if (!expenses().empty())
        expenses().emplace_back();
    else if (const auto chosen = ChoiceMenu(expenseTemplates()).choose(menuPlace, ChoiceMenu::Below))
        expenses() = expensesOfTemplate(*chosen);
    else
        return;
    emit edited(-1, -1);
}

void DKarta_VVydaje_GridCtrl::removeRow(int row)
{
    expenses().erase(expenses().begin() + row);
    emit edited(-1, -1);
}
