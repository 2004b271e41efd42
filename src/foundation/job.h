// Long work. A job runs on a thread of its own, reports through its Progress2 and looks at the abort flag
// between its steps. What shows the progress is installed by the application; without it the job simply runs.
#pragma once

#include <QString>

#include <atomic>
#include <functional>

class Progress2;

// What a job wants shown. Calls come from the job's thread or, one at a time, from those that help it; advance() comes
// from all of them at once.
class ProgressView {
public:
    virtual ~ProgressView() = default;
    enum Line { FirstCaption, SecondCaption, Status };
    virtual void setText(Line, const QString &) {}
    virtual void setStatusWarning(bool) {}
    virtual void setRange(int /*bar*/, int /*maximum*/) {}
    virtual void setPosition(int /*bar*/, int) {}
    virtual void advance(int /*bar*/, int) {}
    virtual void setBusy(int /*bar*/, bool) {}
    virtual void appendLog(const QString &) {}
    // The job has ended and the user closes the window with a button of this text.
    virtual void showDone(const QString & /*buttonText*/) {}
};

// How a job's window looks.
struct JobWindow {
    enum Bar { Hidden, Normal, Busy };
    QString title;
    QString startText; // shown as a warning while the job starts
    Bar bars[2] = {Busy, Hidden};
    bool log = false;
    QString abortButton; // empty: the job can't be aborted
    QString abortCaption;
    QString abortQuestion; // empty: the button, or Escape, aborts at once
};

// A running job, as its own code sees it.
class Progress2 {
public:
    enum Result { NotStarted = -1, None = 0, Done = 1, DoneWithErrors = 2, Aborted = 3 };

    void SetLine1(const QString &text) { view->setText(ProgressView::FirstCaption, text); }
    void SetLine2(const QString &text) { view->setText(ProgressView::SecondCaption, text); }
    void SetStatus(const QString &text) { view->setText(ProgressView::Status, text); }
    void setStatusWarning(bool on) { view->setStatusWarning(on); }
    // bar 0 is the first one, 1 the second
    void setRange(int bar, int maximum) { view->setRange(bar, maximum); }
    void setPosition(int bar, int position) { view->setPosition(bar, position); }
    void advance(int bar, int steps = 1) { view->advance(bar, steps); }
    void setBusy(int bar, bool busy) { view->setBusy(bar, busy); }
    void AppendLog(const QString &text);
    // What went wrong or is missing. These lines end the log, so that nobody has to look for them among the others.
    void AppendProblem(const QString &text) { problems += text; }
    void ShowDone(const QString &buttonText);

    bool aborted() const { return abortFlag != 0; }
    void abort() { abortFlag = 1; }
    const std::atomic<int> &abortRequest() const { return abortFlag; }

    QString log() const { return logText + problems; }
    void setView(ProgressView *shown);

    std::atomic<int> result = None;

private:
    static ProgressView silent;
    ProgressView *view = &silent;
    std::atomic<int> abortFlag = 0;
    QString logText, problems;
};

// The last line of what a job has done: "HOTOVO  (3.9 s)" below an empty one.
QString doneLine(qint64 milliseconds);

// Lets the UI thread do something and waits for it; what it throws is thrown here. From any thread.
void onUiThread(const std::function<void()> &task);

using JobTask = std::function<void(Progress2 &)>;
// Runs the task on a thread of its own and returns when it has ended and its window is closed.
using JobRunner = std::function<void(const JobWindow &, Progress2 &, const JobTask &)>;
JobRunner installJobRunner(JobRunner runner);

// Runs a job and returns its result. An exception that leaves the task gives NotStarted and is shown.
int runJob(const JobWindow &window, const JobTask &task);
int runJob(const JobWindow &window, Progress2 &progress, const JobTask &task);
