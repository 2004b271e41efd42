#include "analysis/archive.h"

#include "analysis/analyses.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/parallel.h"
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

// By their paths from the folder.
static QStringList filesBelow(const QString &folder)
{
    QStringList files;
    WalkFolder(folder, Walk::FilesDeep, "*.*", [&files](const QString &name, const QString &subfolder) {
        files += subfolder.isEmpty() ? name : slashed(subfolder) + '/' + name;
    });
    return files;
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

static bool staysInFolder(const QString &name)
{
    const auto isPlain = [](const QString &part) { return part == "." || storedFileName(part) == part; };
    return !name.startsWith('/') && !name.contains(':')
           && std::ranges::all_of(name.split('/', Qt::SkipEmptyParts), isPlain);
}

using Files = std::vector<std::pair<QString, QByteArray>>;

static bool readArchive(const QString &path, Files &files, QString *error)
{
    // Thousands of comparables with their photographs.
    constexpr qsizetype mostBytes = 512 << 20, mostEntries = 50'000, longestName = 200;
    constexpr char tooLarge[] = "Archiv je příliš velký.";
    ZipReader archive;
    if (!archive.load(path, error))
        return false;
    if (archive.names().size() > mostEntries)
        return fail(error, tooLarge);
    qsizetype size = 0;
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString name = slashed(archive.names()[i]);
        if (name.size() > longestName)
            return fail(error, "Archiv obsahuje položku s příliš dlouhým názvem.");
        if (name.isEmpty() || !staysInFolder(name) || archive.isLink(i))
            return fail(error, "Archiv obsahuje položku, která vede mimo adresář analýzy:\r\n" + name);
        if (name.endsWith('/'))
            continue;
        const auto bytes = archive.read(i);
        if (!bytes)
            return fail(error, "Položku archivu nelze rozbalit:\r\n" + name);
        if ((size += bytes->size()) > mostBytes)
            return fail(error, tooLarge);
        files.emplace_back(QDir::cleanPath(name), *bytes);
    }
    return true;
}

bool unzipAnalysis(const QString &archive, const QString &analysesFolder, QString *error)
{
    Files files;
    if (!readArchive(archive, files, error))
        return false;
    // Letter case plays no part. The files are listed once, since there may be thousands.
    QHash<QString, QString> present;
    for (const QString &name : filesBelow(analysesFolder))
        present[name.toLower()] = name;

    std::vector<QString> failures(files.size());
    const auto write = [&](std::size_t index) {
        const auto &[name, bytes] = files[index];
        const QFileInfo file(analysesFolder + '/' + present.value(name.toLower(), name));
        const QString folder = existingPath(file.path()), path = folder + '/' + file.fileName();
        CreateFolderPath(folder);
        if (QString why; !writeFileSafely(path, bytes, &why))
            failures[index] = QString("Nelze zapsat soubor %1\r\n%2").arg(QDir::toNativeSeparators(path), why);
    };
    constexpr int mostWriters = 8; // each waits for the disk
    inParallel(files.size(), write, mostWriters);
    std::erase(failures, QString());
    return failures.empty() || fail(error, failures.front());
}
