// A letter that opens a menu, and then goes to its entry as one typed there does.
//
//     const LetterForMenu letter(event->text());
//     openMenu();
#pragma once

#include <QObject>

class QKeyEvent;

class LetterForMenu : public QObject {
public:
    explicit LetterForMenu(const QString &letter);

    // False for keys that write nothing, as shortcuts.
    static bool isLetter(const QKeyEvent &press);

private:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void deliver();

    QString letter;
};
