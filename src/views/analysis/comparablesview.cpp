#include "views/analysis/comparablesview.h"

#include "analysis/analyses.h"
#include "analysis/analysiswiring.h"
#include "datacard/store/cardcreation.h"
#include "foundation/user.h"
#include "toolkit/forms/menu.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/refresher.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/analysis/comparablegrid.h"
#include "views/analysis/comparablepanel.h"
#include "views/analysis/listingdialog.h"
#include "views/shell/shell.h"

#include <QLabel>
#include <QTabBar>

namespace {

enum Control { Categories = 1072, Heading = 1267, AddFrom = 1289, Uncategorised = 1297 };

} // namespace

QString View_AnalyzaNem::kindOf(const AnalyzaList &list)
{
    return QString("AnalyzaNem_") + list.kind.name;
}

View_AnalyzaNem::View_AnalyzaNem(AnalyzaList &list, const QString &heading, Commands &programCommands)
    : QSplitter(Qt::Vertical)
    , list(list)
    , heading(heading)
    , programCommands(programCommands)
    , head(new Form)
    , tabs(new QTabBar)
    , grid(new PorovnavaciNem_GridCtrl(list))
    , panel(new ComparablePanel(list))
{
    addHead();
    addWidget(head);
    addWidget(panel);
    setChildrenCollapsible(false);
    firstInput = grid;
    setSizes({4000, 6000});

    connect(tabs, &QTabBar::currentChanged, this, &View_AnalyzaNem::OnTabChange);
    connect(grid, &Grid::selectionChanged, this, [this] { showComparable(grid->selectedId()); });
    connect(grid, &PorovnavaciNem_GridCtrl::rowMenuRequested, this, &View_AnalyzaNem::OnRowMenu, Qt::QueuedConnection);
    connect(panel, &ComparablePanel::categoryChanged, this, &View_AnalyzaNem::followCategory);
    connect(panel, &ComparablePanel::edited, this, [this](bool repriced) {
        grid->showChanged(*panel->item());
        if (repriced)
            postAnalysesChanged(this);
    });
    auto *refresher = new Refresher(*this, [this] { refresh(); });
    notices::receive(Notice::AnalysesChanged, this, [this, refresher](const AnalysesNotice &change) {
        if (change.sender != this)
            refresher->request();
    });
    refresh();
}

void View_AnalyzaNem::addHead()
{
    head->layout()->setContentsMargins(look::wideSpacing, look::spacing, look::wideSpacing, look::spacing / 2);
    head->wide(QWIDGETSIZE_MAX);
    auto *title = new QLabel;
    title->setWordWrap(true); // beside the buttons, which stay in one row
    head->add(Heading, {}, title).heading().fill();
    if (list.kind.sales)
        head->button(AddFrom, "Přidat\n z CÚ", "price", [this] { OnAddFrom(); })
            .tip("Přidat nemovitosti z cenových údajů\nPřepne na záložku cenových údajů.\nTam je možné vybrat oblast "
                 "(obce, katastrální území), načíst dostupné cenové údaje a vybrat nemovitosti do analýzy.");
    else
        head->button(AddFrom, "Přidat\n z webu", "globe", [this] { OnAddFrom(); })
            .tip("Přidat nemovitosti z inzertního portálu\nOtevře prohlížeč a umožní najít a přidat do analýzy "
                 "nemovitosti z inzertních portálů.");
    (*head)[AddFrom].primary().beside();
    head->button(1213, "Přidat ručně", "list-add", [this] { OnAddManual(); })
        .beside()
        .tip("Přidat nemovitosti\nPřidá do seznamu jednu nemovitost k ručnímu vyplnění.");

    tabs->setProperty("look", "pages");
    tabs->setDrawBase(false);
    tabs->setExpanding(false);
    head->add(Categories, "Kategorie plochy:", tabs)
        .fill()
        .info("Kategorie ploch\n\nKategorie ploch se automaticky přidávají podle toho jaké plochy jsou použité v "
              "datových kartách.\n\nV tabulce je vždy jen jedna vybraná kategorie ploch. Kategorie se přepínají "
              "tlačítky vpravo a číslo zobrazuje počet zadaných nemovitostí v analýze.");
    head->warning(Uncategorised,
                  "POZOR: záznamy v kategorii * nezadáno * se nezahrnují do analýzy - zadejte kategorii plochy !");
    grid->setRoomForRows(3);
    head->add(1261, {}, grid).named("Srovnatelné nemovitosti").fill();
}

