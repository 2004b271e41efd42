#include "foundation/job.h"

#include "foundation/user.h"

#include <QCoreApplication>
#include <QThread>

#include <exception>

ProgressView Progress2::silent;

void Progress2::setView(ProgressView *shown)
{
    view = shown ? shown : &silent;
}

void Progress2::AppendLog(const QString &text)
{
    logText += text;
    view->appendLog(text);
}

void Progress2::ShowDone(const QString &buttonText)
{
    if (!problems.isEmpty())
        AppendLog((logText.isEmpty() || logText.endsWith('\n') ? "\r\n" : "\r\n\r\n") + std::exchange(problems, {}));
    view->showDone(buttonText);
}

QString doneLine(qint64 milliseconds)
{
    return QString("\r\nHOTOVO  (%1 s)").arg(double(milliseconds) / 1000, 0, 'f', 1);
}

void onUiThread(const std::function<void()> &task)
{
    QCoreApplication *application = QCoreApplication::instance();
    if (!application || QThread::currentThread() == application->thread())
        return task();
    std::exception_ptr failure;
    const auto guarded = [&] {
        try {
            task();
        } catch (...) {
            failure = std::current_exception();
        }
    };
    QMetaObject::invokeMethod(application, guarded, Qt::BlockingQueuedConnection);
    if (failure)
        std::rethrow_exception(failure);
}

static JobRunner runner = [](const JobWindow &, Progress2 &progress, const JobTask &task) { task(progress); };

JobRunner installJobRunner(JobRunner newRunner)
{
    return std::exchange(runner, std::move(newRunner));
}

int runJob(const JobWindow &window, const JobTask &task)
{
    Progress2 progress;
    return runJob(window, progress, task);
}

int runJob(const JobWindow &window, Progress2 &progress, const JobTask &task)
{
    QString failure;
    runner(window, progress, [&](Progress2 &running) {
        try {
            task(running);
        } catch (const std::exception &exception) {
            running.result = Progress2::NotStarted;
            failure = QString::fromUtf8(exception.what());
        }
    });
    if (!failure.isEmpty())
        user::error(failure, window.title);
    return progress.result;
}
