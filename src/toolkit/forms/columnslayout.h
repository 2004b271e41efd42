// Parts of a form: columns that stand side by side where there is room for them, or bands one below the other. Height
// that is left over goes to those parts that can grow, and otherwise stays empty below.
#pragma once

#include <QHash>
#include <QLayout>

class ColumnsLayout : public QLayout {
public:
    enum Arrangement { Columns, Bands };
    ColumnsLayout(Arrangement arrangement, QWidget *parent)
        : QLayout(parent)
        , arrangement(arrangement)
    {
    }
    ~ColumnsLayout() override { qDeleteAll(items); }

    // From which width on the column may stand beside others. In less room they go below each other, and it gets as
    // narrow as what it holds.
    void setWidthBesideOthers(const QWidget *column, int width) { besideOthers[column] = width; }

    void addItem(QLayoutItem *item) override;
    int count() const override { return int(items.size()); }
    QLayoutItem *itemAt(int index) const override { return items.value(index); }
    QLayoutItem *takeAt(int index) override
    {
        return index >= 0 && index < items.size() ? items.takeAt(index) : nullptr;
    }
    Qt::Orientations expandingDirections() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect &rect) override;

private:
    QList<QLayoutItem *> shown() const;
    int leastWidth(QLayoutItem *column) const;
    QList<int> widths(const QList<QLayoutItem *> &columns, int width) const;

    Arrangement arrangement;
    QList<QLayoutItem *> items;
    QHash<const QWidget *, int> besideOthers;
};
