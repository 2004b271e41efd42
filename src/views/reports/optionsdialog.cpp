#include "views/reports/optionsdialog.h"

#include "foundation/xmldata.h"
#include "valuation/open/openvaluation.h"

using Options = PM_PredmetExport;

// The two groups offer the same, each for fields of its own. Their controls count from the group's id.
struct NemPrehledExportDlg::Section {
    int id;
    const char *title, *ownersText, *rightsText;
    bool Options::*region, Options::*owners, Options::*allOwners, Options::*rights;
    quint32 Options::*maps;
    bool Options::*layers[4];
    quint32 Options::*surroundings;
};

enum Control {
    Region = 1,
    Owners,
    ValuedOwners,
    AllOwners,
    Rights,
    MapSize,
    FirstLayer = MapSize + 3,
    Surroundings = FirstLayer + 4
};
static constexpr quint32 noMaps = 2;

const NemPrehledExportDlg::Section NemPrehledExportDlg::sheetSection = {
    100,
    "Souhrn za list vlastnictví",
    "Vlastníci",
    "Právní vztahy a ochrany",
    nullptr,
    &Options::LV_VLASTNIK,
    &Options::LV_VLASTNIK_PODIL,
    &Options::LV_JPV,
    &Options::LV_MAP,
    {&Options::LV_OSM, &Options::LV_ZM, &Options::LV_OFOTO, &Options::LV_DIBAVOD},
    &Options::LV_MAP_M};
const NemPrehledExportDlg::Section NemPrehledExportDlg::propertySection = {
    200,
    "Každá nemovitost",
    "LV a vlastníci",
    "Právní vztahy",
    &Options::NEM_KRAJ,
    &Options::NEM_VLASTNIK,
    &Options::NEM_VLASTNIK_PODIL,
    &Options::NEM_JPV,
    &Options::NEM_MAP,
    {&Options::NEM_OSM, &Options::NEM_ZM, &Options::NEM_OFOTO, &Options::NEM_DIBAVOD},
    &Options::NEM_MAP_M};

NemPrehledExportDlg::NemPrehledExportDlg(PM_PredmetExport &kept, Counts counts, QWidget *parent)
    : MyDialog(parent)
    , onlyMarked(counts.selected > 1)
    , kept(kept)
    , options(kept)
    , showWord(g_Posudek.metodika->showWord)
{
    form.record([this] { return &options; });
    if (isOverview())
        addChoiceOfRows(counts);
    addSection(sheetSection);
    addSection(propertySection);
    form.wide();
    if (!isOverview())
        addShortLists();
    form.plain();
    form.check(1190, "Zobrazit Word", &showWord)
        .tip("Hotový dokument se otevře hned, ještě před zavřením protokolu výpisu.");
    okButton(1, "Vypsat do Wordu", "application-msword");
    cancelButton(2, "Zpět");
    form.DataToControls();
}

void NemPrehledExportDlg::addChoiceOfRows(Counts counts)
{
    const auto part = [&](int count) { return QString("%1 / %2").arg(count).arg(counts.total); };
    form.group("Vypsat nemovitosti");
    form.radio(10, "Všechny podle aktuálního filtru", &onlyMarked, 0);
    form.label(11, part(counts.shown)).beside();
    form.radio(12, "Pouze vybrané (označené řádky)", &onlyMarked, 1)
        .setEnabled(counts.selected > 0, "V přehledu nejsou označené žádné řádky.");
    form.label(13, part(counts.selected)).beside();
}

void NemPrehledExportDlg::addSection(const Section &section)
{
    static constexpr const char *layers[] = {"OpenStreetMap", "Základní mapa", "Ortofoto", "Záplavy (jen při riziku)"};
    const int id = section.id;
    form.column();
    form.group(section.title, id);
    form.check(id + Owners, section.ownersText, section.owners);
    form.radio(id + ValuedOwners, "jen vybraný", section.allOwners, 0).beside();
    form.radio(id + AllOwners, "všichni", section.allOwners, 1).beside();
    form.check(id + Rights, section.rightsText, section.rights);
    if (section.region)
        form.check(id + Region, "Kraj, okres, obec", section.region).beside();
    form.group("Mapy", id + 50);
    form.radio(id + MapSize, "velké", section.maps, 0);
    form.radio(id + MapSize + 1, "malé", section.maps, 1).beside();
    form.radio(id + MapSize + 2, "žádné", section.maps, noMaps).beside();
    for (int i = 0; i < 4; ++i)
        form.check(id + FirstLayer + i, layers[i], section.layers[i]);
    form.combo(id + Surroundings, "Okolí", section.surroundings, Options::OkoliTable);
}

void NemPrehledExportDlg::addShortLists()
{
    form.group("Zkrácený výpis bez map");
    form.check(301, "zemědělské pozemky", &Options::ZPOZEMKY);
    form.check(302, "lesní pozemky", &Options::LES_POZEMKY).beside();
    form.check(303, "ostatní plochy", &Options::OST_POZEMKY).beside();
}

void NemPrehledExportDlg::enableSection(const Section &section)
{
    const int id = section.id;
    form.between(id + ValuedOwners, id + AllOwners).setEnabled(options.*section.owners);
    form.between(id + FirstLayer, id + Surroundings).setEnabled(options.*section.maps != noMaps);
}

void NemPrehledExportDlg::OnDataChanged(int)
{
    enableSection(propertySection);
    if (isOverview()) // its output has no summary of sheets
        form.between(sheetSection.id, sheetSection.id + Surroundings).setEnabled(false);
    else
        enableSection(sheetSection);
}

bool NemPrehledExportDlg::ask()
{
    const bool accepted =
        DoModalWithTitle(isOverview() ? "Výpis vybraných nemovitostí z přehledu do Wordu" : "Výpis ocenění do Wordu")
        == Accepted;
    PosudekMetodika &metodika = *g_Posudek.metodika;
    if (!sameFields(options, kept)) {
        kept = options;
        metodika.changed = true;
        g_Posudek.Save(metodika);
    }
    if (accepted)
        metodika.showWord = showWord;
    return accepted;
}
