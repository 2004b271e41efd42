#include "views/valuation/subjectcommands.h"

#include "cadastre/registers/territorytables.h"
#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "foundation/user.h"
#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "toolkit/frame/commandids.h"
#include "valuation/open/commonproperties.h"
#include "valuation/open/openvaluation.h"
#include "views/reports/settledvaluation.h"
#include "views/shell/shell.h"
#include "views/valuation/propertiespane.h"

void settleSubject()
{
    g_Posudek.ensureMainProperty();
    g_Posudek.SaveList();
    valuationSteps().subjectChanged.run(g_Posudek);
    notices::send(Notice::PropertyListChanged);
    notices::post(Notice::SubjectChanged, Notice::LegalRelationsChanged, Notice::ValuesChanged, Notice::MapChanged);
}

void removeFromSubject(const QSet<PropertyKey> &properties)
{
    for (const auto &sheet : g_Posudek.sheets->items) {
        std::vector<PropertyPointer> removed;
        sheet->forEachValued([&](PropertyKind, auto &property) {
            if (properties.contains(sheet->key(&property)))
                removed.push_back(&property);
        });
        if (removed.empty())
            continue;
        g_Posudek.sheets->setValued(*sheet, removed, false);
        sheet->filter.Apply(*sheet);
    }
    settleSubject();
}

static void beginSelecting(Shell &shell, LVView &properties)
{
    g_MapState.setSelecting(true);
    shell.window().ribbon().setCategoryKept(true); // with the button that ends it
    properties.SetMode(LVView::SelectSubject);
    shell.showPane(properties);
    properties.setFocus(); // Space ticks
    notices::post(Notice::MapChanged);
}

static void endSelecting(Shell &shell, LVView &properties)
{
    g_MapState.setSelecting(false);
    shell.window().ribbon().setCategoryKept(false);
    properties.SetMode(LVView::Normal);
    // Other legal relations may concern the subject now, and the map draws what they name.
    for (const auto &sheet : g_Posudek.sheets->items)
        sheet->filter.Apply(*sheet);
    settleSubject();
}

namespace {

struct RangeChange {
    CommandId command;
    const char *question;
    bool onlyLand; // parcels without a building that is part of them
    bool valued;
};

} // namespace

static constexpr char caption[] = "Hromadné úpravy";

static constexpr RangeChange rangeChanges[] = {
    {ID_POSUDEK_ADDPARC,
     "Přidat do předmětu ocenění všechny (dříve odebrané) samostatné parcely ?\r\n(parcely bez staveb součástí)", true,
     true},
    {ID_POSUDEK_DELPARC, "Odebrat z předmětu ocenění všechny samostatné parcely ?\r\n(parcely bez staveb součástí)",
     true, false},
    {ID_POSUDEK_ADDALL, "Přidat do předmětu ocenění všechny (dříve odebrané) nemovitosti ?", false, true},
    {ID_POSUDEK_DELALL,
     "Odebrat z předmětu ocenění všechny nemovitosti ?\r\n\r\n"
     "(Vhodné pro velká LV, kde je předmětem pouze několik nemovitostí.\r\n"
     "Odebrat všechny a pak jich označit jen několik je méně pracné.)",
     false, false},
};

// What has a card for a building or a unit: also a parcel whose house is only planned, or unknown to the cadastre.
static QSet<quint64> propertiesWithHouses()
{
    QSet<quint64> properties;
    for (const DKartaBase *card : g_DKarty.all())
        if (isBuildingOrUnit(card->DK_Typ))
            properties += card->IdKN;
    return properties;
}

static bool isPlainLand(const PropertyPointer &property)
{
    auto *const *parcel = std::get_if<KN_Parcela_Ex *>(&property);
    return parcel && !(*parcel)->SOUCASTI_STAVBA.exists();
}

static void takeOutAll(LoadedSheets &sheets, const std::function<bool(const PropertyPointer &)> &isWanted)
{
    for (const auto &sheet : sheets.items) {
        std::vector<PropertyPointer> removed;
        sheet->forEachValued([&](PropertyKind, auto &property) {
            if (isWanted(&property))
                removed.push_back(&property);
        });
        sheets.setValued(*sheet, removed, false);
    }
}

static void tellOfLeftOut(const NamedProperties &sheets)
{
    QString lines;
    for (const auto &[sheet, properties] : sheets)
        lines += QString("\r\n\r\nLV %1 %2:\r\n%3")
                     .arg(sheet.sheet)
                     .arg(KU_Table.name(sheet.territory), firstOf(properties));
    if (!lines.isEmpty())
        user::tell("Tyto nemovitosti se nepřidaly, protože se už oceňují na výpisu s jiným datem:" + lines, caption);
}

static void OnPosudekSelectRange(const RangeChange &change, LVView &properties)
{
    if (!user::confirm(change.question, caption, user::Icon::Question))
        return;
    LoadedSheets &sheets = *g_Posudek.sheets;
    const auto isWanted = [&change, withHouses = propertiesWithHouses()](const PropertyPointer &property) {
        return !change.onlyLand || (isPlainLand(property) && !withHouses.contains(idOf(property)));
    };
    NamedProperties leftOut;
    if (change.valued)
        leftOut = valueAll(sheets, isWanted);
    else
        takeOutAll(sheets, isWanted);
    for (const auto &sheet : sheets.items)
        UpdateJPVRelevance(*sheet);
    properties.refill();
    notices::post(Notice::MapChanged);
    if (g_Selected.property.isSet())
        notices::post(Notice::RefreshInspector);
    if (!sheets.items.empty() && !sheets.items[0]->Parcely.empty())
        notices::post(Notice::ShowOnMap,
                      {.property = sheets.items[0]->key(&sheets.items[0]->Parcely[0]), .flags = RefreshMap});
    tellOfLeftOut(leftOut);
}

void addSubjectCommands(Shell &shell, LVView &properties)
{
    Commands &commands = shell.commands();
    const auto isSelecting = [&] { return shell.hasValuation() && properties.mode() == LVView::SelectSubject; };
    const auto select = [&, isSelecting] {
        isSelecting() ? endSelecting(shell, properties) : beginSelecting(shell, properties);
    };
    commands.on(ID_POSUDEK_SELECT, select, [hasValuation = shell.withValuation(), isSelecting](CommandState &state) {
        hasValuation(state);
        state.checked = isSelecting();
    });
    // A valuation may also be closed meanwhile.
    QObject::connect(&shell, &Shell::modeChanged, &properties,
                     [&shell] { shell.window().ribbon().setCategoryKept(false); });
    notices::receive(Notice::SubjectNeeded, &properties, [&shell, &properties, isSelecting] {
        if (!isSelecting())
            return;
        endSelecting(shell, properties);
        notices::deliverPosted(); // the rows of a view may be what is wanted
    });
    for (const RangeChange &change : rangeChanges) {
        const auto selectRange = [&change, &properties] { OnPosudekSelectRange(change, properties); };
        commands.on(change.command, selectRange,
                    shell.withValuation(isSelecting, "Nejdříve zapněte výběr: Vybrat předmět z načtených LV."));
    }
}
