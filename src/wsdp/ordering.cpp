#include "wsdp/ordering.h"

#include "foundation/job.h"
#include "foundation/user.h"
#include "wsdp/holdings.h"
#include "wsdp/login.h"
#include "wsdp/orderlists.h"
#include "wsdp/orderrequest.h"
#include "wsdp/report.h"

#include <QDeadlineTimer>
#include <QThread>

DateDMY WsdpDate::datumK() const
{
    return isSet && isHistoricDay(date) ? date : DateDMY();
}

namespace {
// An item of a list on its way.
struct Entry {
    WsdpSubject subject;
    WsdpOrderState state;
    bool withPdf = false;
    bool accepted = false;

    // The reports that it still needs.
    std::vector<WsdpSubject> wanted() const
    {
        std::vector<WsdpSubject> reports;
        if (!state.firstReport)
            reports.push_back(subject);
        if (withPdf)
            reports.emplace_back(subject).kind = WsdpKind::SheetPdf;
        return reports;
    }
};

// The job that sends the entries one after the other.
class Batch {
public:
    Batch(CUZK_WSDP &client, Progress2 &progress, const WsdpDate &terms)
        : client(client)
        , progress(progress)
        , terms(terms)
    {
    }
    WsdpOrdered run(std::vector<Entry> &entries);

private:
    bool canBegin(WsdpKind kind) const;
    void takeSheetOfToday(Entry &entry) const;
    QStringList whyRepeat(const WsdpSubject &report, const Entry &entry) const;
    QStringList repeats(std::vector<Entry> &entries) const;
    void askAboutRepeats(std::vector<Entry> &entries);
    bool isAgreed(const WsdpSubject &report, const QStringList &reasons, WsdpOrderState &state);
    void send(Entry &entry);
    quint64 generate(const WsdpSubject &report, WsdpOrderState &state);
    void awaitTurn() const;
    void record(quint64 id, const WsdpSubject &report, quint64 partner, bool isRepeat);

    CUZK_WSDP &client;
    Progress2 &progress;
    const WsdpDate &terms;
    const WsdpStorage storage{client.account.isTrial()};
    WsdpHoldings known{client.account};
    QStringList asked; // each repeat that the user knows of
    bool repeatsWanted = false;
    bool ended = false;
    QStringList news;
    WsdpOrdered result;

    static inline QDeadlineTimer nextTurn; // also of the next batch
};
} // namespace

WsdpOrdered Batch::run(std::vector<Entry> &entries)
{
    if (!canBegin(entries.front().subject.kind))
        return result;
    askAboutRepeats(entries);
    // The missing prices of a district are hundreds of items, which take minutes.
    progress.setBusy(0, entries.size() == 1);
    progress.setRange(0, int(entries.size()));
    for (auto entry = entries.begin(); entry != entries.end() && !ended; ++entry) {
        send(*entry);
        progress.advance(0);
    }
    if (!news.isEmpty())
        user::warn(news.join("\r\n\r\n"), wsdpCaption);
    return result;
}

bool Batch::canBegin(WsdpKind kind) const
{
    QString problem;
    if (kind == WsdpKind::Deed && client.account.isTrial())
        problem = "V prostředí na zkoušku nelze listiny objednat.";
    else if (client.account.isFree() && (terms.cisloJednaci->trimmed().isEmpty() || !terms.ucelKod))
        problem = "Bezúplatný účet musí uvést číslo jednací a účel.";
    else
        problem = storage.prepare(WsdpKind::Other);
    if (!problem.isEmpty())
        user::error(problem, wsdpCaption);
    return problem.isEmpty();
}

// A sheet and its PDF have to tell the same. One that was ordered today needs only the PDF.
void Batch::takeSheetOfToday(Entry &entry) const
{
    WsdpOrderState &state = entry.state;
    if (!entry.withPdf)
        return;
    if (const WsdpOrderRecord *sheet = known.sheetWithoutPdf(entry.subject))
        state.firstReport = sheet->id;
    else if (known.find(state.firstReport))
        state.firstReport = 0;
}

// Empty for what neither the user nor a colleague has or has ordered, as far as the program knows.
QStringList Batch::whyRepeat(const WsdpSubject &report, const Entry &entry) const
{
    QStringList reasons = known.whyNotOrder(report);
    if (reasons.isEmpty() && entry.state.uncertain)
        reasons += "možná již objednáno, zkontrolujte seznam sestav";
    return reasons;
}

static QString repeatText(const WsdpSubject &report, const QString &reason)
{
    return report.FormatText() + " - " + reason;
}

QStringList Batch::repeats(std::vector<Entry> &entries) const
{
    QStringList found;
    for (Entry &entry : entries) {
        takeSheetOfToday(entry);
        for (const WsdpSubject &report : entry.wanted())
            for (const QString &reason : whyRepeat(report, entry))
                found += repeatText(report, reason);
    }
    return found;
}

void Batch::askAboutRepeats(std::vector<Entry> &entries)
{
    if (repeats(entries).isEmpty())
        return;
    known.listReports(client); // what the office couldn't make isn't ordered
    asked = repeats(entries);
    if (asked.isEmpty())
        return;
    const QString advice =
        "Nová objednávka je nový nákup. Zaplacenou sestavu lze ze seznamu sestav stáhnout znovu zdarma.\r\n\r\n";
    repeatsWanted = user::show({.text = advice + asked.join("\r\n"),
                                .caption = wsdpCaption,
                                .heading = "Objednat tyto položky znovu ?",
                                .icon = user::Icon::Warning,
                                .buttons = user::Buttons::YesNo})
                    == user::Answer::Yes;
}

