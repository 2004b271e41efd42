#include "toolkit/look/look.h"

#include <QApplication>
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
