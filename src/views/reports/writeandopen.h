// How windows start a Word output.
#pragma once

#include "reports/output.h"

// Writes it in a job that the user can stop, and opens the document if this run has written it. What is typed is taken
// over first. The window stays until it is closed when its log has something to tell.
Progress2::Result writeAndOpen(const WordOutput &output, const QString &jobTitle = "Výpis do Wordu");

// A part of the report for a look beforehand: "<name>.docx" in the open valuation's work folder.
void writeCheckPrint(const QString &name, const std::function<void(Report &)> &write,
                     const QString &jobTitle = "Výpis do Wordu");
