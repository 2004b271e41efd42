#include "analysis/archive.h"

#include "analysis/analyses.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/zip.h"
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
    for (const AnalyzaList *list : kind == AnalysisKind::Market ? analyses.marketLists() : analyses.rentLists()) {
        const QString listName = QString(list->kind.name) + '/';
        const QDir folder = existingPath(analysesFolder + '/' + list->kind.name);
        entries.push_back({listName});
        WalkFolder(folder.path(), Walk::FilesDeep, "*.*", [&](const QString &name, const QString &subfolder) {
            const QString below = subfolder.isEmpty() ? name : slashed(subfolder) + '/' + name;
            if (!matchesPattern(name, "UP_*.xml"))
                entries.push_back({listName + below, folder.filePath(below)});
        });
    }
    return packFiles(archive, entries) ? 0 : notWritten;
}

static bool staysInFolder(const QString &name)
{
    const auto isPlain = [](const QString &part) { return part == "." || storedFileName(part) == part; };
    return !name.startsWith('/') && !name.contains(':')
           && std::ranges::all_of(name.split('/', Qt::SkipEmptyParts), isPlain);
}

using Files = std::vector<std::pair<QString, QByteArray>>;

static bool readArchive(const QString &path, Files &files, QString *error)
{
    constexpr qsizetype mostBytes = 512 << 20; // thousands of comparables with their photographs
    ZipReader archive;
    if (!archive.load(path, error))
        return false;
    qsizetype size = 0;
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString name = slashed(archive.names()[i]);
        if (name.isEmpty() || !staysInFolder(name) || archive.isLink(i))
            return fail(error, "Archiv obsahuje položku, která vede mimo adresář analýzy:\r\n" + name);
        if (name.endsWith('/'))
            continue;
        const auto bytes = archive.read(i);
        if (!bytes)
            return fail(error, "Položku archivu nelze rozbalit:\r\n" + name);
        if ((size += bytes->size()) > mostBytes)
            return fail(error, "Archiv je příliš velký.");
        files.emplace_back(name, *bytes);
    }
    return true;
}

bool unzipAnalysis(const QString &archive, const QString &analysesFolder, QString *error)
{
    Files files;
    if (!readArchive(archive, files, error))
        return false;
    for (const auto &[name, bytes] : files) {
        const QString path = existingPath(analysesFolder + '/' + name);
        CreateFolderPath(QFileInfo(path).path());
        if (QString why; !writeFileSafely(path, bytes, &why))
            return fail(error, QString("Nelze zapsat soubor %1\r\n%2").arg(QDir::toNativeSeparators(path), why));
    }
    return true;
}
