#include "reports/solar/fvebatch.h"

#include "documents/layout/layout.h"
#include "foundation/parallel.h"
#include "reports/solar/fvereport.h"
#include "valuation/open/openvaluation.h"

#include <QElapsedTimer>

#include <mutex>

namespace {

// What happened to each building, told in their order though they are finished in any.
class Outcomes {
public:
    Outcomes(const std::vector<FveBuilding> &buildings, Progress2 &job)
        : buildings(buildings)
        , job(job)
        , outcomes(buildings.size())
    {
    }

    void add(std::size_t index, FveOutcome outcome)
    {
        const std::lock_guard lock(mutex);
        outcomes[index] = std::move(outcome);
        for (; told < outcomes.size() && outcomes[told]; ++told)
            tell(buildings[told], *outcomes[told]);
    }

    bool hasErrors() const { return errors > 0; }
    QString summary() const
    {
        QString text = QString("   Zpracováno %1").arg(written);
        for (const auto &[name, count] :
             {std::pair("Vynecháno", skipped), {"Bez soláru", withoutData}, {"CHYBNÉ", errors}})
            if (count > 0)
                text += QString(",  %1 %2").arg(name).arg(count);
        return text;
    }

private:
    void tell(const FveBuilding &building, const FveOutcome &outcome)
    {
        QString result;
        switch (outcome.result) {
        case FveOutcome::Stopped: return;
        case FveOutcome::Written: ++written; break;
        case FveOutcome::WrittenBefore: ++skipped; break;
        case FveOutcome::NoSolarData:
            ++withoutData;
            result = "   Nemá solární data\r\n";
            break;
        default:
            ++errors;
            result = "   Error\r\n";
            job.AppendProblem(building.text + "\r\n" + outcome.log);
        }
        job.AppendLog(building.text + "\r\n" + outcome.log + result);
    }

    const std::vector<FveBuilding> &buildings;
    Progress2 &job;
    std::mutex mutex;
    std::vector<std::optional<FveOutcome>> outcomes;
    std::size_t told = 0;
    int written = 0, skipped = 0, withoutData = 0, errors = 0;
};

} // namespace

void writeFveReports(const PosudekData &valuation, bool onlyNew, Progress2 &job, bool keepsEdited)
{
    const layout::KeepRunning office;
    QElapsedTimer clock;
    clock.start();
    job.SetLine1("Nemovitosti");
    const std::vector<FveBuilding> all = fveBuildings(valuation);
    std::vector<FveBuilding> buildings;
    std::ranges::copy_if(all, std::back_inserter(buildings), &FveBuilding::isValued);
    job.setRange(0, int(buildings.size()));

    Outcomes outcomes(buildings, job);
    FveRun run{
        .valuation = valuation, .onlyNew = onlyNew, .keepsEdited = onlyNew || keepsEdited, .stop = job.abortRequest()};
    inParallel(buildings.size(), [&](std::size_t index) {
        FveOutcome outcome = job.aborted() ? FveOutcome{FveOutcome::Stopped} : WriteFveReport(buildings[index], run);
        if (outcome.result != FveOutcome::Stopped)
            job.advance(0);
        outcomes.add(index, std::move(outcome));
    });
    job.AppendLog(discardFormerReports(all, valuation));
    job.AppendLog(doneLine(clock.elapsed()) + outcomes.summary());
    job.result = outcomes.hasErrors() ? Progress2::DoneWithErrors : Progress2::Done;
    job.ShowDone(outcomes.hasErrors() ? "HOTOVO - CHYBA !" : "HOTOVO");
}
