#include "support/test_user.h"
#include "toolkit/frame/progressdialog.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QCloseEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QTest>

#include <atomic>

struct ProgressDialogTest : testing::Test {
    ProgressDialogTest() { before = installJobRunner(runInProgressDialog); }
    ~ProgressDialogTest() override { installJobRunner(before); }

    // Does something with the open window as soon as the condition holds, while the job runs.
    void whileRunning(std::function<bool()> condition, std::function<void()> act)
    {
        QTimer::singleShot(0, qApp, [=, this] {
            EXPECT_TRUE(QTest::qWaitFor([&] { return dialog() && condition(); }));
            act();
            acted = true;
        });
    }
    static QDialog *dialog() { return qobject_cast<QDialog *>(QApplication::activeModalWidget()); }
    static QPushButton *button(const QString &text)
    {
        for (auto *button : dialog()->findChildren<QPushButton *>())
            if (button->text() == text && button->isVisible())
                return button;
        return nullptr;
    }

    TestUser user;
    JobRunner before;
    std::atomic<bool> acted = false;
};

TEST_F(ProgressDialogTest, ShowsWhatTheJobReportsAndClosesWithIt)
{
    QStringList labels;
    QString log;
    int position = 0;
    whileRunning([] { return dialog()->findChild<QPlainTextEdit *>()->toPlainText().endsWith("2\n"); },
                 [&] {
                     for (const auto *label : dialog()->findChildren<QLabel *>())
                         labels += label->text();
                     log = dialog()->findChild<QPlainTextEdit *>()->toPlainText();
                     position = dialog()->findChild<QProgressBar *>()->value();
                 });
    const int result = runJob({.title = "Export", .bars = {JobWindow::Normal}, .log = true}, [&](Progress2 &job) {
        job.SetStatus("Zapisuji");
        job.SetLine1("Parcely");
        job.setRange(0, 1000);
        for (int i = 0; i < 700; ++i)
            job.advance(0);
        job.AppendLog("1\r\n");
        job.AppendLog("2\r\n");
        while (!acted)
            QThread::msleep(1);
        job.result = Progress2::Done;
    });
    EXPECT_EQ(result, Progress2::Done);
    EXPECT_THAT(labels, testing::IsSupersetOf({QString("Zapisuji"), QString("Parcely")}));
    EXPECT_EQ(log, "1\n2\n");
    EXPECT_EQ(position, 700);
}

TEST_F(ProgressDialogTest, FinishedJobLeavesTheWindowToTheUserWithItsProblemsLast)
{
    whileRunning([] { return button("HOTOVO") != nullptr; },
                 [] {
                     QTest::keyClick(dialog(), Qt::Key_Escape);
                     dialog()->close();
                     QTest::qWait(60);
                     ASSERT_TRUE(dialog()) << "only its button closes it";
                     EXPECT_EQ(dialog()->findChild<QPlainTextEdit *>()->toPlainText(),
                               "1\n2\n\nHOTOVO  (0.0 s)\n\nNevyplněno: název\n");
                     button("HOTOVO")->click();
                 });
    runJob({.title = "Export", .log = true, .abortButton = "Přerušit"}, [](Progress2 &job) {
        job.AppendLog("1\r\n");
        job.AppendProblem("Nevyplněno: název\r\n");
        job.AppendLog("2\r\n");
        job.AppendLog(doneLine(0));
        job.ShowDone("HOTOVO");
    });
    EXPECT_TRUE(acted);
}

TEST_F(ProgressDialogTest, StopsOnlyWhenTheUserConfirms)
{
    user.willAnswer({user::Answer::No, user::Answer::Yes});
    bool stoppedAfterNo = true;
    Progress2 progress;
    whileRunning([] { return true; },
                 [&] {
                     button("Přerušit")->click();
                     stoppedAfterNo = progress.aborted();
                     QTest::keyClick(dialog(), Qt::Key_Escape);
                     EXPECT_FALSE(button("Přerušit")->isEnabled());
                     QTest::keyClick(dialog(), Qt::Key_Escape); // it has been asked
                 });
    runJob({.title = "Export", .abortButton = "Přerušit", .abortQuestion = "Opravdu ?"}, progress, [](Progress2 &job) {
        while (!job.aborted())
            QThread::msleep(1);
        job.result = Progress2::Aborted;
    });
    EXPECT_FALSE(stoppedAfterNo);
    EXPECT_EQ(progress.result, Progress2::Aborted);
    EXPECT_THAT(user.heard, testing::ElementsAre("Opravdu ?", "Opravdu ?"));
}

TEST_F(ProgressDialogTest, FailedJobClosesItsWindowAndIsTold)
{
    const int result = runJob({.title = "Export"}, [](Progress2 &) { throw std::runtime_error("disk full"); });
    EXPECT_EQ(result, Progress2::NotStarted);
    EXPECT_THAT(user.heard, testing::ElementsAre("disk full"));
}
