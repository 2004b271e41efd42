#include "uncalled/lpis.h"

#include <gtest/gtest.h>

TEST(Lpis, BlocksComeWithTheirFarmerAndOutline)
{
    XmlDocument document;
    ASSERT_TRUE(document.parse("<DPB><ns2:IDDPB>6518721</ns2:IDDPB><ns2:CTVEREC>740-1040</ns2:CTVEREC>"
                               "<ns2:GEOMETRIE>POLYGON((-742805.8824 -1043009.4825,-742805.8824 -1042909,"
                               "-742700 -1043009.4825,-742805.8824 -1043009.4825))</ns2:GEOMETRIE>"
                               "<ns2:VYMERA>0.53</ns2:VYMERA><ns2:KULTURANAZEV>"
                               + QByteArray(80, 'x')
                               + "</ns2:KULTURANAZEV><ns2:UZIVATEL><ns2:IDUZIVATELE>12</ns2:IDUZIVATELE>"
                                 "<ns2:OBCHODNIJMENO>Statek Lhota</ns2:OBCHODNIJMENO></ns2:UZIVATEL></DPB>"));
    LPIS_DPB block;
    ReadXml(block, document.root());
    EXPECT_EQ(block.IDDPB, 6518721u);
    EXPECT_EQ(block.CTVEREC, "740-1040");
    EXPECT_EQ(block.VYMERA, 0.53);
    EXPECT_EQ(block.KULTURANAZEV->size(), 59);
    EXPECT_EQ(block.UZIVATEL.OBCHODNIJMENO, "Statek Lhota");
    ASSERT_EQ(block.Poly.outer.size(), 4u);
    EXPECT_NEAR(block.Poly.outer[0].x, 1605371.7726, 0.005);
    EXPECT_NEAR(block.Poly.outer[0].y, 6461443.1120, 0.005);
    EXPECT_EQ(block.box, envelope(block.Poly));

    // Without an outline the block keeps the one it has.
    ASSERT_TRUE(document.parse("<DPB><ns2:IDDPB>7</ns2:IDDPB></DPB>"));
    ReadXml(block, document.root());
    EXPECT_EQ(block.IDDPB, 7u);
    EXPECT_FALSE(block.box.isEmpty());
}
