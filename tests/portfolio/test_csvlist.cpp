#include "foundation/files.h"
#include "portfolio/csvlist.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>

TEST(CsvLists, AreReadLineByLine)
{
    const QByteArray header = "CLUID;ASSET_ID;REV_ID\r\n";
    const struct {
        decltype(&ReadAssetCsv) read;
        QByteArray file;
        std::optional<SolarCsvList> list;
    } cases[] = {
        {ReadRevaluationCsv, "", {}},
        {ReadRevaluationCsv, "CLUID,ASSET_ID,REV_ID\r\na,1,2", {}},
        {ReadRevaluationCsv, "cluid;ASSET_ID;REV_ID\r\na;1;2", {}},
        {ReadRevaluationCsv, "CLUID;ASSET_ID\r\na;1", {}},
        {ReadRevaluationCsv, header, SolarCsvList()},
        {ReadRevaluationCsv,
         "\xEF\xBB\xBF"
         "CLUID;ASSET_ID;REV_ID;X\nžluť; 9007199254740993;5, 7x;9\n\n b\r;1;",
         SolarCsvList{{"žluť", 9'007'199'254'740'993, {5, 7}}, {}, {" b\r", 1}}},
        {ReadRevaluationCsv, header + "\x9E;1 OR 1=1;5,,7\r\n", SolarCsvList{{"ž", 1, {5}}}},
        {ReadRevaluationCsv, header + "a;1;1,2,3,4,5,6,7,8,9,10,11",
         SolarCsvList{{"a", 1, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}}}},
        {ReadRevaluationCsv, header + QByteArray(495, 'a') + ";1;2345,6\nb",
         SolarCsvList{{QString(29, 'a'), 1, {23}}, {"b"}}},
        {ReadAssetCsv, header, {}},
        {ReadAssetCsv, "ASSET_ID;REV_ID\r\n12;5\r\n\r\n'; DROP TABLE\r\n", SolarCsvList{{"", 12}, {}, {}}},
    };
    QTemporaryDir folder;
    const QString path = folder.filePath("seznam.csv");
    EXPECT_FALSE(ReadAssetCsv(path));
    for (const auto &[read, file, list] : cases) {
        writeFileSafely(path, file);
        EXPECT_EQ(read(path), list) << file.constData();
    }
}
