#include "views/valuation/propertiespane.h"

#include "cadastre/registers/territorytables.h"
#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "inspector/selection.h"
#include "toolkit/forms/menu.h"
#include "toolkit/grid/grid.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/badges.h"
#include "views/valuation/selectionlinks.h"

#include <QScrollBar>
#include <QSettings>
#include <QToolBar>
#include <QToolButton>
#include <QVBoxLayout>

static constexpr const char *caption = "Seznam nemovitostí";
static constexpr int narrowest = 160; // still shows all columns

LVView::Switches LVView::opens;

enum Column { Valued, Kind, Name, FutureState, Roof };

LVView::LVView(QWidget *parent)
    : QWidget(parent)
    , toolBar(new QToolBar)
    , grid(new Grid)
{
    toolBar->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    toolBar->setIconSize({20, 20});
    addSwitch("map", "mapa",
              "<b>Otvírat mapu</b><p>Výběr nemovitosti ze seznamu zároveň otevře mapu s vybranou nemovitostí.</p>"
              "<p>Na jednom monitoru je obvykle vhodné otvírat jen jednu možnost.<br>S více monitory (nebo velkým "
              "rozlišením) se dá otvírat např. mapa i datová karta zároveň.</p>",
              &Switches::map);
    addSwitch(
        "document-properties", "d.karta",
        "<b>Otvírat datovou kartu</b><p>Výběr nemovitosti ze seznamu zároveň otevře datovou kartu  nemovitosti pro "
        "její ocenění.</p><p>Kartu jedné nemovitosti otevře i dvojité kliknutí na ni nebo klávesa Enter.</p>",
        &Switches::dataCard);
    addSwitch(
        "camera-photo", "foto",
        "<b>Otvírat fotodokumentaci nemovitosti</b><p>Výběr nemovitosti ze seznamu zároveň otevře fotodokumentaci "
        "k nemovitosti.</p>",
        &Switches::photos);
    addSwitch("solar", "solár",
              "<b>Otvírat solár</b><p>Výběr nemovitosti ze seznamu zároveň otevře střechu stavby se solárními "
              "panely.</p>",
              &Switches::solar);
    toolBar->addSeparator();
    QAction *more = toolBar->addAction(look::icon("application-menu"), "další");
    connect(more, &QAction::triggered, this, [this, button = toolBar->widgetForAction(more)] {
        openMenu(button->mapToGlobal(QPoint(0, button->height())));
    });

    using Column = GridColumn<>;
    grid->setColumns({
        Column("C", 24).hide(),
        Column("Typ", 40),
        Column("Nemovitosti", 120).stretch(),
        Column("B", 28).hide(),
        Column("S", 28).hide(),
    });
    grid->setEmptyText("Ocenění zatím nemá žádné nemovitosti.\n\nPřidejte list vlastnictví: Ocenění - List vlastnictví "
                       "- XML. Koupit ho lze v ČÚZK KN.");
    connect(grid, &Grid::selectionChanged, this, &LVView::selected);
    // The views of the selected row may have been closed since.
    connect(grid, &Grid::clickedAgain, this, &LVView::selected);
    connect(grid, &Grid::doubleClicked, this, [this](int row) {
        grid->select(row);
        if (!openCardOf(current()))
            selected();
    });
    connect(grid, &Grid::edited, this, &LVView::ticked);
    connect(grid, &Grid::menuRequested, this, [this](int, const QPoint &place) { openMenu(place); });

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(toolBar);
    layout->addWidget(grid);
    setFocusProxy(grid);
    setMinimumWidth(narrowest);
    refill();
}

void LVView::SetMode(Mode mode)
{
    listMode = mode;
    if (mode == SelectSubject)
        opens = {};
    showSwitches();
    grid->showColumn("C", mode == SelectSubject);
    refill();
}

void LVView::reset(bool isNew)
{
    numbered.clear();
    numbers.clear();
    if (isNew)
        opens = {};
    opens.map = true;
    opens.photos = false;
    SetMode(Normal);
    grid->verticalScrollBar()->setValue(0);
}

// ---- switches

// Each opened valuation begins with the other two as they are by default.
static constexpr std::pair<const char *, bool LVView::Switches::*> keptSwitches[] = {
    {"PropertyList/opensCard", &LVView::Switches::dataCard},
    {"PropertyList/opensSolar", &LVView::Switches::solar},
};

void LVView::saveSwitches() const
{
    QSettings settings;
    for (const auto &[name, opened] : keptSwitches)
        settings.setValue(name, opens.*opened);
}

void LVView::restoreSwitches()
{
    const QSettings settings;
    for (const auto &[name, opened] : keptSwitches)
        opens.*opened = settings.value(name).toBool();
    showSwitches();
}

LVView::Switches LVView::switches()
{
    const PosudekMetodika &methodology = *g_Posudek.metodika;
    Switches known = opens;
    known.dataCard &= !methodology.DeveloperskyProjekt;
    known.solar &= methodology.Solar.ENABLE;
    return known;
}

static LVView::Switches only(bool LVView::Switches::*opened)
{
    LVView::Switches switches{.map = false};
    switches.*opened = true;
    return switches;
}

