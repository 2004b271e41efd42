// The districts, municipalities and territories from which the user chooses, with what the cache holds of each.
//
// The tree is the selection's memory: the selected territories are always those of its ticked rows, in their order, and
// one that is no longer listed is no longer selected. Whoever changes districts or years in the selection fills it anew.
#pragma once

#include "pricedata/selection.h"

#include <array>

struct TerritoryRow {
    enum Level { District, Municipality, Territory };
    enum Column { Name, Territories, AllRecords, Period, SelectedRecords, Months, ColumnCount };
    // How much of the chosen years a ticked territory has: green, yellow, red.
    enum Colour { Plain, Complete, Partial, Missing };

    Level level;
    quint32 code;
    std::array<QString, ColumnCount> cells;
    std::vector<TerritoryRow> children;
    Coverage coverage;     // of a territory
    bool isTicked = false; // the same

    // That of a district or municipality follows from its territories.
    Qt::CheckState check() const;
    Colour colour() const;
    // Whether its children are seen at first.
    bool startsExpanded() const { return level == District || check() != Qt::Unchecked; }
};

class TerritoryTree {
public:
    // A selection that has never had years gets the last three.
    explicit TerritoryTree(PriceDataSelection &selection, const QDate &today = QDate::currentDate());

    PriceDataSelection &selection;
    const QDate today;

    // Makes the rows anew from the selection and the names of the cache's files.
    void fill();
    const std::vector<TerritoryRow> &rows() const { return districts; }

    // Ticks or clears the territories of one row, or all.
    void tick(TerritoryRow::Level level, quint32 code, bool on);
    void tickAll(bool on);
    // Lists other rows; the ticked ones stay.
    void setDisplay(PriceDataSelection::Display display);

    // How much of the selected territories is there, and what the rest would cost. Empty when nothing is wanted.
    QString summary() const;

    struct Tip {
        QString title, text;
    };
    // What explains a column, in some rows with their months; row may be null.
    Tip tip(TerritoryRow::Column column, const TerritoryRow *row) const;

private:
    void addMunicipality(TerritoryRow &district, const MunicipalityRow &municipality) const;
    TerritoryRow territoryRow(const KuRow &territory, const CenoveUdajeCacheInfo &cached) const;
    bool isListed(quint32 records, bool isSelected) const;
    void readTicks();

    std::vector<TerritoryRow> districts;
};
