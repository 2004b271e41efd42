// The tables of the valued land. Each keeps a copy of what it shows, so sheets may be loaded anew meanwhile.
#pragma once

#include "analysis/land/landprices.h"
#include "toolkit/grid/grid.h"

// What the sums say while they are empty.
QString emptySumText(const Pozemky_Sum &summary, const QString &withoutLand = "Žádný oceňovaný pozemek.");

// The parcels, with a line for each soil quality.
class Pozemky_GridCtrl : public Grid {
public:
    Pozemky_GridCtrl();

    void Fill(const LandFilter &filter);
    // Those of the farmland's table.
    void showPrices(bool shown);

private:
    std::vector<ValuedParcel> parcels;
};

// The areas by kind of land. A cost price that is typed goes into the valuation's table, and into no card.
class Pozemky_Sum_Druh_GridCtrl : public Grid {
public:
    Pozemky_Sum_Druh_GridCtrl();

    void Fill(const Pozemky_Sum &summary);
    void showCostPrices(bool shown);

private:
    struct Kind : Pozemky_Sum::Part {
        double cena_m2;
    };
    std::vector<Kind> kinds;
};

// The areas by protection class.
class Pozemky_Sum_ZPF_GridCtrl : public Grid {
public:
    Pozemky_Sum_ZPF_GridCtrl();

    void Fill(const Pozemky_Sum &summary);

private:
    std::vector<Pozemky_Sum::Part> classes;
};

// The areas by soil quality, at their official prices.
class Pozemky_Sum_BPEJ_GridCtrl : public Grid {
public:
    Pozemky_Sum_BPEJ_GridCtrl();

    void Fill(const Pozemky_Sum &summary);

private:
    std::vector<Pozemky_Sum::Part> soils;
};

// The farmland's table, without the columns that its grouping leaves empty. A coefficient that is typed goes into it, and
// the cards are recalculated.
class Pozemky_Ceny_GridCtrl : public Grid {
public:
    Pozemky_Ceny_GridCtrl();

    void Fill(const LandFilter &filter);

private:
    void OnItemExChanged(int row);

    std::vector<FarmlandPrice> prices;
};
