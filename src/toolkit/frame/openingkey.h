// The key that opened a view doesn't write into it, whether it is held down or pressed a second time at once.
#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QPointer>

class QKeyEvent;
class QWidget;

class OpeningKey : public QObject {
public:
    OpeningKey();

    // The view gets the keyboard, perhaps by a key.
    void opens(QWidget *view);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool isStillMeant(const QKeyEvent &press) const;

    int key = 0;              // the last one that was pressed
    quint64 pressedAt = 0;    // by the clock of the window system
    quint64 releasedAt = 0;   // any key, by the same clock
    QElapsedTimer sincePress; // by ours
    QPointer<QWidget> opened; // by it
};
