#include "map/tiles/layers.h"

#include "foundation/net/services.h"

namespace {

constexpr int parcelsZoom = 17; // from here on the office draws parcels, and no longer its overview

constexpr const char *noisePath = "/server/services/SHM2022/{source}/ImageServer/WmsServer?service=WMS&version=1.3.0"
                                  "&request=GetMap&CRS=EPSG:3857&BBOX={box}&format=image/png&layers=0"
                                  "&width={width}&height={height}";

constexpr LayerInfo table[] = {
    {MapLayer::OpenStreetMap, "OSM", "png", &Map_Cfg::osm, MapServer::OpenStreetMap, LayerInfo::Tiles, 19,
     "/{z}/{x}/{y}.png"},
    {MapLayer::BasicMap, "ZM", "png", &Map_Cfg::zm, MapServer::OfficeMaps, LayerInfo::Tiles, 21,
     "/arcgis1/rest/services/ZTM_WM/MapServer/WMTS/tile/1.0.0/ZTM_WM/default/GoogleMapsCompatible/{z}/{y}/{x}"},
    {MapLayer::Orthophoto, "ORTO", "jpg", &Map_Cfg::orto, MapServer::OfficeMaps, LayerInfo::Tiles, 22,
     "/arcgis1/rest/services/ORTOFOTO_WM/MapServer/WMTS/tile/1.0.0/ORTOFOTO_WM/default/GoogleMapsCompatible"
     "/{z}/{y}/{x}"},
    {MapLayer::Cadastre, "KN", "png", &Map_Cfg::kn, MapServer::OfficeCadastre, LayerInfo::Tiles, 22,
     "/wmts/local-km-wmts-google/rest/WMTS/default/KN/{z}/{y}/{x}", parcelsZoom},
    {MapLayer::ColouredBoundaries, "HPB", "png", &Map_Cfg::hpb, MapServer::OfficeCadastre, LayerInfo::Tiles, 21,
     "/wmts/local-km-wmts-google/rest/WMTS/default/HP_BAREVNE/{z}/{y}/{x}", parcelsZoom},
    {MapLayer::Overview, "OV", "png", &Map_Cfg::ov, MapServer::OfficeCadastre, LayerInfo::Tiles, 21,
     "/wmts/local-km-wmts-google/rest/WMTS/default/OV_MAP/{z}/{y}/{x}", 0, parcelsZoom - 1},
    {MapLayer::Easements, "VB", "png", &Map_Cfg::vb, MapServer::OfficeCadastre, LayerInfo::Tiles, 21,
     "/wmts/local-km-wmts-google/rest/WMTS/default/VB/{z}/{y}/{x}", parcelsZoom},
    {MapLayer::FloodTiles, "DBV", "png", &Map_Cfg::dbv, MapServer::Flood, LayerInfo::Tiles, 20,
     "/WMTS_DIBAVOD/service.svc/get?service=wmts&request=GetTile&version=1.0.0&Layer=DIBAVOD&Style=default"
     "&Format=image/png&TRANSPARENT=TRUE&TileMatrixSet=DIBAVOD&TileMatrix={z}&TileRow={y}&TileCol={x}"},
    {MapLayer::Flood, "DBV", "png", &Map_Cfg::dbv, MapServer::Flood, LayerInfo::Picture, 20,
     "/WMS_DIBAVOD_R/service.svc/get?SERVICE=WMS&REQUEST=GetMap&VERSION=1.3.0&LAYERS=DZUQ5,DZUQ20,DZUQ100,DAZZU"
     "&FORMAT=image/png&BBOX={box}&WIDTH={width}&HEIGHT={height}&CRS=EPSG:3857&STYLES=&TRANSPARENT=TRUE"},
    {MapLayer::TownNoise, "HLUK", "png", &Map_Cfg::hluk, MapServer::Noise, LayerInfo::Picture, 20, noisePath},
    {MapLayer::Noise, "HLUK", "png", &Map_Cfg::hluk, MapServer::Noise, LayerInfo::NoiseSources, 20, noisePath},
};

QString addressOf(MapServer server)
{
    switch (server) {
    case MapServer::OpenStreetMap: return services().openStreetMap;
    case MapServer::OfficeMaps: return services().officeMaps;
    case MapServer::OfficeCadastre: return services().cadastralMap;
    case MapServer::Flood: return services().floodMap;
    case MapServer::Noise: return services().noiseMap;
    }
    return {};
}

} // namespace

QString LayerInfo::host() const
{
    const QString address = addressOf(server).trimmed();
    return address.endsWith('/') ? address.chopped(1) : address;
}

std::span<const LayerInfo> layerTable()
{
    return table;
}

const LayerInfo *findLayer(MapLayer layer)
{
    const auto found = std::ranges::find(table, layer, &LayerInfo::layer);
    return found == std::end(table) ? nullptr : found;
}

std::vector<MapLayer> MapLayers::shownAt(int zoom) const
{
    const std::pair<MapLayer, bool> switches[] = {
        {BaseLayer, true},
        {MapLayer::Cadastre, KnLayer},
        {MapLayer::ColouredBoundaries, HpbLayer},
        {MapLayer::Overview, OvLayer},
        {MapLayer::Easements, VbLayer},
        {MapLayer::Flood, FloodLayer},
        {MapLayer::Noise, NoiseLayer},
    };
    std::vector<MapLayer> shown;
    for (const auto &[layer, on] : switches) {
        const LayerInfo *info = findLayer(layer);
        if (on && info && zoom >= info->shownFrom && zoom <= std::min(info->shownTo, info->maxZoom))
            shown.push_back(layer);
    }
    return shown;
}

QString MapLayers::attribution(bool shortForm) const
{
    QStringList owners;
    if (BaseLayer == MapLayer::OpenStreetMap)
        owners += shortForm ? "© OpenStreetMap" : "© Přispěvatelé OpenStreetMap";
    if (BaseLayer == MapLayer::BasicMap || BaseLayer == MapLayer::Orthophoto || KnLayer || HpbLayer || OvLayer
        || VbLayer)
        owners += "© ČÚZK";
    return owners.join(", ");
}

bool isTranslucent(MapLayer layer)
{
    const LayerInfo *info = findLayer(layer);
    return info && (info->server == MapServer::Flood || info->server == MapServer::Noise);
}
