#include "map/layers/subject.h"

#include "map/layers/footprint.h"
#include "map/layers/highlight.h"
#include "valuation/access.h"
#include "valuation/open/loadedsheets.h"

#include <QSet>

void drawRecord(MapCanvas &canvas, const CUZK_RUIAN_Parcela &parcel, const ShapeStyle &style)
{
    if (overlap(parcel.box, canvas.Box()))
        canvas.DrawPolygon(parcel.Poly, parcel.Pos, style);
}

void drawRecord(MapCanvas &canvas, const CUZK_RUIAN_Stavba &building, const ShapeStyle &style)
{
    if (overlap(building.box, canvas.Box()))
        canvas.DrawMultiPolygon(building.Poly, building.Pos, style);
}

// The box is that of the sheet's parcels: without one, its buildings may still be known.
static bool mayBeInSight(const LV_Item &sheet, const MapCanvas &canvas)
{
    return sheet.allBox.isEmpty() || overlap(sheet.allBox, canvas.Box());
}

template <class Visit> static void forEachOnMap(const LV_Item &sheet, bool valued, Visit visit)
{
    sheet.forEachItem([&]<class Item>(const Item &item) {
        if constexpr (!std::is_same_v<Item, KN_Parcela_PZE>)
            if (item.inSubject == valued)
                visit(item);
    });
}

// ---- outlines

namespace {

class PropertyPainter {
public:
    PropertyPainter(MapCanvas &canvas, const LvRenderStyle &style)
        : canvas(canvas)
        , style(style)
        , filter(style.filter && style.filter->highlight == Highlight::Listed ? style.filter : nullptr)
    {
    }

    void drawSheets(const LoadedSheets &sheets, bool valued)
    {
        for (const auto &sheet : sheets.items)
            if (mayBeInSight(*sheet, canvas))
                forEachOnMap(*sheet, valued, [&](const auto &item) { draw(*sheet, item); });
    }

    void draw(const LV_Item &sheet, const KN_Parcela_Ex &parcel)
    {
        const Footprint footprint = footprints.of(sheet, parcel);
        if (!footprint.parcels.empty() && isLeftOut(*footprint.parcels.front()))
            return;
        drawOnce(footprint.parcels, style.parcel);
        drawOnce(footprint.buildings, style.building);
    }

    void draw(const LV_Item &sheet, const KN_Stavba_Ex &building)
    {
        drawOnce(filtered(footprints.of(sheet, building).buildings), style.building);
    }

    void draw(const LV_Item &sheet, const KN_Jednotka &unit)
    {
        const Footprint footprint = footprints.of(sheet, unit);
        drawOnce(filtered(footprint.buildings), style.building);
        drawOnce(filtered(footprint.parcels), style.parcel);
    }

    void draw(const LV_Item &sheet, const KN_PS &right)
    {
        const Footprint footprint = footprints.of(sheet, right);
        drawOnce(filtered(footprint.buildings), style.building);
        drawOnce(footprint.parcels, style.right);
    }

private:
    bool isLeftOut(const CUZK_RUIAN_Parcela &parcel) const { return filter && filter->isHighlightedObject(parcel); }
    bool isLeftOut(const CUZK_RUIAN_Stavba &building) const { return filter && filter->isHighlighted(building); }

    template <class R> std::vector<const R *> filtered(std::vector<const R *> records) const
    {
        std::erase_if(records, [this](const R *record) { return isLeftOut(*record); });
        return records;
    }

    // The units of a house share its outline, whose fill would turn opaque if each of them drew it.
    template <class R> void drawOnce(const std::vector<const R *> &records, const ShapeStyle &shapeStyle)
    {
        for (const R *record : records) {
            if (overlap(record->box, canvas.Box()) && !drawn.contains({record, &shapeStyle})) {
                drawn.insert({record, &shapeStyle});
                drawRecord(canvas, *record, shapeStyle);
            }
        }
    }