// What a colleague has ordered since the question isn't covered by its answer.
bool Batch::isAgreed(const WsdpSubject &report, const QStringList &reasons, WsdpOrderState &state)
{
    for (const QString &reason : reasons) {
        const QString repeat = repeatText(report, reason);
        const bool isNew = !asked.contains(repeat);
        if (repeatsWanted && !isNew)
            continue;
        state.message = reason;
        state.isHad = true;
        if (isNew)
            news += repeat + ". Mezitím to přibylo, proto se neobjednalo znovu.";
        return false;
    }
    return true;
}

void Batch::send(Entry &entry)
{
    WsdpOrderState &state = entry.state;
    takeSheetOfToday(entry);
    for (const WsdpSubject &report : entry.wanted()) {
        awaitTurn();
        known.refresh();
        const QStringList reasons = whyRepeat(report, entry);
        if (!isAgreed(report, reasons, state))
            return;
        const quint64 id = ended ? 0 : generate(report, state);
        if (!id)
            return;
        record(id, report, state.firstReport, !reasons.isEmpty());
        state = {.firstReport = id, .firstDatumK = report.datumK};
    }
    entry.accepted = true;
}

// The new report's id, or 0.
quint64 Batch::generate(const WsdpSubject &report, WsdpOrderState &state)
{
    state.isHad = false;
    WsdpRequest request = orderRequest(report);
    if (client.account.isFree())
        request.text("cisloJednaci", terms.cisloJednaci).number("ucelKod", terms.ucelKod);
    progress.SetLine1(report.FormatText());
    WsdpReports answer = readReports(client.call(request));
    if (request.problem().isEmpty()) // otherwise nothing was sent
        nextTurn.setRemainingTime(g_WsdpPause, Qt::PreciseTimer);
    WsdpVerdict &verdict = answer.verdict;
    const quint64 id = answer.reports.empty() ? 0 : answer.reports.front().id;
    if (!id && verdict.outcome == WsdpVerdict::Done)
        verdict = {WsdpVerdict::Unknown, "Služba neuvedla číslo sestavy."};
    if (!id && verdict.outcome == WsdpVerdict::Unknown) {
        state.uncertain = result.uncertain = true;
        verdict.text += "\r\nSestava mohla vzniknout: než ji objednáte znovu, hledejte ji v seznamu sestav.";
    }
    state.message = verdict.text.trimmed();
    if (!state.message.isEmpty())
        news += report.FormatText() + " - " + state.message;
    ended = verdict.stopsBatch();
    return id;
}

void Batch::awaitTurn() const
{
    constexpr int glanceMs = 20;
    while (!client.stopped() && !nextTurn.hasExpired())
        QThread::msleep(glanceMs);
}

void Batch::record(quint64 id, const WsdpSubject &report, quint64 partner, bool isRepeat)
{
    ++result.accepted;
    WsdpOrderRecord made = WsdpOrderRecord::begin(client.account, id, report);
    made.partner = partner;
    made.isRepeat = isRepeat;
    auto first = WsdpOrderRecord::load(storage, partner);
    if (first) { // it may know the sheet by its number and its id, and a PDF is as new as its sheet
        made.subject = first->subject;
        made.subject.kind = report.kind;
        made.isRepeat |= first->isRepeat;
    }
    // Without records nothing would warn of ordering the rest twice.
    if (!made.save())
        ended = true;
    if (first && first->isOwn(client.account)) {
        first->partner = id;
        first->save();
    }
}

// The job works on a copy, since the dialog behind it still shows the list.
template <class Item>
static WsdpOrdered order(WsdpOrderList<Item> &list, const WsdpDate &terms, DateDMY datumK = {}, bool withPdf = false)
{
    std::vector<Entry> entries;
    for (const Item &item : list.items) {
        Entry &entry = entries.emplace_back(Entry{item.subject(), item.state, withPdf});
        entry.subject.datumK = datumK;
        if (entry.state.firstDatumK != datumK)
            entry.state.firstReport = 0;
    }
    WsdpOrdered result;
    if (!entries.empty())
        g_WsdpLogin.run("Objednávka", [&](CUZK_WSDP &client, Progress2 &progress) {
            result = Batch(client, progress, terms).run(entries);
        });

    std::vector<Item> rest;
    for (std::size_t index = 0; index < entries.size(); ++index)
        if (!entries[index].accepted)
            rest.emplace_back(list.items[index]).state = entries[index].state;
    list.items = std::move(rest);
    return result;
}

WsdpOrdered orderSheets(const WsdpDate &terms, bool withPdf)
{
    return order(wsdpOrderLists().sheets, terms, terms.datumK(), withPdf);
}

WsdpOrdered orderOverviews(const WsdpDate &terms)
{
    return order(wsdpOrderLists().overviews, terms, terms.datumK());
}

WsdpOrdered orderPrices(const WsdpDate &terms)
{
    return order(wsdpOrderLists().prices, terms);
}

WsdpOrdered orderDeeds(const WsdpDate &terms)
{
    return order(wsdpOrderLists().deeds, terms);
}
