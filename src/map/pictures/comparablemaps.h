// The maps of the analyses: of all comparables around the subject, and of a single one. The marks show the numbers that
// the comparables have, so renumber them first. Any number of these maps may be drawn at once.
#pragma once

#include "map/pictures/mappicture.h"

class Analyzy;
class PosudekData;
struct AnalyzaItem;

// The valued properties with the comparables near them, and as much around as the evaluation asks for. Those of a method
// that is off are left out, as in the report. There is nothing to show with 0 metres around, or when the subject or all
// of these comparables lack a place.
MapSketch marketMap(const PosudekData &valuation, const Analyzy &analyses);
MapSketch rentMap(const PosudekData &valuation, const Analyzy &analyses);
// The same as files.
MapPicture RenderPorovnavaciMap(const PosudekData &valuation, const Analyzy &analyses, const PictureFile &file);
MapPicture RenderVynosovaMap(const PosudekData &valuation, const Analyzy &analyses, const PictureFile &file);

struct ComparableLook {
    MapLayer base = MapLayer::OpenStreetMap; // or the orthophoto
    quint32 metresAround = 20;
    QRgb colour = 0; // that of its list
};

// In the shape 4 : 3, for half a page. There is nothing to show with 0 metres around, or for one without a place.
MapSketch comparableMap(const AnalyzaItem &item, const ComparableLook &look);
MapPicture renderComparableMap(const AnalyzaItem &item, const ComparableLook &look, const PictureFile &file);
