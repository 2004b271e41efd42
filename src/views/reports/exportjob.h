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

// 0 and the file with attachments if there are any, else the plain one; -1 when the user was told why not or stopped it.
int ConvertPosudekToPdf(QString &pdf);

// The check prints of the head and of the conclusion, each after its question.
void printHeadCheck();
void printConclusionCheck();
