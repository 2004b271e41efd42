// Ends the program when the session ends or the system asks for it otherwise. The open valuation is saved and closed as
// ever, but nobody is there to answer: dialogs are given up, jobs stopped, and questions answered with what agrees to
// nothing.
#pragma once

#include <QTimer>

class CMainFrame;

class SessionEnd : public QObject {
public:
    explicit SessionEnd(CMainFrame &frame);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void begin();
    void goOn();

    CMainFrame &frame;
    QTimer pace;
    bool isClosing = false;
};
