// The maps of a valuation's chapters, each in the shape of its place in the report.
#pragma once

#include "map/pictures/mappicture.h"

#include <optional>

class PosudekData;
struct LV_Item;
struct Pristup;

// Where the main property lies; none while the register doesn't tell.
std::optional<geo::Point> mainPropertyPoint(const PosudekData &valuation);

// The wider surroundings of the main property. There is nothing to show without its point or with a distance of 0.
MapSketch localityMap(const PosudekData &valuation, quint32 kilometres);
// The noise around it, likewise.
MapSketch noiseMap(const PosudekData &valuation, quint32 metres);
// The route's part of the map, with the valued properties and the route's parcels. The base is one of its two choices.
MapSketch accessMap(const PosudekData &valuation, const Pristup &route, quint32 base,
                    PrintedWidth width = PrintedWidth::Page);

// The same as files.
MapPicture RenderMistopisMap(const PosudekData &valuation, quint32 kilometres, const PictureFile &file);
MapPicture RenderHlukMap(const PosudekData &valuation, quint32 metres, const PictureFile &file);
MapPicture RenderPristupMap(const PosudekData &valuation, const Pristup &route, quint32 base, const PictureFile &file,
                            PrintedWidth width = PrintedWidth::Page);

// For every sheet a street map "M_<territory>_<sheet>.png" and an orthophoto "F_….jpg" of what is valued on it, in the
// folder of exports. The result is the first failure, if there was one.
MapPicture RenderMonitorMaps(const PosudekData &valuation, const std::atomic<int> *stop = nullptr);
constexpr MapLayer monitorMapBases[] = {MapLayer::OpenStreetMap, MapLayer::Orthophoto};
QString monitorMapPath(const PosudekData &valuation, const LV_Item &sheet, MapLayer base);
