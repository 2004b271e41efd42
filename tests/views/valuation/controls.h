// Works with windows as a person does: finds controls by their ids, types, chooses.
#pragma once

#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QTest>
#include <QTimer>

#include <gtest/gtest.h>

template <class Widget = QPushButton> Widget *control(QWidget &window, int id)
{
    return window.findChild<Widget *>(QString("c%1").arg(id));
}

inline bool isShown(QWidget &window, int id)
{
    return control<QWidget>(window, id)->isVisibleTo(&window);
}

inline void press(QWidget &window, int id)
{
    auto *button = control<QAbstractButton>(window, id);
    ASSERT_TRUE(button && button->isEnabled()) << id;
    button->click();
}

inline void type(QWidget &window, int id, const QString &text)
{
    auto *edit = control<QLineEdit>(window, id);
    ASSERT_TRUE(edit) << id;
    edit->setFocus();
    edit->selectAll();
    for (const QChar &letter : text) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, letter);
        QApplication::sendEvent(edit, &press);
    }
}

// Chooses the first item that begins with the text.
inline void choose(QWidget &window, int id, const QString &beginning)
{
    auto *combo = control<QComboBox>(window, id);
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
