#include "app/window/valuationcommands.h"

#include "app/window/mainframe.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "toolkit/frame/documents.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/selection.h"
#include "valuation/open/valuationlist.h"
#include "views/valuation/headview.h"
#include "views/valuation/legalrelations.h"
#include "views/valuation/newvaluationdialog.h"
#include "views/valuation/propertiespane.h"
#include "views/valuation/valuationlistview.h"

#include <QDir>
#include <QFileDialog>

ValuationCommands::ValuationCommands(CMainFrame &frame, LVView &properties)
    : frame(frame)
    , properties(properties)
{
    addViews();
    addCommands();
}

void ValuationCommands::addViews()
{
    const auto createList = [this](const QString &) {
        auto *list = new View_PosudekList;
        QObject::connect(
            list, &View_PosudekList::openRequested, &frame,
            [this](const PosudekBase &identity, const QString &group) { OnOpenPosudek(identity, group); },
            Qt::QueuedConnection);
        return list;
    };
    const auto createHead = [](const QString &) { return new View_PosudekHead; };

    Documents &documents = frame.documents();
    documents.add({View_PosudekList::kind, "Seznam ocenění", "document-open-folder", createList});
    documents.add({View_PosudekHead::kind, "Ocenění", "document-properties", createHead});
    documents.add({View_LV_JPV2::kind, "LV", "ownership-sheet", View_LV_JPV2::create, 4});
}

void ValuationCommands::addCommands()
{
    Commands &commands = frame.documents().commands();
    const auto isClosed = enabledWhen([this] { return frame.mode() == FrameMode::NoValuation; });
    const auto isOpen = enabledWhen([this] { return frame.hasValuation(); });
    const auto hasSelectedSheet = enabledWhen([] { return g_Posudek.sheets->find(g_Selected.property) != nullptr; });
    const auto isSelecting =
        enabledWhen([this] { return frame.hasValuation() && properties.mode() == LVView::SelectSubject; });

    const auto on = [&](int command, void (ValuationCommands::*run)(), const CommandUpdate &update) {
        commands.on(
            command, [this, run] { (this->*run)(); }, update);
    };
    const auto show = [&](int command, const char *view, const CommandUpdate &update) {
        commands.on(
            command, [this, view] { frame.documents().open(view); }, update);
    };

    on(33210, &ValuationCommands::OnPosudekNew, isClosed);
    show(33215, View_PosudekList::kind, isClosed);
    commands.on(
        33216, [this] { frame.SaveWork(); }, isOpen);
    on(33219, &ValuationCommands::OnPosudekClose, isOpen);
    show(33220, View_PosudekHead::kind, isOpen);

    on(33240, &ValuationCommands::OnPosudekLvXml, isOpen);
    on(33241, &ValuationCommands::OnPosudekPvXml, isOpen);
    on(33242, &ValuationCommands::OnPosudekDelLv, hasSelectedSheet);
    on(33290, &ValuationCommands::OnRefreshRUIAN, isOpen);

    on(33250, &ValuationCommands::OnPosudekSelect, [this](CommandState &state) {
        state.enabled = frame.hasValuation();
        state.checked = state.enabled && properties.mode() == LVView::SelectSubject;
    });
    commands.on(
        33251, [] {}, isSelecting);
    for (const int range : {33252, 33253, 33254, 33255})
        commands.on(
            range, [this, range] { OnPosudekSelectRange(range); }, isSelecting);
}

// ---- creating, opening, closing

void ValuationCommands::OnPosudekNew()
{
    PosudekNewDlg dialog(PosudekNewDlg::New, {}, &frame);
    if (dialog.exec() != QDialog::Accepted)
        return;
    closeList();
    PosudekBase identity = dialog.identity();
    if (!g_Posudek.Create(identity, g_PosudkyList.group))
        return;
    showOpened();
    frame.documents().open(View_PosudekHead::kind);
}

void ValuationCommands::closeList()
{
    if (QWidget *list = frame.documents().find(View_PosudekList::kind))
        frame.documents().close(list);
}

