// The base of every tab of a data card. A tab lists its controls once and says how they follow the card; marking,
// recalculating, showing, telling the other windows and saving are done here. areastab.cpp is a whole example.
//
//     View_DKarta_Example::View_DKarta_Example(const CardKey &key, QWidget *parent) : CardTab(key, parent)
//     {
//         bindPart<DKarta_NakladovaP>();
//         form.group("Věcná hodnota pozemku");
//         form.edit("Směrná cena /m2", &DKarta_NakladovaP::cena_m2).blankZero().unit("Kč");
//         form.button("Vymazat", "edit-delete", [this] { part<DKarta_NakladovaP>() = {}; changed(); });
//         ownPart = &form.edit("Výměra části", &DKarta_NakladovaP::cast_vymera);
//         addResult("Věcná hodnota celkem", [this] { return part<DKarta_NakladovaP>().vecna_hodnota_parcela; });
//         addHelp("Věcná hodnota pozemku", "Směrná cena pozemku se ...");
//     }
//     void View_DKarta_Example::showCard() { ownPart->setVisible(part<DKarta_NakladovaP>().rozdelit); }
//
// Then it gets its line in tabtable.cpp. No control needs a number. An edit in a bound control or in a grid of addGrid()
// runs OnDataChanged() and changed() by itself; a command or a click in a cell calls changed(). Never keep a reference to
// the card or a part.
//
// Colours: what is still to be filled in is red (needed() of controls and columns), sums are yellow (Column::sum(),
// Grid::addSums()), a method's result is green. tabcontrols.h has what several tabs share.
#pragma once

#include "datacard/cardparts.h"
#include "datacard/store/cardstore.h"
#include "toolkit/forms/activatedview.h"
#include "toolkit/forms/form.h"
#include "toolkit/grid/grid.h"
#include "toolkit/grid/rowcommands.h"

class HelpPanel;

class CardTab : public QWidget, public ActivatedView {
    Q_OBJECT
public:
    CardTab(const CardKey &key, QWidget *parent);
    ~CardTab() override;

    // The card as it is now. When it is gone and the window is about to close, a blank one stands in.
    DKartaBase &card() const;
    template <class Card> Card &card() const { return *card().as<Card>(); }
    // The part of that type, whatever kind of card has it.
    template <class Part> Part &part() const { return *findPart<Part>(card()); }

    // After the user changed anything: marks the card, recalculates it, shows it and tells who shows its values.
    void changed();
    // The same without an edit; the card is marked only when a value turns out new.
    void refresh();

    bool hasHelp() const;
    // From this width on the information boxes can stand beside the form without narrowing the work.
    virtual int roomForHelp() const { return 1300; }
    void setHelpVisible(bool visible);

    // The tab is refreshed when the user comes, and the card saved when he goes on.
    void OnActivateView(bool active) override;

    const CardKey key;
    Form &form; // scrolls; the results stay in sight below it

signals:
    // Its name, its state or the tabs that it needs may be others now, or it is gone.
    void cardChanged();

protected:
    void resizeEvent(QResizeEvent *event) override;

    // ---- building
    // The controls added from here on find the fields of that part.
    template <class Part> void bindPart()
    {
        form.record([this] { return &part<Part>(); });
    }
    // A grid across the form. One with records is refreshed with the tab; rows by hand are filled in showCard().
    Grid *addGrid(int id = 0);
    // The same for a grid that is made before its place is reached, since buttons above it need it.
    Grid *addGrid(int id, Grid *grid);
    Grid *addGrid(Grid *grid) { return addGrid(0, grid); }
    // Adding and deleting rows, with the question; both count as edits.
    RowCommands *addRowCommands(Grid *grid, RowRules rules);
    // A line above the method's result, which stays in sight with it.
    FormItem &addResultNote();
    // A method's result, before and after rounding.
    FormRange addResult(int exactId, int roundedId, const QString &name, const std::function<double()> &value,
                        const QString &tip = {});
    FormRange addResult(const QString &name, const std::function<double()> &value, const QString &tip = {})
    {
        return addResult(0, 0, name, value, tip);
    }
    // An information box. They stand beside the form where there is room, otherwise on demand.
    FormItem &addHelp(int id, const QString &heading, const QString &text);
    FormItem &addHelp(const QString &heading, const QString &text) { return addHelp(0, heading, text); }

    // ---- the steps of changed(), in their order; refresh() runs calculate() and showCard()
    // The user changed the bound control with that id, which is never 0.
    virtual void OnDataChanged(int /*id*/) {}
    // What the card's own recalculation leaves to the tab, and needs done before.
    virtual void calculate() {}
    // Sets what is visible, enabled and written on the controls. Their values are shown afterwards.
    virtual void showCard() {}

    // Tells who shows this card's values, where a recalculation can't notice the change.
    void tellValues() const;

private:
    bool recalculate();
    void followCentralSettings() const;
    void showAll();
    void placeResults();
    void keepResultsInSight(bool inSight);

    const CardKind kind;
    mutable CardPointer standIn;
    Form *results;
    HelpPanel *help;
    std::vector<Grid *> grids;
    std::vector<FormItem *> resultItems;
};
