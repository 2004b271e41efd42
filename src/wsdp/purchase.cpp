#include "wsdp/purchase.h"

#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/user.h"
#include "wsdp/login.h"
#include "wsdp/reportrow.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QThread>

#include <algorithm>

namespace {
class Purchase {
public:
    Purchase(CUZK_WSDP &client, Progress2 &progress, WsdpPurchased &result)
        : client(client)
        , progress(progress)
        , result(result)
    {
    }
    void run(const std::vector<quint64> &ids);

private:
    enum Next { GoOn, Stop };

    bool choose(quint64 id, const WsdpReports &listed);
    QString question(qint64 total) const;
    QString unreadablePrices() const;
    bool confirmAll();
    void buyAll();
    Next buy(const WsdpReportRow &agreed);
    QString folderProblem(const WsdpReportRow &report) const;
    bool confirmHigherPrice(const WsdpReportRow &agreed, const WsdpReport &now) const;
    Next fetchAndSave(const WsdpReportRow &report);
    std::optional<WsdpOrderRecord> whoHasItMeanwhile(const WsdpReportRow &report, const WsdpOrderRecord &record);
    void takeFileOf(const WsdpOrderRecord &other, const WsdpOrderRecord &record);
    WsdpReports fetch(const WsdpOrderRecord &record);
    Next save(const WsdpReportRow &report, const WsdpOrderRecord &record, const WsdpReports &fetched);
    Next leave(const WsdpReportRow &report, const WsdpVerdict &why);
    void tellWhatIsLeftToDo();

    CUZK_WSDP &client;
    Progress2 &progress;
    WsdpPurchased &result;
    const WsdpStorage storage{client.account.isTrial()};
    WsdpHoldings known{client.account};
    QSet<quint64> considered;
    QSet<quint64> paid;
    std::vector<WsdpReportRow> chosen;
    QSet<QString> agreedRepeats; // by what the question said of them
    QStringList problems, remarks;
};
} // namespace

void Purchase::run(const std::vector<quint64> &ids)
{
    // Without the folder nobody knows whose the reports are, so there is nothing to ask.
    if (const QString problem = storage.prepare(WsdpKind::Other); !problem.isEmpty())
        return user::error(problem, wsdpCaption);
    const WsdpReports listed = known.listReports(client);
    if (listed.verdict.failed())
        return listed.verdict.tell();
    for (const quint64 id : ids)
        choose(id, listed);

    if (!chosen.empty() && !confirmAll())
        return;
    buyAll();
    tellWhatIsLeftToDo();
}

// Puts a report among the chosen, after the one that pays for it. False when it can't be fetched.
bool Purchase::choose(quint64 id, const WsdpReports &listed)
{
    if (considered.contains(id))
        return std::ranges::count(chosen, id, &WsdpReport::id);
    considered += id;
    const WsdpReport *found = listed.find(id);
    if (!found) {
        problems += QString("Sestava %1 není v seznamu sestav.").arg(id);
        return false;
    }
    const WsdpReportRow report(*found, client.account, known);
    if (!report.canBeFetched()) {
        problems += report.FormatText() + " - není hotová nebo nemá cenu (stav: " + report.stav + ").";
        return false;
    }
    if (report.parent && report.state != WsdpReport::Paid) {
        const WsdpReport *parent = listed.find(report.parent);
        if (parent && parent->state == WsdpReport::Paid) {
            paid += parent->id;
        } else if (!choose(report.parent, listed)) {
            problems += report.FormatText() + " - nelze stáhnout bez nadřízené sestavy.";
            return false;
        }
    }
    chosen.push_back(report);
    return true;
}

// What is paid for by this account costs nothing any more, nor does anything of the trial service.
QString Purchase::question(qint64 total) const
{
    if (storage.trial)
        return "Stáhnout sestavy na zkoušku ? Nic se neplatí.";
    return total ? "Stáhnout sestavy za " + hellersToText(total) + " ?" : "Stáhnout sestavy ?";
}

// Archives of prices are processed with the register's data, which nobody provides without a server.
QString Purchase::unreadablePrices() const
{
    const auto areUnreadable = [](const WsdpReportRow &report) {
        return report.record && report.record->subject.kind == WsdpKind::Prices
               && g_RuianManager.IsKuOutdated(report.record->subject.KU_Kod) != 0;
    };
    const QString missing = g_RuianManager.missingServer();
    if (missing.isEmpty() || std::ranges::none_of(chosen, areUnreadable))
        return {};
    return "POZOR: cenové údaje program bez dat RUIAN nepřečte.\r\n" + missing + "\r\n\r\n";
}

