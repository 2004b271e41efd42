#include "views/reports/reportlabel.h"

#include "platform/platform.h"
#include "reports/whole/reportwriter.h"
#include "toolkit/frame/commandids.h"

#include <QFileInfo>

#include <algorithm>

static QString reportStatus(const PosudekData &valuation)
{
    const QFileInfo report(reportPath(valuation));
    if (!report.exists())
        return unwrittenReport(*valuation.head);
    const auto text = [](const QDateTime &time) { return time.toLocalTime().toString("dd.MM.yy\u00A0HH:mm"); };
    const QDateTime changed = report.lastModified();
    const QDateTime written = std::min(platform::creationTime(report.filePath()), changed); // a copy is younger
    return "Vypsáno " + text(written) + " Upraveno " + text(changed);
}

ReportLabel::ReportLabel(Shell &shell)
    : QObject(&shell)
    , shell(shell)
{
    shell.commands().show(ID_POSUDEK_WLABEL, [this](CommandState &state) { state.text = shown; });
    connect(&shell, &Shell::modeChanged, this, &ReportLabel::UpdateReportStatus);
    connect(&timer, &QTimer::timeout, this, &ReportLabel::UpdateReportStatus);
    timer.start(std::chrono::seconds(10));
}

void ReportLabel::UpdateReportStatus()
{
    const QString status = shell.hasValuation() ? reportStatus(g_Posudek) : QString();
    if (std::exchange(shown, status) != status)
        shell.commands().refresh();
}
