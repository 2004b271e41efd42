// The market analysis and the rent analysis of a valuation. Those of the open one are g_Analyzy, which belongs to the UI
// thread. What they give stands in the valuation (marketEvaluation, rentEvaluation), where the cards find it.
//
//     if (g_Analyzy.PP.AddCenovyUdaj(sale))
//         postAnalysesChanged();                     // analysiswiring.h: evaluations, cards and windows follow
//
//     AnalyzaItem *item = g_Analyzy.PI.find(id);     // at each use anew
//     item->upr.K2 = 0.95;
//     item->upr.changed = true;                      // written by Save(), or with the valuation
//
// The evaluations have no such mark: they are written whenever they differ from their files.
#pragma once

#include "analysis/comparablelist.h"

class CardLists;
class PosudekData;

// What became of an advert.
struct AddedListing {
    enum Result { Added = 1, UnknownType = -1, MethodOff = -2, BadType = -3, Duplicate = -4 };
    Result result;
    QString message;             // why it was refused
    AnalyzaList *list = nullptr; // that took it
};

class Analyzy {
public:
    Analyzy();
    Analyzy(const Analyzy &) = delete;

    AnalyzaList PI, PP;     // offers and sales of buildings and units
    AnalyzaList PI_P, PP_P; // of land
    AnalyzaList VI, VI_P;   // rents of buildings and units, of land
    QString folder;         // empty until they are loaded

    // Each in the order in which comparables are numbered.
    std::vector<AnalyzaList *> marketLists() { return {&PI, &PP, &PI_P, &PP_P}; }
    std::vector<AnalyzaList *> rentLists() { return {&VI, &VI_P}; }
    std::vector<AnalyzaList *> lists() { return {&PI, &PP, &PI_P, &PP_P, &VI, &VI_P}; }
    // Those of one of the two analyses, to be read: all, or those whose methods are on.
    std::vector<const AnalyzaList *> listsOf(bool rent) const;
    std::vector<const AnalyzaList *> listsInUse(bool rent, const MetodikaCena &methods) const;

    // Numbers each analysis from 1. Returns in how many lists a number has changed.
    int Renumber();
    // Puts an advert into the list that its type and category ask for, and gives it the id that it has there.
    AddedListing AddFromWeb(PorovnavaciDB &listing, bool landWhenUncategorised, const MetodikaCena &methods);

    // ---- evaluating: counts and statistics of each category anew. A row is used while a comparable or card of a method
    // that is on has its category. One that the appraiser has edited stays, and is there when it is used again. The cards
    // aren't recalculated.

    void EvaluatePorovnavaci(PosudekData &valuation, const CardLists &cards);
    void EvaluateVynosova(PosudekData &valuation, const CardLists &cards);

    // ---- files

    // Reads all anew from the valuation's folder and evaluates. The user hears of files that can't be read.
    void Load(PosudekData &valuation, const CardLists &cards);
    // The same in two steps, of which the first suits a job with analyses of its own. It returns those files.
    QStringList readFiles(const QString &root);
    void adopt(Analyzy &read, PosudekData &valuation);
    static QString unreadableText(const QStringList &paths);

    // Writes the comparables and evaluations that have changed. False when that failed, and the user knows.
    bool Save(const PosudekData &valuation);
    // Leaves that to the caller's files.
    void addChanged(const PosudekData &valuation, ChangedFiles &files);
    // Forgets the comparables and their folders; no file is touched.
    void Clear();

private:
    Filed<AnalyzaVyhodnoceni> marketFile, rentFile; // the evaluations as they were read or last saved
};

extern Analyzy g_Analyzy;

// The categories of those lists and of the cards that they give prices to, in order and with their counts. Comparables
// without a category make one of their own on demand.
KategorieList categoriesInUse(const std::vector<AnalyzaList *> &lists, const CardLists &cards, bool withNone = false);
