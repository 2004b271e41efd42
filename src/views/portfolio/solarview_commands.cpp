// The commands of the solar view.
#include "toolkit/frame/commandids.h"
#include "views/portfolio/solarbuilding.h"
#include "views/portfolio/solarview.h"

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
            state.enabled = g_SolarBuilding.canBeChanged();
            state.value = g_SolarNem.*shift;
        });
    }
    for (const auto &[id, edits] : {std::pair(ID_SOLAR_REMOVE, Mode::Remove), {ID_SOLAR_ADD, Mode::Restore}})
        commands.on(
            id, [this, edits = edits] { setMode(mode == edits ? Mode::None : edits); },
            [this, edits = edits](CommandState &state) {
                state.enabled = g_SolarBuilding.canBeChanged();
                state.checked = mode == edits;
            });
}
