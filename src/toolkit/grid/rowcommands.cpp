#include "toolkit/grid/rowcommands.h"

#include "foundation/user.h"
#include "toolkit/forms/form.h"
#include "toolkit/grid/grid.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>

#include <algorithm>

static constexpr char addText[] = "Přidat řádek", addIcon[] = "list-add";

namespace {

// A row that nothing was entered into yet. The keyboard goes through its cells, so only commands and closing end it, and
// whoever has seen the keyboard leave the table. It belongs to the page, since the grid takes over what is open within it
// at each step.
class BegunRow : public OpenInput {
public:
    BegunRow(QWidget *page, std::function<void()> drop)
        : dropRow(std::move(drop))
    {
        setBox(page);
        open();
    }
    QString problem() const override { return {}; }

private:
    void store() override {}
    void restore() override {}
    void finish() override { dropRow(); }
    void reveal() override {}
    bool eventFilter(QObject *, QEvent *) override { return false; }

    const std::function<void()> dropRow;
};

} // namespace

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
            if (begunRow && isBeside && !this->grid->isAncestorOf(now))
                QMetaObject::invokeMethod(begunRow.get(), &OpenInput::takeOver, Qt::QueuedConnection);
        });
    }
    if (rules.remove)
        removing = addAction("Vymazat řádek", binIcon, Qt::Key_Delete, &RowCommands::removeSelected);
}

RowCommands::~RowCommands() = default;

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
    if (begunRow)
        begunRow->takeOver(); // or it would stay above the others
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

QStringList RowCommands::textsOf(int row) const
{
    const GridRow &shown = std::as_const(*grid).row(row);
    QStringList texts;
    for (int column = 0; column < grid->headings().size(); ++column)
        texts += shown[column].text();
    return texts;
}

void RowCommands::addByTab()
{
    const int before = grid->rowCount();
    add();
    if (grid->rowCount() == before)
        return;
    begunTexts = textsOf(grid->rowCount() - 1);
    begunRow = std::make_unique<BegunRow>(grid->parentWidget(), [this] { dropBegunRow(); });
}

// A save may have sorted the rows meanwhile.
void RowCommands::dropBegunRow()
{
    if (!takeOverInput(grid))
        return;
    int row = grid->rowCount() - 1;
    while (row >= 0 && textsOf(row) != begunTexts)
        --row;
    if (row < 0)
        return;
    if (grid->currentRow() == row)
        grid->clearSelection(); // what is typed next is meant for no other row
    rules.remove(row);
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
