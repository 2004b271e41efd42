// What a building or a unit is built of, and how far an unfinished one is.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct CUZK_RUIAN_Stavba;

struct DKarta_Provedeni_Konstrukce {
    // Where its description comes from.
    enum Type : quint32 {
        NoType = 0,
        Listed = 1,    // from the descriptions of its StandardElement
        UserNamed = 2, // typed, like its name
        Walls = 100,   // from the register's kinds of construction
        Heating = 101,
    };
    // The ids with which the three groups begin.
    enum Group : quint32 { Basic = 1, Interior = 21, Optional = 1000 };

    static constexpr const char *element = "PKonstrukce";
    static std::span<const Field> fields();

    quint32 ID = 0;
    Type DataType = NoType;
    Text<60> Nazev;
    Text<200> Popis;
    quint32 PopisKod = 0;
    quint32 Naklady = 0;    // to complete it
    double RozPodil = 0;    // per cent of the building's cost
    double Dokonceno = 100; // per cent
    Text<100> RozKomentar;
};

struct DKarta_Provedeni {
    enum Progress : quint32 { Finished, EnteredTotals, ByElements };

    static constexpr const char *element = "Provedeni";
    static std::span<const Field> fields();

    Progress rozestavenost = Finished;
    quint32 Naklady = 0;    // to complete it
    double Dokonceno = 100; // per cent
    std::vector<DKarta_Provedeni_Konstrukce> Konstrukce;

    // A finished building without elements. The two totals stay, but count no longer.
    void Reset();
    bool isUnfinished() const { return rozestavenost == EnteredTotals || rozestavenost == ByElements; }
    // Fills an empty list with the standard elements and three for the user.
    void InitKonstrukce(const CUZK_RUIAN_Stavba &building);
    // Tells what the walls are built of, unless that is described already.
    void describeWalls(const CUZK_RUIAN_Stavba &building);
    // Sums the totals from the elements, where that is chosen. True when one changed.
    bool Recalculate();
};

struct StandardElement {
    quint32 ID;
    const char *name;
    DKarta_Provedeni_Konstrukce::Type type;
    double share; // per cent of a building's cost
    CodeTable descriptions;
};
// In the order in which they are shown.
std::span<const StandardElement> standardElements();
// The descriptions offered for an element; none unless it is of the type Listed.
CodeTable elementDescriptions(quint32 ID);
