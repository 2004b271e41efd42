#include "fixture.h"

TEST_F(Inspector, AddsTheSolarSummaryToTheSelectedProperty)
{
    LV_Item &sheet = addSheet(brtnice, 7);
    g_Selected.select(sheet.key(&sheet.Stavby.emplace_back()));
    g_Selected.addSolar({.panels = 22,
                         .panelWidth = 1134,
                         .panelHeight = 1722,
                         .panelPower = 450,
                         .power = 9.9,
                         .roofs = {{.roofType = 1, .area = 48.6, .azimuth = 170, .orientation = "J"},
                                   {.roofType = 3, .area = 20, .azimuth = 90, .orientation = "V"},
                                   {.roofType = 4, .area = 7}},
                         .yield = 10350,
                         .panelSubsidy = 100'000,
                         .batteryFrom = {9.9, 99'000},
                         .batteryTo = {19.8, 120'000},
                         .price = 415'000,
                         .priceDescription = "na klíč"});
    pane.show();
    pane.ShowSelection();
    EXPECT_EQ(groups(), "List vlastnictví|Stavba|Na parcele|Ochrany nemovitosti|Informace|FVE");
    EXPECT_EQ(group("FVE"),
              "Počet panelů: 22\nPanel: 450 Wp  -  1134 x 1722 mm\nVýkon celkem: 9.9 kWp\n"
              "Výroba za rok: 10350 kWh/rok\nStřecha: šikmá orient. 170°  (J)  (49 m2)\n"
              "Střecha: plochá orient. 90°  (V)  (20 m2)\nStřecha:   (7 m2)\n"
              "Cena realizace: 415 000  Kč\nPopis realizace: na klíč\nDotace panely: 100 000  Kč\n"
              "Dotace baterie od: 99 000  Kč   (9.9  kWh)\nDotace baterie do: 120 000  Kč   (19.8  kWh)\n");

    const QRect battery = grid.cellRect(grid.rowCount() - 2, 1);
    EXPECT_TRUE(grid.viewport()->rect().contains(battery)) << "the figures aren't in sight";

    show({.solar = {{.priceDescription = "na klíč"}}});
    EXPECT_EQ(group("FVE"),
              "Počet panelů: 0\nPanel: 0 Wp  -  0 x 0 mm\nVýkon celkem: 0 kWp\nVýroba za rok: 0 kWh/rok\n");
}
