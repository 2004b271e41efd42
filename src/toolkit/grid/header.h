// The headings of a grid: titles in one or more lines below headings of groups, with buttons to sort and filter.
#pragma once

#include <QWidget>

#include <vector>

class Grid;
struct ColumnNeed;

class GridHeader : public QWidget {
    Q_OBJECT

public:
    explicit GridHeader(Grid *grid);
    QSize sizeHint() const override;
    // What the columns need for their titles and those of their groups.
    std::vector<ColumnNeed> needs() const;
    // Above the rows. When these are so many that their page is scrolled, it stays in sight as long as one of them does.
    void setPlace(const QRect &place);

protected:
    bool eventFilter(QObject *gridOrGroup, QEvent *event) override;

private:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    bool event(QEvent *event) override;

    void paintTitle(QPainter &painter, int column);
    void paintGroup(QPainter &painter, int first, int last);
    // Calls the function with the first and last column of each group, from left to right.
    template <class Visit> void eachGroup(Visit visit) const;
    int columnAt(const QPoint &point) const;
    int groupsHeight(bool below) const;
    int heightOf(bool below) const; // of a strip of headings
    int besideText(int column, bool isSorted) const;
    int textWidth(int column) const;
    QRect groupRect(int first, int last) const;
    QRect groupTextRect(int first, int last) const;
    QRect titleRect(int column) const;
    QRect checkRect(int column) const;
    QRect filterRect(int column) const;
    QRect textRect(int column) const;
    QStringList linesOf(int column) const; // of its title, broken between words
    QString tipAt(const QPoint &point) const;
    // The column whose right edge is under the mouse, or -1.
    int edgeAt(const QPoint &point) const;
    void stayInSight();

    Grid *grid;
    QRect place;
    int below = 0; // where the headings of the lower strip begin, if there is one
    int resized = -1, pressed = -1;
};
