// The comparables of one category, a row each. Nothing is edited here.
#pragma once

#include "toolkit/grid/grid.h"

#include <QUuid>

class AnalyzaList;
struct AnalyzaItem;

class PorovnavaciNem_GridCtrl : public Grid {
    Q_OBJECT
public:
    explicit PorovnavaciNem_GridCtrl(const AnalyzaList &list);

    // Shows the comparables of the category, and selects that one if it is among them.
    void fill(std::optional<quint32> category, const QUuid &selected);
    // Shows the present values of one of them.
    void showChanged(const AnalyzaItem &item);
    // Null while none is selected.
    QUuid selectedId() const;

signals:
    void rowMenuRequested(QUuid id, const QPoint &place);

private:
    void FillRow(GridRow &row, const AnalyzaItem &item) const;
    int rowWith(const QUuid &id) const;

    const AnalyzaList &list;
};
