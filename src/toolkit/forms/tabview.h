// Views behind tabs. A page is made when it is shown for the first time, and can be hidden without being lost.
// Ctrl+Page Down and Ctrl+Page Up turn the pages from wherever the user is in them.
#pragma once

#include "toolkit/forms/activatedview.h"

#include <QTabWidget>

#include <functional>
#include <vector>

class TabView : public QTabWidget, public ActivatedView {
    Q_OBJECT
public:
    explicit TabView(QWidget *parent = nullptr);

    void addPage(int id, const QString &title, const QString &icon, std::function<QWidget *()> create);
    void setPageVisible(int id, bool visible);
    bool isPageVisible(int id) const { return isTabVisible(indexOf(id)); }
    void showPage(int id) { setCurrentIndex(indexOf(id)); }
    int currentPage() const; // its id, 0 when there is none
    // The view of a page, or null while nobody has looked at it.
    QWidget *view(int id) const;
    QList<QWidget *> views() const;
    // Where the view of a page goes. One that is made there takes its look only once.
    QWidget *placeOf(int id) const { return pages[indexOf(id)].place; }

    // The current page hears of it, too.
    void OnActivateView(bool active) override;
    QWidget *startingInput() const override;

signals:
    // Another page is shown; its view has heard of it already.
    void pageChanged(int id);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    struct Page {
        int id;
        QWidget *place;
        std::function<QWidget *()> create;
        QWidget *view = nullptr;
    };

    int indexOf(int id) const;
    void fitTabs();
    void enter(int index);
    void focusPage();
    void turnPages(int by);

    std::vector<Page> pages;
    int shown = -1;
    bool isActive = false;
};