bool Purchase::confirmAll()
{
    QStringList lines;
    qint64 total = 0;
    for (const WsdpReportRow &report : chosen) {
        const QString price = report.state == WsdpReport::Paid ? "již zaplaceno" : report.priceText();
        lines += report.FormatText() + ":  " + price + report.ownerRemark();
        if (!report.alreadyHad.isEmpty())
            lines.back() += " - POZOR: " + report.alreadyHad;
        agreedRepeats += report.alreadyHad;
        total += report.due();
    }
    // A long list is scrolled, the heading stays in sight.
    return user::show({.text = client.account.FormatText() + "\r\n\r\n" + unreadablePrices() + lines.join("\r\n")
                               + "\r\n\r\nCelkem k zaplacení:  " + hellersToText(total),
                       .caption = wsdpCaption,
                       .heading = question(total),
                       .icon = user::Icon::Question,
                       .buttons = user::Buttons::YesNo,
                       .proposesNo = true})
           == user::Answer::Yes;
}

void Purchase::buyAll()
{
    progress.setBusy(0, chosen.size() == 1);
    progress.setRange(0, int(chosen.size()));
    for (const WsdpReportRow &report : chosen) {
        if (client.stopped() || buy(report) == Stop)
            return;
        progress.advance(0);
    }
}

Purchase::Next Purchase::buy(const WsdpReportRow &agreed)
{
    progress.SetLine1(agreed.subjectText());
    if (const QString problem = folderProblem(agreed); !problem.isEmpty())
        return leave(agreed, {WsdpVerdict::NotSent, problem});

    const WsdpReports listed = seznamSestav(client, agreed.id);
    if (listed.verdict.failed())
        return leave(agreed, listed.verdict);
    const WsdpReport *now = listed.find(agreed.id);
    if (!now || !now->canBeFetched())
        return leave(agreed, {WsdpVerdict::Refused, "Už ji nelze stáhnout."});
    if (now->parent && now->state != WsdpReport::Paid && !paid.contains(now->parent))
        return leave(agreed, {WsdpVerdict::Refused, "Nadřízená sestava není zaplacena."});
    known.refresh();
    const WsdpReportRow present(*now, client.account, known);
    if (agreed.record && !present.record) // the shared disk has gone, and only its empty place is left
        return leave(agreed, {WsdpVerdict::NotSent, "Adresář KN není dostupný: záznam o objednávce v něm chybí."});
    if (present.due() <= agreed.due())
        return fetchAndSave(present);
    // A question can stay open for hours, so all is checked again after it.
    return confirmHigherPrice(agreed, present) ? buy(present) : GoOn;
}

QString Purchase::folderProblem(const WsdpReportRow &report) const
{
    // A file of an unknown kind can at least stay where every file is written first.
    const QString problem = storage.prepare(WsdpKind::Other);
    return problem.isEmpty() && report.record ? storage.prepare(report.record->subject.kind) : problem;
}

bool Purchase::confirmHigherPrice(const WsdpReportRow &agreed, const WsdpReport &now) const
{
    return user::confirm(client.account.FormatText() + "\r\n\r\n" + agreed.FormatText()
                             + QString("\r\n\r\nCena se zvýšila z %1 na %2.\r\n\r\nStáhnout sestavu za novou cenu ?")
                                   .arg(hellersToText(agreed.due()), hellersToText(now.due())),
                         wsdpCaption, user::Icon::Warning);
}

Purchase::Next Purchase::fetchAndSave(const WsdpReportRow &report)
{
    // From here on even a crash leaves a trace.
    WsdpOrderRecord record = report.record.value_or(WsdpOrderRecord::begin(client.account, report.id));
    if (!report.record)
        record.orderedOn = DateDMY::from(report.datumPozadavku.date());
    record.fetchBegun = true;
    if (!record.save())
        return Stop;
    const auto leaveNoTrace = [&] { report.record ? void(report.record->save()) : record.remove(); };
    if (const auto other = whoHasItMeanwhile(report, report.record.value_or(record))) {
        leaveNoTrace();
        remarks += report.FormatText() + " - nestaženo a nezaplaceno: " + known.stateOf(*other) + '.';
        takeFileOf(*other, record);
        return GoOn;
    }

    const WsdpReports fetched = fetch(record);
    const WsdpVerdict &verdict = fetched.verdict;
    if (fetched.file.isEmpty() && verdict.failed() && verdict.outcome != WsdpVerdict::Unknown) {
        leaveNoTrace(); // the office has said no, or has heard nothing
        return leave(report, verdict);
    }
    if (fetched.file.isEmpty())
        return leave(report, {WsdpVerdict::Unknown, ("Soubor nedorazil. " + verdict.text).trimmed() + wsdpMayBePaid});
    paid += report.id;
    return save(report, record, fetched);
}

Purchase::Next Purchase::save(const WsdpReportRow &report, const WsdpOrderRecord &record, const WsdpReports &fetched)
{
    const WsdpVerdict &verdict = fetched.verdict;
    QString error;
    const auto saved = saveReportFile(record, report.format, fetched.file, error);
    if (!saved)
        return leave(report, {WsdpVerdict::Unknown, "Soubor se nepodařilo uložit: " + error + wsdpMayBePaid});
    result.files.push_back(*saved);
    if (!verdict.text.isEmpty())
        remarks += report.FormatText() + " - " + verdict.text;
    return verdict.stopsBatch() ? Stop : GoOn;
}

