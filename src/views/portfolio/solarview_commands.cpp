// The commands of the solar view.
#include "views/portfolio/solarbuilding.h"
#include "views/portfolio/solarview.h"
#include "views/valuation/badges.h"

static bool canBeChanged()
{
    return !g_SolarNem.path.isEmpty();
}

// The user walks through the list of properties, and some have no roof: a flag must not hit the building before.
void View_Solar2::addReviewCommands()
{
    commands.show(ID_SOLAR_STAV, [](CommandState &state) {
        state.icon = roofStateIcon(g_SolarNem.solar_check, g_SolarNem.solar_nevhodne);
    });
    for (const auto &[id, flag] :
         {std::pair(ID_SOLAR_CHECK, &Solar_Nem::solar_check), {ID_SOLAR_NEVHODNE, &Solar_Nem::solar_nevhodne}})
        commands.on(
            id, [flag = flag] { g_SolarBuilding.toggle(flag); },
            [flag = flag](CommandState &state) {
                state.enabled = canBeChanged() && g_SolarBuilding.isSelected();
                state.checked = g_SolarNem.*flag;
                if (canBeChanged() && !state.enabled)
                    state.tip = "V seznamu je vybraná jiná nemovitost.";
            });
}

void View_Solar2::addLayerCommands()
{
    static constexpr std::pair<CommandId, bool Layers::*> switches[] = {
        {ID_SOLAR_KN, &Layers::cadastre},    {ID_SOLAR_ROOF, &Layers::roofs},    {ID_SOLAR_PA, &Layers::active},
        {ID_SOLAR_PD, &Layers::switchedOff}, {ID_SOLAR_ZOOM, &Layers::enlarged},
    };
    for (const auto &[id, shown] : switches) {
        const auto toggle = [this, id = id, shown = shown] {
            layers.*shown = !(layers.*shown);
            fitWanted |= id == ID_SOLAR_ZOOM;
            redraw();
        };
        commands.on(id, toggle, checkedWhen([shown = shown] { return layers.*shown; }));
    }
}

void View_Solar2::addPanelCommands()
{
    for (const auto &[id, shift] :
         {std::pair(ID_SOLAR_M_HORZ, &Solar_Nem::ShiftX), {ID_SOLAR_M_VERT, &Solar_Nem::ShiftY}}) {
        const auto move = [this, shift = shift](int position) {
            g_SolarNem.*shift = position;
            g_SolarNem.changed = true;
            redraw();
        };
        commands.onValue(id, move, [shift = shift](CommandState &state) {
            state.enabled = canBeChanged();
            state.value = g_SolarNem.*shift;
        });
    }
    for (const auto &[id, edits] : {std::pair(ID_SOLAR_REMOVE, Mode::Remove), {ID_SOLAR_ADD, Mode::Restore}})
        commands.on(
            id, [this, edits = edits] { setMode(mode == edits ? Mode::None : edits); },
            [this, edits = edits](CommandState &state) {
                state.enabled = canBeChanged();
                state.checked = mode == edits;
            });
}
