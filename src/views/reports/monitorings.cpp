#include "views/reports/monitorings.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "reports/whole/monitoring.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/valuationlist.h"

#include <QFile>

static constexpr char jobTitle[] = "Výpis všech monitoringů do Wordu";

namespace {

struct Outcome {
    QString problem; // empty when the whole report lies in the folder
    bool isAborted = false;
};

} // namespace

static Outcome writeOpenOne(const QString &copy, const QString &status)
{
    const int result = runJob({.title = jobTitle, .abortButton = "Přerušit výpis"}, [&](Progress2 &job) {
        job.SetStatus(status);
        job.result = WriteMonitorReport(g_Posudek, job);
    });
    if (result == Progress2::Aborted)
        return {.isAborted = true};
    if (result != Progress2::Done && result != Progress2::DoneWithErrors)
        return {"výpis se nezdařil"};
    if (!CopyFileChecked(monitorPdfPath(g_Posudek), copy, false))
        return {"PDF nelze zkopírovat"};
    return {result == Progress2::Done ? "" : "výpis není úplný, chybí v něm mapa"};
}

static Outcome writeOne(const PosudekHead &head, const QString &group, const QString &folder, const QString &status)
{
    // One from an earlier run must not pass for today's.
    const QString copy = folder + "/Monitor_" + valuationFolderName(head) + ".pdf";
    QFile::remove(copy);
    if (QString holder; IsPosudekLocked(head, group, &holder))
        return {"uzamčeno uživatelem " + holder};
    if (head.damaged || !g_Posudek.Open(head, group))
        return {"nelze otevřít"};
    const Outcome outcome = writeOpenOne(copy, status);
    g_Posudek.Close();
    return outcome;
}

static void tellEnd(const QString &heading, const QStringList &problems, const QString &folder)
{
    constexpr qsizetype mostShown = 20;
    if (problems.isEmpty())
        return user::tell(heading, jobTitle);
    QStringList lines = problems.mid(0, mostShown);
    if (problems.size() > mostShown) {
        const QString name = "Nevypsano.txt";
        const bool isListed = writeFileSafely(folder + '/' + name, problems.join("\r\n").toUtf8());
        lines += QString("... (celkem %1%2)").arg(problems.size()).arg(isListed ? ", všechna v souboru " + name : "");
    }
    user::warn(heading + "\r\n\r\nVynechaná nebo neúplná ocenění:\r\n" + lines.join("\r\n"), jobTitle);
}

void writeAllMonitorings(const std::vector<PosudekHead> &heads, const QString &group)
{
    const QString folder = folders().temp + "/MONITOR";
    if (!user::confirm("Vypsat všechny monitoringy v načteném seznamu do Wordu ?", "Výpis monitoringů do Wordu")
        || CreateFolderPathChecked(folder) != 0)
        return;
    const platform::KeepAwake awake(true);
    QStringList problems;
    Outcome outcome;
    for (std::size_t index = 0; index < heads.size() && !outcome.isAborted; ++index) {
        const PosudekHead &head = heads[index];
        const QString name = listedName(head);
        outcome = writeOne(head, group, folder, QString("%1 z %2:  ").arg(index + 1).arg(heads.size()) + name);
        if (!outcome.problem.isEmpty())
            problems += name + " – " + outcome.problem;
    }
    tellEnd(outcome.isAborted ? "Přerušeno" : "Hotovo", problems, folder);
    platform::openWithDesktop(folder);
}