QAction *LVView::addSwitch(const QString &icon, const QString &text, const QString &tip, bool Switches::*opened)
{
    QAction *action = toolBar->addAction(look::icon(icon), text);
    action->setToolTip(tip);
    action->setCheckable(true);
    switchActions.emplace_back(action, opened);
    connect(action, &QAction::triggered, this, [this, opened](bool on) {
        if (listMode == SelectSubject)
            user::tell(
                "V režimu výběru předmětu ocenění lze zobrazit pouze mapu nemovitostí.\r\n\r\nPro další funkce "
                "dokončete výběr nemovitostí pomocí zaškrtávacích políček a režim vypněte na záložce\r\n'Ocenění' - "
                "tlačítko 'Vybrat předmět z načtených LV'",
                caption);
        else if (opened == &Switches::dataCard && on && g_Posudek.metodika->DeveloperskyProjekt)
            user::tell("Developerský projekt (speciální režim ocenění z metodiky) nepoužívá datové karty", caption);
        else if (opens.*opened = on; on && current().isSet())
            openViewsOf(current(), only(opened));
        showSwitches();
    });
    return action;
}

void LVView::showSwitches()
{
    const Switches known = switches();
    for (const auto &[action, opened] : switchActions)
        action->setChecked(known.*opened);
}

// Only the solar assessment needs them.
void LVView::showRoofs()
{
    const PosudekMetodika &methodology = *g_Posudek.metodika;
    grid->showColumn("B", methodology.CenaSB);
    grid->showColumn("S", methodology.Solar.ENABLE && !methodology.CenaSB);
    for (const auto &[action, opened] : switchActions)
        if (opened == &Switches::solar)
            action->setVisible(methodology.Solar.ENABLE);
    showSwitches();
}

// ---- rows

quint64 LVView::numberOf(const PropertyKey &property)
{
    quint64 &number = numbers[property];
    if (!number) {
        numbered.push_back(property);
        number = numbered.size();
    }
    return number;
}

PropertyKey LVView::current() const
{
    const quint64 number = grid->currentId();
    return number ? numbered[number - 1] : PropertyKey();
}

void LVView::refill()
{
    mainProperty = g_Posudek.sheets->GetMainNemId();
    showRoofs();
    grid->refill([this] {
        for (const auto &sheet : g_Posudek.sheets->items)
            addSheet(*sheet);
    });
}

// What a whole sheet is, and how many persons own it or whether only some of their shares are valued.
static void showSource(const LV_Item &sheet, Cell &cell)
{
    switch (sheet.source) {
    case SheetSource::Extract: cell.icons = {look::icon("ownership-sheet")}; break;
    case SheetSource::Overview: cell.icons = {look::icon("ownership-overview")}; break;
    case SheetSource::PropertySet: cell.icons = {look::icon("view-list-text")}; break;
    }
    if (!sheet.valuedShares().empty())
        cell.badge = look::icon("badge-chosen");
    else if (const int owners = sheet.ownerCount(); owners > 1)
        cell.badge = numberBadge(std::min(owners, 9));
}

void LVView::addSheet(LV_Item &sheet)
{
    const QString text = QString("LV %1, KÚ %2").arg(sheet.LV_Cislo).arg(KU_Table.name(sheet.KU_Kod));
    GridRow &heading = grid->addCaption(text);
    heading[0].bold = false; // the row of the sheet itself follows
    heading[0].colour = look::Colour::Muted;
    heading.id = numberOf({sheet.KU_Kod, sheet.LV_Cislo, PropertyKind::None, 0}); // keeps it closed when it was

    GridRow &whole = grid->addRow(numberOf(sheet.key()), 1);
    showSource(sheet, whole[Kind]);
    whole[Name] = text;
    whole[Name].bold = true;
    whole[Name].span = Roof - Name + 1; // a whole sheet has none of the signs behind it
    whole.lines = GridRow::allLines;

    const auto add = [&](auto &properties) {
        for (auto &property : properties)
            if (listMode == SelectSubject || property.inSubject)
                fillRow(grid->addRow(numberOf(sheet.key(&property)), 1), sheet, &property);
    };
    add(sheet.Parcely);
    add(sheet.ParcelyZE);
    add(sheet.Stavby);
    add(sheet.Jednotky);
    add(sheet.PravaStavby);
}

static QString badgeOf(const KN_Parcela_Ex &parcel)
{
    return parcel.buildingOfRight              ? "badge-building-right"
           : parcel.STAVBA_NA_PARCELE.exists() ? "badge-building-apart"
           : parcel.hasBuildingPart            ? "badge-building"
                                               : "";
}

static void showKind(const PropertyPointer &property, Cell &cell)
{
    static constexpr const char *icons[] = {"parcel", "building", "unit", "building-right", "parcel"};
    cell.icons = {look::icon(icons[property.index()])};
    if (const auto *parcel = std::get_if<KN_Parcela_Ex *>(&property))
        cell.badge = look::icon(badgeOf(**parcel));
    else if (const auto *right = std::get_if<KN_PS *>(&property); right && (*right)->SOUCASTI_STAVBA.exists())
        cell.badge = look::icon("badge-building");
    else if (std::holds_alternative<KN_Parcela_PZE *>(property))
        cell.badge = look::icon("badge-old-parcel");
}

