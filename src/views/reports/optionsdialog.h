// What a Word output tells about each ownership sheet and each property: asked before the report is written, and before
// the properties picked in the overview are. The options' mode says which it is.
//
//     NemPrehledExportDlg dialog(g_Posudek.metodika->SetupPrintPrehled, {total, shown, selected}, this);
//     if (dialog.ask())
//         write(dialog.onlyMarked);
#pragma once

#include "toolkit/forms/dialog.h"
#include "valuation/methodology.h"

class NemPrehledExportDlg : public MyDialog {
public:
    // The rows of the overview.
    struct Counts {
        int total = 0, shown = 0, selected = 0;
    };
    // The options are those of the open valuation.
    NemPrehledExportDlg(PM_PredmetExport &kept, Counts counts, QWidget *parent);

    // True when the output is to be written. The valuation keeps the options either way.
    bool ask();

    bool onlyMarked = false; // otherwise all that the overview's filter lets pass

protected:
    void OnDataChanged(int id) override;

private:
    struct Section;
    void addChoiceOfRows(Counts counts);
    void addSection(const Section &section);
    void enableSection(const Section &section);
    void addShortLists();
    bool isOverview() const { return options.mode == PM_PredmetExport::PickedProperties; }

    static const Section sheetSection, propertySection;
    PM_PredmetExport &kept;
    PM_PredmetExport options;
    bool showWord;
};
