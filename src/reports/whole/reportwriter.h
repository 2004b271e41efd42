// The report of a valuation, as a valuation or as an expert opinion, and the chapters that speak of it as a whole.
#pragma once

#include "reports/output.h"
#include "reports/whole/parties.h"
#include "reports/whole/results.h"

class Analyzy;
struct PropertyChapters;

// "Posudek.docx" in the valuation's folder of exports.
QString reportPath(const PosudekData &valuation);
// What to say while there is none, without a full stop.
QString unwrittenReport(const PosudekHead &head);
// Brings up to date what the report prints but only its windows maintain: sources and lists of risks.
void prepareReport(PosudekData &valuation);
WordOutput reportOutput(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses);

// The check prints of the head and of the conclusion.
void writeHeadCheck(Report &report, const PosudekData &valuation, const CardLists &cards);
void writeConclusionCheck(Report &report, const PosudekData &valuation, const CardLists &cards);

class PosudekWordWriter {
public:
    PosudekWordWriter(Report &report, const PosudekData &valuation, const CardLists &cards,
                      const Account &account = {});

    void writeValuation(const Analyzy &analyses);
    void writeOpinion(const Analyzy &analyses);

    // Title page and summary.
    void writeIntroduction();
    void writeMethodology(int level);
    void WriteRekapitulaceNem(int level);
    void WriteZaver();
    // "Odůvodnění" and "Závěr" of an opinion, and its last page.
    void WriteZaverZP();
    void WriteDolozka();

private:
    void writeFindings(int level);
    void writeValuing(const Analyzy &analyses, int level);
    void writeProperties(int level);
    void writeProperties(const PropertyChapters &layout);
    void writeTask();
    void writeSources();
    void writeDataCollection();
    void writeReasons();
    void writeResult();
    void writeSignature(const QString &place, const QString &name);
    void writeExpertText(const QString &name, const QString &what);
    void writeExpertText(const QString &title, const QString &name, const QString &what);

    Report &report;
    const PosudekData &valuation;
    const PosudekHead &head;
    const CardLists &cards;
    const Account account;
};
