#include "uncalled/exchangeformat.h"

#include <gmock/gmock.h>

static const QByteArray square = "<gml:LinearRing><gml:posList>0 0 0 10 10 10 10 0 0 0</gml:posList></gml:LinearRing>";
static const QByteArray hole = "<gml:LinearRing><gml:posList>2 2 2 4 4 4 2 2</gml:posList></gml:LinearRing>";
static const QByteArray curve = "<gml:Ring><gml:curveMember/></gml:Ring>";

static QByteArray polygon(const QByteArray &exterior, const QByteArray &interior = {})
{
    return "<gml:Polygon>" + (interior.isEmpty() ? "" : "<gml:interior>" + interior + "</gml:interior>")
           + "<gml:exterior>" + exterior + "</gml:exterior></gml:Polygon>";
}

TEST(ExchangeFormat, ParcelsWithStraightAndCurvedBorders)
{
    const struct {
        QByteArray border;
        std::size_t points, holes;
        bool hasCurves;
    } cases[] = {
        {polygon(square, hole), 5, 1, false},
        {polygon(curve), 0, 0, true},
        {polygon(square, curve), 0, 0, true},
        {"", 0, 0, false},
    };
    for (const auto &[border, points, holes, hasCurves] : cases) {
        XmlDocument document;
        ASSERT_TRUE(document.parse(
            "<vf:Parcela><pai:Id>2505461010</pai:Id><pai:KmenoveCislo>12</pai:KmenoveCislo>"
            "<pai:VymeraParcely>200</pai:VymeraParcely>"
            "<pai:KatastralniUzemi><kui:Kod>600016</kui:Kod></pai:KatastralniUzemi>"
            "<pai:Geometrie><pai:DefinicniBod><gml:Point><gml:pos>5 6</gml:pos></gml:Point></pai:DefinicniBod>"
            "<pai:OriginalniHranice>"
            + border + "</pai:OriginalniHranice></pai:Geometrie></vf:Parcela>"));
        CUZK_RUIAN_Parcela parcel;
        EXPECT_TRUE(readExchangeFormat(document.root(), parcel));
        EXPECT_EQ(parcel.Id, 2505461010u);
        EXPECT_EQ(parcel.CIS, 12u);
        EXPECT_EQ(parcel.KU, 600016u);
        EXPECT_EQ(parcel.Pos, geo::Point(5, 6));
        EXPECT_EQ(parcel.Poly.outer.size(), points);
        EXPECT_EQ(parcel.Poly.inner.size(), holes);
        EXPECT_EQ(parcel.hasCurves, hasCurves);
        EXPECT_DOUBLE_EQ(parcel.box.max.x, points ? 10 : 5 + 15.557);
    }
}

TEST(ExchangeFormat, BuildingsOfSeveralParts)
{
    const QByteArray member = "<gml:surfaceMember>" + polygon(square) + "</gml:surfaceMember>";
    XmlDocument document;
    ASSERT_TRUE(document.parse(
        "<vf:StavebniObjekt><soi:Kod>23004</soi:Kod><soi:CislaDomovni><com:CisloDomovni>12</com:CisloDomovni>"
        "<com:CisloDomovni>14</com:CisloDomovni></soi:CislaDomovni><soi:Dokonceni>1985-06-01</soi:Dokonceni>"
        "<soi:Geometrie><soi:DefinicniBod><gml:Point><gml:pos>5 6</gml:pos></gml:Point></soi:DefinicniBod>"
        "<soi:OriginalniHranice><gml:MultiSurface>"
        + member + member + "</gml:MultiSurface></soi:OriginalniHranice></soi:Geometrie></vf:StavebniObjekt>"));
    CUZK_RUIAN_Stavba building;
    EXPECT_TRUE(readExchangeFormat(document.root(), building));
    EXPECT_EQ(building.Id, 23004u);
    EXPECT_EQ(building.CislaDomovni, (std::vector<quint32>{12, 14}));
    EXPECT_EQ(building.Dokonceni, (DateDMY{1, 6, 1985}));
    EXPECT_EQ(building.Poly.size(), 2u);

    ASSERT_TRUE(document.parse("<vf:StavebniObjekt/>"));
    EXPECT_FALSE(readExchangeFormat(document.root(), building));
}

TEST(ExchangeFormat, AreasAsBoxes)
{
    XmlDocument document;
    const RuianAreaBox area{600016, {{1, 2}, {30, 40}}};
    WriteXml(area, document.createRoot("KU"));
    EXPECT_EQ(document.root().text("Box"), "POLYGON((1 2,1 40,30 40,30 2,1 2))");
    RuianAreaBox back;
    ReadXml(back, document.root());
    EXPECT_TRUE(sameFields(back, area));
}
