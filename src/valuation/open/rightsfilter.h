// Which legal relations of one ownership sheet are shown, and the properties that they name. Each sheet keeps its
// filter while the valuation is open, so that its view finds the choices made earlier.
#pragma once

#include "cadastre/sheet.h"

struct LV_Item;

// A property named by a relation: a parcel or a building, the other id is 0.
struct Nem_Item {
    quint32 territory = 0;
    quint64 parcel = 0;
    quint64 building = 0;
    bool operator==(const Nem_Item &) const = default;
};

struct JPV_Filter {
    // Other values of the owner choice are indices into the sheet's owners.
    static constexpr int ValuedOwners = 999, AllOwners = 1000;

    bool showB1 = true, showC = true, showD = true, showD1 = true, showE = true;
    int categoryC = 0; // 0 all, otherwise a category of that part
    int categoryD = 0;
    int owner = ValuedOwners;
    bool subjectOnly = true;
    int person = 0; // 0 all, otherwise counted from 1
    bool onMap = true;

    std::vector<KN_OsobaBase> people; // whom the person choice offers
    std::vector<Nem_Item> entitled;   // what the shown relations are in favour of
    std::vector<Nem_Item> obliged;    // what they burden

    // Finds out anew which relations concern the valuation, and collects the properties of those that are shown.
    void Apply(LV_Item &sheet);
    void CollectPersons(const LV_Item &sheet);
    void CollectProperties(const KN_JPV &relation, quint32 territory);
    void clearProperties();

    // Whether a relation of that part, a notice aside, passes all choices.
    bool showsB1(const KN_JPV &relation) const;
    bool showsC(const KN_JPV &relation, const LV_Item &sheet) const;
    bool showsD(const KN_JPV &relation, const LV_Item &sheet) const;

    // The single choices. A relation is judged by its superior one where that stands in the same part.
    bool MatchesOwner(const std::vector<KN_JPV> &part, const KN_JPV &relation, const LV_Item &sheet) const;
    bool MatchesOwnerE(const KN_Nabyvaci &title, const LV_Item &sheet) const;
    bool MatchesPerson(const std::vector<KN_JPV> &part, const KN_JPV &relation) const;
    // Whether the valuation's subject only is wanted and the relation doesn't concern it.
    bool isOutsideSubject(const KN_JPV &relation) const { return subjectOnly && !relation.concernsSubject; }

private:
    bool passes(const std::vector<KN_JPV> &part, int category, const KN_JPV &relation, const LV_Item &sheet) const;
    bool namesChosenOwner(const std::vector<KN_OsobaBase> &concerned, const LV_Item &sheet) const;
    bool namesChosenPerson(const std::vector<KN_OsobaBase> &concerned) const;
};

// The relation of the same part that is superior to this one, or the relation itself.
const KN_JPV &superiorOf(const std::vector<KN_JPV> &part, const KN_JPV &relation);

// Whether people concern the owners whose shares are valued.
bool MatchesValuedOwners(const std::vector<KN_OsobaBase> &people, const LV_Item &sheet);

// Whether what one side of a relation names belongs to the valuation's subject. A side that names nothing concerns it.
bool concernsSubject(const KN_JPV_Strana &side, const KN_LV_Ex &sheet, bool withBuildingRights);
// The same for a pending proceeding.
bool concernsSubject(const KN_Upozorneni_Rizeni &proceeding, const KN_LV_Ex &sheet);

// Works out for all relations, notices and titles of the sheet whether they concern the valued owners and the subject.
void UpdateJPVRelevance(LV_Item &sheet);

// What kinds of relations the parts C and D hold, in the order of their categories from 1 on.
constexpr const char *categoryNamesC[] = {"zástavní práva", "věcná břemena", "předkupní práva a výhrady",
                                          "nájem, pacht", "ostatní"};
constexpr const char *categoryNamesD[] = {"exekuce, dražby, žaloby", "ostatní"};

// Gives every relation of the parts C and D its category.
void assignCategories(KN_LV_Ex &sheet);
