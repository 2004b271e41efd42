// A group of documents under one row of tabs.
#pragma once

#include <QWidget>

class DocumentTabs;
class QStackedWidget;
class QToolButton;

class TabGroup : public QWidget {
    Q_OBJECT

public:
    explicit TabGroup(QWidget *parent = nullptr);

    // Shows a view as the last tab.
    void add(QWidget *view);
    // Lets go of a view, which stays as it is.
    void take(QWidget *view);
    QList<QWidget *> views() const;
    QWidget *current() const;
    void setCurrent(QWidget *view);
    bool isEmpty() const { return views().isEmpty(); }
    // Goes to the next view, or the one before.
    void step(int by);
    // Marks the group that works with the keyboard.
    void setActive(bool active);

    // What a view wants to get the keyboard when it is opened, or null.
    static QWidget *namedInput(QWidget *view);

    // Opens the menu of the current view at the button on the right.
    void openMenu();

signals:
    void currentChanged(QWidget *view);
    // The user turns to the tabs. The keyboard is due to this view, which hands it on when another one is shown.
    void entered(QWidget *view);
    void closeRequested(QWidget *view);
    void menuRequested(QWidget *view, const QPoint &where);
    // The user drags a tab off its row.
    void dragged(QWidget *view);
    void emptied();

private:
    int indexOf(const QWidget *view) const;
    void showTitle(QWidget *view);
    void showRow();

    QWidget *row; // hidden while there are no tabs
    DocumentTabs *tabs;
    QToolButton *menuButton;
    QStackedWidget *stack;
};