    MapCanvas &canvas;
    const LvRenderStyle &style;
    const MapHighlight *const filter;
    Footprints footprints;
    QSet<std::pair<const void *, const ShapeStyle *>> drawn;
};

} // namespace

LvRenderStyle LvRenderStyle::in(QRgb colour)
{
    LvRenderStyle style;
    style.parcel.colour = style.building.colour = style.right.colour = colour;
    return style;
}

void Render_LV(MapCanvas &canvas, const LoadedSheets &sheets, const LvRenderStyle &style)
{
    PropertyPainter(canvas, style).drawSheets(sheets, true);
}

void drawProperties(MapCanvas &canvas, const LV_Item &sheet, const PropertyChoice &isChosen, const LvRenderStyle &style)
{
    PropertyPainter painter(canvas, style);
    sheet.forEachItem([&]<class Item>(const Item &item) {
        if constexpr (!std::is_same_v<Item, KN_Parcela_PZE>)
            if (isChosen(item.IdKN, item))
                painter.draw(sheet, item);
    });
}

void Render_LV_Other(MapCanvas &canvas, const LoadedSheets &sheets, const LvRenderStyle &style)
{
    PropertyPainter(canvas, style).drawSheets(sheets, false);
}

void DrawAccessParcels(MapCanvas &canvas, const Pristup &route)
{
    for (const PristupParcela &parcel : route.Parcely)
        canvas.DrawPolygon(parcel.Poly, parcel.Pos, {accessColour, 1, Fill::Strong});
}

// ---- markers

namespace {

// Gives each property at most one point.
class MarkerCollector {
public:
    explicit MarkerCollector(MapCanvas &canvas)
        : canvas(canvas)
    {
    }

    void AddLvSubjectMarkers(const LV_Item &sheet)
    {
        forEachOnMap(sheet, true, [&](const auto &item) { add(sheet, item); });
    }

private:
    void add(const LV_Item &sheet, const KN_Parcela_Ex &parcel) { addAt(footprints.parcel(sheet.KU_Kod, parcel.IdKN)); }
    void add(const LV_Item &sheet, const KN_Stavba_Ex &building) { addAt(house(sheet, building, 0)); }
    void add(const LV_Item &sheet, const KN_PS &right) { addAtFirstInSight(footprints.of(sheet, right)); }

    void add(const LV_Item &sheet, const KN_Jednotka &unit)
    {
        if (unit.Stavby.empty())
            return;
        if (const CUZK_RUIAN_Stavba *building = house(sheet, unit.Stavby.front(), unit.CISLO_BUDOVY))
            addAt(building);
        else
            addAtFirstInSight(footprints.of(sheet, unit));
    }

    const CUZK_RUIAN_Stavba *house(const LV_Item &sheet, const KN_StavbaBase &building, quint32 number)
    {
        const CUZK_RUIAN_Manager_KU *area = building.exists() ? footprints.area(sheet.KU_Kod) : nullptr;
        return area ? area->FindStavbaOnParcel(building.IdKN, number) : nullptr;
    }

    void addAtFirstInSight(const Footprint &footprint)
    {
        for (const CUZK_RUIAN_Parcela *parcel : footprint.parcels)
            if (addAt(parcel))
                return;
    }

    template <class R> bool addAt(const R *record)
    {
        const bool inSight = record && overlap({record->Pos, record->Pos}, canvas.Box());
        if (inSight)
            canvas.AddMarker(record->Pos);
        return inSight;
    }

    MapCanvas &canvas;
    Footprints footprints;
};

} // namespace

void Render_LV_Aggregated(MapCanvas &canvas, const LoadedSheets &sheets)
{
    MarkerCollector markers(canvas);
    for (const auto &sheet : sheets.items)
        if (mayBeInSight(*sheet, canvas))
            markers.AddLvSubjectMarkers(*sheet);
    canvas.DrawMarkers(subjectColour, 4);
}
