#include "toolkit/frame/progressdialog.h"

#include "foundation/user.h"
#include "platform/platform.h"
#include "toolkit/forms/dialogowner.h"
#include "toolkit/forms/repeatguard.h"
#include "toolkit/look/look.h"

#include <QApplication>
#include <QEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QThread>
#include <QVBoxLayout>

#include <system_error>
#include <thread>

void runInProgressDialog(const JobWindow &window, Progress2 &progress, const JobTask &task)
{
    if (QThread::currentThread() != QCoreApplication::instance()->thread()) {
        task(progress);
        return;
    }
    ProgressDialog dialog(window, progress, dialogOwner());
    progress.setView(&dialog);
    const auto work = [&] {
        const platform::KeepAwake awake(true);
        task(progress);
        QMetaObject::invokeMethod(&dialog, &ProgressDialog::end, Qt::QueuedConnection);
    };
    try {
        std::thread worker(work);
        dialog.exec();
        worker.join();
    } catch (const std::system_error &failure) {
        progress.result = Progress2::NotStarted;
        user::error(QString::fromLocal8Bit(failure.what()), window.title);
    }
    progress.setView(nullptr);
}

ProgressDialog::ProgressDialog(const JobWindow &window, Progress2 &progress, QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMinimizeButtonHint)
    , window(window)
    , progress(progress)
    , abortButton(new QPushButton(window.abortButton))
    , closeButton(new QPushButton)
    , log(new QPlainTextEdit)
{
    setWindowTitle(window.title);
    setModal(true);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(24, 20, 24, 20);
    layout->setSpacing(look::spacing);

    for (QLabel *&label : labels) {
        label = new QLabel;
        label->setTextFormat(Qt::PlainText);
        label->setWordWrap(true);
    }
    QLabel *status = labels[Status];
    status->setAlignment(Qt::AlignCenter);
    status->setMinimumHeight(2 * status->fontMetrics().lineSpacing() + look::spacing);
    layout->addWidget(status);
    for (std::size_t i = 0; i < bars.size(); ++i) {
        bars[i] = new QProgressBar;
        bars[i]->setTextVisible(false);
        layout->addWidget(labels[i]);
        layout->addWidget(bars[i]);
        layout->addSpacing(look::spacing);
        bars[i]->setVisible(window.bars[i] != JobWindow::Hidden);
        reported.bars[i].busy = window.bars[i] == JobWindow::Busy;
    }
    layout->addWidget(abortButton, 0, Qt::AlignHCenter);
    abortButton->setVisible(!window.abortButton.isEmpty());
    abortButton->setAutoDefault(false);
    connect(abortButton, &QPushButton::clicked, this, &ProgressDialog::askToAbort);
    log->setReadOnly(true);
    log->setVisible(window.log);
    log->setMinimumHeight(240);
    layout->addWidget(log, 1);
    closeButton->hide();
    closeButton->setAutoDefault(false);
    closeButton->setProperty("look", "primary");
    layout->addWidget(closeButton, 0, Qt::AlignHCenter);
    connect(closeButton, &QPushButton::clicked, this, &QDialog::accept);
    setMinimumWidth(520);
    // What answers a job's question must not go on to stop the job.
    ignoreRepeats(*this);

    reported.texts[Status] = window.startText.isEmpty() ? "Čekejte prosím ..." : window.startText;
    reported.warning = !window.startText.isEmpty();
    catchUp();
    connect(&pace, &QTimer::timeout, this, &ProgressDialog::catchUp);
    pace.start(40);
}

// ---- what the job reports, on its own thread

template <class Change> void ProgressDialog::report(Change change)
{
    const QMutexLocker locker(&mutex);
    change(reported);
}

void ProgressDialog::setText(Line line, const QString &text)
{
    report([&](Shown &shown) { shown.texts[line] = text; });
}

void ProgressDialog::setStatusWarning(bool on)
{
    report([&](Shown &shown) { shown.warning = on; });
}

