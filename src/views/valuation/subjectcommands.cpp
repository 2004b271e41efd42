#include "views/valuation/subjectcommands.h"

#include "foundation/user.h"
#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "toolkit/frame/commandids.h"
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

static bool isPlainLand(const PropertyPointer &property)
{
    auto *const *parcel = std::get_if<KN_Parcela_Ex *>(&property);
    return parcel && !(*parcel)->SOUCASTI_STAVBA.exists();
}

static void OnPosudekSelectRange(const RangeChange &change, LVView &properties)
{
    if (!user::confirm(change.question, "Hromadné úpravy", user::Icon::Question))
        return;
    for (const auto &sheet : g_Posudek.sheets->items) {
        std::vector<PropertyPointer> changed;
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            if (property.inSubject != change.valued && (!change.onlyLand || isPlainLand(&property)))
                changed.push_back(&property);
        });
        g_Posudek.sheets->setValued(*sheet, changed, change.valued);
        UpdateJPVRelevance(*sheet);
    }
    properties.refill();
    notices::post(Notice::MapChanged);
    if (g_Selected.property.isSet())
        notices::post(Notice::RefreshInspector);
    if (const auto &sheets = g_Posudek.sheets->items; !sheets.empty() && !sheets[0]->Parcely.empty())
        notices::post(Notice::ShowOnMap, {.property = sheets[0]->key(&sheets[0]->Parcely[0]), .flags = RefreshMap});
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
