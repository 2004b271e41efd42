#include "foundation/files.h"
#include "portfolio/solar/clientfile.h"
#include "portfolio/solar/solarrecord.h"
#include "support/gml_file.h"
#include "support/record_check.h"
#include "support/test_files.h"
#include "support/test_user.h"

#include <QDir>
#include <QTemporaryDir>
#include <QtMath>

#include <gmock/gmock.h>

using namespace testing;

namespace {

constexpr quint64 id = 70'123'456'789;

const QByteArray solarFile =
    "<Nem_Solar><KU>600016</KU><Obec>554782</Obec><CastObce>400</CastObce><IdKn_s>70123456789</IdKn_s>"
    "<Ruian_s>21</Ruian_s><IdKn_p>80123456789</IdKn_p><TYPBUD_KOD>1</TYPBUD_KOD><ZPVYBU_KOD>7</ZPVYBU_KOD>"
    "<Stavba_MPoly/><Parcela_Poly>POLYGON((5 5,30 5,30 30,5 5))</Parcela_Poly>"
    "<Strechy ArrayCount=\"1\"><Strecha><TYP_STRECHY>1</TYP_STRECHY><AZIMUTH>175</AZIMUTH>"
    "<PLOCHA_STRECHY>48.25</PLOCHA_STRECHY><Strecha_Poly>POLYGON((1 1,9 1,9 9,1 9,1 "
    "1))</Strecha_Poly></Strecha></Strechy>"
    "<Panely ArrayCount=\"2\"><Panel><Poly>POLYGON((2 2,3 2,3 4,2 4,2 2))</Poly></Panel>"
    "<Panel><Poly>POLYGON((4 2,5 2,5 4,4 4,4 2))</Poly></Panel></Panely><ShiftX>-50</ShiftX><ShiftY>7</ShiftY>"
    "<PanelMark ArrayCount=\"1\"><Mark><x>4.50</x><y>3.00</y></Mark></PanelMark>"
    "<solar_check>1</solar_check><solar_nevhodne>0</solar_nevhodne></Nem_Solar>";

QByteArray laidOut(const QByteArray &xml)
{
    XmlDocument document;
    EXPECT_TRUE(document.parse(xml));
    return document.toBytes();
}

struct SolarFiles : Test {
    QTemporaryDir folder;
    const QString path = folder.filePath("70123456789.xml");
    Solar_Nem record;
};

} // namespace

TEST(SolarRecords, KeepEveryField)
{
    expectEveryFieldKept<Solar_Strecha, Solar_Panel, Solar_Mark, Solar_Nem, Solar_DORN>();
}

TEST_F(SolarFiles, AreWrittenAsTheyWereReadWithTheUsersChoice)
{
    writeFileSafely(path, solarFile);
    ASSERT_EQ(LoadSolarNem(folder.path(), id, record), FileOk);
    EXPECT_THAT(record.Panely, ElementsAre(FieldsAre(_, 0, false), FieldsAre(_, 0, true)));
    EXPECT_EQ(record.ShiftX, -50);
    EXPECT_EQ(record.box, (geo::Box{{1, 1}, {30, 30}})) << "without the building's outline: parcel and roofs";

    record.Panely[0].switchedOff = record.changed = true;
    record.Panely[1].switchedOff = false;
    EXPECT_TRUE(SaveSolarNem(record));
    EXPECT_FALSE(record.changed);
    EXPECT_EQ(laidOut(bytesOf(path)), laidOut(QByteArray(solarFile).replace("4.50", "2.50")));
}

TEST_F(SolarFiles, ThatAreForeignAreNeverSavedOver)
{
    EXPECT_EQ(LoadSolarNem(folder.path(), id, record), FileMissing);

    const auto with = [](const char *old, const char *changed) { return QByteArray(solarFile).replace(old, changed); };
    for (const QByteArray &foreign : {with("Nem_Solar", "Nem_Solar_DORN"), solarFile.left(400),
                                      with("4 2,5 2", "4 2,5 x"), with("9 9,1 9", "9 9,1"), with("30 5,", "30 5,)"),
                                      with("<Stavba_MPoly/>", "<Stavba_MPoly>POLYGON</Stavba_MPoly>")}) {
        SCOPED_TRACE(foreign.constData());
        writeFileSafely(path, foreign);
        EXPECT_EQ(LoadSolarNem(folder.path(), id, record), FileForeign);
        EXPECT_TRUE(sameFields(record, Solar_Nem()));
        record.solar_check = record.changed = true;
        SaveSolarNem(record);
        EXPECT_EQ(bytesOf(path), foreign);
    }
}

TEST_F(SolarFiles, ThatCannotBeWrittenAreNamedAndStayChanged)
{
    TestUser user;
    writeFileSafely(path, solarFile);
    LoadSolarNem(folder.path(), id, record);
    QDir(folder.path()).removeRecursively();

    record.changed = true;
    EXPECT_FALSE(SaveSolarNem(record));
    EXPECT_TRUE(record.changed);
    EXPECT_TRUE(user.heard.join(' ').contains(path));
}

