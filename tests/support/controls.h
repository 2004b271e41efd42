// Works with windows as a person does: finds controls by what is written there, types, chooses.
#pragma once

#include "support/control_name.h"

#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

template <class Widget = QPushButton> Widget *control(const QWidget &window, const ControlName &name)
{
    return qobject_cast<Widget *>(name.findIn(window, Widget::staticMetaObject));
}

inline bool isShown(const QWidget &window, const ControlName &name)
{
    const auto *found = control<QWidget>(window, name);
    EXPECT_TRUE(found) << name.toString();
    return found && found->isVisibleTo(&window);
}

inline bool isEnabled(const QWidget &window, const ControlName &name)
{
    const auto *found = control<QWidget>(window, name);
    EXPECT_TRUE(found) << name.toString();
    return found && found->isEnabled();
}

inline void press(const QWidget &window, const ControlName &name)
{
    auto *button = control<QAbstractButton>(window, name);
    ASSERT_TRUE(button && button->isEnabled()) << name.toString();
    button->click();
}

inline void type(const QWidget &window, const ControlName &name, const QString &text)
{
    auto *edit = control<QLineEdit>(window, name);
    ASSERT_TRUE(edit) << name.toString();
    edit->setFocus();
    edit->selectAll();
    for (const QChar &letter : text) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, letter);
        QApplication::sendEvent(edit, &press);
    }
}

// Chooses the first item that begins with the text.
inline void choose(const QWidget &window, const ControlName &name, const QString &beginning)
{
    auto *combo = control<QComboBox>(window, name);
    ASSERT_TRUE(combo) << name.toString();
    const int item = combo->findText(beginning, Qt::MatchStartsWith);
    ASSERT_GE(item, 0) << beginning.toStdString();
    combo->setCurrentIndex(item);
    emit combo->activated(item);
}

// Works with the next dialog while its caller waits for it.
inline void inNextDialog(std::function<void(QWidget &)> work)
{
    QTimer::singleShot(0, [work] {
        ASSERT_TRUE(QApplication::activeModalWidget());
        work(*QApplication::activeModalWidget());
    });
}

// Chooses the entry of the next menu that contains the text; it must be enabled.
inline void inNextMenu(const QString &text)
{
    QTimer::singleShot(0, [text] {
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction *action : menu->actions())
            if (action->text().contains(text) && action->isEnabled()) {
                menu->setActiveAction(action);
                QTest::keyClick(menu, Qt::Key_Return);
                return;
            }
        menu->close();
        ADD_FAILURE() << "the menu doesn't offer " << text.toStdString();
    });
}
