#include "support/controls.h"
#include "toolkit/grid/grid.h"
#include "views/cadastre/placepicker.h"

#include <QSignalSpy>

using Picker = WSDP_ObecKU_Dlg_Part;

TEST(PlacePicker, WhatIsChosenBelongsTogether)
{
    Picker picker(Picker::Territories);
    QSignalSpy chosen(&picker, &Picker::chosen);
    const auto codes = [&picker] { return std::pair(picker.municipality(), picker.place()); };

    type(picker, "Obec", "abertamy");
    EXPECT_EQ(codes(), std::pair(554979u, 0u));
    ASSERT_EQ(control<Grid>(picker, "KÚ")->rowCount(), 2);
    chosen.clear();
    QTest::keyClick(control<QLineEdit>(picker, "KÚ"), Qt::Key_Down);
    EXPECT_EQ(codes(), std::pair(554979u, 600016u));
    EXPECT_EQ(chosen.size(), 1);

    type(picker, "KÚ", "732711");
    EXPECT_EQ(codes(), std::pair(550094u, 732711u));

    // Hundreds of names hold that; none is chosen by its mere place in the list.
    type(picker, "Obec", "lhota");
    EXPECT_EQ(codes(), std::pair(0u, 0u));
    EXPECT_EQ(control<Grid>(picker, "Obec")->row(0)[0].text(), "Lhota");
    EXPECT_EQ(control<Grid>(picker, "KÚ")->rowCount(), 0);
}

TEST(PlacePicker, FindsPartsOfMunicipalities)
{
    Picker picker(Picker::Parts);
    type(picker, "Část obce", "Hřebečná");
    EXPECT_EQ(picker.municipality(), 554979);
    EXPECT_EQ(control<Grid>(picker, "Část obce")->row(0)[1].text(), QString::number(picker.place()));
    EXPECT_NE(picker.place(), 600024) << "that is the territory of the same name";
}
