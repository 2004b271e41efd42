// The legal relations, notices and acquisition titles of one ownership sheet, by the proceedings that brought them
// about. The ribbon category "Právní vztahy" chooses what of them is shown.
#pragma once

#include "foundation/propertykey.h"
#include "toolkit/frame/documentview.h"
#include "views/valuation/relationcommands.h"

#include <QWidget>

class Grid;

class View_LV_JPV2 : public QWidget, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "LV_JPV";
    // Which document shows that sheet, or the sheet of that property.
    static QString documentKey(const PropertyKey &sheet);
    // The view for such a key; null when the sheet has neither relations nor titles.
    static View_LV_JPV2 *create(const QString &documentKey);

    // The sheet is looked up each time, since sheets are loaded anew.
    explicit View_LV_JPV2(const PropertyKey &sheet, QWidget *parent = nullptr);

    // Null once it is removed.
    LV_Item *sheet() const;
    void refresh() override;
    // Selects the relation's row as a click does.
    void SelectRelationRow(quint64 HJPV_ID);

signals:
    // The user has put a deed on the order list and wants to go on to the order.
    void deedOrderWanted();

private:
    void filterChanged();
    void showOnMap() const;
    void rowSelected();
    void clearRow();
    KN_JPV_Listina *deedOf(quint64 row) const;
    void OnPriceRecordLink(quint64 row) const;
    void openDeed(quint64 row);

    const PropertyKey key;
    Grid *grid;
    RelationCommands filter;
};
