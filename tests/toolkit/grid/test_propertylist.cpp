#include "toolkit/grid/propertylist.h"

#include "toolkit/grid/grid.h"

#include <QLabel>
#include <QTest>

#include <gtest/gtest.h>

TEST(PropertyList, ActsAndDescribesByRow)
{
    PropertyList list;
    int opened = 0;
    const std::function<void()> fill = [&] {
        PropertyGroup parcel = list.group("Parcela");
        parcel.group("Na parcele", false).add("KÚ", "665061  Kladno");
        parcel.add("P.č.", "2215/3", "Parcelní číslo").highlight().onDoubleClick([&] {
            ++opened;
            list.refill(fill); // what an action does may change what is shown
        });
    };
    list.refill(fill);
    list.resize(400, 300);
    list.show();
    auto *grid = list.findChild<Grid *>();
    auto *description = list.findChild<QLabel *>();

    EXPECT_FALSE(grid->cellRect(2, 0).isValid()) << "the inner group is closed";
    const QPoint row = grid->cellRect(3, 1).center();
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, row);
    EXPECT_EQ(description->text(), "Parcelní číslo");
    QTest::mouseDClick(grid->viewport(), Qt::LeftButton, {}, row);
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(description->text(), "");
}
