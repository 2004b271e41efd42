#include "portfolio/csvlist.h"

#include "foundation/files.h"
#include "foundation/number.h"

static quint64 idFrom(const QString &field)
{
    return quint64(int64FromXml(qUtf8Printable(field)));
}

static std::optional<SolarCsvList> readList(const QString &path, const QStringList &header,
                                            SolarCsvImportItem (*readItem)(const QStringList &fields))
{
    constexpr qsizetype usedOfLine = 500;
    const auto fieldsOf = [](const QString &line) { return line.left(usedOfLine).split(';'); };

    QString text;
    if (ReadTextFile(path, text) != 0)
        return {};
    text.replace("\r\n", "\n");
    if (text.endsWith('\n'))
        text.chop(1);
    const QStringList lines = text.split('\n');
    if (fieldsOf(lines.first()).mid(0, header.size()) != header)
        return {};

    SolarCsvList list;
    for (const QString &line : lines.sliced(1))
        list.push_back(readItem(fieldsOf(line)));
    return list;
}

std::optional<SolarCsvList> ReadRevaluationCsv(const QString &path)
{
    return readList(path, {"CLUID", "ASSET_ID", "REV_ID"}, [](const QStringList &fields) {
        SolarCsvImportItem item{fields.value(0), idFrom(fields.value(1))};
        for (const QString &piece : fields.value(2).split(',')) {
            if (piece.isEmpty() || item.candidates.size() == item.maxCandidates)
                break;
            item.candidates.push_back(idFrom(piece));
        }
        return item;
    });
}

std::optional<SolarCsvList> ReadAssetCsv(const QString &path)
{
    return readList(path, {"ASSET_ID"},
                    [](const QStringList &fields) { return SolarCsvImportItem{.ASSET_ID = idFrom(fields.value(0))}; });
}
