// The tab that shows the loaded price records: sorted, filtered by what was sold, with the properties of the selected
// one. The map and the inspector follow its selection, and it follows theirs.
#pragma once

#include "pricedata/filter.h"

#include <QScrollArea>

class CU_GridCtrl;
class CU_Item_GridCtrl;
class Form;
class PriceFilterTree;
class QGridLayout;

class View_CenoveUdajeShow : public QScrollArea {
    Q_OBJECT

public:
    explicit View_CenoveUdajeShow(QWidget *parent = nullptr);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void addRecords();
    void addProperties();
    void addExports();
    void addFilter();
    void showFilter(bool shown);

    void Rebuild();
    void OnFilter();
    void sort();
    void showRecords();
    void showSelected();
    void OnRecordSelChanged();
    void OnSelectRecord(quint32 index);
    void showOnMap(bool opensMap) const;

    QGridLayout *parts;
    Form *recordsPart, *propertiesPart, *filterPart;
    CU_GridCtrl *records;
    CU_Item_GridCtrl *properties;
    PriceFilterTree *filterTree;

    bool isWide = false, isFilterShown = false;
    int order = 0; // one of the priceOrders
    PriceFilter::Mode mode = PriceFilter::Any;
    quint32 exportLandKind = 0; // of the filter that was last applied
};
