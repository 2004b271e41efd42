#include "map/pictures/comparablemaps.h"

#include "analysis/analyses.h"
#include "map/layers/comparables.h"
#include "map/layers/subject.h"
#include "map/layers/viewport.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

static constexpr int marksInHeight = 15;

static int markDiameter(const MapCanvas &canvas, const geo::Box &shown)
{
    return qRound(std::abs(canvas.pixel(shown.max).y() - canvas.pixel(shown.min).y()) / marksInHeight);
}

// ---- all comparables of an analysis

// Empty when there is no comparable to show.
static geo::Box boxOfAnalysis(const LoadedSheets &sheets, const std::vector<const AnalyzaList *> &lists)
{
    constexpr double farthestTerritory = 7700, farthestComparable = 30000;
    const geo::Box subject = sheets.GetSubjectBox(sheets.GetMainKU(), farthestTerritory);
    geo::Box box;
    for (const AnalyzaList *list : lists)
        geo::extend(box, list->GetBoundsNear(subject, farthestComparable).box);
    if (box.isEmpty() || subject.isEmpty())
        return {};
    geo::extend(box, subject);
    return box;
}

// On the map of a district, a margin of fifty metres would cut the outermost marks in two, or leave them under the
// scale bar.
static geo::Box withRoomForMarks(geo::Box box, quint32 metresAround, const QSizeF &shape)
{
    geo::Box marked = box;
    geo::FitBoxToAspect(marked, shape.width(), shape.height());
    const double room = 1.5 * (marked.max.y - marked.min.y) / marksInHeight;
    marked = {{box.min.x - room, box.min.y - room}, {box.max.x + room, box.max.y + room}};
    geo::ExpandBox(box, metresAround);
    geo::extend(box, marked);
    geo::FitBoxToAspect(box, shape.width(), shape.height());
    return box;
}

// From afar as circles with their counts, as the legend in the evaluation's window says.
static void drawSubject(MapCanvas &canvas, const LoadedSheets &sheets)
{
    if (canvas.window().Zoom >= Viewport::outlineZoom)
        Render_LV(canvas, sheets);
    else
        Render_LV_Aggregated(canvas, sheets);
}

static MapSketch analysisMap(const LoadedSheets &sheets, const std::vector<const AnalyzaList *> &lists,
                             quint32 metresAround)
{
    geo::Box box = metresAround ? boxOfAnalysis(sheets, lists) : geo::Box();
    if (!box.isEmpty())
        box = withRoomForMarks(box, metresAround, {17.5, 13});
    const auto draw = [&](MapCanvas &canvas) {
        const int diameter = std::min(markDiameter(canvas, box), MapCanvas::markerDiameter);
        drawComparables(canvas, lists, diameter);
        drawSubject(canvas, sheets); // over the marks, which are many
    };
    return {{.box = box, .minZoom = widestPictureZoom}, draw};
}

MapSketch marketMap(const PosudekData &valuation, const Analyzy &analyses)
{
    return analysisMap(*valuation.sheets, analyses.listsInUse(false, valuation.metodika->soucasna),
                       valuation.marketEvaluation->osm_okoli);
}

MapSketch rentMap(const PosudekData &valuation, const Analyzy &analyses)
{
    return analysisMap(*valuation.sheets, analyses.listsInUse(true, valuation.metodika->soucasna),
                       valuation.rentEvaluation->osm_okoli);
}

MapPicture RenderPorovnavaciMap(const PosudekData &valuation, const Analyzy &analyses, const PictureFile &file)
{
    return marketMap(valuation, analyses).render(file);
}

MapPicture RenderVynosovaMap(const PosudekData &valuation, const Analyzy &analyses, const PictureFile &file)
{
    return rentMap(valuation, analyses).render(file);
}

// ---- one comparable

MapSketch comparableMap(const AnalyzaItem &item, const ComparableLook &look)
{
    geo::Box box = look.metresAround ? item.GetBox().box : geo::Box();
    geo::ExpandBox(box, look.metresAround);
    geo::FitBoxToAspect(box, 4, 3);
    const auto draw = [&](MapCanvas &canvas) {
        DrawNumberedPoint(canvas, item, markDiameter(canvas, box), look.colour);
    };
    return {{.base = look.base, .box = box, .minZoom = widestPictureZoom}, draw, PrintedWidth::HalfPage};
}

MapPicture renderComparableMap(const AnalyzaItem &item, const ComparableLook &look, const PictureFile &file)
{
    return comparableMap(item, look).render(file);
}
