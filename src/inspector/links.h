// Where the selected thing lies, and the public maps that can show that place.
#pragma once

#include "foundation/geo/geometry.h"

#include <QString>

#include <optional>

class LoadedSheets;
struct SelectedObject;

// The definition point of its parcel in the territorial register, otherwise that of the property whose sales were
// picked. A whole sheet has none.
std::optional<geo::Point> FindRuianPoint(const SelectedObject &selected, const LoadedSheets &sheets);

enum class MapPortal { Nahlizeni, Google, Seznam };

// The address of the portal's page for a point of our maps; empty when the settings give the portal no site.
QString portalLink(MapPortal portal, const geo::Point &point);
