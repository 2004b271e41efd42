#include "wsdp/reportremoval.h"

#include "foundation/user.h"
#include "wsdp/login.h"
#include "wsdp/reportrow.h"

#include <algorithm>

static const char *lossOf(const WsdpReportRow &report)
{
    // After two days a saved one has no record either.
    if (!report.record)
        return " - ZAPLACENA, není známo, zda je uložena";
    return report.state == WsdpReport::Paid ? " - ZAPLACENA, ALE NEULOŽENA" : " - MOŽNÁ ZAPLACENA, NEULOŽENA";
}

static bool confirmRemoval(const std::vector<WsdpReportRow> &reports)
{
    QStringList lines;
    for (const WsdpReportRow &report : reports) {
        lines += report.FormatText();
        if (report.isPaidButUnsaved())
            lines.back() += lossOf(report);
        lines.back() += report.ownerRemark();
    }
    if (std::ranges::any_of(reports, &WsdpReportRow::isPaidButUnsaved))
        lines.prepend("Zaplacenou sestavu byste po smazání museli koupit znovu.\r\n");
    return user::show({.text = lines.join("\r\n"),
                       .caption = wsdpCaption,
                       .heading = "Smazat sestavy na serveru ČÚZK ?",
                       .icon = user::Icon::Warning,
                       .buttons = user::Buttons::YesNo})
           == user::Answer::Yes;
}

static void removeEach(CUZK_WSDP &client, const std::vector<WsdpReportRow> &reports)
{
    QStringList problems;
    for (const WsdpReportRow &report : reports) {
        const WsdpVerdict verdict = smazSestavu(client, report.id);
        if (!verdict.failed() || verdict.outcome == WsdpVerdict::Gone) {
            // The record of a saved one goes on warning of a second purchase.
            if (report.record && report.savedPath.isEmpty())
                report.record->remove();
        } else if (!verdict.text.isEmpty()) {
            problems += report.FormatText() + " - " + verdict.text;
        }
        if (verdict.stopsBatch())
            break;
    }
    if (!problems.isEmpty())
        user::error(problems.join("\r\n\r\n"), wsdpCaption);
}

void removeReports(const std::vector<quint64> &ids)
{
    if (ids.empty())
        return;
    g_WsdpLogin.run("Mazání sestav", [&ids](CUZK_WSDP &client, Progress2 &) {
        // A colleague may have paid for one since the user last saw the list.
        WsdpHoldings known(client.account);
        const WsdpReports listed = known.listReports(client);
        if (listed.verdict.failed())
            return listed.verdict.tell();
        std::vector<WsdpReportRow> reports;
        for (const WsdpReport &report : listed.reports)
            if (std::ranges::count(ids, report.id))
                reports.emplace_back(report, client.account, known);
        if (!reports.empty() && confirmRemoval(reports))
            removeEach(client, reports);
    });
}
