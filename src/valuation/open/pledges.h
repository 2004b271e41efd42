// Who holds pledges on the valued properties, in which rank, and what those properties are worth.
#pragma once

#include "valuation/open/loadedsheets.h"

#include <functional>

struct JPV_Veritel_Nemovitosti;

// A pledge with its creditors. Each sheet has another one without a relation, for its properties that aren't pledged.
struct JPV_Veritel {
    quint32 territory = 0;
    quint64 Tel_ID = 0; // of the sheet, with its number
    quint32 LV_Cislo = 0;
    quint64 HJPV_ID = 0; // 0: not pledged
    quint32 TYP_PRAVNIHO_VZTAHU = 0;
    QDateTime PORADI_K;
    Text<256> priority;
    QString proceeding;    // "V-435/2010-306"
    int propertyCount = 0; // that the pledge burdens, valued or not
    std::vector<KN_OsobaBase> creditors;

    // Whether the property stands on the same sheet. A pledge of two sheets has an entry for each.
    bool isOnSheetOf(const JPV_Veritel_Nemovitosti &property) const;

    struct Sum {
        int count = 0;
        double value = 0;      // of the part that is pledged
        int withoutValue = 0;  // of them, so that the value isn't that of all
        bool hasValue = false; // of any
        void add(const JPV_Veritel_Nemovitosti &property, double part);
    };
    Sum first; // the valued properties on which it ranks first
    Sum later;
};

// A valued property.
struct JPV_Veritel_Nemovitosti {
    quint32 territory = 0;
    quint64 Tel_ID = 0;
    quint32 LV_Cislo = 0;
    quint64 IdKN = 0;
    Text<80> text;
    struct Pledge {
        quint64 HJPV_ID = 0;
        int rank = 1;    // one more than what burdens any of its owners before it
        double part = 1; // of the valued share, that belongs to its owners
    };
    std::vector<Pledge> pledges; // by rank, at most twenty; only those that burden the valued share
    bool excluded = false;       // has no price of its own
    bool lacksValue = false;     // it has one, which nobody has found yet
    double value = 0;

    // Null when the pledge doesn't burden it.
    const Pledge *find(quint64 HJPV_ID) const;
    // Whether the pledge is the first one on its owners' part; for 0 whether there is none at all.
    bool ranksFirst(quint64 HJPV_ID) const;
};

// What a property's data card says.
struct CardValue {
    bool excluded = false;
    double value = 0;    // of the valued share, rounded
    bool isFound = true; // also a value of 0
};
using CardValues = std::function<std::optional<CardValue>(quint32 territory, quint64 IdKN)>;

// The valued properties of a sheet, and its pledges that concern them. Sheets of an ownership overview have none.
std::vector<JPV_Veritel_Nemovitosti> ListSubjectItems(LV_Item &sheet);
std::vector<JPV_Veritel> ListLVPledges(const LV_Item &sheet);

class ZastavyModel {
public:
    std::vector<JPV_Veritel> creditors;
    std::vector<JPV_Veritel_Nemovitosti> properties;
    std::vector<int> shown; // places in properties

    // Takes everything from the sheets and adds it up.
    void load(const LoadedSheets &sheets, const CardValues &cards);
    // Drops the entries for unpledged properties, all of them or those without any.
    void RemoveEmptyCreditors(bool allUnsecured);

    enum Filter { AllProperties, FirstRank, AnyRank };
    // Shows the properties that a creditor's pledge burdens, first those on which it ranks first. For the entry of a
    // sheet's unpledged properties it shows those, without a creditor the unpledged ones of all sheets.
    void FilterProperties(const JPV_Veritel *creditor, Filter filter);

    struct Ranks {
        std::vector<quint64> first, later; // properties by their cadastre ids
    };
    Ranks SplitPropertiesByRank(const JPV_Veritel &creditor) const;
    // The entry of one of the property's pledges, or for 0 that of its sheet's unpledged ones; null once it was removed.
    const JPV_Veritel *find(const JPV_Veritel_Nemovitosti &property, quint64 HJPV_ID) const;

private:
    void LinkDataCards(const CardValues &cards);
    void SumByCreditor();
};
