// The window of one data card: the tabs of its kind, each made when it is first shown. It edits nothing itself.
#pragma once

#include "toolkit/forms/tabview.h"
#include "toolkit/frame/documentview.h"
#include "views/datacard/tabtable.h"

class QToolButton;

class View_DKarta_Tabs : public TabView, public DocumentView {
    Q_OBJECT
public:
    static constexpr char kind[] = "DKarta";
    static QString documentKey(const CardKey &key);
    // The key that such a text stands for.
    static CardKey cardKey(const QString &documentKey);

    // Of a card that exists.
    explicit View_DKarta_Tabs(const CardKey &key);

    // Null once the card is deleted, or replaced by one of another kind.
    DKartaBase *card() const;
    // The tab that is shown, null while none has been.
    CardTab *currentTab() const;

    // Shows the card as it is now, on the same tab unless the card has none of that kind any more.
    void refresh() override;
    void OnActivateView(bool active) override;

    const CardKey key;

signals:
    // The window has nothing to show any more, and should be closed.
    void cardGone();

protected:
    void closeEvent(QCloseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void addHelpSwitch();
    void addTabs();
    void leaveVanishedTab();
    void showFrame();
    void showHelp();
    void selectProperty();

    const CardKind cardKind;
    QToolButton *helpSwitch = nullptr;
    std::vector<const TabRule *> tabs;
    bool isInFront = false, isRefreshing = false;
};
