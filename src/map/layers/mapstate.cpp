#include "map/layers/mapstate.h"

MapState g_MapState;

void MapState::OnBaseMap(MapLayer layer)
{
    base_map = base_map == layer ? MapLayer::None : layer;
}

void MapState::toggle(Switch layer)
{
    static constexpr std::pair<Switch, Switch> rivals[] = {
        {&MapState::flood, &MapState::noise},
        {&MapState::show_legal, &MapState::show_prices},
        {&MapState::show_legal, &MapState::show_analysis},
        {&MapState::show_prices, &MapState::show_analysis},
    };
    this->*layer = !(this->*layer);
    show_subject = show_subject || show_all_lv;
    for (const auto &[one, other] : rivals)
        if (this->*layer && (layer == one || layer == other))
            this->*(layer == one ? other : one) = false;
}

void MapState::switchOn(Switch layer)
{
    if (!(this->*layer))
        toggle(layer);
}

void MapState::setSelecting(bool selecting)
{
    not_selecting = !selecting;
    show_all_lv = selecting;
    if (selecting) {
        show_subject = true;
        show_legal = show_prices = false;
    }
    ClearMapHighlight();
}

void MapState::centerOn(const geo::Box &box)
{
    if (!box.isEmpty())
        center_box = box;
}

void MapState::forgetValuation()
{
    if (!not_selecting)
        setSelecting(false);
    ClearMapHighlight();
    center_box.reset();
}

MapLayers MapState::tileLayers() const
{
    return {.BaseLayer = base_map,
            .KnLayer = show_kn,
            .HpbLayer = show_hpb,
            .OvLayer = show_ov,
            .VbLayer = show_vb,
            .FloodLayer = flood,
            .NoiseLayer = noise,
            .OverlayOpacity = flood_transparency / 100.0};
}
