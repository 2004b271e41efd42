#include "wsdp/reportrow.h"

WsdpReportRow::WsdpReportRow(const WsdpReport &report, const WsdpAccount &account, const WsdpHoldings &known)
    : WsdpReport(report)
{
    if (const WsdpOrderRecord *found = known.find(report.id)) {
        record = *found;
        isOwn = record->isOwn(account);
        savedPath = record->savedPath();
    }
    if (account.isTrial() && price)
        price = 0; // whatever the trial service names
    if (record && due() > 0)
        if (const auto other = known.otherOf(*record))
            alreadyHad = known.stateOf(*other);
}

QString WsdpReportRow::subjectText() const
{
    const QString subject = record ? record->subject.FormatText() : QString();
    return subject.isEmpty() ? nazev : subject;
}

QString WsdpReportRow::FormatText() const
{
    return subjectText() + QString(" (sestava %1)").arg(id);
}

QString WsdpReportRow::priceText() const
{
    return price ? hellersToText(*price) : QString();
}