void ProgressDialog::setRange(int bar, int maximum)
{
    report([&](Shown &shown) { shown.bars[bar].maximum = maximum; });
}

void ProgressDialog::setPosition(int bar, int position)
{
    report([&](Shown &shown) { shown.bars[bar].position = position; });
}

void ProgressDialog::advance(int bar, int steps)
{
    report([&](Shown &shown) { shown.bars[bar].position += steps; });
}

void ProgressDialog::setBusy(int bar, bool busy)
{
    report([&](Shown &shown) { shown.bars[bar].busy = busy; });
}

void ProgressDialog::appendLog(const QString &text)
{
    report([&](Shown &shown) { shown.newLog += text; });
}

void ProgressDialog::showDone(const QString &buttonText)
{
    report([&](Shown &shown) {
        shown.doneButton = buttonText;
        shown.texts[Status].clear();
        for (Bar &bar : shown.bars)
            bar.busy = false;
    });
}

// ---- what the user sees

void ProgressDialog::catchUp()
{
    Shown shown;
    {
        const QMutexLocker locker(&mutex);
        shown = reported;
        reported.newLog.clear();
    }
    display(shown);
    if (const int needed = heightForWidth(width()); needed > height()) // for long texts
        resize(width(), needed);
}

// No line ends within a price.
static QString withWholePrices(QString text)
{
    static const QRegularExpression blank(R"((?<=\d) (?=\d{3}(?!\d)|Kč))");
    return text.replace(blank, QChar(QChar::Nbsp));
}

void ProgressDialog::display(const Shown &shown)
{
    for (std::size_t i = 0; i < labels.size(); ++i)
        labels[i]->setText(shown.texts[i]);
    look::restyle(labels[Status], "look", shown.warning ? "statusWarning" : "status");
    const bool isRunning = shown.doneButton.isEmpty(); // else empty lines would only take room from the log
    labels[Status]->setVisible(isRunning || !shown.texts[Status].isEmpty());
    for (std::size_t i = 0; i < bars.size(); ++i) {
        const Bar &bar = shown.bars[i];
        bars[i]->setRange(0, bar.busy ? 0 : std::max(bar.maximum, 1));
        bars[i]->setValue(std::clamp(bar.position, 0, bars[i]->maximum()));
        labels[i]->setVisible((isRunning && window.bars[i] != JobWindow::Hidden) || !shown.texts[i].isEmpty());
    }
    if (!shown.newLog.isEmpty()) {
        log->moveCursor(QTextCursor::End);
        log->insertPlainText(withWholePrices(shown.newLog));
        log->ensureCursorVisible();
    }
    if (shown.doneButton.isEmpty() || isDone)
        return;
    isDone = true;
    abortButton->hide();
    closeButton->setText(shown.doneButton);
    closeButton->show();
    closeButton->setDefault(true);
    closeButton->setFocus();
    QApplication::alert(parentWidget() && isMinimized() ? parentWidget() : this);
}

void ProgressDialog::end()
{
    catchUp();
    if (!isDone)
        accept();
}

void ProgressDialog::askToAbort()
{
    if (!window.abortQuestion.isEmpty()
        && !user::confirm(window.abortQuestion, window.abortCaption, user::Icon::Warning))
        return;
    abort();
}

void ProgressDialog::abort()
{
    if (isDone)
        return accept();
    if (window.abortButton.isEmpty())
        return;
    progress.abort();
    abortButton->setEnabled(false);
}

// Escape does what the button would do, and so does the window's frame. Without it only the job ends itself.
void ProgressDialog::reject()
{
    if (abortButton->isVisible() && abortButton->isEnabled())
        askToAbort();
}

// The main window can't be used meanwhile, so it gives way and comes back together with this one.
void ProgressDialog::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::WindowStateChange && parentWidget()) {
        QWidget *owner = parentWidget()->window();
        owner->setWindowState(owner->windowState().setFlag(Qt::WindowMinimized, isMinimized()));
    }
    QDialog::changeEvent(event);
}
