// Writing the open valuation's report and converting it, with all their questions and windows.
#pragma once

#include "foundation/job.h"

class QWidget;

class WordExportJob {
public:
    explicit WordExportJob(QWidget *parent = nullptr)
        : parent(parent)
    {
    }

    // 0 when the report can be written and, for an opinion, its clause is there; otherwise the user is told.
    int CheckOutputs();
    // Recalculates everything and writes the report. DoneWithErrors: it was written but lacks something.
    Progress2::Result Run(bool askForOptions, bool openAfterwards);

private:
    QWidget *parent;
};

// What becomes of a report that would print differently today, or isn't written yet.
enum class OldReport {
    UserDecides, // he writes it anew, sends it as it lies, or leaves it
    IsOpened,    // the same for who wants to see it
    WriteAnew,   // for who compares it with the valuation's data; all of it must then be there
};
// The report as it leaves the house, brought up to date with all questions: 0 and the file with attachments if there are
// any, else the plain one; 1 when the user has answered that nothing is to be done; -1 when he was told why not or stopped
// it. A report or PDF that is up to date stays as it lies, with whatever another program did to it. The valuation is
// recalculated and saved in any case.
int ConvertPosudekToPdf(QString &pdf, OldReport old = OldReport::UserDecides);

// The check prints of the head and of the conclusion, each after its question.
void printHeadCheck();
void printConclusionCheck();
