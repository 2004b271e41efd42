#include "pricedata/cache.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/platform.h"

#include <QFile>
#include <QRegularExpression>

#include <algorithm>
#include <set>

// ---- names

static const QString monthsPattern = R"(\[(\d+)\]_(\d+)-(\d+)-(\d+))";

static PriceMonths monthsOf(const QRegularExpressionMatch &name)
{
    const auto number = [&](int i) { return name.capturedView(i).toUInt(); };
    return {number(1), number(2), number(3), number(4)};
}

std::optional<PriceMonths> monthsOfArchive(const QString &fileName)
{
    static const QRegularExpression form("^CENY-" + monthsPattern, QRegularExpression::CaseInsensitiveOption);
    const PriceMonths months = monthsOf(form.match(fileName));
    if (!months.KU || !months.year || !months.firstMonth || !months.lastMonth)
        return {};
    return months;
}

// Folders are empty texts while the KN folder is unknown.
static QString folderOf(const DistrictRow &district)
{
    return folders().kn.isEmpty() ? QString() : folders().kn + "/CENY_ZP/" + district.nuts + '_' + district.nazev;
}

static QString folderOf(const MunicipalityRow &municipality)
{
    const DistrictRow *district = OKRES_Table.find(municipality.okres);
    const QString above = district ? folderOf(*district) : QString();
    return above.isEmpty() ? above : above + '/' + QString::number(municipality.kod) + '_' + municipality.nazev;
}

QString cacheFilePath(const PriceMonths &months, std::size_t records)
{
    const auto place = placeOfTerritory(months.KU);
    const QString folder = place ? folderOf(*place->municipality) : QString();
    if (folder.isEmpty())
        return {};
    return folder
           + QString::asprintf("/[%u]_%u-%u-%u_#%zu[%s].xml", months.KU, months.year, months.firstMonth,
                               months.lastMonth, records, place->territory->nazev);
}

// ---- what is there

bool CacheFile::lacksPrices() const
{
    constexpr qint64 reachingIntoFirstRecord = 4096;
    QFile file(path);
    return records != 0 && file.open(QIODevice::ReadOnly) && !file.read(reachingIntoFirstRecord).contains("<DalsiCeny");
}

static std::vector<CacheFile> filesBelow(const QString &folder)
{
    static const QRegularExpression form('^' + monthsPattern + R"(_#(\d+))");
    std::vector<CacheFile> files;
    WalkFolderMatching(folder, "*.xml", [&](const QString &name, const QString &subfolder) {
        if (const auto match = form.match(name); match.hasMatch())
            files.push_back({monthsOf(match), match.capturedView(5).toUInt(),
                             folder + '/' + (subfolder.isEmpty() ? name : subfolder + '/' + name)});
    });
    return files;
}

const std::vector<CacheFile> &CacheListing::ofMunicipality(const MunicipalityRow &municipality)
{
    const auto [listed, isNew] = municipalities.try_emplace(municipality.kod);
    if (isNew)
        listed->second = filesBelow(folderOf(municipality));
    return listed->second;
}

std::vector<CacheFile> CacheListing::ofTerritory(quint32 KU)
{
    std::vector<CacheFile> files;
    if (const auto place = placeOfTerritory(KU))
        std::ranges::copy_if(ofMunicipality(*place->municipality), std::back_inserter(files),
                             [KU](const CacheFile &file) { return file.months.KU == KU; });
    return files;
}

QString CacheListing::FindCenoveUdajeFile(quint32 KU, quint32 year, quint32 month)
{
    for (const CacheFile &file : ofTerritory(KU))
        if (file.months.year == year && file.months.firstMonth <= month && month <= file.months.lastMonth)
            return file.path;
    return {};
}

// ---- totals

CacheTotals::CacheTotals(std::span<const CacheFile> files)
{
    std::set<quint32> codes;
    for (const CacheFile &file : files) {
        const std::pair from(file.months.year, file.months.firstMonth), to(file.months.year, file.months.lastMonth);
        first = codes.empty() ? from : std::min(first, from);
        last = std::max(last, to);
        records += file.records;
        codes.insert(file.months.KU);
    }
    territories = quint32(codes.size());
}

QString CacheTotals::period(const QString &dash) const
{
    const auto text = [](const auto &month) { return QString("%1/%2").arg(month.second).arg(month.first); };
    return territories ? text(first) + dash + text(last) : QString();
}

static QString countFileOf(const DistrictRow &district)
{
    return folderOf(district) + "/Count.txt";
}

quint32 WriteOkresCountFile(const DistrictRow &district)
{
    const CacheTotals totals(filesBelow(folderOf(district)));
    if (totals.territories == 0)
        return 0;
    const QString line = QString("%1 %2 ").arg(totals.territories).arg(totals.records) + totals.period("-");
    if (QString error; !WriteUnicodeTextFile(countFileOf(district), line, &error))
        reportUnwritten(countFileOf(district), error);
    return totals.records;
}

void writeAllCountFiles()
{
    for (const DistrictRow &district : OKRES_Table.rows())
        WriteOkresCountFile(district);
}

quint32 countedRecords(const DistrictRow &district)
{
    QString line;
    if (folderOf(district).isEmpty() || ReadTextFile(countFileOf(district), line) != 0)
        return 0;
    return line.simplified().section(' ', 1, 1).toUInt();
}
