// The window of a running job: what it does, how far it is, its log, and a button that asks it to stop. The
// application installs it once:
//
//     installJobRunner(runInProgressDialog);
#pragma once

#include "foundation/job.h"

#include <QDialog>
#include <QMutex>
#include <QTimer>

#include <array>

class QLabel;
class QPlainTextEdit;
class QProgressBar;
class QPushButton;

// Runs the task on a thread of its own while the user sees its progress. Returns when the task has ended and the
// window is closed. A job that another job starts runs within that one's window.
void runInProgressDialog(const JobWindow &window, Progress2 &progress, const JobTask &task);

class ProgressDialog : public QDialog, public ProgressView {
    Q_OBJECT

public:
    ProgressDialog(const JobWindow &window, Progress2 &progress, QWidget *parent);

    // Asks a job that can be stopped to do so, without a question, and closes the window of one that has ended.
    void abort();
    // The task has ended: closes the window, unless the job left it to the user.
    void end();

    void setText(Line line, const QString &text) override;
    void setStatusWarning(bool on) override;
    void setRange(int bar, int maximum) override;
    void setPosition(int bar, int position) override;
    void advance(int bar, int steps) override;
    void setBusy(int bar, bool busy) override;
    void appendLog(const QString &text) override;
    void showDone(const QString &buttonText) override;

protected:
    void reject() override;
    void changeEvent(QEvent *event) override;

private:
    struct Bar {
        int maximum = 100;
        int position = 0;
        bool busy = false;
    };
    // What the job wants shown. It may report thousands of times a second; the window follows at its own pace.
    struct Shown {
        std::array<QString, 3> texts;
        bool warning = false;
        std::array<Bar, 2> bars;
        QString newLog;
        QString doneButton;
    };

    template <class Change> void report(Change change);
    void display(const Shown &shown);
    void catchUp();
    void askToAbort();

    const JobWindow window;
    Progress2 &progress;
    QMutex mutex;
    Shown reported;
    QTimer pace;
    std::array<QLabel *, 3> labels;
    std::array<QProgressBar *, 2> bars;
    QPushButton *abortButton;
    QPushButton *closeButton;
    QPlainTextEdit *log;
    bool isDone = false; // the user closes the window
};
