// One ownership sheet of the open valuation, with what the program worked out for it.
#pragma once

#include "cadastre/sheet.h"
#include "foundation/geo/geometry.h"
#include "foundation/propertykey.h"
#include "valuation/open/rightsfilter.h"

#include <variant>

struct PosudekLV;
struct PosudekLVitem;
struct PosudekVlItem;

// A property of a sheet; its index tells the PropertyKind. Never null.
using PropertyPointer = std::variant<KN_Parcela_Ex *, KN_Stavba_Ex *, KN_Jednotka *, KN_PS *, KN_Parcela_PZE *>;

struct LV_Item : KN_LV_Ex {
    // The list tells which of the sheet's owners and properties are valued. It outlives the sheet.
    explicit LV_Item(const PosudekLV &list, KN_LV_Ex content = {});

    geo::Box allBox;       // around all its parcels
    geo::Box subjectBox;   // around the valued ones
    geo::Box relationsBox; // around all, and those that its legal relations name
    JPV_Filter filter;
    QString fileName; // of the extract in the valuation's folder "LV"
    bool hasPdf = false;
    bool hasFloodAnswer = false; // without one, nothing is known of its flood zones

    // The list's entry that covers this sheet, or null.
    const PosudekLVitem *entry() const;
    // The sheet as a whole, seen in one of the ways that PropertyKind offers.
    PropertyKey key(PropertyKind kind = PropertyKind::Sheet) const { return {KU_Kod, LV_Cislo, kind, 0}; }
    PropertyKey key(const PropertyPointer &property) const;

    // How many own it.
    int ownerCount() const;
    // Whether it names somebody who owns only a part.
    bool isShared() const;
    // What the person owns, added up where the sheet lists him more than once.
    PosudekVlItem shareOf(quint64 person) const;
    // Whether the person stands among the owners without owning.
    bool isOnlyManager(quint64 person) const;

    // Whether the person's share has been chosen as a valued one.
    bool isValuedOwner(quint64 person) const;
    // The chosen shares as the sheet names them, in the order of the choice. None stand for the whole, which is also
    // what shares are that add up to 1.
    std::vector<PosudekVlItem> valuedShares() const;
    bool hasRelations() const { return !CastB1.empty() || !CastC.empty() || !CastD.empty(); }

    // The ids of its parcels and of those that its other properties stand on; some may come twice.
    std::vector<quint64> landOfProperties(bool subjectOnly) const;

    // The relations of part C that pledge the valued share of a property, by rank, at most twenty.
    std::vector<quint64> ListPledgesOn(PropertyKind kind, quint64 IdKN) const;

    // Calls visit(kind, property) with all parcels, then buildings, units, building rights and parcels of the
    // simplified register, until it returns true. Whether it did.
    template <class Visit> bool anyProperty(Visit visit)
    {
        return anyOf(PropertyKind::Parcel, Parcely, visit) || anyOf(PropertyKind::Building, Stavby, visit)
               || anyOf(PropertyKind::Unit, Jednotky, visit) || anyOf(PropertyKind::BuildingRight, PravaStavby, visit)
               || anyOf(PropertyKind::OldParcel, ParcelyZE, visit);
    }
    template <class Visit> void forEachProperty(Visit visit)
    {
        anyProperty([&visit](PropertyKind kind, auto &property) {
            visit(kind, property);
            return false;
        });
    }
    template <class Visit> void forEachValued(Visit visit)
    {
        forEachProperty([&visit](PropertyKind kind, auto &property) {
            if (property.inSubject)
                visit(kind, property);
        });
    }

private:
    template <class Items, class Visit> static bool anyOf(PropertyKind kind, Items &items, Visit &visit)
    {
        return std::any_of(items.begin(), items.end(), [&](auto &property) { return visit(kind, property); });
    }

    const PosudekLV *list;
};

// What a property is called: "St. 45  souč. č.p. 12", "120/7 (byt)", "PS k 1201/5".
QString FormatNemText(const PropertyPointer &property);

quint64 idOf(const PropertyPointer &property);
PropertyNotes &notesOf(const PropertyPointer &property);

// Whether a relation, once it is judged, pledges the valued share to somebody.
bool pledgesValuedShare(const KN_JPV &relation);
