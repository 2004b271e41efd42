#include "support/valuation_fixture.h"
#include "toolkit/frame/progressdialog.h"
#include "valuation/open/loadjob.h"

#include <QScopeGuard>
#include <QThread>

using Loading = ValuationFixture;

TEST_F(Loading, StepsChangeTheValuationOnlyWhereNoWindowCanPaint)
{
    load("farm.xml");
    const JobRunner before = installJobRunner(runInProgressDialog);
    const auto restore = qScopeGuard([&] {
        installJobRunner(before);
        loadSteps().add(800, "test", [](LoadRun &) {});
    });
    QStringList seen;
    const auto look = [&seen](const char *who) {
        const char *thread = QThread::currentThread() == qApp->thread() ? "windows" : "job";
        seen << QString("%1: %2, %3 sheets").arg(who, thread).arg(g_Posudek.sheets->items.size());
    };
    QObject view;
    notices::receive(Notice::CardsChanged, &view, [&] { look("notice"); });
    loadSteps().add(800, "test", [&](LoadRun &run) {
        look("step");
        notices::post(Notice::CardsChanged);
        run.handOver([&](PosudekData &) { look("handed over"); });
        EXPECT_THROW(run.handOver([](PosudekData &) { throw std::runtime_error("failed"); }), std::runtime_error);
        onUiThread([&] { look("paint"); });
        EXPECT_EQ(run.sheets.items.size(), 1u);
    });

    StartLoad(g_Posudek);
    QCoreApplication::processEvents();
    EXPECT_EQ(seen, QStringList({"step: job, 0 sheets", "handed over: windows, 1 sheets", "paint: windows, 0 sheets",
                                 "notice: windows, 1 sheets"}));
}
