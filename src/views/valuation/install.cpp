#include "views/valuation/install.h"

#include "foundation/folders.h"
#include "foundation/settingsfile.h"
#include "toolkit/frame/commandids.h"
#include "valuation/banks.h"
#include "valuation/experts.h"
#include "valuation/open/deeds.h"
#include "valuation/useridentity.h"
#include "views/shell/shell.h"
#include "views/valuation/headview.h"
#include "views/valuation/legalrelations.h"
#include "views/valuation/propertiespane.h"
#include "views/valuation/ribboncategories.h"
#include "views/valuation/selectionlinks.h"
#include "views/valuation/sheetcommands.h"
#include "views/valuation/subjectcommands.h"
#include "views/valuation/valuationcommands.h"

template <class Settings> static void load(Settings &settings, const QString &path)
{
    loadSettings(settings, path);
    settings.path = path;
}

static void start()
{
    load(g_ZPCfg, folders().user + "/Config_ZP.xml");
    load(g_UserIdentity, folders().user + "/Config_Zpracovatel.xml");
    loadSettings(g_BankyCfg, sharedSettingsPath(folders().cfg, "Config_Banky.xml"));
    g_BankyCfg.path = folders().cfg + "/Config_Banky.xml"; // what the user changes is his own
    g_Listiny = ListinyStore(folders().kn + "/LISTINY", "KN\\LISTINY");
    g_ListinyNaZkousku = ListinyStore(folders().kn + "/LISTINY_NA_ZKOUSKU", "KN\\LISTINY_NA_ZKOUSKU");
}

static void addHead(Shell &shell)
{
    shell.addValuationView<View_PosudekHead>(ID_POSUDEK_HEAD, "Ocenění", "document-properties",
                                             {Notice::SubjectChanged});
}

static QWidget *createLegalRelations(Shell &shell, const QString &key)
{
    View_LV_JPV2 *view = View_LV_JPV2::create(key);
    // Queued, since a sheet that is bought there may close the view.
    if (view)
        QObject::connect(
            view, &View_LV_JPV2::deedOrderWanted, &shell, [&shell] { shell.commands().run(ID_WDSP_LIST); },
            Qt::QueuedConnection);
    return view;
}

static void addLegalRelations(Shell &shell)
{
    Documents &documents = shell.documents();
    documents.add({.name = View_LV_JPV2::kind,
                   .title = "LV",
                   .icon = "ownership-sheet",
                   .create = std::bind_front(createLegalRelations, std::ref(shell)),
                   .maximum = 4,
                   .refreshOn = {Notice::LegalRelationsChanged}});
    notices::receive(Notice::OpenLegalRelations, &shell, [&documents](const RelationsNotice &data) {
        QWidget *view = documents.open(View_LV_JPV2::kind, View_LV_JPV2::documentKey(data.property));
        if (auto *relations = qobject_cast<View_LV_JPV2 *>(view); relations && data.relation)
            relations->SelectRelationRow(data.relation);
    });
    notices::receive(Notice::ValuedShareChanged, &shell, [&documents](const PropertyNotice &data) {
        documents.refresh(documents.find(View_LV_JPV2::kind, View_LV_JPV2::documentKey(data.property)));
    });
}

static LVView &addPropertyList(Shell &shell)
{
    auto *properties = new LVView;
    shell.addPane("PropertyList", "Seznam nemovitostí", Qt::LeftDockWidgetArea, properties);
    shell.steps.starting.add(100, "property list", [properties] { properties->restoreSwitches(); });
    shell.steps.ending.add(170, "property list", [properties] { properties->saveSwitches(); });
    notices::receive({Notice::PropertyListChanged, Notice::SolarSwitchChanged}, properties,
                     [properties] { properties->refill(); });
    notices::receive(Notice::RefreshSolarIcon, properties,
                     [properties](const PropertyNotice &data) { properties->RefreshRowIcon(data.property); });
    return *properties;
}

void installValuation(Shell &shell)
{
    shell.steps.starting.add(110, "valuation", start);
    addHead(shell);
    addLegalRelations(shell);
    LVView &properties = addPropertyList(shell);
    linkSelection(shell, properties);
    new ValuationCommands(shell, properties);
    addSheetCommands(shell);
    addSubjectCommands(shell, properties);
    linkRibbonCategories(shell);
}
