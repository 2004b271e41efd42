// The texts of an opinion that the expert writes in his word processor. Each valuation has its own in its folder of
// exports; they begin as copies of those in the user's folder or, but for the clause, of the program's.
#pragma once

#include <QStringList>

class PosudekData;

// In the order in which an opinion has them.
constexpr char expertTask[] = "_ZP_Ukol.docx", expertClientFacts[] = "_ZP_Sdeleni.docx",
               expertChoiceOfSources[] = "_ZP_Vyber.docx", expertTrustInSources[] = "_ZP_Zdroje.docx",
               expertDataProcessing[] = "_ZP_Data.docx", expertCheck[] = "_ZP_Kontrola.docx",
               expertAnswer[] = "_ZP_Zaver.docx", expertClause[] = "_ZP_Dolozka.docx";

struct ExpertText {
    QString path;
    bool isMissing = true; // or without any text; one that can't be read is not
    QStringList prompts;   // "[Odborná otázka]" of the text that it began as, as far as they are still there
    QString written;       // the rest
};
ExpertText readExpertText(const PosudekData &valuation, const QString &name);

// What the client said was once told with the task, and the check of the procedure with the answer. Whoever has written
// it there isn't asked for it again.
bool isToldElsewhere(const PosudekData &valuation, const QString &name);

// Gives the valuation those that it lacks; a file in which anything was written is never replaced.
void provideExpertTexts(const PosudekData &valuation);
// Takes the former expert's clause out of a valuation's folder where this account has one of its own, which
// provideExpertTexts then puts in its place.
void leaveCopiedClause(const QString &valuationFolder);
// The same for one that is to be edited, which at worst begins empty. No path after the user was told why not.
QString provideForEditing(const PosudekData &valuation, const QString &name);