// ---- showing

static QString categoryText(quint32 code)
{
    return code == category::None ? "*nezadáno*" : GetKategorieText(code);
}

void View_AnalyzaNem::refresh()
{
    RefreshCategories();
    FillGrid();
}

// The cards may ask for other categories by now.
void View_AnalyzaNem::OnActivateView(bool active)
{
    if (active)
        refresh();
    else
        SaveSelected();
}

void View_AnalyzaNem::RefreshCategories()
{
    if (list.kind.land && !list.kind.rent && list.kind.isUsedBy(g_Posudek.metodika->soucasna))
        CreateMissingDataCards(g_DKarty, g_Posudek);
    std::vector<KategorieListItem> used = categoriesInUse({&list}, g_DKarty, true).items;
    std::erase_if(used, [](const KategorieListItem &item) { return categoryText(item.kategorie).isEmpty(); });

    if (std::ranges::find(used, shownCategory, &KategorieListItem::kategorie) == used.end()) {
        shownCategory.reset();
        for (const KategorieListItem &item : used)
            if (!shownCategory || item.comparables)
                shownCategory = item.kategorie;
    }
    const QSignalBlocker quiet(tabs);
    while (tabs->count() > 0)
        tabs->removeTab(0);
    for (const KategorieListItem &item : used) {
        const int index = tabs->addTab(QString("%1 (%2)").arg(categoryText(item.kategorie)).arg(item.comparables));
        tabs->setTabData(index, item.kategorie);
        if (item.kategorie == shownCategory)
            tabs->setCurrentIndex(index);
    }
    (*head)[Categories].setVisible(!used.empty());
    (*head)[Uncategorised].setVisible(!used.empty() && used.front().kategorie == category::None);
}

void View_AnalyzaNem::FillGrid()
{
    (*head)[Heading].setText(heading + (shownCategory ? "\n" + categoryText(*shownCategory) : QString()));
    grid->fill(shownCategory, selected);
    showComparable(grid->selectedId());
}

void View_AnalyzaNem::showComparable(const QUuid &id)
{
    if (id != selected)
        SaveSelected();
    selected = id;
    panel->showComparable(id);
    const bool appears = panel->isHidden() && !id.isNull();
    panel->setHidden(id.isNull());
    if (appears) // and takes room from the grid
        QTimer::singleShot(0, this, [this] {
            if (!grid->selectedRows().empty())
                grid->select(grid->selectedRows().front());
        });
}

void View_AnalyzaNem::SaveSelected()
{
    if (AnalyzaItem *item = list.find(selected))
        list.Save(*item);
}

// On a low screen the selected row stays in sight, and the form below still has half of the room.
void View_AnalyzaNem::resizeEvent(QResizeEvent *event)
{
    const int moreRows = grid->sizeHint().height() - grid->minimumSizeHint().height();
    head->setMinimumHeight(std::min(head->layout()->heightForWidth(width()) - moreRows, height() / 2));
    QSplitter::resizeEvent(event);
}

void View_AnalyzaNem::closeEvent(QCloseEvent *)
{
    list.Save();
}

// ---- what the user does

void View_AnalyzaNem::OnTabChange(int index)
{
    shownCategory = tabs->tabData(index).toUInt();
    FillGrid();
}

