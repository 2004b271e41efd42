#include "toolkit/grid/rowcommands.h"

#include "foundation/user.h"
#include "toolkit/forms/form.h"
#include "toolkit/grid/grid.h"

#include <QAction>

#include <algorithm>

static constexpr char addText[] = "Přidat řádek", addIcon[] = "list-add";

RowCommands::RowCommands(Grid *grid, RowRules given)
    : QObject(grid)
    , grid(grid)
    , rules(std::move(given))
{
    if (rules.add) {
        adding = addAction(addText, addIcon, Qt::Key_Insert, &RowCommands::add);
        adding->setShortcutContext(Qt::WidgetWithChildrenShortcut); // also from an open cell
        grid->setEmptyText(rules.emptyText);
    }
    if (rules.remove)
        removing = addAction("Vymazat řádek", binIcon, Qt::Key_Delete, &RowCommands::removeSelected);
}

QAction *RowCommands::addAction(const QString &text, const QString &icon, Qt::Key key, void (RowCommands::*run)())
{
    auto *action = new QAction(look::icon(icon), text, this);
    action->setShortcut(key);
    action->setShortcutContext(Qt::WidgetShortcut);
    action->setAutoRepeat(false);
    connect(action, &QAction::triggered, this, run);
    grid->addAction(action);
    return action;
}

FormItem &RowCommands::addButton(Form &form, int id)
{
    FormItem &button = form.button(id, addText, addIcon, [this] { add(); }).tip("V tabulce také klávesou Insert.");
    connect(adding, &QAction::enabledChanged, button.widget(),
            [this, &button](bool on) { button.setEnabled(on, reason); });
    button.setEnabled(isEnabled, reason);
    return button;
}

void RowCommands::setEnabled(bool enabled, const QString &whyNot)
{
    isEnabled = enabled;
    reason = whyNot;
    for (QAction *action : {adding, removing})
        if (action)
            action->setEnabled(enabled);
    if (adding)
        grid->setEmptyText(enabled || whyNot.isEmpty() ? rules.emptyText : whyNot);
}

void RowCommands::add()
{
    if (!isEnabled || !takeOverInput(grid))
        return;
    const int first = grid->rowCount();
    rules.add();
    grid->refresh();
    if (first < grid->rowCount())
        grid->enterRow(first);
}

void RowCommands::removeSelected()
{
    if (takeOverInput(grid))
        remove(grid->selectedRows());
}

void RowCommands::removeCurrent()
{
    remove({grid->currentRow()});
}

static QString questionAbout(std::size_t rows)
{
    return rows == 1 ? "Vymazat označený řádek tabulky ?" : QString("Vymazat označené řádky tabulky (%1) ?").arg(rows);
}

void RowCommands::remove(std::vector<int> rows)
{
    if (!isEnabled || rows.empty())
        return;
    std::erase_if(rows, [this](int row) {
        return std::as_const(*grid).row(row).caption || (rules.mayRemove && !rules.mayRemove(row));
    });
    if (rows.empty())
        return user::tell("Tento řádek nelze vymazat.", rules.caption);
    const int place = grid->positionOf(rows.front());
    const QString question =
        rules.question && rows.size() == 1 ? rules.question(rows.front()) : questionAbout(rows.size());
    if (!user::confirm(question, rules.caption, user::Icon::Warning))
        return;
    std::ranges::sort(rows, std::greater()); // so that the numbers of the others hold
    for (const int row : rows)
        rules.remove(row);
    grid->forgetInputs();
    grid->refresh();
    grid->moveToPosition(place);
}
