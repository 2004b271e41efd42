// The comparables of an analysis in a zip archive, in which they travel to another valuation. Their adjustments and the
// evaluation belong to the valued property, and stay behind, with what is switched off there. Both functions touch files
// only, and suit a job.
#pragma once

#include <QString>

struct PosudekBase;

enum class AnalysisKind { Market, Rent };

// The archive's place in the temporary folder: ".../A_TRHU_7_2026-1-0_Dum.zip".
QString analysisArchivePath(const PosudekBase &valuation, AnalysisKind kind);
// What the names of such files match: "A_TRHU_*.ZIP".
QString analysisArchivePattern(AnalysisKind kind);

// Packs the lists as they lie in the analyses' folder: 0, -2 when the archive can't be begun, -3 when it can't be written.
// Tells how many comparables were left out, because they are switched off, and why it failed.
int ZipAnalysis(const QString &analysesFolder, AnalysisKind kind, const QString &archive, int *leftOut = nullptr,
                QString *error = nullptr);

// Puts the archive's files into the folder, in place of those of the same names. A sale or advert that a list there has
// already takes the new data, and keeps its id and adjustments. An archive that is damaged or would reach out of the
// folder changes nothing. On failure error tells people why.
bool unzipAnalysis(const QString &archive, const QString &analysesFolder, QString *error);
