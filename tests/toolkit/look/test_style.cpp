#include "toolkit/look/look.h"

#include <QApplication>
#include <QMenu>
#include <QPushButton>
#include <QTest>

#include <gtest/gtest.h>

TEST(Style, UnderlinesTheLettersOfButtonsWhileAltIsHeld)
{
    look::apply(*qApp);
    QPushButton button("&Uložit");
    button.show();
    const QImage before = button.grab().toImage();
    QTest::keyPress(&button, Qt::Key_Alt);
    EXPECT_NE(button.grab().toImage(), before);
    QTest::keyRelease(&button, Qt::Key_Alt);
    EXPECT_EQ(button.grab().toImage(), before);
}

TEST(Style, KeepsSubmenusInOneColumn)
{
    look::apply(*qApp);
    QMenu menu;
    QMenu &rooms = *menu.addMenu("Místnosti");
    rooms.addAction("kuchyně");
    const int width = rooms.sizeHint().width();
    for (int number = 0; number < 200; ++number)
        rooms.addAction("kuchyně");
    EXPECT_EQ(rooms.sizeHint().width(), width) << "it would cover the menu that it belongs to";
}