void View_AnalyzaNem::OnAddManual()
{
    SaveSelected();
    const AnalyzaItem &added = list.AddItem(shownCategory.value_or(0) ? GetKategorie(*shownCategory) : std::nullopt);
    selected = added.id();
    shownCategory = added.db.kategorie_druh;
    refresh();
    panel->beginTyping();
    notices::post(Notice::AnalysesChanged, {.sender = this});
}

void View_AnalyzaNem::OnAddFrom()
{
    if (list.kind.sales) {
        programCommands.run(ID_WSDP_CUDAJE);
        return;
    }
    WebDlg dialog(this);
    dialog.exec();
    if (dialog.insertedCount() > 0) {
        refresh();
        postAnalysesChanged(this);
    }
}

void View_AnalyzaNem::OnRowMenu(QUuid id, const QPoint &place)
{
    enum Choice { Delete = 1000, SwitchOff, SwitchOn };
    if (!list.find(id))
        return;
    ChoiceMenu menu;
    menu.add(Delete, "Vymazat nemovitost", "edit-delete").line();
    if (list.find(id)->isActive())
        menu.add(SwitchOff, "Vypnout z výpočtu (bez vymazání)", "view-hidden");
    else
        menu.add(SwitchOn, "Zapnout zpět do výpočtu", "view-visible");
    const auto choice = menu.choose(place);
    if (!choice)
        return;
    if (*choice != Delete)
        list.SetDisabled(id, *choice == SwitchOff);
    else if (user::confirm("Vymazat označený řádek tabulky ?", "Srovnatelná nemovitost", user::Icon::Warning))
        list.DeleteItem(id);
    else
        return;
    listChanged();
}

// The comparable moves to the tab of its new category, and stays selected.
void View_AnalyzaNem::followCategory()
{
    shownCategory = panel->item()->db.kategorie_druh;
    g_Analyzy.Renumber();
    listChanged();
}

void View_AnalyzaNem::listChanged()
{
    list.Save();
    refresh();
    postAnalysesChanged(this);
}

// ---- the six views

namespace {

struct ListView {
    CommandId command;
    AnalyzaList &list;
    const char *heading, *title, *icon;
};

} // namespace

static const ListView listViews[] = {
    {ID_SROVN_REALITY, g_Analyzy.PI, "Analýza trhu - inzerce - STAVBY", "Trh-inzerce - STAVBY", "news-subscribe"},
    {ID_SROVN_PRODEJE, g_Analyzy.PP, "Analýza trhu - prodeje - STAVBY", "Trh-prodeje - STAVBY", "building"},
    {ID_SROVN_REALITY_P, g_Analyzy.PI_P, "Analýza trhu - inzerce - PARCELY", "Trh-inzerce - PARCELY", "news-subscribe"},
    {ID_SROVN_PRODEJE_P, g_Analyzy.PP_P, "Analýza trhu - prodeje - PARCELY", "Trh-prodeje - PARCELY", "parcel"},
    {ID_NAJEM_REALITY, g_Analyzy.VI, "Analýza nájmu - STAVBY", "Analýza nájmu - STAVBY", "rent"},
    {ID_NAJEM_REALITY_P, g_Analyzy.VI_P, "Analýza nájmu - PARCELY", "Analýza nájmu - PARCELY", "parcel"},
};

void addComparablesViews(Shell &shell)
{
    for (const ListView &view : listViews) {
        const QString kind = View_AnalyzaNem::kindOf(view.list);
        const auto create = [&shell, &view](const QString &) {
            return new View_AnalyzaNem(view.list, view.heading, shell.commands());
        };
        const auto isUsed = [&view] { return view.list.kind.isUsedBy(g_Posudek.metodika->soucasna); };
        const QString method =
            QString(view.list.kind.rent ? "Výnosová" : "Porovnávací") + (view.list.kind.land ? " parcely" : " stavby");
        shell.documents().add({.name = kind, .title = view.title, .icon = view.icon, .create = create});
        shell.addViewCommand(
            view.command, kind,
            shell.withValuation(isUsed, "Nejdříve zapněte metodu (Ocenění - Metodika - " + method + ")."));
    }
}
