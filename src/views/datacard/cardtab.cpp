#include "views/datacard/cardtab.h"

#include "datacard/store/allcards.h"
#include "foundation/notices.h"
#include "toolkit/forms/formview.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/helppanel.h"

#include <QGridLayout>

namespace {

struct ScrollingForm : MyFormView {
    using MyFormView::form;
    using MyFormView::MyFormView;
};

} // namespace

CardTab::CardTab(const CardKey &key, QWidget *parent)
    : QWidget(parent)
    , key(key)
    , form((new ScrollingForm(this))->form)
    , kind(g_DKarty.GetCardKind(key))
    , results(new Form)
    , help(new HelpPanel)
{
    form.onChange([this](int id) {
        if (id == 0)
            return;
        OnDataChanged(id);
        changed();
    });

    auto *places = new QGridLayout(this);
    places->setContentsMargins({});
    places->setSpacing(0);
    places->addWidget(findChild<MyFormView *>(), 0, 0);
    places->addWidget(help, 0, 1, 2, 1);
    places->setRowStretch(0, 1);
    keepResultsInSight(true);
    results->hide();
    help->hide();
}

// The form goes after the tab's own members, and must not report to them any more.
CardTab::~CardTab()
{
    form.onChange({});
    for (Grid *grid : grids)
        grid->disconnect(this);
}

DKartaBase &CardTab::card() const
{
    if (DKartaBase *found = g_DKarty.find(kind, key))
        return *found;
    if (!standIn)
        standIn = makeCard(kind);
    return *standIn;
}

// ---- following the card

void CardTab::changed()
{
    card().changed = true;
    recalculate();
    followCentralSettings();
    showAll();
    emit cardChanged();
}

void CardTab::refresh()
{
    recalculate();
    showAll();
}

bool CardTab::recalculate()
{
    calculate();
    if (!card().RecalculateFully(g_Posudek))
        return false;
    card().changed = true;
    tellValues();
    return true;
}

// What is entered here may change every building's part of the central expenses. Only the user's coming or editing leads
// here. A mere refresh doesn't, so open cards can't set each other off.
void CardTab::followCentralSettings() const
{
    if (lacksCentralSettings(g_DKarty, g_Posudek.metodika->VynosNaklady))
        notices::send(Notice::CardsRecalculate, {.upToDate = key.IdKN});
}

void CardTab::tellValues() const
{
    notices::post(Notice::ValuesChanged, {.onlyOf = key.IdKN});
}

void CardTab::showAll()
{
    showCard();
    form.DataToControls();
    for (Grid *grid : grids)
        grid->refresh();
    results->DataToControls();
    results->setVisible(std::ranges::any_of(resultItems, &FormItem::isVisible));
    placeResults();
}

void CardTab::OnActivateView(bool active)
{
    if (active) {
        followCentralSettings();
        refresh();
    } else if (DKartaBase *left = g_DKarty.find(kind, key))
        g_DKarty.Save(*left);
}

// ---- the results

void CardTab::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    placeResults();
}

// On a small screen most of the height belongs to the form: a result's name takes two lines if the figures then fit
// beside it, and what would still cover more than a third of the tab ends the form.
void CardTab::placeResults()
{
    constexpr int roomForLine = 740, narrowName = 120;
    for (const FormItem *name : resultItems)
        name->widget()->setMaximumWidth(width() < roomForLine ? narrowName : QWIDGETSIZE_MAX);
    // In sight they have margins. Without counting these in the form, too, they would go there and back for ever.
    const QMargins present = results->layout()->contentsMargins();
    const int inside = width() - 2 * look::wideSpacing;
    const bool fits = 3 * results->layout()->heightForWidth(inside + present.left() + present.right()) <= height();
    if (fits != (results->parentWidget() == this))
        keepResultsInSight(fits);
}

void CardTab::keepResultsInSight(bool inSight)
{
    if (inSight)
        static_cast<QGridLayout *>(layout())->addWidget(results, 1, 0);
    else
        form.layout()->addWidget(results);
    const int side = inSight ? look::wideSpacing : 0;
    results->layout()->setContentsMargins(side, look::spacing, side, look::spacing);
    look::restyle(results, "look", inSight ? "results" : "form");
}

// ---- building

Grid *CardTab::addGrid(int id)
{
    return addGrid(id, new Grid);
}

Grid *CardTab::addGrid(int id, Grid *grid)
{
    form.add(id, {}, grid).fill();
    grids.push_back(grid);
    connect(grid, &Grid::edited, this, &CardTab::changed);
    return grid;
}

RowCommands *CardTab::addRowCommands(Grid *grid, RowRules rules)
{
    if (grid->accessibleName().isEmpty())
        grid->setAccessibleName(rules.caption);
    // Adding may be refused, which is no edit.
    if (rules.add)
        rules.add = [this, grid, add = rules.add] {
            const int before = grid->rowCount();
            add();
            refresh();
            if (grid->rowCount() != before)
                changed();
        };
    if (rules.remove)
        rules.remove = [this, remove = rules.remove](int row) {
            remove(row);
            changed();
        };
    return new RowCommands(grid, std::move(rules));
}

FormItem &CardTab::addResultNote()
{
    return results->label({});
}

FormRange CardTab::addResult(int exactId, int roundedId, const QString &name, const std::function<double()> &value,
                             const QString &tip)
{
    constexpr int width = 9; // both fit one line of a small screen, and grow with their figures
    const auto rounded = [value] { return RoundPrice(value(), g_Posudek.metodika->zaokrouhlovani); };
    return results->range([&] {
        resultItems.push_back(&results->label(name).heading());
        results->computed(exactId, "před zaokrouhlením", value)
            .named(name + ": před zaokrouhlením")
            .blankZero()
            .unit("Kč")
            .columns(width)
            .beside();
        results->computed(roundedId, "zaokrouhleno", rounded)
            .named(name + ": zaokrouhleno")
            .blankZero()
            .unit("Kč")
            .result()
            .tip(tip)
            .font(1.2, 600)
            .columns(width)
            .beside();
    });
}

FormItem &CardTab::addHelp(int id, const QString &heading, const QString &text)
{
    return form.adopt(id, help->add(heading, text));
}

bool CardTab::hasHelp() const
{
    return !help->isEmpty();
}

void CardTab::setHelpVisible(bool visible)
{
    help->setVisible(visible && hasHelp());
}
