#include "../valuation/controls.h"
#include "toolkit/grid/grid.h"
#include "views/cadastre/placepicker.h"

#include <QSignalSpy>

using Picker = WSDP_ObecKU_Dlg_Part;

TEST(PlacePicker, WhatIsChosenBelongsTogether)
{
    Picker picker(Picker::Territories);
    QSignalSpy chosen(&picker, &Picker::chosen);
    const auto codes = [&picker] { return std::pair(picker.municipality(), picker.place()); };

    type(picker, 1042, "abertamy");
    EXPECT_EQ(codes(), std::pair(554979u, 0u));
    ASSERT_EQ(control<Grid>(picker, 1047)->rowCount(), 2);
    chosen.clear();
    QTest::keyClick(control<QLineEdit>(picker, 1045), Qt::Key_Down);
    EXPECT_EQ(codes(), std::pair(554979u, 600016u));
    EXPECT_EQ(chosen.size(), 1);

    type(picker, 1045, "732711");
    EXPECT_EQ(codes(), std::pair(550094u, 732711u));

    // Hundreds of names hold that; none is chosen by its mere place in the list.
    type(picker, 1042, "lhota");
    EXPECT_EQ(codes(), std::pair(0u, 0u));
    EXPECT_EQ(control<Grid>(picker, 1044)->row(0)[0].text(), "Lhota");
    EXPECT_EQ(control<Grid>(picker, 1047)->rowCount(), 0);
}

TEST(PlacePicker, FindsPartsOfMunicipalities)
{
    Picker picker(Picker::Parts);
    type(picker, 1102, "Hřebečná");
    EXPECT_EQ(picker.municipality(), 554979);
    EXPECT_EQ(control<Grid>(picker, 1101)->row(0)[1].text(), QString::number(picker.place()));
    EXPECT_NE(picker.place(), 600024) << "that is the territory of the same name";
}
