// The risks that lower the value of a property, and the conditions under which its price holds.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

// Whether two records name the same ownership sheet. Those of overviews and property sets have no id.
template <class A, class B> bool onSameSheet(const A &a, const B &b)
{
    return a.TEL_ID == b.TEL_ID && (a.TEL_ID != 0 || (a.KATUZE_KOD == b.KATUZE_KOD && a.CISLO_TEL == b.CISLO_TEL));
}

// How the appraiser judges one risk.
struct Riziko {
    enum State : quint32 { NotEvaluated, Risk, Commented };

    static constexpr const char *element = "";
    static std::span<const Field> fields();

    static const CodeTable is_rizikoTable;

    State is_riziko = NotEvaluated;
    Text<4000> r_text;
    quint32 is_podminka = 0; // the price holds under a condition only
    Text<4000> p_text;
    bool hadCondition = false; // the condition went with the risk, and returns with it

    bool applies = false; // found again when the lists were last rebuilt

    // Only a risk has its condition.
    void judge(State state);
    // Whether the appraiser has typed anything about it.
    bool isWritten() const { return !r_text.isEmpty() || !p_text.isEmpty(); }

    // Goes on from no risk to a risk, to a comment and back to none.
    void nextState();
    // The same for a right in favour of the property, which is never a risk.
    void toggleCommented();
    // Only a risk can have a condition. Its text stays when it goes.
    void toggleCondition();
};

// A right on one ownership sheet.
struct Rizika_LVC_ID {
    static constexpr const char *element = "LVC_ID";
    static std::span<const Field> fields();

    quint64 TEL_ID = 0;
    quint32 CISLO_TEL = 0;
    quint32 KATUZE_KOD = 0;
    quint64 HJPV_ID = 0;
    quint32 TYPRAV_KOD = 0;
    Text<100> NAZEV;
};

// The rights that one proceeding created.
struct Rizika_LVC : Riziko {
    static constexpr const char *element = "Riziko_LVC";
    static std::span<const Field> fields();

    Text<25> rizeni;
    std::vector<Rizika_LVC_ID> ID;

    std::vector<Rizika_LVC_ID> seen; // all that it has had while the valuation is open; its state speaks of them

    // The sheets of the rights, one a line: "LV 10, KÚ Benice", or "10 Benice" in the short form.
    QStringList FormatLVs(bool longForm) const;
    // What rights they are, one a line: each type once, then all names of their own.
    QStringList FormatRightTypes() const;
};

// A property on an ownership sheet.
struct Rizika_LVNem_ID {
    static constexpr const char *element = "LVNem_ID";
    static std::span<const Field> fields();

    quint64 TEL_ID = 0;
    quint32 CISLO_TEL = 0;
    quint32 KATUZE_KOD = 0;
    quint32 Type = 0; // 0 parcel, 1 building, 2 unit, 3 building right, 4 parcel of the simplified register
    quint64 IdKN = 0;
};

// The properties under one kind of protection.
struct Rizika_Ochrany : Riziko {
    static constexpr const char *element = "Riziko_Ochrany";
    static std::span<const Field> fields();

    quint32 ZPOCHR_KOD = 0;
    std::vector<Rizika_LVNem_ID> ID;

    // The sheets with the number of their protected properties, one a line: "LV 10, KÚ Benice  2 x".
    QStringList FormatLVs(bool longForm) const;
};

// A building on foreign land, or land under a foreign building.
struct Rizika_KN : Riziko {
    static constexpr const char *element = "Riziko_KN";
    static std::span<const Field> fields();

    quint64 TEL_ID = 0;
    quint32 CISLO_TEL = 0;
    quint32 KATUZE_KOD = 0;
    quint32 Type = 0;
    quint64 IdKN = 0;
    Text<300> nemovitost_text;
    Text<500> problem;
};

// The flood zone that an ownership sheet reaches into.
struct Rizika_Zaplavy : Riziko {
    enum Stage { Q100 = 2, Q20, Q5 };

    static constexpr const char *element = "Riziko_Zaplava";
    static std::span<const Field> fields();

    quint64 TEL_ID = 0;
    quint32 CISLO_TEL = 0;
    quint32 KATUZE_KOD = 0;
    quint32 Stupen = 0; // a Stage, or whatever else the service has told

    quint32 found = 0; // the worst stage while the lists are being rebuilt

    // "Q5 - pětiletá voda" and, behind the separator, "(nejvyšší riziko)"; empty for an unknown stage.
    QString stageText(const QString &separator) const;
};

struct Rizika_Ostatni : Riziko {
    static constexpr const char *element = "Riziko_Ostatni";
    static std::span<const Field> fields();

    quint32 Kod = 0; // 0: added by the user
    Text<100> nazev;
};

struct Rizika {
    // How many items of each list are risks, and how many are commented only.
    struct Counts {
        struct States {
            int risks = 0;
            int commented = 0;
        };
        States LVC, Ochrany, KN, zaplavy, ostatni;
        int conditions = 0;
        int commentedLVB1 = 0;
    };

    static constexpr const char *element = "Rizika";
    static std::span<const Field> fields();

    static const CodeTable ratingTable, pojisteni_zaplavaTable;

    quint32 rating = 0;
    Text<50> rating_text;
    quint32 pojisteni_zaplava = 0;
    Text<50> pojisteni_zaplava_text;
    bool isInsuranceProposed = false; // by the program, as long as nobody has chosen it himself
    std::vector<Rizika_LVC> rizika_LVC;
    std::vector<Rizika_Ochrany> rizika_Ochrany;
    std::vector<Rizika_KN> rizika_KN;
    std::vector<Rizika_Zaplavy> rizika_zaplavy;
    std::vector<Rizika_Ostatni> rizika_ostatni;
    std::vector<Rizika_LVC> rizika_LVB1; // rights in favour of the property

    bool changed = false;

    // Fills an empty list of other risks with those that every valuation should judge.
    void InitOstatni();
    // Recommends an insurance against floods when a zone calls for it and nothing has been chosen yet. That goes with the
    // last such zone, but not while floods are unknown.
    void SetRatingFromZaplavy(bool areFloodsKnown);
    // Whether the appraiser calls an insurance unnecessary beside a zone that calls for it.
    bool deniesNeededInsurance() const;
    Counts CountStates() const;
    // Whether it is a risk that the property isn't duly entered in the cadastre.
    bool HasOstatniRiziko1() const;
};