void ValuationCommands::OnOpenPosudek(const PosudekBase &identity, const QString &group)
{
    closeList();
    QString missingFolder;
    if (!g_Posudek.Open(identity, group, &missingFolder)) {
        if (!missingFolder.isEmpty())
            user::error("Posudek nelze otevřít - cesta neexistuje\r\n\r\n" + QDir::toNativeSeparators(missingFolder)
                            + "\r\n\r\nAdresář asi neodpovídá názvu posudku.",
                        "Chyba");
        return;
    }
    showOpened();

    Commands &commands = frame.documents().commands();
    constexpr int overview = 33280, methodology = 33221;
    commands.run(overview);
    if (!g_Posudek.head.UcelKod || g_Posudek.head.Nazev_dlouhy.isEmpty())
        commands.run(methodology);
    frame.documents().open(View_PosudekHead::kind);
}

void ValuationCommands::showOpened()
{
    frame.SetMode(FrameMode::Valuation);
    frame.UpdateTitle();
    properties.reset();
}

void ValuationCommands::OnPosudekClose()
{
    if (!user::confirm("Uzavřít ocenění ?\r\n\r\n(Ocenění bude automaticky uloženo)", {}, user::Icon::Question)
        || !frame.closeValuation())
        return;
    forgetSelection();
    properties.reset();
    frame.SetMode(FrameMode::NoValuation);
    frame.UpdateTitle();
}

void ValuationCommands::forgetSelection()
{
    g_Selected.Reset();
    notices::post(Notice::RefreshInspector);
}

// ---- ownership sheets

static bool holds(PosudekLVitem::Kind kind)
{
    const auto &entries = g_Posudek.sheets->list.LV;
    return std::ranges::find(entries, kind, &PosudekLVitem::Typ) != entries.end();
}

static QStringList chooseFiles(CMainFrame &frame, const QString &title, const QString &folder)
{
    return QFileDialog::getOpenFileNames(&frame, title, folder, "Soubory (*.XML *.xml)");
}

static QString nativeLines(const QStringList &paths, qsizetype most)
{
    QString lines;
    for (const QString &path : paths.first(std::min(most, paths.size())))
        lines += "  " + QDir::toNativeSeparators(path) + "\r\n";
    return paths.size() > most ? lines + "..." : lines;
}

static QString dateText(const char *which, const QDateTime &time)
{
    return which + time.toString("dd.MM.yyyy HH:mm:ss");
}

namespace {

enum class Import { Refuse, Add, Replace };

} // namespace

// Looks which sheet a file holds, and asks whether it may replace the one that is there.
static Import CheckLVFileForImport(const QString &path, PropertyKey &sheet)
{
    KN_LV header;
    QString error;
    if (!ReadLVFileHeader(path, header, error)) {
        user::show(
            {.text = QString("%1\r\n(%2)\r\n\r\n%3").arg(ExtractFileName(path), QDir::toNativeSeparators(path), error),
             .heading = "Nelze načíst list vlastnictví",
             .icon = user::Icon::Error});
        return Import::Refuse;
    }
    sheet = {header.KU_Kod, header.LV_Cislo, PropertyKind::Sheet, 0};
    const LV_Item *loaded = g_Posudek.sheets->find(sheet);
    if (!loaded)
        return Import::Add;
    const user::Message question = {
        .text = dateText("Existující  LV: PLATNOST  ", loaded->Platnost) + "\r\n"
                + dateText("Vkládané LV: PLATNOST  ", header.Platnost)
                + "\r\n\r\nNahradit LV ?\r\n\r\n"
                  "ANO - LV se nahradí, datové karty shodných nemovitostí se zachovají\r\n"
                  "NE  - ponechá se původní LV a nový se nenačte",
        .heading = QString("LV %1 %2  existuje v ocenění").arg(header.LV_Cislo).arg(KU_Table.name(header.KU_Kod)),
        .icon = user::Icon::Error,
        .buttons = user::Buttons::YesNo};
    return user::show(question) == user::Answer::Yes ? Import::Replace : Import::Refuse;
}

static void addFiles(PosudekLVitem::Kind kind, const std::vector<PosudekData::NewFile> &files)
{
    const QStringList present = g_Posudek.AddLVFiles(kind, files);
    if (!present.isEmpty())
        user::warn("Ocenění už obsahuje soubor stejného názvu, nový se nenačte:\r\n\r\n" + present.join("\r\n"));
}

