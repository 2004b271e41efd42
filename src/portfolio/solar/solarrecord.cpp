#include "portfolio/solar/solarrecord.h"

#include "foundation/geo/polygons.h"

#include <algorithm>
#include <cmath>

std::span<const Field> Solar_Strecha::fields()
{
    static constexpr Field table[] = {
        field<&Solar_Strecha::TYP_STRECHY>("TYP_STRECHY"),
        field<&Solar_Strecha::AZIMUTH>("AZIMUTH"),
        field<&Solar_Strecha::PLOCHA_STRECHY>("PLOCHA_STRECHY"),
        field<&Solar_Strecha::Strecha_Poly>("Strecha_Poly"),
    };
    return table;
}

std::span<const Field> Solar_Panel::fields()
{
    static constexpr Field table[] = {
        field<&Solar_Panel::Poly>("Poly"),
        inMemory<&Solar_Panel::roof>(),
        inMemory<&Solar_Panel::switchedOff>(),
    };
    return table;
}

std::span<const Field> Solar_Mark::fields()
{
    static constexpr Field table[] = {
        field<&Solar_Mark::x>("x", {.decimals = 2}),
        field<&Solar_Mark::y>("y", {.decimals = 2}),
    };
    return table;
}

std::span<const Field> Solar_Nem::fields()
{
    using S = Solar_Nem;
    static constexpr Field table[] = {
        field<&S::KU>("KU"),
        field<&S::Obec>("Obec"),
        field<&S::CastObce>("CastObce"),
        field<&S::IdKn_s>("IdKn_s"),
        field<&S::Ruian_s>("Ruian_s"),
        field<&S::IdKn_p>("IdKn_p"),
        field<&S::TYPBUD_KOD>("TYPBUD_KOD"),
        field<&S::ZPVYBU_KOD>("ZPVYBU_KOD"),
        field<&S::Stavba_MPoly>("Stavba_MPoly"),
        field<&S::Parcela_Poly>("Parcela_Poly"),
        field<&S::Strechy>("Strechy"),
        field<&S::Panely>("Panely"),
        field<&S::ShiftX>("ShiftX", {.isSigned = true}),
        field<&S::ShiftY>("ShiftY", {.isSigned = true}),
        field<&S::PanelMark>("PanelMark"),
        field<&S::solar_check>("solar_check"),
        field<&S::solar_nevhodne>("solar_nevhodne"),
        inMemory<&S::box>(),
        inMemory<&S::path>(),
        inMemory<&S::changed>(),
    };
    return table;
}

void Solar_Nem::afterRead(XmlNode)
{
    box = isEmpty(Stavba_MPoly) ? envelope(Parcela_Poly) : envelope(Stavba_MPoly);
}

// ---- panels

static int roofUnder(const geo::Polygon &panel, const std::vector<Solar_Strecha> &roofs)
{
    const auto roof =
        std::ranges::find_if(roofs, [&](const Solar_Strecha &roof) { return liesWithin(panel, roof.Strecha_Poly); });
    return roof == roofs.end() ? Solar_Panel::NoRoof : int(roof - roofs.begin());
}

// Files hold outlines to the centimetre, so a panel that touches a slanted edge comes back a little over it. This takes
// a centimetre or two off each side.
static geo::Polygon withoutRim(geo::Polygon panel)
{
    constexpr double kept = 0.98;
    const geo::Point centre = centroid(panel);
    for (geo::Point &corner : panel.outer)
        corner = {std::lerp(centre.x, corner.x, kept), std::lerp(centre.y, corner.y, kept)};
    return panel;
}

void Solar_Nem::AssignPanels()
{
    for (Solar_Panel &panel : Panely) {
        panel.roof = roofUnder(panel.Poly, Strechy);
        if (panel.roof == Solar_Panel::NoRoof)
            panel.roof = roofUnder(withoutRim(panel.Poly), Strechy);
    }
    // Of panels that lie over one another each has its own mark.
    std::vector<bool> isTaken(Panely.size());
    for (const Solar_Mark &mark : PanelMark)
        for (std::size_t i = 0; i < Panely.size(); ++i)
            if (!isTaken[i] && within({mark.x, mark.y}, Panely[i].Poly)) {
                isTaken[i] = Panely[i].switchedOff = true;
                break;
            }
    for (const Solar_Strecha &roof : Strechy)
        extend(box, envelope(roof.Strecha_Poly));
}

void Solar_Nem::RebuildMarks()
{
    PanelMark.clear();
    for (const Solar_Panel &panel : Panely) {
        if (!panel.switchedOff)
            continue;
        const geo::Point centre = centroid(panel.Poly);
        PanelMark.push_back({centre.x, centre.y});
    }
}

// ---- the file

QString solarFilePath(const QString &solarFolder, quint64 buildingId)
{
    return solarFolder + '/' + QString::number(buildingId) + ".xml";
}

// Records take an outline that can't be read for an empty one, so only empty ones need a second look.
template <class Outline> static bool wasRead(const Outline &outline, const char *text)
{
    Outline again;
    return !isEmpty(outline) || QByteArrayView(text).trimmed().isEmpty() || readWkt(text, again);
}

template <class R>
static bool wereRead(const std::vector<R> &items, geo::Polygon R::*outline, XmlNode list, const char *outlineTag)
{
    auto item = items.begin();
    for (const XmlNode node : list.children())
        if (node.is(R::element) && !wasRead((*item++).*outline, node.raw(outlineTag)))
            return false;
    return true;
}

static bool hasAllOutlines(const Solar_Nem &record, XmlNode root)
{
    return wasRead(record.Stavba_MPoly, root.raw("Stavba_MPoly"))
           && wasRead(record.Parcela_Poly, root.raw("Parcela_Poly"))
           && wereRead(record.Strechy, &Solar_Strecha::Strecha_Poly, root.child("Strechy"), "Strecha_Poly")
           && wereRead(record.Panely, &Solar_Panel::Poly, root.child("Panely"), "Poly");
}

FileResult readSolarFile(const QString &solarFolder, quint64 buildingId, Solar_Nem &record)
{
    Reset(record);
    const QString path = solarFilePath(solarFolder, buildingId);
    XmlDocument document;
    if (document.load(path) == XmlDocument::Missing)
        return FileMissing;
    if (!document.root().is(Solar_Nem::element))
        return FileForeign;
    ReadXml(record, document.root());
    if (!hasAllOutlines(record, document.root())) {
        Reset(record);
        return FileForeign;
    }
    record.path = path;
    return FileOk;
}

FileResult LoadSolarNem(const QString &solarFolder, quint64 buildingId, Solar_Nem &record)
{
    const FileResult result = readSolarFile(solarFolder, buildingId, record);
    record.AssignPanels();
    return result;
}

bool SaveSolarNem(Solar_Nem &record)
{
    if (!record.changed || record.path.isEmpty())
        return true;
    record.RebuildMarks();
    return saveIfChanged(record, record.path);
}
