#include "analysis/archive.h"

#include "analysis/analyses.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/unpack.h"
#include "platform/platform.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"

#include <QDir>
#include <QHash>
#include <QRegularExpression>

static QString textOf(const QUuid &id)
{
    return id.toString(QUuid::WithoutBraces);
}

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

int ZipAnalysis(const QString &analysesFolder, AnalysisKind kind, const QString &archive, int *leftOut, QString *error)
{
    constexpr int notBegun = -2, notWritten = -3;
    if (const int code = CreateFolderPath(QFileInfo(archive).path()); code != 0)
        return fail(error, platform::errorText(code), notBegun);

    std::vector<ZipEntry> entries;
    Analyzy analyses;
    int switchedOff = 0;
    for (AnalyzaList *list : kind == AnalysisKind::Market ? analyses.marketLists() : analyses.rentLists()) {
        list->folder = existingPath(analysesFolder + '/' + list->kind.name);
        list->Load();
        QStringList stayBehind = {"UP_*.xml"};
        for (const AnalyzaItem &item : list->items)
            if (!item.isActive())
                stayBehind += '*' + textOf(item.id()) + '*';
        switchedOff += int(stayBehind.size()) - 1;
        std::ranges::move(folderEntries(list->folder, list->kind.name, stayBehind), std::back_inserter(entries));
    }
    if (leftOut)
        *leftOut = switchedOff;
    return packFiles(archive, entries, error) ? 0 : notWritten;
}

namespace {

// The comparables of an archive that are in the analyses already, under ids of their own.
class KnownComparables {
public:
    KnownComparables(const ZipReader &archive, const QString &analysesFolder)
    {
        Analyzy analyses;
        analyses.readFiles(analysesFolder);
        for (qsizetype i = 0; i < archive.names().size(); ++i)
            if (const Name name(archive.names()[i]); name.has("DB_"))
                note<PorovnavaciDB>(analyses, name, archive.read(i));
            else if (name.has("CU_"))
                note<KN_CenovyUdaj>(analyses, name, archive.read(i));
    }

    // The name of the archive's entry in the analyses' folder.
    QString nameOf(const QString &entry) const
    {
        const Name name(entry);
        const QString known = ids.value(name.comparable());
        return known.isEmpty() ? entry : name.withId(known);
    }

private:
    // "PI/DB_<id>.xml", "PI/<id>_01.jpg"
    class Name {
    public:
        explicit Name(const QString &entry)
        {
            static const QRegularExpression form(
                "^(?:\\./)?([^/]+)/(\\w\\w_|)([\\da-f]{8}(?:-[\\da-f]{4}){3}-[\\da-f]{12})(.*)$",
                QRegularExpression::CaseInsensitiveOption);
            parts = form.match(slashed(entry));
        }
        bool has(const char *prefix) const { return parts.captured(2).compare(prefix, Qt::CaseInsensitive) == 0; }
        QString list() const { return parts.captured(1).toUpper(); }
        QUuid id() const { return QUuid::fromString(parts.captured(3)); }
        QString comparable() const { return list() + '/' + textOf(id()); }
        QString withId(const QString &id) const
        {
            return parts.captured(1) + '/' + parts.captured(2) + id + parts.captured(4);
        }

    private:
        QRegularExpressionMatch parts;
    };

    template <class Data> void note(Analyzy &analyses, const Name &name, const std::optional<QByteArray> &content)
    {
        XmlDocument document;
        Data data;
        if (!content || !document.parse(*content) || !document.root().is(Data::element))
            return;
        ReadXml(data, document.root());
        for (AnalyzaList *list : analyses.lists())
            if (const AnalyzaItem *same = list->findSame(data);
                list->kind.name == name.list() && same && !list->find(name.id()))
                ids[name.comparable()] = textOf(same->id());
    }

    QHash<QString, QString> ids;
};

} // namespace

bool unzipAnalysis(const QString &path, const QString &analysesFolder, QString *error)
{
    ZipReader archive;
    std::optional<KnownComparables> known; // not read before the archive has been checked
    const auto newName = [&](const QString &entry) {
        if (!known)
            known.emplace(archive, analysesFolder);
        return known->nameOf(entry);
    };
    return archive.open(path, error) && unpackInto(analysesFolder, archive, error, newName);
}
