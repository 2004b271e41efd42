#include "views/reports/install.h"

#include "views/reports/reportlabel.h"

void installReports(Shell &shell)
{
    new ReportLabel(shell);
}
