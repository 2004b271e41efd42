// The valuations on disk: groups, in them years, in them a folder for each valuation.
#pragma once

#include "valuation/head.h"

#include <optional>

struct SkupinySeznam {
    QString name; // of its folder
    QString description;
    bool deleted = false;   // deleted valuations: they can't be opened or changed
    bool KLVB = false;      // offers the monitoring output
    bool separator = false; // a new section begins here
};

enum class ValuationOrder {
    None = 0,
    Oldest = 1,
    Newest = 2,
    Numbers = 10,
    NumbersDown = 11,
    SecondNumber = 20,
    SecondNumberDown = 21,
    Name = 30,
    Subject = 40,
};

// What the list of valuations shows. The dialog for a new valuation takes over its group.
struct PosudkyList {
    quint32 year = 0;
    QString group = "OCENENI";
    std::vector<PosudekHead> heads;
    std::vector<SkupinySeznam> groups;

    // Reads the groups anew.
    void LoadSkupinySeznam();
    // The current group's place among them, 0 when it isn't there.
    int FindSkupina() const;
    // Reads the valuations of the current group and year. Those whose heads can't be read are marked as damaged.
    void LoadPosudkyList(quint32 subject = 0);
    // Leaves only those of that PredmetKod, unless it is 0. A damaged one may be of any.
    void filter(quint32 subject);
    void sort(ValuationOrder order);
};
extern PosudkyList g_PosudkyList;

// The folder of a valuation that lies in that group.
QString valuationFolder(const PosudekBase &identity, const QString &group);

// The name that somebody has given the valuation's folder by hand, so that it can't be opened; empty when it has its own.
QString foreignFolderName(const PosudekBase &identity, const QString &group);

// The valuations of the group and the identity's year that have its numbers.
std::vector<PosudekHead> CheckPosudekNumberFree(const QString &group, const PosudekBase &identity);

struct ValuationNumbers {
    quint32 cislo1 = 0, cislo2 = 0;
};
// The largest numbers in use, each for itself.
ValuationNumbers GetNextPosudekNumber(const QString &group, quint32 year);

// Whether somebody has the valuation open, and who.
bool IsPosudekLocked(const PosudekBase &identity, const QString &group, QString *holder = nullptr);

// Where a valuation lies by now that somebody may have renamed, moved or deleted: its identity and group. The deleted ones
// are looked at last.
std::optional<std::pair<PosudekBase, QString>> findValuation(quint64 id);

// ---- whole valuations. Each tells the user when it fails, and is then without effect.

// Gives a valuation another name, numbers, year or group.
bool moveValuation(const PosudekBase &from, const QString &fromGroup, const PosudekBase &to, const QString &toGroup);
// The copy gets an id of its own. One that begins another valuation leaves behind what belongs to the former alone, such
// as its registration number and inspection. What links lead to outside goes along if the user agrees; whoever wants to
// know what has been left out isn't asked, and gets it without.
enum class CopyFor { SameValuation, AnotherValuation };
bool copyValuation(const PosudekBase &from, const QString &fromGroup, PosudekBase &to, const QString &toGroup,
                   CopyFor purpose = CopyFor::SameValuation, QString *leftOut = nullptr);
// Moves it to the deleted valuations.
bool deleteValuation(const PosudekBase &identity, const QString &group);

// Creates a group with its description. False when that failed; error says why.
bool createGroup(const QString &name, const QString &description, QString &error);

// How messages name a valuation of the list: "12/3/2026 Byt 2+kk".
QString listedName(const PosudekBase &identity);
