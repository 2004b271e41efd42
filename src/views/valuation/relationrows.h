// The rows in which a grid shows the legal relations, notices and acquisition titles of an ownership sheet, with the
// deeds that they rest on.
#pragma once

#include "toolkit/look/look.h"
#include "valuation/open/loadedsheet.h"

class Grid;
struct GridRow;

// What a row stands for. The row's id says it, so that it still holds after the rows were filled again.
struct RelationPlace {
    enum Part { None, B1, C, D, D1, E };
    Part part = None;
    int index = 0; // in that part of the sheet
    int deed = -1; // of the relation; -1 for the relation itself

    quint64 id() const;
    static RelationPlace of(quint64 id);

    // Null for rows of other kinds, and when the sheet has become shorter.
    const KN_JPV *relation(const LV_Item &sheet) const;
    KN_JPV_Listina *deedIn(LV_Item &sheet) const;
};

class RelationRows {
public:
    // Gives the grid its columns; a click on a deed's link, or on that to its price, calls one of the functions.
    using Link = std::function<void(GridRow &row)>;
    static void setColumns(Grid &grid, const Link &openDeed, const Link &showPrice);

    RelationRows(Grid &grid, const LV_Item &sheet);
    // Adds what the sheet's filter lets through.
    void add();

private:
    using Part = RelationPlace::Part;

    void addRelations(Part part, const std::vector<KN_JPV> &relations,
                      const std::function<bool(const KN_JPV &)> &isShown);
    void addCaption(const KN_JPV &relation, const QString &general);
    void addRelation(const RelationPlace &place, const KN_JPV &relation);
    void addDeeds(RelationPlace place, const KN_JPV &relation, const KN_JPV *before);
    void addNotices();
    void addTitles();
    GridRow &addRow(const RelationPlace &place, look::Colour ground);

    Grid &grid;
    const LV_Item &sheet;
    QString proceeding; // whose relations the last rows were
};