void ValuationCommands::OnPosudekLvXml()
{
    if (holds(PosudekLVitem::Overview)) {
        user::show({.text = "Nelze kombinovat v jednom ocenění přehledy a listy vlastnictví.\r\n\r\n"
                            "Buď přehledy vlastnictví nejdřív vymažte nebo si založte jiné ocenění.",
                    .heading = "Ocenění obsahuje přehled vlastnictví!",
                    .icon = user::Icon::Error});
        return;
    }
    AddLVFilesToPosudek(
        chooseFiles(frame, "List vlastnictví z katastru nemovitostí - formát XML", folders().kn + "/LV"));
}

void ValuationCommands::AddLVFilesToPosudek(const QStringList &paths)
{
    std::vector<PosudekData::NewFile> files;
    QStringList accepted;
    QList<PropertyKey> sheets;
    bool replaces = false;
    for (const QString &path : paths) {
        PropertyKey sheet;
        const Import decision = CheckLVFileForImport(path, sheet);
        if (decision == Import::Refuse)
            continue;
        if (sheets.contains(sheet)) { // its properties would count twice
            user::warn(QString("LV %1 %2 je ve více vybraných souborech, tento se nenačte:\r\n\r\n%3")
                           .arg(sheet.sheet)
                           .arg(KU_Table.name(sheet.territory), QDir::toNativeSeparators(path)));
            continue;
        }
        sheets << sheet;
        files.push_back({path, sheet});
        accepted << path;
        replaces |= decision == Import::Replace;
    }
    if (files.empty()
        || !user::confirm(QString("Vybráno  %1  listů vlastnictví.\r\n Přidat do posudku ?\r\n\r\n").arg(files.size())
                              + nativeLines(accepted, 20),
                          "List vlastnictví", user::Icon::Question))
        return;
    const auto add = [&] {
        addFiles(PosudekLVitem::Sheet, files);
        OnRefreshRUIAN();
    };
    if (replaces)
        exchangeSheets(add);
    else
        add();
}

void ValuationCommands::OnPosudekPvXml()
{
    if (holds(PosudekLVitem::Sheet)) {
        user::show({.text = "Nelze kombinovat v jednom ocenění přehledy a listy vlastnictví.\r\n\r\n"
                            "Pro přehledy vlastnictví si založte jiné ocenění.",
                    .heading = "Ocenění obsahuje list vlastnictví!",
                    .icon = user::Icon::Error});
        return;
    }
    const QStringList paths =
        chooseFiles(frame, "Přehled vlastnictví s nemovitostmi - formát XML", folders().kn + "/PV");
    if (paths.isEmpty()
        || !user::confirm(
            QString("Vybráno  %1  přehledů vlastnictví.\r\n Přidat do posudku ?\r\n\r\n").arg(paths.size())
                + nativeLines(paths, paths.size()),
            "Přehledy vlastnictví", user::Icon::Question))
        return;
    addFiles(PosudekLVitem::Overview, {paths.begin(), paths.end()});
    OnRefreshRUIAN();
}

void ValuationCommands::OnRefreshRUIAN()
{
    g_Posudek.Save();
    StartLoad(g_Posudek);
    g_Posudek.RemoveUnreadable();
    settleSubject();
}

// Everybody works with what is valued now.
void ValuationCommands::settleSubject()
{
    g_Posudek.ensureMainNem();
    g_Posudek.SaveList();
    valuationSteps().subjectChanged.run(g_Posudek);
    properties.refill();
    for (const Notice notice :
         {Notice::SubjectChanged, Notice::LegalRelationsChanged, Notice::ValuesChanged, Notice::MapChanged})
        notices::post(notice);
}

// All views close before sheets go, but who was filling in the head finds it again.
void ValuationCommands::exchangeSheets(const std::function<void()> &exchange)
{
    Documents &documents = frame.documents();
    const bool headWasOpen = documents.find(View_PosudekHead::kind);
    if (!documents.closeAll())
        return;
    forgetSelection();
    exchange();
    if (headWasOpen)
        documents.open(View_PosudekHead::kind);
}

