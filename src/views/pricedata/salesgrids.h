// The three lists of the browsing tab: the shown price records, the properties of one of them, and the uses to filter by.
#pragma once

#include "pricedata/filter.h"
#include "toolkit/grid/grid.h"

// Shows g_CenoveUdajeShown, and is refreshed whenever that has changed.
class CU_GridCtrl : public Grid {
public:
    explicit CU_GridCtrl(QWidget *parent = nullptr);

    // Indices of loaded records. One that isn't shown can't be selected.
    std::optional<quint32> selectedRecord() const;
    bool selectRecord(quint32 index);

protected:
    void resizeEvent(QResizeEvent *event) override;
};

class CU_Item_GridCtrl : public Grid {
public:
    explicit CU_Item_GridCtrl(QWidget *parent = nullptr);

    // Null empties it.
    void Fill(const KN_CenovyUdaj *record);

private:
    void chooseColumns();
};

class PriceFilterTree : public Grid {
public:
    explicit PriceFilterTree(QWidget *parent = nullptr);

    // With everything ticked.
    void Fill(const PropertyCounts &counts);
    PriceFilter filter(PriceFilter::Mode mode) const;
};
