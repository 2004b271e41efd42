// Rows of controls whose labels share a column. What has no room in its row goes on below it, so a form can be used
// at any width.
#pragma once

#include <QLayout>

#include <deque>

class RowsLayout : public QLayout {
public:
    // A control with what belongs to it, or a text that stands for itself.
    struct Cell {
        QLayoutItem *label = nullptr; // in the column of labels when the cell begins a row
        QLayoutItem *control = nullptr;
        QList<QLayoutItem *> after; // small things right after the control
        bool beginsRow = true;      // or stands beside the cell before
        bool fills = false;         // takes the width that is left in its row
        bool labelAbove = false;

        bool isShown() const;
    };

    // Adds a cell with its label, its control, or both. Whoever changes the cell calls invalidate() then.
    Cell &add(QWidget *label, QWidget *control);
    void addAfter(Cell &cell, QWidget *addition);

    void addItem(QLayoutItem *item) override { items.append(item); }
    int count() const override { return int(items.size()); }
    QLayoutItem *itemAt(int index) const override { return items.value(index); }
    QLayoutItem *takeAt(int index) override;
    Qt::Orientations expandingDirections() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect &rect) override;
    void invalidate() override;
    ~RowsLayout() override;

private:
    struct Place;
    struct Line;

    QLayoutItem *newItem(QWidget *widget);
    std::vector<Line> lines(int width) const;
    // With a column of labels that is at least so wide.
    std::vector<Line> lines(int width, int labelColumn) const;

    QList<QLayoutItem *> items;
    std::deque<Cell> cells; // keeps its cells where they are
    mutable int knownWidth = -1, knownHeight = 0;
};
