#include "toolkit/frame/documentarea.h"

#include "toolkit/frame/documentview.h"
#include "toolkit/frame/tabgroup.h"

#include <QApplication>
#include <QPainter>
#include <QSplitter>
#include <QSvgRenderer>
#include <QVBoxLayout>

static QSplitter *createSplitter(Qt::Orientation orientation)
{
    auto *splitter = new QSplitter(orientation);
    splitter->setChildrenCollapsible(false);
    splitter->setHandleWidth(5);
    return splitter;
}

DocumentArea::DocumentArea(QWidget *parent)
    : QWidget(parent)
    , root(createSplitter(Qt::Horizontal))
    , dropMark(new QWidget(this))
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(root);
    dropMark->setProperty("look", "drop");
    dropMark->setAttribute(Qt::WA_StyledBackground);
    dropMark->setAttribute(Qt::WA_TransparentForMouseEvents);
    dropMark->hide();
    active = createGroup();
    root->addWidget(active);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) { followFocus(now); });
}

TabGroup *DocumentArea::createGroup()
{
    auto *group = new TabGroup;
    group->setMinimumSize(120, 80);
    connect(group, &TabGroup::currentChanged, this, [this, group](QWidget *view) {
        setActiveGroup(*group);
        emit currentChanged(view);
    });
    connect(group, &TabGroup::entered, this, &DocumentArea::focusView);
    connect(group, &TabGroup::closeRequested, this, &DocumentArea::closeRequested);
    connect(group, &TabGroup::menuRequested, this, &DocumentArea::menuRequested);
    connect(group, &TabGroup::dragged, this, &DocumentArea::dragged);
    connect(group, &TabGroup::emptied, this, [this, group] { removeGroup(group); });
    return group;
}

static void collectGroups(const QSplitter *splitter, QList<TabGroup *> &groups)
{
    for (int i = 0; i < splitter->count(); ++i)
        if (auto *group = qobject_cast<TabGroup *>(splitter->widget(i)))
            groups += group;
        else
            collectGroups(static_cast<const QSplitter *>(splitter->widget(i)), groups);
}

QList<TabGroup *> DocumentArea::groups() const
{
    QList<TabGroup *> groups;
    collectGroups(root, groups);
    return groups;
}

void DocumentArea::setActiveGroup(TabGroup &group)
{
    active = &group;
    const auto all = groups();
    for (TabGroup *each : all)
        each->setActive(each == active);
}

void DocumentArea::followFocus(QWidget *focused)
{
    if (!focused || !isAncestorOf(focused))
        return;
    for (QWidget *widget = focused; widget != this; widget = widget->parentWidget())
        if (auto *group = qobject_cast<TabGroup *>(widget); group && group != active) {
            setActiveGroup(*group);
            emit currentChanged(group->current());
            return;
        }
}

// The widget in a view that takes the keyboard first.
static QWidget *firstInput(QWidget *view)
{
    if (QWidget *named = TabGroup::namedInput(view))
        return named;
    for (QWidget *next = view->nextInFocusChain(); view->isAncestorOf(next); next = next->nextInFocusChain())
        if ((next->focusPolicy() & Qt::TabFocus) && next->isEnabled() && next->isVisibleTo(view))
            return next;
    return view;
}

void DocumentArea::focusView(QWidget *view)
{
    QWidget *last = view->focusWidget();
    (last ? last : firstInput(view))->setFocus(Qt::OtherFocusReason);
}

TabGroup &DocumentArea::split(TabGroup &group, Side side)
{
    const bool horizontal = side == Side::Left || side == Side::Right;
    const bool before = side == Side::Left || side == Side::Top;
    const Qt::Orientation orientation = horizontal ? Qt::Horizontal : Qt::Vertical;
    auto *splitter = static_cast<QSplitter *>(group.parentWidget());
    int place = splitter->indexOf(&group);
    QList<int> sizes = splitter->sizes();
    if (splitter->count() == 1) {
        splitter->setOrientation(orientation);
        sizes = {horizontal ? splitter->width() : splitter->height()};
    } else if (splitter->orientation() != orientation) {
        auto *inner = createSplitter(orientation);
        splitter->replaceWidget(place, inner);
        inner->addWidget(&group);
        splitter->setSizes(sizes);
        sizes = {horizontal ? group.width() : group.height()};
        splitter = inner;
        place = 0;
    }
    TabGroup *added = createGroup();
    splitter->insertWidget(before ? place : place + 1, added);
    const int half = sizes[place] / 2;
    sizes[place] -= half;
    sizes.insert(place, half);
    splitter->setSizes(sizes);
    return *added;
}

// The area keeps its last group. A splitter that would hold only one part gives way to it.
void DocumentArea::removeGroup(TabGroup *group)
{
    if (groups().size() == 1) {
        emit currentChanged(nullptr);
        emit emptied();
        update();
        return;
    }
    auto *splitter = static_cast<QSplitter *>(group->parentWidget());
    group->hide();
    group->setParent(nullptr);
    group->deleteLater();
    if (splitter->count() == 1 && splitter != root) {
        auto *outer = static_cast<QSplitter *>(splitter->parentWidget());
        const QList<int> sizes = outer->sizes();
        outer->replaceWidget(outer->indexOf(splitter), splitter->widget(0));
        outer->setSizes(sizes);
        splitter->deleteLater();
    }
    if (active == group) {
        setActiveGroup(*groups().constFirst());
        emit currentChanged(active->current());
    }
}

DocumentArea::Place DocumentArea::placeAt(const QPoint &point) const
{
    const auto all = groups();
    for (TabGroup *group : all) {
        const QRect rect(group->mapTo(this, QPoint(0, 0)), group->size());
        if (!rect.contains(point))
            continue;
        if (group->isEmpty())
            return {group, Side::Middle, rect};
        // A quarter of the group at each side makes a new one there.
        const double x = double(point.x() - rect.left()) / rect.width();
        const double y = double(point.y() - rect.top()) / rect.height();
        const double nearest = std::min({x, 1 - x, y, 1 - y});
        if (nearest > 0.25 || point.y() < rect.top() + 30)
            return {group, Side::Middle, rect};
        QRect half = rect;
        if (nearest == x || nearest == 1 - x)
            half.setWidth(rect.width() / 2);
        else
            half.setHeight(rect.height() / 2);
        if (nearest == x)
            return {group, Side::Left, half};
        if (nearest == y)
            return {group, Side::Top, half};
        half.moveBottomRight(rect.bottomRight());
        return {group, nearest == 1 - x ? Side::Right : Side::Bottom, half};
    }
    return {};
}

void DocumentArea::markDrop(const QRect &rect)
{
    dropMark->setGeometry(rect);
    dropMark->setVisible(!rect.isEmpty());
    dropMark->raise();
}

// ---- the background

// As large as it was drawn, or large enough to cover the area; what is too much is cut at the right and the bottom.
void DocumentArea::paintEvent(QPaintEvent *)
{
    if (groups().size() > 1 || !active->isEmpty())
        return;
    const double ratio = devicePixelRatioF();
    if (background.size() != size() * ratio) {
        QSvgRenderer picture(QString(":/frame/background.svg"));
        const QSizeF drawn = picture.defaultSize();
        const double scale = std::max({1.0, width() / drawn.width(), height() / drawn.height()});
        background = QPixmap(size() * ratio);
        background.setDevicePixelRatio(ratio);
        QPainter painter(&background);
        picture.render(&painter, QRectF(QPointF(0, 0), drawn * scale));
    }
    QPainter(this).drawPixmap(0, 0, background);
}
