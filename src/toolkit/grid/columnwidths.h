// How wide the columns of a grid are. They are described for a small typeface and grow with the room there is; those
// that stretch take what is left, and give way where that brings all columns into sight. Widths that the user has
// given them are kept among the program's settings, for all grids with the same columns.
#pragma once

#include <QString>

#include <functional>
#include <utility>
#include <vector>

struct ColumnRules;

// What the texts of a column need, with its heading and the icons before them.
struct ColumnNeed {
    int word = 0;         // so that no word is broken
    int whole = 0;        // so that each text stands in one line; the heading may take two
    bool mayGrow = false; // what comes may be longer, so that the column keeps its described width
    bool isEmpty = false; // no row says anything there, and nobody types there
};

class ColumnWidths {
public:
    // Takes up what the user once chose for such columns, which must outlive this object's use. What he chooses where only
    // some of them stand beside each other is kept by itself, under the number of that strip.
    void set(const std::vector<ColumnRules> &columns, int strip = 0);

    // Finds the widths of the shown columns, which are given from left to right. Where there is room, none is narrower
    // than its longest word, and none is wider than its texts while another one cuts its own. So many of the first ones are
    // frozen if they have to be scrolled.
    void fit(const std::vector<int> &shown, int room, int frozen = 0);
    // Whether they would all be in sight, or even without getting very narrow, if the user had chosen no widths: what he
    // drags never changes the strips. `fit` must follow. Columns that don't stretch may be narrowed as far as their texts
    // stay whole.
    bool canFit(const std::vector<int> &shown, int room);
    bool canFitWell(const std::vector<int> &shown, int room, bool mayNarrowAll = false);
    int total() const;
    // Without them the columns are as wide as described.
    void setNeeds(std::vector<ColumnNeed> newNeeds) { needs = std::move(newNeeds); }
    bool isEmpty(int column) const { return std::size_t(column) < needs.size() && needs[std::size_t(column)].isEmpty; }
    int operator[](int column) const { return widths[std::size_t(column)]; }
    // What the shown columns would like to have at least.
    int wanted() const;

    // The user drags a column's edge. What stands to its left stays as it is.
    void choose(int column, int width);
    void remember() const;
    bool areChosen() const;
    // Returns to the described widths, for good.
    void forget();

private:
    // How columns may give way until they fit.
    struct Way {
        bool keepsWords = true;
        int leastPart = 2;       // of its described width, a half or a third, a stretching column keeps
        bool narrowsAll = false; // also those that don't stretch, as far as their texts stay whole
    };
    static const Way waysToFit[];

    const ColumnRules &rulesOf(int column) const;
    QString setting() const;
    int wordOf(int column) const;
    bool fitBy(const Way &newWay);
    void widenByDescription();
    std::vector<int> stretchingAfter(int column) const;
    int slackOf(const std::vector<int> &columns) const;
    void widen(const std::vector<int> &columns, int more);
    void share(int more, const std::vector<int> &columns, const std::function<int(int column)> &weightOf);
    bool isChosen(int column) const { return heedsChoice && chosen[std::size_t(column)] != 0; }
    int lackOf(int column) const;
    int excessOf(int column) const;
    int excess() const;
    void takeExcess(int pixels);
    void fillCutColumns();

    const std::vector<ColumnRules> *rules = nullptr;
    int strip = 0;
    std::vector<int> shown;
    std::vector<int> widths, chosen; // by column; 0 where the user chose none
    std::vector<ColumnNeed> needs;   // by column
    Way way;
    bool heedsChoice = true; // takes the widths that the user has chosen
    int room = 0;
    int overhang = 0; // how far the user let the columns reach beyond the grid's edge, or end before it
};