void ValuationCommands::OnPosudekDelLv()
{
    const LV_Item *sheet = g_Posudek.sheets->find(g_Selected.property);
    if (!sheet)
        return;
    if (sheet->source == SheetSource::Extract)
        removeSheet(*sheet);
    else if (sheet->source == SheetSource::Overview)
        removeOverview(*sheet);
}

void ValuationCommands::removeSheet(const LV_Item &sheet)
{
    const QString question = QString("Vymazat z ocenění LV %1,  KÚ %2 %3 ?\n\r\r\n"
                                     "POZOR: vymazání je nevratné!\r\n\r\n"
                                     "Vymaže i originál LV XML a PDF v adresáři ocenění. \\LV")
                                 .arg(sheet.LV_Cislo)
                                 .arg(sheet.KU_Kod)
                                 .arg(KU_Table.name(sheet.KU_Kod));
    if (user::confirm(question, "Vymazat LV", user::Icon::Warning))
        exchangeSheets([&] {
            g_Posudek.RemoveLV(sheet);
            settleSubject();
        });
}

void ValuationCommands::removeOverview(const LV_Item &sheet)
{
    const QString question = QString("Vymazat z ocenění přehled vlastnictví (všechny jeho LV)\r\n%1\r\n\r\n"
                                     "Obsahuje LV %2 KÚ %3 %4 ?\n\r\r\n"
                                     "POZOR: vymazání je nevratné!\r\n\r\n"
                                     "Vymaže i originál PV XML v adresáři ocenění. \\LV")
                                 .arg(sheet.sourceOverview)
                                 .arg(sheet.LV_Cislo)
                                 .arg(sheet.KU_Kod)
                                 .arg(KU_Table.name(sheet.KU_Kod));
    if (user::confirm(question, "Vymazat PV", user::Icon::Warning))
        exchangeSheets([&] {
            g_Posudek.RemovePV(QString(sheet.sourceOverview));
            settleSubject();
        });
}

// ---- the subject

void ValuationCommands::OnPosudekSelect()
{
    if (properties.mode() == LVView::Normal) {
        properties.SetMode(LVView::SelectSubject);
        frame.showPane(CMainFrame::PropertyList);
        properties.setFocus(); // Space ticks
        notices::post(Notice::MapChanged);
        return;
    }
    properties.SetMode(LVView::Normal);
    settleSubject();
}

namespace {

struct RangeChange {
    int command;
    const char *question;
    bool onlyLand; // parcels without a building that is part of them
    bool valued;
};

} // namespace

static constexpr RangeChange rangeChanges[] = {
    {33252, "Přidat do předmětu ocenění všechny (dříve odebrané) samostatné parcely ?\r\n(parcely bez staveb součástí)",
     true, true},
    {33253, "Odebrat z předmětu ocenění všechny samostatné parcely ?\r\n(parcely bez staveb součástí)", true, false},
    {33254, "Přidat do předmětu ocenění všechny (dříve odebrané) nemovitosti ?", false, true},
    {33255,
     "Odebrat z předmětu ocenění všechny nemovitosti ?\r\n\r\n"
     "(Vhodné pro velká LV, kde je předmětem pouze několik nemovitostí.\r\n"
     "Odebrat všechny a pak jich označit jen několik je méně pracné.)",
     false, false},
};

static bool isPlainLand(const NemPointer &property)
{
    auto *const *parcel = std::get_if<KN_Parcela_Ex *>(&property);
    return parcel && !(*parcel)->SOUCASTI_STAVBA.exists();
}

void ValuationCommands::OnPosudekSelectRange(int command)
{
    const RangeChange &change = *std::ranges::find(rangeChanges, command, &RangeChange::command);
    if (!user::confirm(change.question, "Hromadné úpravy", user::Icon::Question))
        return;
    for (const auto &sheet : g_Posudek.sheets->items) {
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            if (property.inSubject != change.valued && (!change.onlyLand || isPlainLand(&property)))
                g_Posudek.sheets->setValued(*sheet, &property, change.valued);
        });
        UpdateJPVRelevance(*sheet);
    }
    properties.refill();
    notices::post(Notice::MapChanged);
}
