#include "cadastre/registers/ruianbuilding.h"
#include "cadastre/registers/ruianparcel.h"
#include "cadastre/registers/ruianterritory.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

template <class R> R readFrom(const QByteArray &xml)
{
    XmlDocument document;
    EXPECT_TRUE(document.parse(xml)) << xml.toStdString();
    R record;
    ReadXml(record, document.root());
    return record;
}

// The tags of what a record writes, in order.
template <class R> std::vector<std::string> written(const R &record)
{
    XmlDocument document;
    WriteXml(record, document.createRoot("R"));
    std::vector<std::string> tags;
    for (XmlNode child : document.root().children())
        tags.push_back(child.tag());
    return tags;
}

} // namespace

TEST(Ruian, BoxesFollowTheOutlineOrTheDefinitionPoint)
{
    const auto around = [](double x, double y, double d) { return geo::Box{{x - d, y - d}, {x + d, y + d}}; };
    const auto expectBox = [](const geo::Box &box, const geo::Box &expected) {
        EXPECT_TRUE(samePlace(box.min, expected.min) && samePlace(box.max, expected.max)) << box.min.x;
    };
    expectBox(readFrom<CUZK_RUIAN_Parcela>("<P><VYM>200</VYM><Pos>POINT(1600000 6400000)</Pos><Poly/></P>").box,
              around(1600000, 6400000, 15.557));
    expectBox(readFrom<CUZK_RUIAN_Parcela>("<P><VYM>200</VYM><Pos>POINT(1600000 6400000)</Pos>"
                                           "<Poly>POLYGON((1 2,1 4,3 2,1 2))</Poly></P>")
                  .box,
              {{1, 2}, {3, 4}});
    expectBox(readFrom<CUZK_RUIAN_Stavba>("<S><Pos>POINT(1600000 6400000)</Pos></S>").box,
              around(1600000, 6400000, 38.8925));
    expectBox(readFrom<CUZK_RUIAN_Stavba>("<S><ZPlocha>50</ZPlocha><Pos>POINT(1600000 6400000)</Pos></S>").box,
              around(1600000, 6400000, 7.7785));
    EXPECT_TRUE(readFrom<CUZK_RUIAN_Stavba>("<S><Pos>POINT(0 6400000)</Pos></S>").box.isEmpty());
}

TEST(Ruian, ADamagedOutlineHasNoBuiltUpArea)
{
    const auto triangle = [](double side) {
        return geo::Ring{{1600000, 6400000}, {1600000, 6400000 + side}, {1600000 + side, 6400000}, {1600000, 6400000}};
    };
    CUZK_RUIAN_Stavba building;
    building.Poly = {{triangle(10), {triangle(20)}}};
    EXPECT_EQ(building.ComputeBuiltUpArea(), 0u);
}

TEST(Ruian, BuildingsHoldOnlyTheAddressPartsTheyHave)
{
    CUZK_RUIAN_Stavba building;
    const auto bare = written(building);
    EXPECT_EQ(bare.size(), 22u);
    EXPECT_EQ(bare.back(), "Poly");

    building.CislaDomovni = {12, 14};
    building.Ulice = "Husova";
    building.CO = 5;
    const auto full = written(building);
    EXPECT_EQ(full[1], "CislaDomovni");
    EXPECT_THAT(std::vector(full.end() - 3, full.end()), ElementsAre("Poly", "Ulice", "CO"));
}

TEST(Ruian, HouseNumbersEndAtZeroOrSixty)
{
    EXPECT_THAT(readFrom<CUZK_RUIAN_Stavba>("<S><CislaDomovni ArrayCount=\"9\"><C>7</C><X>8</X><C>9</C><C>0</C><C>3</C>"
                                            "</CislaDomovni></S>")
                    .CislaDomovni,
                ElementsAre(7, 9));
    EXPECT_EQ(
        readFrom<CUZK_RUIAN_Stavba>("<S><CislaDomovni>" + QByteArray("<C>1</C>").repeated(61) + "</CislaDomovni></S>")
            .CislaDomovni.size(),
        60u);
    EXPECT_EQ(readFrom<CUZK_RUIAN_KU>("<K><Border>" + QByteArray("<KOD>1</KOD>").repeated(26) + "</Border></K>")
                  .Border.size(),
              25u);
}

TEST(Ruian, BuildingsHaveNumbersAndALabel)
{
    constexpr quint32 oldTown = 400017; // a part of the capital
    CUZK_RUIAN_Stavba building;
    building.CislaDomovni = {12, 14};
    building.Typ = 1;
    EXPECT_EQ(building.FormatNumbers(), "č.p. 12, 14");
    building.Typ = 9;
    EXPECT_EQ(building.FormatNumbers(), " 12, 14");
    EXPECT_EQ(building.FormatLabel(), "12, 14");

    building.CislaDomovni = {123};
    building.CO = 5;
    building.COP = "a";
    building.CastObce = oldTown;
    EXPECT_EQ(building.FormatLabel(), "Staré Město 123/5a");
    building.UlKod = 1;
    EXPECT_EQ(building.FormatLabel(), " 123/5a, Staré Město");
    building.Ulice = "Husova";
    EXPECT_EQ(building.FormatLabel(), "Husova 123/5a, Staré Město");
}
