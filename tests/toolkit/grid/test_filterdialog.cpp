#include "toolkit/grid/filterdialog.h"

#include "toolkit/grid/grid.h"

#include <QTest>

#include <gmock/gmock.h>

TEST(FilterDialog, TellsWhichTextsPass)
{
    FilterDialog dialog({"Beroun", "Kladno", "Slaný"}, nullptr);
    auto *list = dialog.findChild<Grid *>();
    const auto press = [&](int row) {
        list->select(row);
        QTest::keyClick(list, Qt::Key_Space);
    };
    EXPECT_FALSE(dialog.chosen()) << "all texts pass at first";
    press(2);
    EXPECT_THAT(*dialog.chosen(), testing::ElementsAre("Beroun", "Slaný"));
    EXPECT_EQ(list->row(0)[0].check, Qt::PartiallyChecked);
    press(2);
    EXPECT_FALSE(dialog.chosen());
    press(0);
    EXPECT_TRUE(dialog.chosen()->empty()) << "nothing passes";
}
