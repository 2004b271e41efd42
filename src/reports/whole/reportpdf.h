// The report as a PDF, alone and with its attachments.
#pragma once

#include <QString>

class PosudekData;
class Progress2;

// 0 when the PDF files can be written, and on demand the report exists; otherwise the user is told, and it is -1.
int CheckPdfOutputs(const PosudekData &valuation, bool requireReport);

// Within a job: converts "Posudek.docx" as it lies, which stays unchanged, and appends the attachments. Gives the file
// with attachments if there are any, else the plain one; none when the job was stopped or the user was told of a failure.
QString convertReportToPdf(const PosudekData &valuation, Progress2 &job);
