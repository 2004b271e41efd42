#include "toolkit/grid/rowcommands.h"

#include "foundation/user.h"
#include "toolkit/forms/form.h"
#include "toolkit/grid/grid.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>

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
    }
    if (rules.paste) {
        pasting = addAction("Vložit řádky ze schránky", "edit-paste", QKeySequence::Paste, &RowCommands::paste);
        pasting->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        grid->setTabAddsRow([this] { addByTab(); });
        connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *now) {
            const bool isBeside = now && now->window() == this->grid->window(); // and no menu or question of the grid
            if (isBeside && now != this->grid && !this->grid->isAncestorOf(now) && !begunRow.isEmpty())
                QMetaObject::invokeMethod(this, &RowCommands::dropBegunRow, Qt::QueuedConnection);
        });
    }
    if (rules.remove)
        removing = addAction("Vymazat řádek", binIcon, Qt::Key_Delete, &RowCommands::removeSelected);
}

QAction *RowCommands::addAction(const QString &text, const QString &icon, const QKeySequence &key,
                                void (RowCommands::*run)())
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
    FormItem &button = form.button(id, addText, addIcon, [this] { add(); });
    button.tip(QString("V tabulce také klávesou Insert.")
               + (rules.paste ? "\nŘádky zkopírované z tabulkového procesoru vložíte klávesami Ctrl+V." : ""));
    connect(adding, &QAction::enabledChanged, button.widget(),
            [this, &button](bool on) { button.setEnabled(on, reason); });
    button.setEnabled(isEnabled, reason);
    return button;
}

void RowCommands::setEnabled(bool enabled, const QString &whyNot)
{
    isEnabled = enabled;
    reason = whyNot;
    for (QAction *action : {adding, pasting, removing})
        if (action)
            action->setEnabled(enabled);
}

void RowCommands::append(const std::function<void()> &work)
{
    if (!isEnabled || !takeOverInput(grid))
        return;
    const int first = grid->rowCount();
    work();
    grid->refresh();
    if (first < grid->rowCount())
        grid->enterRow(first);
}

void RowCommands::add()
{
    append(rules.add);
}

void RowCommands::paste()
{
    append([this] { rules.paste(QApplication::clipboard()->text()); });
}

QStringList RowCommands::textsOfLastRow() const
{
    const GridRow &last = std::as_const(*grid).row(grid->rowCount() - 1);
    QStringList texts;
    for (int column = 0; column < grid->headings().size(); ++column)
        texts += last[column].text();
    return texts;
}

void RowCommands::addByTab()
{
    const int before = grid->rowCount();
    add();
    if (grid->rowCount() > before)
        begunRow = textsOfLastRow();
}

void RowCommands::dropBegunRow()
{
    const QStringList begun = std::exchange(begunRow, {});
    if (begun.isEmpty() || !takeOverInput(grid) || grid->rowCount() == 0 || textsOfLastRow() != begun)
        return;
    rules.remove(grid->rowCount() - 1);
    grid->refresh();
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
