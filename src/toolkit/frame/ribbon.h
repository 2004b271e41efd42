// The ribbon of one window: its categories as tabs, and below them the panels of the chosen one. Alt shows a letter
// at everything that can be chosen.
#pragma once

#include "toolkit/frame/commands.h"

#include <QElapsedTimer>
#include <QWidget>

#include <map>

class QTabBar;
class RibbonPage;

class Ribbon : public QWidget {
    Q_OBJECT

public:
    enum Window { Main, Torn };
    Ribbon(WindowCommands &commands, Window window, QWidget *parent = nullptr);

    void setCategoryShown(CommandId category, bool shown);
    bool isCategoryShown(CommandId category) const;
    void setCurrentCategory(CommandId category);
    CommandId currentCategory() const;
    // Shows the category that belongs to the active view and opens it. NoCommand hides it and returns to
    // the one before.
    void setContext(CommandId category);
    // While the user needs the category that is open, those of views are offered but don't open.
    void setCategoryKept(bool kept) { keepsCategory = kept; }

    // A minimised ribbon shows only its tabs; a click on one opens its panels over the window until a command
    // is chosen.
    void setMinimised(bool minimised);
    bool isMinimised() const { return minimised; }

    QTabBar *tabBar() const { return tabs; }
    // The panels of the current category.
    RibbonPage *page() const { return shownPage; }
    // Makes the panels visible, also those of a minimised ribbon.
    void openPage();

protected:
    void paintEvent(QPaintEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void addCorner(Window window);
    void showPage();
    bool isSecondClick(const QEvent *event) const;
    int tabOf(CommandId category) const;
    const RibbonCategory *find(CommandId id) const;

    WindowCommands &commands;
    std::vector<const RibbonCategory *> categories; // all that this window can show, in their order
    QTabBar *tabs;
    QWidget *corner;
    QWidget *sheet; // holds the pages
    QWidget *popup; // holds that of a minimised ribbon
    std::map<CommandId, RibbonPage *> pages;
    RibbonPage *shownPage = nullptr;
    bool minimised = false;
    QElapsedTimer opened; // since when the panels of a minimised ribbon are shown
    CommandId context = NoCommand;
    CommandId beforeContext = NoCommand;
    bool keepsCategory = false;
};
