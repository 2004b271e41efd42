// The chapters of the valued properties: what each one is, how it was valued, and its result.
//
//     NemovitostiWordWriter(report, valuation, cards, valuation.metodika->SetupPrintPosudek).writeAllSheets();
#pragma once

#include "datacard/store/cardlists.h"
#include "reports/report.h"
#include "valuation/methodology.h"
#include "valuation/open/loadedsheet.h"

class PosudekData;

struct PropertyChapters {
    // An opinion tells what a property is in another chapter than what it is worth.
    enum Part { Whole, Findings, Values };
    Part part = Whole;
    QString title;          // before that of each sheet
    int level = 3;          // of their headings
    bool shortLists = true; // plain land shares a table where the options ask for it
};

class NemovitostiWordWriter {
public:
    using Choice = std::function<bool(const PropertyKey &)>;

    NemovitostiWordWriter(Report &report, const PosudekData &valuation, const CardLists &cards,
                          const PM_PredmetExport &options, const PropertyChapters &layout = {});

    // Writes a sheet's valued properties, or the chosen ones of them. Every chapter but the writer's first begins a page.
    void WriteLV(const LV_Item &sheet, const Choice &isChosen = {});
    // The same for all sheets, each under a heading of the level above.
    void writeAllSheets(const Choice &isChosen = {}, Report::Page first = Report::Page::Same);

private:
    Report::Page nextPage();
    void writeProperty(const LV_Item &sheet, const PropertyPointer &property);

    Report &report;
    const PosudekData &valuation;
    const CardLists &cards;
    const PM_PredmetExport options;
    const PropertyChapters layout;
    bool continuesPage = true;
};

// The valued properties of a sheet in the order of their chapters. The first group has those with a chapter each, each
// further one those that share the chapter of its title.
struct ChapterGroup {
    QString title;
    std::vector<PropertyKey> properties;
};
std::vector<ChapterGroup> chaptersOf(const LV_Item &sheet, const CardLists &cards, const PM_PredmetExport &options);

// The chapter of one card's property alone, as its check print has it.
void writeCardChapter(Report &report, const PosudekData &valuation, const CardLists &cards, const CardKey &key);
// The properties that were picked in the overview, behind their table of contents.
void writePickedProperties(Report &report, const PosudekData &valuation, const CardLists &cards,
                           const QSet<PropertyKey> &picked);
