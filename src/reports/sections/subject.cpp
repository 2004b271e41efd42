#include "reports/sections/sections.h"
#include "reports/sections/sheetblocks.h"
#include "valuation/locality.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

void writeSubject(Report &report, const PosudekData &valuation, int level)
{
    const PM_PredmetExport &options = valuation.metodika->SetupPrintPosudek;
    report.fixedHeading(level, "Předmět ocenění");
    report.userText(valuation.mistopis->popis);
    bool isTold = !valuation.mistopis->popis->trimmed().isEmpty();
    for (const auto &sheet : valuation.sheets->items) {
        if (!valuation.sheets->CountSubjectItems(*sheet).any())
            continue;
        isTold = true;
        report.heading(level + 1, sheetTitle(*sheet));
        writeValuedItems(report, *sheet);
        if (options.LV_VLASTNIK)
            writeOwners(report, *sheet, options.LV_VLASTNIK_PODIL);
        if (options.LV_JPV)
            writeRights(report, *sheet);
        writeMaps(report, *sheet, options);
    }
    if (!isTold)
        report.paragraph(report.required({}, "předmět ocenění"));
}
