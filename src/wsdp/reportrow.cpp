#include "wsdp/reportrow.h"

WsdpReportRow::WsdpReportRow(const WsdpReport &report, const WsdpAccount &account)
    : WsdpReport(report)
    , record(WsdpOrderRecord::load({account.isTrial()}, report.id))
    , isOwn(record && record->isOwn(account))
    , savedPath(record ? record->savedPath() : QString())
{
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
