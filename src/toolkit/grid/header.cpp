#include "toolkit/grid/header.h"

#include "toolkit/forms/shown.h"
#include "toolkit/grid/cellpainter.h"
#include "toolkit/grid/grid.h"

#include <QHelpEvent>
#include <QMenu>
#include <QPainter>
#include <QToolTip>

static constexpr int padding = 4;

GridHeader::GridHeader(Grid *grid)
    : QWidget(grid)
    , grid(grid)
{
    setMouseTracking(true);
}

template <class Visit> void GridHeader::eachGroup(Visit visit) const
{
    const std::vector<int> &shown = grid->columns.shown();
    for (std::size_t first = 0; first < shown.size();) {
        const QString &group = grid->columns[shown[first]].group;
        std::size_t next = first + 1;
        while (next < shown.size() && grid->columns[shown[next]].group == group
               && grid->columns.isFrozen(shown[next]) == grid->columns.isFrozen(shown[first]))
            ++next;
        if (!group.isEmpty())
            visit(shown[first], shown[next - 1]);
        first = next;
    }
}

int GridHeader::groupsHeight() const
{
    bool any = false;
    eachGroup([&](int, int) { any = true; });
    return any ? fontMetrics().lineSpacing() + 6 : 0;
}

QSize GridHeader::sizeHint() const
{
    qsizetype lines = 1;
    for (const int column : grid->columns.shown())
        lines = std::max(lines, grid->columns[column].title.count('\n') + 1);
    return {100, groupsHeight() + fontMetrics().lineSpacing() * int(lines) + 10};
}

QRect GridHeader::titleRect(int column) const
{
    const int top = grid->columns[column].group.isEmpty() ? 0 : groupsHeight();
    return {grid->columns.left(column), top, grid->columns.width(column), height() - 1 - top};
}

QRect GridHeader::filterRect(int column) const
{
    const QRect title = titleRect(column);
    return grid->columns[column].canFilter ? QRect(title.right() - 17, title.center().y() - 7, 16, 16) : QRect();
}

void GridHeader::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), look::colour(look::Colour::Ground));
    const QRect scrolled(grid->columns.frozenWidth(), 0, width(), height());
    for (const bool frozen : {false, true}) {
        painter.setClipRect(frozen ? rect() : scrolled);
        for (const int column : grid->columns.shown())
            if (grid->columns.isFrozen(column) == frozen)
                paintTitle(painter, column);
        eachGroup([&](int first, int last) {
            if (grid->columns.isFrozen(first) == frozen)
                paintGroup(painter, first, last);
        });
    }
    painter.setClipping(false);
    painter.setPen(look::colour(look::Colour::Line));
    painter.drawLine(0, height() - 1, width(), height() - 1);
}

static void paintSortMark(QPainter &painter, const QPoint &centre, Qt::SortOrder order)
{
    const int tip = order == Qt::AscendingOrder ? -2 : 2;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(look::colour(look::Colour::Active));
    painter.drawPolygon(QPolygon({centre + QPoint(-4, -tip), centre + QPoint(4, -tip), centre + QPoint(0, tip)}));
    painter.restore();
}

void GridHeader::paintTitle(QPainter &painter, int column)
{
    const ColumnRules &rules = grid->columns[column];
    const QRect place = titleRect(column);
    painter.setPen(look::colour(look::Colour::Border));
    painter.drawLine(place.right(), place.top() + 5, place.right(), place.bottom() - 5);

    QRect text = place.adjusted(padding, 0, -padding, 0);
    if (rules.checksAll) {
        const QRect box(text.left(), place.center().y() - 7, 16, 16);
        paintCheck(painter, box, grid->rows.checkOfAll(column));
        text.setLeft(box.right() + 5);
    }
    if (rules.canFilter) {
        if (grid->rows.isFiltered(column))
            painter.fillRect(filterRect(column).adjusted(-1, -1, 1, 1), look::colour(look::Colour::WarningLine));
        look::icon("view-filter").paint(&painter, filterRect(column));
        text.setRight(filterRect(column).left() - 2);
    }
    if (grid->rows.sorting.column == column) {
        paintSortMark(painter, {text.right() - 4, place.center().y()}, grid->rows.sorting.order);
        text.setRight(text.right() - 11);
    }
    const Qt::Alignment alignment = rules.cell.alignment ? rules.cell.alignment : Qt::AlignLeft;
    painter.setPen(look::colour(look::Colour::Muted));
    const bool oneLine = !rules.title.contains('\n');
    painter.drawText(text, alignment | Qt::AlignVCenter,
                     oneLine ? fontMetrics().elidedText(rules.title, Qt::ElideRight, text.width()) : rules.title);
}

