#include "toolkit/forms/altletters.h"
#include "toolkit/forms/dialog.h"

#include <QApplication>
#include <QCheckBox>
#include <QLabel>
#include <QTest>

#include <gtest/gtest.h>

TEST(AltLetters, AreTheMostTellingOnesThatAreFree)
{
    const std::pair<QString, QString> cases[] = {
        {"Uložit", "&Uložit"},
        {"Ulice", "Ul&ice"},
        {"Číslo popisné", "Číslo &popisné"},
        {"Lhůta", "&Lhůta"},
        {readyForLetter("Druh & účel"), "&Druh && účel"},
        {readyForLetter("Dům &byt"), "Dům &&&byt"},
        {"Zpět na &mapu", "Zpět na &mapu"},
        {"Město", "Mě&sto"},
        {"123", "123"},
        {"řž", "řž"},
    };
    std::vector<std::unique_ptr<QLabel>> labels;
    QList<QWidget *> controls;
    for (const auto &[given, lettered] : cases)
        controls += labels.emplace_back(new QLabel(given)).get();
    for (int time = 0; time < 2; ++time) {
        giveAltLetters(controls);
        for (std::size_t i = 0; i < std::size(cases); ++i)
            EXPECT_EQ(labels[i]->text(), cases[i].second);
    }
    EXPECT_EQ(withoutAltLetter("Dům &&&byt"), "Dům &byt");
    EXPECT_EQ(withoutAltLetter("&Druh && účel"), "Druh & účel");
}

TEST(AltLetters, LeadToWhatIsSeenInADialog)
{
    class Dialog : public MyDialog {
    public:
        Dialog()
        {
            hidden = &form.edit("Název");
            street = &form.edit("Ulice");
            name = &form.edit("Název");
            ready = &form.check("Hotovo");
            okButton("Uložit", {}, [this] { ++saved; });
            hidden->setVisible(false);
            show();
            QApplication::setActiveWindow(this);
        }
        FormItem *hidden, *street, *name, *ready;
        int saved = 0;
    } dialog;
    const auto press = [&](Qt::Key letter) { QTest::keyClick(dialog.focusWidget(), letter, Qt::AltModifier); };
    press(Qt::Key_N);
    EXPECT_TRUE(dialog.name->widget()->hasFocus());
    press(Qt::Key_L);
    EXPECT_TRUE(dialog.street->widget()->hasFocus());
    press(Qt::Key_U);
    EXPECT_TRUE(QTest::qWaitFor([&] { return dialog.saved == 1; }));
    press(Qt::Key_X);
    EXPECT_EQ(dialog.street->text(), "") << "nobody has that letter, nor was it typed";

    dialog.ready->setText("Dům & byt");
    EXPECT_EQ(dialog.ready->text(), "Dům & byt");
    EXPECT_EQ(dialog.ready->widget<QCheckBox>()->text(), "Dům && byt");

    dialog.hidden->setVisible(true);
    dialog.ready->setText("Nic");
    QApplication::processEvents();
    EXPECT_EQ(dialog.ready->text(), "Nic");
    press(Qt::Key_N);
    EXPECT_TRUE(dialog.name->widget()->hasFocus()) << "who has a letter keeps it";
    press(Qt::Key_Z);
    EXPECT_TRUE(dialog.hidden->widget()->hasFocus());

    dialog.street->setReadOnly(true);
    dialog.ready->setText("L");
    QApplication::processEvents();
    EXPECT_EQ(dialog.ready->widget<QCheckBox>()->text(), "&L") << "what is locked needs none";
    dialog.street->setReadOnly(false);
    dialog.ready->setText("Nic");
    QApplication::processEvents();

    dialog.resize(dialog.width(), 120);
    QApplication::processEvents();
    dialog.name->setFocus();
    press(Qt::Key_I);
    EXPECT_TRUE(dialog.ready->widget()->hasFocus());
    EXPECT_FALSE(dialog.ready->widget()->visibleRegion().isEmpty());
    EXPECT_FALSE(dialog.ready->widget<QCheckBox>()->isChecked()) << "nobody saw it";
    press(Qt::Key_I);
    EXPECT_TRUE(QTest::qWaitFor([&] { return dialog.ready->widget<QCheckBox>()->isChecked(); }));
}
