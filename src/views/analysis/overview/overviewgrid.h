// The table of the overview: a row for each valued property under the sums of those that the filters let through.
#pragma once

#include "analysis/overview/columns.h"
#include "analysis/overview/overview.h"
#include "toolkit/grid/grid.h"

// Which columns are shown.
struct OverviewColumnFlags {
    using Groups = std::array<bool, std::size_t(ValueGroup::Count)>;

    bool region = false, district = false, municipality = false, territory = true, sheet = false;
    bool description = true; // area, kind and use
    bool risks = true;
    Groups current = {true}, future = {};
};

class NemPrehled_GridCtrl : public Grid {
    Q_OBJECT
public:
    NemPrehled_GridCtrl();

    void ApplyColumnVisibility(const OverviewColumnFlags &flags);
    // Scrolls to columns that the user has asked for. Until then, or until he scrolls, the prices are kept in sight.
    void bringIntoSight(int column);

    // Makes all rows anew from the open valuation; filters, order and selection stay.
    void Refresh();
    // Takes the values of one property from its cards again.
    void RefreshCardValues(quint64 IdKN);
    // Without telling anybody. Nothing is selected when the property has no row.
    void selectProperty(const PropertyKey &property);

    // Both from top to bottom, and good until the next event is handled.
    std::vector<const OverviewRow *> shownProperties() const { return propertiesOf(shownRows()); }
    std::vector<const OverviewRow *> selectedProperties() const { return propertiesOf(selectedRows()); }

protected:
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    std::vector<const OverviewRow *> propertiesOf(const std::vector<int> &places) const;
    void keepPricesInSight();
    void showProperties();
    void UpdateSums();
    void announceSelection();
    void openCard();

    std::vector<OverviewRow> properties;
    bool showsPrices = false;
    bool isScrolledByUser = false; // sideways
};
