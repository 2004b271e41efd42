// The ways that lead to the valued properties, over which land they go, and what that risks.
#pragma once

#include "cadastre/registers/ruianparcel.h"
#include "foundation/codetable.h"

// A parcel that a way goes over.
struct PristupParcela : CUZK_RUIAN_Parcela {
    enum Risk : quint32 { Unknown, NoRisk, IsRisk };

    static constexpr const char *element = "PristupParcela";
    static std::span<const Field> fields();

    Risk is_riziko = Unknown;
    Text<1000> vlastnik;
    Text<200> vecne_bremeno; // the easement that allows the access
    Risk verdict = Unknown;  // the user's own, on the parcel with the easement that it had then
    Text<200> judgedEasement;

    bool locked = false; // its risk follows from the sheets or the owner, the user can't change it
    bool publicOwner = false;
    bool valued = false; // by now it belongs to the valued properties

    // Whether the user has judged it as the sheets describe it now.
    bool isJudged() const { return verdict != Unknown && judgedEasement == vecne_bremeno; }
};

struct Pristup {
    static constexpr const char *element = "Pristup";
    static std::span<const Field> fields();

    static const CodeTable zavadyTable, map1Table, map2Table;
    // Offered, any other text is allowed.
    static const CodeTable povrchTable, zavadaTable;
    static constexpr quint32 noMap = 99, hasDefects = 2;

    Text<50> nazev;
    quint32 KU1 = 0;
    quint32 KU2 = 0;
    std::vector<PristupParcela> Parcely;
    quint32 zpevnena = 1;
    Text<100> povrch = "asfaltový";
    quint32 zavady_kod = 0;
    Text<20> zavady_txt;
    Text<200> zavada;
    Text<800> komentar;
    quint32 is_riziko = 0;
    Text<4000> r_text;
    quint32 is_podminka = 0; // the price holds under a condition only
    Text<4000> p_text;
    bool hadCondition = false; // the condition went with the risk, and returns with it
    quint32 map1 = 1;
    quint32 map2 = 3;
    geo::Box auto_box; // around the valued properties
    quint32 is_user_box = 0;
    geo::Box user_box;

    quint64 id = newId(); // by which windows find it again; no file holds it

    // "(3) cesta (Benice)"; without the number when it is 0.
    QString FormatCaption(quint32 number) const;
    // The way is a risk when one of its parcels is. True when that or the price's condition has changed.
    bool UpdateRiskFlag();
    // What its maps show: the part that the user chose, otherwise the surroundings of the valued properties.
    bool hasOwnBox() const { return is_user_box && !user_box.isEmpty(); } // the user's
    const geo::Box &mapBox() const { return hasOwnBox() ? user_box : auto_box; }

private:
    static quint64 newId();
};

struct Pristupy {
    static constexpr const char *element = "PristupykNem";
    static std::span<const Field> fields();

    std::vector<Pristup> list;

    bool changed = false;

    // Null when the route is gone.
    Pristup *find(quint64 id);
    // Its place in the list, counted from 1; 0 when it is gone.
    quint32 numberOf(quint64 id) const;
};
