#include "views/map/layercommands.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "map/layers/mapstate.h"
#include "pricedata/loaded.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/commands.h"

static constexpr std::pair<CommandId, MapLayer> baseMaps[] = {
    {ID_MAPA_BG1, MapLayer::OpenStreetMap},
    {ID_MAPA_BG2, MapLayer::BasicMap},
    {ID_MAPA_BG3, MapLayer::Orthophoto},
};

static constexpr std::pair<CommandId, MapState::Switch> plainSwitches[] = {
    {ID_MAPA_V1, &MapState::show_kn},       {ID_MAPA_V2, &MapState::show_hpb},
    {ID_MAPA_V3, &MapState::show_ov},       {ID_MAPA_V4, &MapState::show_vb},
    {ID_MAPA_V5, &MapState::show_roads},    {ID_MAPA_VH1, &MapState::noise},
    {ID_MAPA_D1, &MapState::show_subject},  {ID_MAPA_D2, &MapState::show_all_lv},
    {ID_MAPA_D3, &MapState::show_legal},    {ID_MAPA_D5, &MapState::show_access},
    {ID_MAPA_D6, &MapState::show_analysis}, {ID_MAPA_RUIAN, &MapState::load_ruian},
};

static void OnBaseMap(MapLayer layer)
{
    g_MapState.OnBaseMap(layer);
    notices::send(Notice::MapChanged);
}

static void toggle(MapState::Switch layer)
{
    g_MapState.toggle(layer);
    notices::send(Notice::MapChanged);
}

static CommandUpdate stateOf(MapState::Switch layer)
{
    return checkedWhen([layer] { return g_MapState.*layer; });
}

static void showFloodSwitch(CommandState &state)
{
    state.checked = g_MapState.flood;
    state.enabled = !findLayer(MapLayer::Flood)->host().isEmpty();
    state.whyNot = "Server povodňových map není nastaven.\nJeho adresa patří do položky FloodMap v souboru "
                   "Config_Services.xml.";
}

static void showPriceLayer(const CommandHandlers &program)
{
    if (g_MapState.show_prices || !g_CenoveUdaje.records.empty())
        toggle(&MapState::show_prices);
    else if (user::confirm("Cenové údaje je potřeba nejdříve vybrat a načíst.\r\n\r\nPřejít na výběr cenových údajů ?"
                           "\r\n\r\n(ČÚZK KN - Prohlížet cenové údaje)",
                           "Cenové údaje na mapě", user::Icon::Information))
        program.run(ID_WSDP_CUDAJE);
}

static void OnTransparency(int position)
{
    g_MapState.flood_transparency = position;
    notices::send(Notice::MapChanged);
}

void addLayerCommands(CommandHandlers &commands, const CommandHandlers &program)
{
    for (const auto &[id, layer] : baseMaps)
        commands.on(id, std::bind_front(OnBaseMap, layer),
                    checkedWhen([layer = layer] { return g_MapState.base_map == layer; }));
    for (const auto &[id, layer] : plainSwitches)
        commands.on(id, std::bind_front(toggle, layer), stateOf(layer));
    commands.on(ID_MAPA_VD1, std::bind_front(toggle, &MapState::flood), showFloodSwitch);
    commands.on(ID_MAPA_D4, std::bind_front(showPriceLayer, std::cref(program)), stateOf(&MapState::show_prices));
    commands.onValue(ID_MAPA_DBV_TRANSP, OnTransparency,
                     [](CommandState &state) { state.value = g_MapState.flood_transparency; });
}