// Looked up after the report's own record is written: of two programs that come here at once, at least one then sees the
// other's.
std::optional<WsdpOrderRecord> Purchase::whoHasItMeanwhile(const WsdpReportRow &report, const WsdpOrderRecord &record)
{
    known.refresh();
    QDeadlineTimer patience(std::chrono::seconds(30));
    while (report.due() > 0 && known.mayBeArriving(record) && !client.stopped() && !patience.hasExpired()) {
        QThread::msleep(100);
        known.refresh();
    }
    auto other = report.due() > 0 ? known.otherOf(record) : std::nullopt;
    // Of two who begin in the same instant each sees the other. Who has the later report steps back, and the other one
    // waits for that, or neither would buy it.
    const QDeadlineTimer instant(std::chrono::seconds(3));
    while (other && other->id > record.id && other->isBegunButUnsaved() && !client.stopped() && !instant.hasExpired()) {
        QThread::msleep(100);
        other = known.otherOf(record);
    }
    return other && !agreedRepeats.contains(known.stateOf(*other)) ? other : std::nullopt;
}

// What a colleague has bought does for the valuation, too, and for the PDF that was ordered along with the sheet.
void Purchase::takeFileOf(const WsdpOrderRecord &other, const WsdpOrderRecord &record)
{
    const QString path = other.savedPath();
    if (path.isEmpty() || other.savedAs == WsdpKind::Other)
        return;
    if (!result.paths(other.savedAs).contains(path))
        result.files.push_back({other.id, other.savedAs, path});
    if (other.savedAs == WsdpKind::Sheet)
        tellPdfItsSheet(record.partner, other);
}

// An answer that holds no readable file may be all that there is of a paid report, so it is kept until a file is saved.
// What the office lists as paid comes once more for nothing.
WsdpReports Purchase::fetch(const WsdpOrderRecord &record)
{
    WsdpReports fetched = vratSestavu(client, record.id);
    if (fetched.unreadable.isEmpty())
        return fetched;
    const QString kept = keepUnreadableAnswer(record, fetched.unreadable);
    const WsdpReports listed = seznamSestav(client, record.id);
    const WsdpReport *now = listed.find(record.id);
    if (now && now->state != WsdpReport::Paid) {
        removeUnreadableAnswer(record);
        return fetched;
    }
    if (now)
        if (WsdpReports again = vratSestavu(client, record.id); !again.file.isEmpty())
            return again;
    fetched.verdict.text += "\r\nOdpověď služby je uložena zde:\r\n" + QDir::toNativeSeparators(kept);
    return fetched;
}

Purchase::Next Purchase::leave(const WsdpReportRow &report, const WsdpVerdict &why)
{
    if (!why.text.isEmpty())
        problems += report.FormatText() + " - " + why.text;
    return why.stopsBatch() ? Stop : GoOn;
}

void Purchase::tellWhatIsLeftToDo()
{
    for (WsdpSavedFile &file : result.files) {
        // A sheet takes along the PDF that came before it.
        if (const auto record = WsdpOrderRecord::load(storage, file.report); record && !FileExists(file.path))
            file = {file.report, record->savedAs, record->savedPath()};
        if (!file.problem.isEmpty())
            remarks += "Soubor je uložen, ale ještě není zařazen. Zařadí se při příštím načtení seznamu sestav.\r\n"
                       + QDir::toNativeSeparators(file.path) + "\r\n" + file.problem;
        else if (file.kind == WsdpKind::Other)
            remarks +=
                "Soubor program neumí přečíst nebo zařadit. Je uložen zde:\r\n" + QDir::toNativeSeparators(file.path);
    }
    if (result.has(WsdpKind::Prices))
        remarks += QString("Stažené cenové údaje je před prohlížením nutné zpracovat (ČÚZK KN - Zpracovat stažené CÚ).")
                   + (storage.trial ? "\r\nÚdaje z prostředí na zkoušku se nezpracovávají." : "");
    if (!remarks.isEmpty())
        user::tell(remarks.join("\r\n\r\n"), wsdpCaption);
    if (!problems.isEmpty()) // last, where they are remembered
        user::error(problems.join("\r\n\r\n"), wsdpCaption);
}

QStringList WsdpPurchased::paths(WsdpKind kind) const
{
    QStringList found;
    for (const WsdpSavedFile &file : files)
        if (file.kind == kind)
            found += file.path;
    return found;
}

WsdpPurchased purchaseReports(const std::vector<quint64> &ids)
{
    WsdpPurchased result{g_WsdpLogin.account().isTrial()};
    if (!ids.empty())
        g_WsdpLogin.run("Stahování sestav",
                        [&](CUZK_WSDP &client, Progress2 &progress) { Purchase(client, progress, result).run(ids); });
    return result;
}