TEST(SolarPanels, BelongToTheFirstRoofThatHoldsThemWhole)
{
    // At the coordinates of a real place, where numbers are coarser than around zero.
    const auto at = [](double x, double y, double width, double height) {
        return rectangle({1'604'100.37 + x, 6'460'900.11 + y}, width, height);
    };
    geo::Polygon withChimney = at(0, 0, 10, 10);
    withChimney.inner = {at(7, 7, 1, 1).outer};
    const struct {
        const char *name;
        geo::Polygon outline;
        int roof;
    } cases[] = {
        {"inside", at(1, 1, 1, 2), 0},
        {"along an edge", at(0, 4, 1, 2), 0},
        {"in a corner", at(0, 0, 1, 2), 0},
        {"beside the chimney", at(6, 7, 1, 1), 0},
        {"around the chimney", at(6.5, 6.5, 2, 2), -1},
        {"on the ridge", at(9.5, 1, 1, 2), -1},
        {"at the ridge", at(10, 1, 1, 2), 1},
        {"on two roofs that overlap", at(16, 1, 1, 2), 1},
        {"on the last roof", at(21, 1, 1, 2), 2},
        {"outside, along an edge", at(-1, 4, 1, 2), -1},
        {"without an outline", {}, -1},
    };
    for (const bool clockwise : {false, true}) {
        Solar_Nem record;
        for (geo::Polygon roof : {withChimney, at(10, 0, 10, 10), at(15, 0, 10, 10)}) {
            if (clockwise)
                std::ranges::reverse(roof.outer);
            record.Strechy.push_back({.Strecha_Poly = roof});
        }
        for (const auto &panel : cases)
            record.Panely.push_back({panel.outline});
        record.AssignPanels();
        for (std::size_t i = 0; i < std::size(cases); ++i)
            EXPECT_EQ(record.Panely[i].roof, cases[i].roof) << cases[i].name << (clockwise ? ", clockwise" : "");
    }
}

TEST_F(SolarFiles, KeepAPanelAtASlantedEdgeOnItsRoof)
{
    for (int degrees = 0; degrees < 360; degrees += 7) {
        const auto at = [angle = qDegreesToRadians(degrees)](double x, double y, double width, double height) {
            geo::Polygon outline = rectangle({x, y}, width, height);
            for (geo::Point &p : outline.outer)
                p = {1'604'100.37 + p.x * std::cos(angle) - p.y * std::sin(angle),
                     6'460'900.11 + p.x * std::sin(angle) + p.y * std::cos(angle)};
            return outline;
        };
        Solar_Nem rounded{.Strechy = {{.Strecha_Poly = at(0, 0, 17, 9)}},
                          .Panely = {{at(0, 0, 3.26, 1.61)}, {at(5, 0, 3.26, 1.61)}, {at(9, -0.05, 3.26, 1.61)}},
                          .path = path,
                          .changed = true};
        SaveSolarNem(rounded);
        LoadSolarNem(folder.path(), id, record);
        EXPECT_THAT(record.Panely, ElementsAre(FieldsAre(_, 0, _), FieldsAre(_, 0, _), FieldsAre(_, -1, _))) << degrees;
    }
}

TEST(SolarPanels, AreSwitchedOffOnlyByAMarkThatNoEarlierOneHolds)
{
    Solar_Nem record;
    record.Panely = {{rectangle({1, 1}, 2, 2)}, {rectangle({2, 1}, 2, 2)}, {rectangle({6, 1}, 2, 2)}};
    record.PanelMark = {{2.5, 2}, {6, 2}}; // in two panels, and on the edge of the third
    record.AssignPanels();
    EXPECT_THAT(record.Panely, ElementsAre(FieldsAre(_, _, true), FieldsAre(_, _, false), FieldsAre(_, _, false)));
    record.PanelMark.push_back({2.4, 2});
    record.AssignPanels();
    EXPECT_THAT(record.Panely, ElementsAre(FieldsAre(_, _, true), FieldsAre(_, _, true), FieldsAre(_, _, false)));
}

TEST(ClientFile, HoldsAllItemsOfItsLists)
{
    QTemporaryDir folder;
    Solar_DORN client{600016, id, 5'000'000'001, "CORP", {27082440}, {"Pekárna Lhota"}, {}, "2001-01-01", 7, true};
    ASSERT_TRUE(saveIfChanged(client, clientFilePath(folder.path(), id)));

    EXPECT_EQ(laidOut(bytesOf(folder.filePath("70123456789_DORN.xml"))),
              laidOut("<Nem_Solar_DORN><KU>600016</KU><IdKn_s>70123456789</IdKn_s><ASSET_ID>5000000001</ASSET_ID>"
                      "<CLIENT_CATEGORY>CORP</CLIENT_CATEGORY><IC_RC ArrayCount=\"10\"><IC>27082440</IC>"
                      + QByteArray("<IC>0</IC>").repeated(9)
                      + "</IC_RC><KLIENT_NAZEV ArrayCount=\"10\"><NAZEV>Pekárna Lhota</NAZEV>"
                      + QByteArray("<NAZEV/>").repeated(9) + "</KLIENT_NAZEV><REV_ID ArrayCount=\"5\">"
                      + QByteArray("<ID>0</ID>").repeated(5)
                      + "</REV_ID><uuid>2001-01-01</uuid><REV_ID_used>7</REV_ID_used></Nem_Solar_DORN>"));
    EXPECT_TRUE(sameFields(loadClientFile(folder.path(), id), client));

    writeFileSafely(clientFilePath(folder.path(), id), solarFile);
    EXPECT_TRUE(sameFields(loadClientFile(folder.path(), id), Solar_DORN()));
}
