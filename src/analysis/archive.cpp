#include "analysis/archive.h"

#include "analysis/analyses.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/unpack.h"
#include "valuation/open/openvaluation.h"

#include <QDir>

static QString archiveName(AnalysisKind kind, const QString &rest)
{
    return (kind == AnalysisKind::Market ? "A_TRHU_" : "A_NAJMU_") + rest;
}

QString analysisArchivePath(const PosudekBase &valuation, AnalysisKind kind)
{
    return folders().temp + '/' + archiveName(kind, valuationFolderName(valuation) + ".zip");
}

QString analysisArchivePattern(AnalysisKind kind)
{
    return archiveName(kind, "*.ZIP");
}

int ZipAnalysis(const QString &analysesFolder, AnalysisKind kind, const QString &archive)
{
    constexpr int notBegun = -2, notWritten = -3;
    if (CreateFolderPath(QFileInfo(archive).path()) != 0)
        return notBegun;

    std::vector<ZipEntry> entries;
    Analyzy analyses;
    for (const AnalyzaList *list : kind == AnalysisKind::Market ? analyses.marketLists() : analyses.rentLists())
        std::ranges::move(
            folderEntries(existingPath(analysesFolder + '/' + list->kind.name), list->kind.name, {"UP_*.xml"}),
            std::back_inserter(entries));
    return packFiles(archive, entries) ? 0 : notWritten;
}

bool unzipAnalysis(const QString &path, const QString &analysesFolder, QString *error)
{
    ZipReader archive;
    return archive.open(path, error) && unpackInto(analysesFolder, archive, error);
}
