// One list of comparables, a category at a time: a tab for each, the grid of its comparables, and below it the form of
// the selected one.
#pragma once

#include "toolkit/forms/activatedview.h"
#include "toolkit/frame/documentview.h"

#include <QSplitter>
#include <QUuid>

#include <optional>

class AnalyzaList;
class ComparablePanel;
class Form;
class PorovnavaciNem_GridCtrl;
class QTabBar;
class Shell;

class View_AnalyzaNem : public QSplitter, public DocumentView, public ActivatedView {
    Q_OBJECT
public:
    // Each list has a kind of document of its own.
    static QString kindOf(const AnalyzaList &list);

    View_AnalyzaNem(AnalyzaList &list, const QString &heading, Commands &programCommands);

    void refresh() override;
    void OnActivateView(bool active) override;

protected:
    void resizeEvent(QResizeEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void addHead();
    void RefreshCategories();
    void FillGrid();
    void showComparable(const QUuid &id);
    void SaveSelected();

    void OnTabChange(int index);
    void OnAddManual();
    void OnAddFrom();
    void OnRowMenu(QUuid id, const QPoint &place);
    void followCategory();
    void listChanged();

    AnalyzaList &list;
    const QString heading;
    Commands &programCommands;
    Form *const head;
    QTabBar *const tabs;
    PorovnavaciNem_GridCtrl *const grid;
    ComparablePanel *const panel;
    std::optional<quint32> shownCategory; // none while there are no tabs
    QUuid selected;
};

// Adds the views of all six lists, and the commands that open them.
void addComparablesViews(Shell &shell);
