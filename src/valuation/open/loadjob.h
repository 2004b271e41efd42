// Loading the ownership sheets of the open valuation with everything that depends on them. Each subsystem adds its own
// step; see loadSteps().
#pragma once

#include "foundation/job.h"
#include "valuation/open/openvaluation.h"

#include <QMutex>

// What the steps of one run work on, on a thread of its own. The sheets belong to the run: the open valuation has none
// until it ends.
class LoadRun {
public:
    LoadRun(const PosudekData &valuation, LoadedSheets &sheets, Progress2 &progress)
        : valuation(valuation)
        , sheets(sheets)
        , progress(progress)
    {
    }
    const PosudekData &valuation; // to read only
    LoadedSheets &sheets;
    Progress2 &progress;

    // Shows a new line of progress and empties its bar.
    void begin(int bar, const QString &caption, int steps);
    void log(const QString &text) { progress.AppendLog(text); }
    // Notes what went wrong; the window then stays open and lists it. From any thread.
    void fail(const QString &text);
    QString failures() const { return failed; }

private:
    QMutex mutex;
    QString failed;
};

struct LoadSteps {
    // In the background, in the order of the data's dependence: 100 sheets, 200 deeds, 300 relations, 400 registers,
    // 500 places on the map, 600 floods, 700 risks, 800 data cards, 900 solar data.
    Steps<LoadRun &> loading;
    // Afterwards, when the open valuation has its sheets again.
    Steps<PosudekData &> loaded;
};
LoadSteps &loadSteps();

// Reads the sheets that aren't loaded yet and runs all steps over all sheets, in a window that closes by itself unless
// something failed. Afterwards there is a main property if anything is valued.
void StartLoad(PosudekData &valuation);
