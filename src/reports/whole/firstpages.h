// The first pages of a report.
#pragma once

#include "reports/whole/parties.h"
#include "reports/whole/results.h"

class UvodWordWriter {
public:
    UvodWordWriter(Report &report, const PosudekData &valuation, const CardLists &cards, const Account &account);

    // The title page of a valuation, and that of an expert opinion.
    void WriteUvodOceneni();
    void WriteUvodZP();
    // "Souhrn": the whole on one page.
    void WriteTitulka();

private:
    TemplateValues titleValues();
    Facts bankFacts() const;
    Facts contactFacts() const;

    Report &report;
    const PosudekData &valuation;
    const PosudekHead &head;
    const CardLists &cards;
    const Account account;
};