void GridHeader::paintGroup(QPainter &painter, int first, int last)
{
    const int left = grid->columns.left(first), right = grid->columns.left(last) + grid->columns.width(last) - 1;
    const QRect place(left, 0, right - left, groupsHeight());
    painter.setPen(look::colour(look::Colour::Border));
    painter.drawLine(place.right() + 1, 3, place.right() + 1, place.bottom());
    painter.drawLine(place.left() + padding, place.bottom(), place.right() - padding, place.bottom());
    painter.setPen(look::colour(look::Colour::Text));
    const QString &title = grid->columns[first].group;
    // The title stays in sight while a wide group scrolls by.
    const int begin = grid->columns.isFrozen(first) ? 0 : grid->columns.frozenWidth();
    const QRect text = (place & rect().adjusted(begin, 0, 0, 0)).adjusted(padding, 0, -padding, 0);
    painter.drawText(text, Qt::AlignCenter, fontMetrics().elidedText(title, Qt::ElideRight, text.width()));
}

int GridHeader::edgeAt(const QPoint &point) const
{
    const int column = grid->columns.at(point.x() - 4);
    const bool atEdge = column >= 0 && std::abs(titleRect(column).right() - point.x()) <= 4;
    return atEdge ? column : -1;
}

void GridHeader::mousePressEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    resized = edgeAt(event->pos());
    pressed = resized < 0 ? grid->columns.at(event->pos().x()) : -1;
}

void GridHeader::mouseMoveEvent(QMouseEvent *event)
{
    if (resized >= 0)
        grid->resizeColumn(resized, event->pos().x() - titleRect(resized).left());
    else
        setCursor(edgeAt(event->pos()) >= 0 ? Qt::SplitHCursor : Qt::ArrowCursor);
}

void GridHeader::mouseReleaseEvent(QMouseEvent *event)
{
    const int column = std::exchange(pressed, -1);
    if (std::exchange(resized, -1) >= 0)
        grid->columns.widths.remember();
    if (column < 0 || column != grid->columns.at(event->pos().x()))
        return;
    if (filterRect(column).contains(event->pos()))
        grid->chooseFilter(column);
    else if (grid->columns[column].checksAll && event->pos().x() < titleRect(column).left() + 24)
        grid->checkAll(column);
    else if (grid->canSort && event->pos().y() >= titleRect(column).top()) {
        const bool again = grid->rows.sorting.column == column && grid->rows.sorting.order == Qt::AscendingOrder;
        grid->sortBy(column, again ? Qt::DescendingOrder : Qt::AscendingOrder);
    }
}

void GridHeader::contextMenuEvent(QContextMenuEvent *event)
{
    QMenu menu;
    menu.addAction("Obnovit šířky sloupců", grid, &Grid::forgetWidths)->setEnabled(grid->columns.widths.areChosen());
    menu.exec(event->globalPos());
}

bool GridHeader::event(QEvent *event)
{
    if (event->type() != QEvent::ToolTip)
        return QWidget::event(event);
    const auto *help = static_cast<QHelpEvent *>(event);
    const int column = grid->columns.at(help->x());
    if (column < 0) {
        QToolTip::hideText();
        return true;
    }
    const ColumnRules &rules = grid->columns[column];
    const bool isCut = fontMetrics().horizontalAdvance(rules.title) > titleRect(column).width() - 2 * padding;
    QToolTip::showText(help->globalPos(), tipOf(rules.headerTip.isEmpty() && isCut ? rules.title : rules.headerTip));
    return true;
}
