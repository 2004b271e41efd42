// Tells on the ribbon when the valuation's report was written, and when somebody last changed it.
#pragma once

#include "views/shell/shell.h"

#include <QTimer>

class ReportLabel : public QObject {
public:
    explicit ReportLabel(Shell &shell);

    // Looks at the file now, as happens by itself every few seconds.
    void UpdateReportStatus();

private:
    Shell &shell;
    QTimer timer;
    QString shown;
};
