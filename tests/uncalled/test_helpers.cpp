#include "foundation/files.h"
#include "support/http_server.h"
#include "uncalled/helpers.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(Helpers, FormulasThatCannotBeWorkedOutAreZero)
{
    EXPECT_DOUBLE_EQ(EvaluateFormula("12,5*3+4.2"), 41.7);
    EXPECT_EQ(EvaluateFormula("1/0"), 0);
}

static HttpServer::Reply reply(const QByteArray &, const QByteArray &path, const QByteArray &)
{
    if (path == "/moved")
        return {200, "kůň"};
    if (path == "/elsewhere")
        return {307, "", "Location: /moved\r\n"};
    if (path == "/cut")
        return {.body = "half of it is lost", .cut = true};
    return {404};
}

TEST(Helpers, OnlyAGoodAnswerReplacesAFile)
{
    const HttpServer server(reply);
    const QTemporaryDir folder;
    const QString path = folder.filePath("x");
    EXPECT_EQ(HttpDownloadFile({server.url("/elsewhere")}, path), 0);
    EXPECT_EQ(HttpDownloadFile({server.url("/x")}, path), 404);
    EXPECT_EQ(HttpDownloadFile({server.url("/cut")}, path), -1);
    QByteArray bytes;
    ReadFileBytes(path, bytes);
    EXPECT_EQ(bytes, "kůň");
    EXPECT_EQ(fileNames(folder.path(), "*").size(), 1);
}

TEST(Helpers, NumbersAreGrouped)
{
    EXPECT_EQ(FormatGroupedInt(-123456), "-123 456");
    EXPECT_EQ(FormatGroupedByCode(1234.56, 7), "1 235");
    EXPECT_EQ(FormatGroupedByCode(1234.56, 1), "1 234.6");
}

TEST(Helpers, ParcelsTellTheirBuildings)
{
    KN_Parcela_Ex parcel;
    parcel.druh_cis = 2;
    parcel.par_cis = 45;
    QString text = "před tím";
    FormatPartOfParcel(parcel, text);
    EXPECT_EQ(text, "před tím");
    parcel.hasBuildingPart = true;
    parcel.SOUCASTI_STAVBA.TYPBUD_KOD = 1;
    parcel.SOUCASTI_STAVBA.CISLO_DOMOVNI = "12";
    FormatPartOfParcel(parcel, text);
    EXPECT_EQ(text, "č.p. 12  součástí parcely 45");
    parcel.SOUCASTI_STAVBA.CISLO_DOMOVNI = "";
    FormatPartOfParcel(parcel, text);
    EXPECT_EQ(text, "č.p.  součástí parcely 45");

    KN_PS right;
    right.PARCELY = {parcel, parcel};
    EXPECT_EQ(FormatParcelLines(right), "45\r\n45");
}

TEST(Helpers, SchemasDescribeTheKeyOfASheet)
{
    XmlDocument document;
    XmlNode root = document.createRoot("schema");
    WriteSchema(root);
    ASSERT_EQ(root.childCount(), 2);
    EXPECT_STREQ(root.at("xs:element").attribute("name"), "KU_Kod");
    EXPECT_EQ(root.at("xs:element|xs:annotation|xs:documentation").text(), "Kód katastrálního území dle CUZK");
}

TEST(Helpers, ASheetHasTheWorstZoneOfItsValuedLand)
{
    const PosudekLV list;
    LV_Item sheet(list);
    sheet.Parcely.resize(2);
    sheet.Parcely[0].inSubject = true;
    sheet.Parcely[0].floodOfLand = -1;
    sheet.Parcely[1].floodOfLand = 4;
    EXPECT_EQ(GetMaxDibavodZone(sheet), -1);
    sheet.Parcely[1].inSubject = true;
    EXPECT_EQ(GetMaxDibavodZone(sheet), 4);
}
