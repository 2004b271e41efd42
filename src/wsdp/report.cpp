#include "wsdp/report.h"

#include "foundation/codetable.h"
#include "foundation/number.h"
#include "wsdp/client.h"

#include <QRegularExpression>

#include <algorithm>

static constexpr int hellersPerCrown = 100;

static constexpr IdText states[] = {
    {WsdpReport::Pending, "čeká"},
    {WsdpReport::Pending, "vytváří se"},
    {WsdpReport::Pending, "podepisuje se"},
    {WsdpReport::Ready, "zpracován"},
    {WsdpReport::Paid, "zaúčtován"},
    {WsdpReport::Dead, "chyba při vytváření"},
    {WsdpReport::Dead, "chyba při zpracování"},
    {WsdpReport::Dead, "zrušen"},
};

QString hellersToText(qint64 hellers)
{
    return FormatGroupedPrec(double(hellers) / hellersPerCrown, hellers % hellersPerCrown ? 2 : 0) + " Kč";
}

// Nothing unless it is a plain amount: what can't be read must not pass for free.
static std::optional<qint64> readPrice(const QString &text)
{
    static const QRegularExpression amount(R"(^\+?([0-9]{1,8}(\.[0-9]*)?|\.[0-9]+)$)");
    if (!amount.match(text).hasMatch())
        return {};
    return qRound64(text.toDouble() * hellersPerCrown);
}

static WsdpReport readReport(XmlNode node)
{
    WsdpReport report{.id = wsdpId(node, "id"),
                      .nazev = node.text("nazev").simplified(),
                      .datumPozadavku = QDateTime::fromString(node.text("datumPozadavku").trimmed(), Qt::ISODate),
                      .format = node.text("format").toLower().removeIf([](QChar c) { return !c.isLetter(); }).left(8),
                      .stav = node.text("stav").simplified(),
                      .parent = wsdpId(node, "idNadrizeneSestavy")};
    report.state = WsdpReport::State(codeOfText(states, report.stav, WsdpReport::Unknown));
    // One that waits may show 0.
    if (report.state == WsdpReport::Ready || report.state == WsdpReport::Paid)
        report.price = readPrice(node.text("cena").trimmed());
    return report;
}

const WsdpReport *WsdpReports::find(quint64 id) const
{
    const auto found = std::ranges::find(reports, id, &WsdpReport::id);
    return found == reports.end() ? nullptr : &*found;
}

WsdpReports readReports(const WsdpAnswer &answer)
{
    WsdpReports named{answer.verdict, wsdpEach(answer.response().child("reportList"), "report", readReport)};
    std::erase_if(named.reports, [](const WsdpReport &report) { return report.id == 0; });
    return named;
}

WsdpReports seznamSestav(CUZK_WSDP &client, quint64 id)
{
    const WsdpAnswer answer = client.call(WsdpRequest("sestavy", "seznamSestav").optionalNumber("idSestavy", id));
    WsdpReports listed = readReports(answer);
    const WsdpVerdict &verdict = listed.verdict;
    listed.isWhole = !verdict.isPartial
                     && (verdict.outcome == WsdpVerdict::Nothing
                         || (verdict.outcome == WsdpVerdict::Done && answer.response().child("reportList")));
    return listed;
}

WsdpReports vratSestavu(CUZK_WSDP &client, quint64 id)
{
    const WsdpAnswer answer = client.call(WsdpRequest("sestavy", "vratSestavu").number("idSestavy", id));
    WsdpReports fetched = readReports(answer);
    for (XmlNode report : answer.response().child("reportList").children())
        if (wsdpId(report, "id") == id)
            fetched.file = answer.file(report.child("souborSestavy"));
    const WsdpVerdict::Outcome outcome = fetched.verdict.outcome;
    if (fetched.file.isEmpty() && (!fetched.verdict.failed() || outcome == WsdpVerdict::Unknown))
        fetched.unreadable = answer.received;
    return fetched;
}

WsdpVerdict smazSestavu(CUZK_WSDP &client, quint64 id)
{
    return client.call(WsdpRequest("sestavy", "smazSestavu").number("idSestavy", id)).verdict;
}
