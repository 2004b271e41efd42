// Loading the ownership sheets of the open valuation with everything that depends on them. Each subsystem adds its own
// step, which runs on the job's thread, with its log and bars. A step may read the valuation and change the sheets. What
// it has worked out for the valuation it hands over, since the windows behind the job's own go on painting:
//
//     loadSteps().add(800, "cards", [](LoadRun &run) {
//         run.log("\r\nNačítání datových karet ...\r\n");
//         Cards cards = readCards(run.valuation.folders.dkarty, run.sheets); // takes its time
//         run.handOver([&](PosudekData &valuation) { adopt(std::move(cards), valuation); });
//     });
#pragma once

#include "foundation/job.h"
#include "foundation/notices.h"
#include "valuation/open/openvaluation.h"

#include <QMutex>

// The sheets belong to the run for as long as it lives: the open valuation has none meanwhile.
class LoadRun {
public:
    // Made and ended on the UI thread.
    LoadRun(PosudekData &valuation, Progress2 &progress);
    ~LoadRun();

    const PosudekData &valuation; // to read only
    LoadedSheets &sheets;
    Progress2 &progress;
    const LV_Item *latestNew = nullptr; // of the extracts that the valuation didn't have before

    // Changes the valuation on the UI thread, where no window can paint at the same time, and waits for it. For that
    // moment it has its sheets. Keep it short: the windows stand still.
    void handOver(const std::function<void(PosudekData &)> &change);

    // Shows a new line of progress and empties its bar.
    void begin(int bar, const QString &caption, int steps);
    void log(const QString &text) { progress.AppendLog(text); }
    // Notes what went wrong; the window then stays open and lists it. From any thread.
    void fail(const QString &text);
    QString failures() const { return failed; }
    // Notes what nobody may overlook, such as a changed price; the window then stays open and lists it, too. Whole lines.
    void tell(const QString &text);
    QString news() const { return told; }

private:
    PosudekData &changeable;
    std::unique_ptr<LoadedSheets> taken = std::make_unique<LoadedSheets>();
    const notices::Hold quiet;
    QMutex mutex;
    QString failed;
    QString told;
};

// In the order of the data's dependence: 100 sheets, 200 deeds, 250 purchase prices, 300 relations, 400 registers,
// 500 places on the map, 600 floods, 700 risks, 750 the valuation's date, 800 data cards and analyses, 900 solar data.
Steps<LoadRun &> &loadSteps();

// Reads the sheets that aren't loaded yet and runs all steps over all sheets, in a window that closes by itself unless
// something failed or has to be told. Afterwards there is a main property if anything is valued.
void StartLoad(PosudekData &valuation);

// While one of these lives, what the loads tell and what failed is gathered here, and no window waits for a reader.
// A batch that opens valuations names it in the list that it closes with.
class LoadNews {
public:
    LoadNews();
    ~LoadNews();
    LoadNews(const LoadNews &) = delete;

    QString text, failures;
};
