#include "toolkit/grid/propertylist.h"

#include "toolkit/grid/grid.h"

#include <QLabel>
#include <QScrollBar>
#include <QTest>

#include <gtest/gtest.h>

TEST(PropertyList, ActsAndDescribesByRow)
{
    PropertyList list;
    int opened = 0;
    const std::function<void()> fill = [&] {
        PropertyGroup parcel = list.group("Parcela");
        parcel.group("Na parcele", false).add("KÚ", "665061  Kladno");
        parcel.add("P.č.", "2215/3", "Parcelní číslo").highlight().action("go-next", "Otevřít", [&] {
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
    QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, grid->cellRect(3, 2).center());
    EXPECT_EQ(opened, 2) << "by its button";
}

TEST(PropertyList, WrapsLongCaptionsNamesAndValues)
{
    PropertyList list;
    const QString words = QString("slovo ").repeated(14);
    list.refill([&] {
        PropertyGroup group = list.group(words);
        group.add(words, "1");
        group.add("1", words);
        group.add("1", "1");
    });
    list.resize(300, 600);
    list.show();
    const auto *grid = list.findChild<Grid *>();
    for (const int row : {0, 1, 2})
        EXPECT_GT(grid->cellRect(row, 0).height(), grid->cellRect(3, 0).height()) << row;
}

TEST(PropertyList, KeepsTheUsersPlaceOnlyWhenRenewed)
{
    PropertyList list;
    int rowsAbove = 0;
    const auto fill = [&] {
        PropertyGroup head = list.group("List");
        for (int row = 0; row < rowsAbove; ++row)
            head.add("Podíl", "1 / 2");
        for (int owner = 0; owner < 30; ++owner)
            list.group("Novák", owner != 20).add("Podíl", QString::number(owner));
    };
    list.refill(fill);
    list.resize(300, 200);
    list.show();
    auto *grid = list.findChild<Grid *>();
    grid->select(42); // opens its group
    const int place = grid->verticalScrollBar()->value();
    ASSERT_GT(place, 0);

    rowsAbove = 1;
    list.renew(fill);
    EXPECT_EQ(grid->row(grid->currentRow())[1].text(), "20");
    EXPECT_TRUE(grid->cellRect(43, 0).isValid());
    EXPECT_EQ(grid->verticalScrollBar()->value(), place);

    list.refill(fill);
    EXPECT_EQ(grid->currentRow(), -1);
    EXPECT_FALSE(grid->cellRect(43, 0).isValid());
    EXPECT_EQ(grid->verticalScrollBar()->value(), 0);
}
