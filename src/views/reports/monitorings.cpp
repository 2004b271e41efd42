#include "views/reports/monitorings.h"

#include "documents/package/properties.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/joined.h"
#include "foundation/user.h"
#include "platform/platform.h"
#include "reports/whole/monitoring.h"
#include "reports/whole/parties.h"
#include "reports/whole/reportwriter.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/valuationlist.h"
#include "views/reports/writeandopen.h"

#include <QFile>

static constexpr char jobTitle[] = "Výpis všech monitoringů do Wordu";

namespace {

struct Outcome {
    QString problem; // empty when the whole report lies in the folder
    bool isAborted = false;
    QString formerAuthor = {}; // if the valuation's reports named another person until now
};

} // namespace

// What the log of one report says, which nobody sees in a batch.
static QString remarksOf(const QString &log)
{
    constexpr qsizetype mostTold = 3;
    const QStringList lines = log.split("\r\n", Qt::SkipEmptyParts);
    return lines.mid(0, mostTold).join("; ") + (lines.size() > mostTold ? " ..." : "");
}

static QString formerAuthor()
{
    for (const QString &path : {g_Posudek.folders.exports + "/Monitor.docx", reportPath(g_Posudek)})
        if (const QString author = authorOfDocument(path); !author.isEmpty())
            return isByAnother(author, authorOf(*g_Posudek.head)) ? author : QString();
    return {};
}

static Outcome writeOpenOne(const QString &copy, const QString &status)
{
    const QString author = formerAuthor();
    QString remarks;
    const int result = runJob({.title = jobTitle, .abortButton = "Přerušit výpis"}, [&](Progress2 &job) {
        job.SetStatus(status);
        job.result = WriteMonitorReport(g_Posudek, job);
        remarks = remarksOf(job.log());
    });
    if (result == Progress2::Aborted)
        return {.isAborted = true};
    if (result != Progress2::Done && result != Progress2::DoneWithErrors)
        return {"výpis se nezdařil"};
    if (!CopyFileChecked(monitorPdfPath(g_Posudek), copy, false))
        return {.problem = "PDF nelze zkopírovat", .formerAuthor = author};
    return {.problem = result == Progress2::Done ? remarks : joined({"výpis není úplný", remarks}, ": "),
            .formerAuthor = author};
}

static QString copyOf(const PosudekHead &head, const QString &folder)
{
    return folder + "/Monitor_" + valuationFolderName(head) + ".pdf";
}

// Somebody may have signed one of them.
static QStringList replacedFiles(const std::vector<PosudekHead> &heads, const QString &group, const QString &folder)
{
    QStringList files;
    for (const PosudekHead &head : heads) {
        const QString report = valuationFolder(head, group) + "/EXPORT/Monitor";
        files += {report + ".docx", report + ".pdf", copyOf(head, folder)};
    }
    return files;
}

static QStringList unreadFiles(const PosudekData &valuation)
{
    QStringList names;
    for (const PosudekLVitem &file : valuation.sheets->list.LV)
        if (!file.loaded)
            names += file.LV_FNAME;
    return names;
}

static Outcome writeOne(const PosudekHead &head, const QString &group, const QString &folder, const QString &status)
{
    // One from an earlier run must not pass for today's.
    const QString copy = copyOf(head, folder);
    QFile::remove(copy);
    if (QString holder; IsPosudekLocked(head, group, &holder))
        return {"uzamčeno uživatelem " + holder};
    if (head.damaged || !g_Posudek.Open(head, group))
        return {"nelze otevřít"};
    // The bank would take a report that lacks properties for the whole one.
    const QStringList unread = unreadFiles(g_Posudek);
    const Outcome outcome =
        unread.isEmpty() ? writeOpenOne(copy, status) : Outcome{"nevypsáno, nelze načíst " + unread.join(", ")};
    g_Posudek.Close();
    return outcome;
}

// The first lines under their heading; a file in the folder holds all of them when there are more.
static QString excerpt(const QString &heading, const QStringList &lines, const QString &folder, const QString &fileName)
{
    constexpr qsizetype mostShown = 20;
    if (lines.isEmpty())
        return {};
    QStringList shown = lines.mid(0, mostShown);
    if (lines.size() > mostShown) {
        const bool isListed = writeFileSafely(folder + '/' + fileName, lines.join("\r\n").toUtf8());
        shown += QString("... (celkem %1%2)").arg(lines.size()).arg(isListed ? ", všechna v souboru " + fileName : "");
    }
    return "\r\n\r\n" + heading + "\r\n" + shown.join("\r\n");
}

static void tellEnd(const QString &heading, const QStringList &problems, const QStringList &authors,
                    const QStringList &failures, const QStringList &news, const QString &folder)
{
    const QString notes =
        excerpt("Vynechaná nebo neúplná ocenění:", problems, folder, "Nevypsano.txt")
        + excerpt("Při otevírání ocenění nastaly chyby:", failures, folder, "Chyby.txt")
        + excerpt("Monitoring uvádí jiného zpracovatele než dosud:", authors, folder, "Zpracovatele.txt")
        + excerpt("Při otevírání ocenění se změnilo:", news, folder, "Zmeny.txt");
    if (notes.isEmpty())
        user::tell(heading, jobTitle);
    else
        user::warn(heading + notes, jobTitle);
}

void writeAllMonitorings(const std::vector<PosudekHead> &heads, const QString &group)
{
    const QString folder = folders().temp + "/MONITOR";
    if (!user::confirm("Vypsat všechny monitoringy v načteném seznamu do Wordu ?", "Výpis monitoringů do Wordu")
        || CreateFolderPathChecked(folder) != 0 || !mayReplace(replacedFiles(heads, group, folder)))
        return;
    const platform::KeepAwake awake(true);
    QStringList problems, authors, failures, allNews;
    Outcome outcome;
    for (std::size_t index = 0; index < heads.size() && !outcome.isAborted; ++index) {
        const PosudekHead &head = heads[index];
        const QString name = listedName(head);
        const LoadNews news;
        outcome = writeOne(head, group, folder, QString("%1 z %2:  ").arg(index + 1).arg(heads.size()) + name);
        for (const auto &[told, lines] : {std::pair(&news.text, &allNews), {&news.failures, &failures}})
            if (!told->isEmpty())
                *lines += QStringList(name) + told->split("\r\n", Qt::SkipEmptyParts);
        if (!outcome.problem.isEmpty())
            problems += name + " – " + outcome.problem;
        if (!outcome.formerAuthor.isEmpty())
            authors += name + " – dosud " + outcome.formerAuthor + ", nyní " + authorsText(authorOf(head));
    }
    tellEnd(outcome.isAborted ? "Přerušeno" : "Hotovo", problems, authors, failures, allNews, folder);
    platform::openWithDesktop(folder);
}