// With the name that its card gives a building.
static QString nameOf(const PropertyPointer &property, const CardKey &key)
{
    const auto *building = g_DKarty.find<DKartaStavba>(key);
    const bool isNamed = building && !building->NazevStavby.isEmpty();
    return FormatNemText(property) + (isNamed ? "\r\n  (" + *building->NazevStavby + ')' : QString());
}

// How the property's future state is valued, if it is.
static void showState(const CardKey &key, Cell &cell)
{
    const DKartaBase *current = g_DKarty.find(key);
    if (current && current->CenyRekap.SB_stav == DKarta_Ceny::BothStates)
        cell.icons = {look::icon("state-both")};
    else if (g_DKarty.find(key.inState(true)))
        cell.icons = {look::icon("state-future")};
}

// What the user thinks of its roof, once there are data of it.
static void showRoof(const PropertyPointer &property, Cell &cell)
{
    const PropertyNotes &notes = notesOf(property);
    const bool isListed =
        std::holds_alternative<KN_Parcela_Ex *>(property) || std::holds_alternative<KN_Stavba_Ex *>(property);
    if (isListed && notes.hasSolarData)
        cell.icons = {look::icon(roofStateIcon(notes.solarReviewed, notes.solarUnsuitable))};
}

void LVView::RefreshRowIcon(const PropertyKey &property)
{
    const auto found = g_Posudek.sheets->findProperty(property);
    if (const int row = grid->rowOf(numbers.value(property)); found && row >= 0)
        showRoof(found->property, grid->row(row)[Roof]);
}

void LVView::fillRow(GridRow &row, const LV_Item &sheet, const PropertyPointer &property) const
{
    const CardKey key = {sheet.KU_Kod, idOf(property)};
    row.lines = GridRow::allLines;
    row[Valued] = notesOf(property).inSubject;
    showKind(property, row[Kind]);
    showState(key, row[FutureState]);
    showRoof(property, row[Roof]);
    row[Name] = nameOf(property, key);
    row[Name].icons.clear();
    if (idOf(property) == mainProperty)
        row[Name].icons = {look::icon("favorite")};
}

// ---- what the user does

void LVView::SelectRow(const PropertyKey &property)
{
    if (!property.isSet())
        grid->clearSelection();
    else if (const auto number = numbers.constFind(property); number != numbers.cend())
        grid->selectId(*number);
}

void LVView::selected()
{
    const PropertyKey property = current();
    if (property.isSet())
        notices::post(Notice::SelectedInList, {.property = property});
    else if (property.territory) // a heading stands for its sheet, but opens nothing
        g_Selected.select({property.territory, property.sheet, PropertyKind::Sheet, 0});
}

void LVView::ticked(int row)
{
    const PropertyKey key = numbered[grid->row(row).id - 1];
    LoadedSheets &sheets = *g_Posudek.sheets;
    const auto found = sheets.findProperty(key);
    if (!found)
        return;
    sheets.setValued(*found->sheet, found->property, grid->row(row)[Valued].check == Qt::Checked);
    UpdateJPVRelevance(*found->sheet);
    mainProperty = sheets.GetMainNemId();
    fillRow(grid->row(row), *found->sheet, found->property);
    if (key == g_Selected.property)
        notices::post(Notice::RefreshInspector); // it tells what isn't valued
    notices::send(Notice::ShowOnMap, {.property = found->sheet->key(PropertyKind::SheetSubject),
                                      .flags = CreateMap | RefreshMap | ActivateMap});
    // The map has taken the keyboard, but the ticking goes on.
    activateWindow();
    setFocus();
}

void LVView::openMenu(const QPoint &place)
{
    const PropertyKey property = current();
    ChoiceMenu menu;
    menu.add(0, "Vybrat jako hlavní nemovitost", "favorite");
    if (!property.isItem())
        menu.disabled("Nejdříve vyberte nemovitost v seznamu.");
    else if (property.id == g_Posudek.sheets->GetMainNemId())
        menu.disabled("Vybraná nemovitost už je hlavní.");
    if (menu.choose(place))
        chooseMainProperty(property);
}

void LVView::chooseMainProperty(const PropertyKey &property)
{
    const auto found = g_Posudek.sheets->findProperty(property);
    const QString question = "Nastavit\r\n\r\n%1\r\n\r\njako hlavní nemovitost ?\r\n\r\nHlavní nemovitost je obvykle "
                             "hlavní stavba s č.p. a adresním místem nebo hlavní jednotka.\r\nPodle hlavní nemovitosti "
                             "se určí adresa celku.\r\nExport pro banky potřebuje také znát hlavní nemovitost.";
    if (!found
        || !user::confirm(question.arg(nameOf(found->property, CardKey{property.territory, property.id})),
                          "Hlavní nemovitost"))
        return;
    g_Posudek.SetMainNem(property.id);
    refill();
    notices::post(Notice::SubjectChanged);
}
