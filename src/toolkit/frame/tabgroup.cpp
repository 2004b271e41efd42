#include "toolkit/frame/tabgroup.h"

#include "toolkit/forms/activatedview.h"
#include "toolkit/frame/documenttabs.h"
#include "toolkit/frame/documentview.h"
#include "toolkit/look/look.h"

#include <QHBoxLayout>
#include <QStackedWidget>
#include <QToolButton>
#include <QVBoxLayout>

TabGroup::TabGroup(QWidget *parent)
    : QWidget(parent)
    , row(new QWidget(this))
    , tabs(new DocumentTabs(row))
    , menuButton(new QToolButton(row))
    , stack(new QStackedWidget(this))
{
    menuButton->setIcon(look::icon("arrow-down"));
    menuButton->setToolTip("Otevřená okna (Alt+-)");
    menuButton->setAutoRaise(true);
    menuButton->setFocusPolicy(Qt::NoFocus);

    row->setProperty("look", "tabrow");
    row->setAttribute(Qt::WA_StyledBackground);
    auto *rowLayout = new QHBoxLayout(row);
    rowLayout->setContentsMargins(0, 0, 2, 0);
    rowLayout->addWidget(tabs, 1);
    rowLayout->addWidget(menuButton);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(row);
    layout->addWidget(stack, 1);

    connect(tabs, &QTabBar::currentChanged, this, [this](int tab) {
        stack->setCurrentIndex(tab);
        emit currentChanged(current());
    });
    connect(tabs, &QTabBar::tabMoved, this, [this](int from, int to) {
        const QSignalBlocker silent(stack);
        QWidget *view = stack->widget(from);
        stack->removeWidget(view);
        stack->insertWidget(to, view);
        stack->setCurrentIndex(tabs->currentIndex());
    });
    // Any button tells of the click, but only the left one goes on to show the tab's view.
    connect(tabs, &QTabBar::tabBarClicked, this, [this](int tab) {
        if (tab < 0)
            return;
        emit currentChanged(current());
        emit entered(current());
    });
    connect(tabs, &QTabBar::tabCloseRequested, this, [this](int tab) { emit closeRequested(stack->widget(tab)); });
    connect(tabs, &DocumentTabs::middleClicked, this, [this](int tab) { emit closeRequested(stack->widget(tab)); });
    connect(tabs, &DocumentTabs::draggedOff, this, [this](int tab) { emit dragged(stack->widget(tab)); });
    connect(tabs, &QWidget::customContextMenuRequested, this, [this](const QPoint &place) {
        if (const int tab = tabs->tabAt(place); tab >= 0)
            emit menuRequested(stack->widget(tab), tabs->mapToGlobal(place));
    });
    connect(menuButton, &QToolButton::clicked, this, &TabGroup::openMenu);
    showRow();
}

void TabGroup::openMenu()
{
    if (QWidget *view = current())
        emit menuRequested(view, menuButton->mapToGlobal(QPoint(0, menuButton->height())));
}

int TabGroup::indexOf(const QWidget *view) const
{
    return stack->indexOf(const_cast<QWidget *>(view));
}

void TabGroup::add(QWidget *view)
{
    const bool isNew = !view->focusWidget();
    stack->addWidget(view);
    tabs->addTab({});
    showTitle(view);
    connect(view, &QWidget::windowTitleChanged, this, [this, view] { showTitle(view); });
    connect(view, &QWidget::windowIconChanged, this, [this, view] { showTitle(view); });
    showRow();
    setCurrent(view);
    // The stack hands the keyboard to a new view's first input, also when the view has named another.
    if (QWidget *named = namedInput(view); named && isNew && view->isAncestorOf(window()->focusWidget()))
        named->setFocus();
}

QWidget *TabGroup::namedInput(QWidget *view)
{
    if (const auto *document = dynamic_cast<DocumentView *>(view); document && document->firstInput)
        return document->firstInput;
    const auto *activated = dynamic_cast<ActivatedView *>(view);
    return activated ? activated->startingInput() : nullptr;
}

void TabGroup::take(QWidget *view)
{
    const int tab = indexOf(view);
    if (tab < 0)
        return;
    disconnect(view, nullptr, this, nullptr);
    stack->removeWidget(view);
    tabs->removeTab(tab);
    showRow();
    if (isEmpty())
        emit emptied();
}

void TabGroup::showTitle(QWidget *view)
{
    const int tab = indexOf(view);
    tabs->setTabText(tab, view->windowTitle().replace('&', "&&")); // a single one would mark an Alt letter
    tabs->setTabToolTip(tab, view->windowTitle());
    tabs->setTabIcon(tab, view->windowIcon());
    tabs->shareRoom();
}

void TabGroup::showRow()
{
    row->setVisible(tabs->count() > 0);
}

QList<QWidget *> TabGroup::views() const
{
    QList<QWidget *> views;
    for (int i = 0; i < stack->count(); ++i)
        views += stack->widget(i);
    return views;
}

QWidget *TabGroup::current() const
{
    return stack->currentWidget();
}

void TabGroup::setCurrent(QWidget *view)
{
    tabs->setCurrentIndex(indexOf(view));
}

void TabGroup::step(int by)
{
    const int count = tabs->count();
    if (count == 0)
        return;
    tabs->setCurrentIndex((tabs->currentIndex() + by + count) % count);
    emit entered(current());
}

void TabGroup::setActive(bool active)
{
    look::restyle(tabs, "active", active);
}
