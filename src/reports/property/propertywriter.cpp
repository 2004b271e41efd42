#include "reports/property/propertywriter.h"

#include "datacard/subjectsums.h"
#include "reports/property/blocks.h"
#include "reports/property/identification.h"
#include "reports/property/result.h"
#include "reports/property/shortlist.h"
#include "reports/sections/naming.h"
#include "reports/sections/sheetblocks.h"

namespace {

using namespace propertyreport;

std::vector<NemPointer> valuedProperties(const LV_Item &sheet)
{
    std::vector<NemPointer> found;
    // A NemPointer could change its property; none of these does.
    const_cast<LV_Item &>(sheet).forEachValued([&](PropertyKind, auto &property) { found.push_back(&property); });
    std::ranges::stable_partition(found, [](const NemPointer &one) { return !std::holds_alternative<KN_PS *>(one); });
    return found;
}

void writeCard(const CardChapter &chapter)
{
    writeDescription(chapter);
    writeEnclosedSpace(chapter);
    writeAreas(chapter);
    writeCostValue(chapter);
    writeLandCostValue(chapter);
    writeComparativeValue(chapter);
    writeIncomeValue(chapter);
    writeResult(chapter);
}

void writeFutureCard(const CardChapter &chapter, const DKartaBase &current)
{
    chapter.report.subheading(futureTitle);
    chapter.report.facts({{"Nemovitost", chapter.name}});
    if (descriptionOf(chapter.card) != descriptionOf(current)) // it began as a copy
        chapter.report.userText(descriptionOf(chapter.card));
    writeCard(chapter);
}

} // namespace

NemovitostiWordWriter::NemovitostiWordWriter(Report &report, const PosudekData &valuation, const CardLists &cards,
                                             const PM_PredmetExport &options, const PropertyChapters &layout)
    : report(report)
    , valuation(valuation)
    , cards(cards)
    , options(options)
    , layout(layout)
{
}

Report::Page NemovitostiWordWriter::nextPage()
{
    return std::exchange(continuesPage, false) ? Report::Page::Same : Report::Page::New;
}

void NemovitostiWordWriter::writeAllSheets(const Choice &isChosen, Report::Page first)
{
    continuesPage = first == Report::Page::Same;
    for (const auto &sheet : valuation.sheets->items) {
        const auto isWritten = [&](PropertyKind, auto &property) {
            return property.inSubject && (!isChosen || isChosen(sheet->key(&property)));
        };
        if (!sheet->anyProperty(isWritten))
            continue;
        report.heading(layout.level - 1, sheetTitle(*sheet), nextPage());
        continuesPage = true;
        WriteLV(*sheet, isChosen);
    }
}

void NemovitostiWordWriter::WriteLV(const LV_Item &sheet, const Choice &isChosen)
{
    std::vector<ShortList> lists = layout.shortLists ? shortListsOf(options) : std::vector<ShortList>();
    for (const NemPointer &property : valuedProperties(sheet)) {
        if (report.aborted())
            return;
        if (isChosen && !isChosen(sheet.key(property)))
            continue;
        const CardKey key = {sheet.KU_Kod, idOf(property)};
        const auto takes = [&](ShortList &list) { return list.take(property, cards, key); };
        if (std::ranges::none_of(lists, takes))
            writeProperty(sheet, property);
    }
    for (const ShortList &list : lists) {
        if (list.isEmpty())
            continue;
        report.heading(layout.level, list.title(), nextPage());
        list.write(report, valuation, sheet, options);
    }
}

void NemovitostiWordWriter::writeProperty(const LV_Item &sheet, const NemPointer &property)
{
    const CardKey key = {sheet.KU_Kod, idOf(property)};
    const DKartaBase *card = cards.find(key);
    const auto nameBy = [&](const DKartaBase *ofState) {
        return propertyName(sheet.key(property).kind, FormatNemText(property), ofState);
    };
    const QString name = nameBy(card);
    report.heading(layout.level, name, nextPage());
    writeIdentification(report, sheet, property, card, options);

    const DKartaBase *future = card && valuation.metodika.CenaSB ? cardOfState(cards, key.inState(true)) : nullptr;
    if (card)
        writeCard({report, valuation, *card, name});
    else
        writeMissingResult(report, name);
    if (future && future == card)
        writeFutureResult({report, valuation, *card, name});

    report.subheading("Fotodokumentace");
    report.smallFigures(photosOf(valuation, key.IdKN));
    if (future && future != card)
        writeFutureCard({report, valuation, *future, nameBy(future)}, *card);
}

void writeCardChapter(Report &report, const PosudekData &valuation, const CardLists &cards, const CardKey &key)
{
    NemovitostiWordWriter writer(report, valuation, cards, valuation.metodika.SetupPrintPosudek,
                                 {.level = 2, .shortLists = false});
    const auto isOwn = [&key](const PropertyKey &other) { return other.territory == key.KU && other.id == key.IdKN; };
    for (const auto &sheet : valuation.sheets->items)
        writer.WriteLV(*sheet, isOwn);
}

void writePickedProperties(Report &report, const PosudekData &valuation, const CardLists &cards,
                           const QSet<PropertyKey> &picked)
{
    if (picked.isEmpty())
        return;
    report.insertTemplate("_Obsah.docx");
    NemovitostiWordWriter(report, valuation, cards, valuation.metodika.SetupPrintPrehled,
                          {.level = 2, .shortLists = false})
        .writeAllSheets([&picked](const PropertyKey &property) { return picked.contains(property); },
                        Report::Page::New);
}
