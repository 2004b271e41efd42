#include "reports/sections/sections.h"
#include "reports/sections/sheetblocks.h"
#include "valuation/open/openvaluation.h"

void WritePredmet(Report &report, const PosudekData &valuation, int level)
{
    const PM_PredmetExport &options = valuation.metodika.SetupPrintPosudek;
    report.fixedHeading(level, "Předmět ocenění");
    const auto isValued = [&](const auto &sheet) { return valuation.sheets->CountSubjectItems(*sheet).any(); };
    const bool isListed = std::ranges::any_of(valuation.sheets->items, isValued);
    const QString description = valuation.mistopis.popis;
    report.userText(isListed ? description : report.required(description, "předmět ocenění"));
    for (const auto &sheet : valuation.sheets->items) {
        if (!isValued(sheet))
            continue;
        report.heading(level + 1, sheetTitle(*sheet));
        writeValuedItems(report, *sheet);
        if (options.LV_VLASTNIK)
            writeOwners(report, *sheet, options.LV_VLASTNIK_PODIL);
        if (options.LV_JPV)
            writeRights(report, *sheet);
        writeMaps(report, *sheet, options);
    }
}
