#include "portfolio/solar/gml.h"

#include "foundation/number.h"

#include <optional>
#include <unordered_map>

static constexpr const char *buildingCode = "fme:KOD_STAVEBNIHO_OBJEKTU";

// A position list is what a ring is in WKT, but for the commas, which our reader doesn't need.
static std::optional<geo::Polygon> readOutline(XmlNode patches)
{
    const auto positions = [](XmlNode ring) { return ring.child("gml:LinearRing").raw("gml:posList"); };
    const XmlNode patch = patches.child("gml:PolygonPatch");
    std::string text = "POLYGON((";
    text += positions(patch.child("gml:exterior"));
    for (const XmlNode ring : patch.children())
        if (ring.is("gml:interior") && *positions(ring))
            text.append("),(").append(positions(ring));
    text += "))";

    const auto hasCorners = [](const geo::Ring &ring) { return ring.size() >= 3; };
    geo::Polygon outline;
    if (!readWkt(text.c_str(), outline) || !hasCorners(outline.outer)
        || !std::ranges::all_of(outline.inner, hasCorners))
        return {};
    return outline;
}

namespace {

class FeatureReader {
public:
    void read(XmlNode member)
    {
        ++number;
        if (const XmlNode panels = member.child("fme:PANELY"); panels.child(buildingCode))
            readPanels(panels);
        else if (const XmlNode roof = member.child("fme:STRECHY"); roof.child(buildingCode))
            readRoof(roof);
        else
            result.skipped += QString("Prvek č. %1: není střecha ani panely stavby.").arg(number);
    }

    SolarGml result;

private:
    // A building has the parcel of its first feature.
    Solar_Nem &buildingOf(XmlNode feature)
    {
        const quint64 code = uint64FromXml(feature.raw(buildingCode));
        const auto [place, isNew] = places.try_emplace(code, result.buildings.size());
        if (isNew)
            result.buildings.push_back({.Ruian_s = code, .IdKn_p = uint64FromXml(feature.raw("fme:ID_PARCELY"))});
        return result.buildings[place->second];
    }

    void readRoof(XmlNode feature)
    {
        Solar_Nem &building = buildingOf(feature);
        auto outline = readOutline(feature.at("gml:surfaceProperty|gml:Surface|gml:patches"));
        if (!outline)
            return skip(building, "střechy");
        building.Strechy.push_back({
            .TYP_STRECHY = uintFromXml(feature.raw("fme:TYP_STRECHY")),
            .AZIMUTH = uintFromXml(feature.raw("fme:AZIMUTH")),
            .PLOCHA_STRECHY = realFromXml(feature.raw("fme:PLOCHA")),
            .Strecha_Poly = std::move(*outline),
        });
    }

    void readPanels(XmlNode feature)
    {
        Solar_Nem &building = buildingOf(feature);
        const XmlNode surfaces = feature.at("gml:multiSurfaceProperty|gml:MultiSurface");
        if (surfaces.childCount() == 0)
            return skip(building, "panelů");
        int panel = 0;
        for (const XmlNode surface : surfaces.children()) {
            ++panel;
            if (auto outline = readOutline(surface.child("gml:Surface").child("gml:patches")))
                building.Panely.push_back({std::move(*outline)});
            else
                skip(building, QString("panelu č. %1").arg(panel));
        }
    }

    void skip(const Solar_Nem &building, const QString &what)
    {
        result.skipped +=
            QString("Prvek č. %1 (stavba RUIAN %2): vadný obrys %3.").arg(number).arg(building.Ruian_s).arg(what);
    }

    int number = 0;                                  // of the feature in its file
    std::unordered_map<quint64, std::size_t> places; // of the buildings, by their codes
};

} // namespace

SolarGml ReadSolarGml(const QString &path)
{
    XmlDocument document;
    if (const auto loaded = document.load(path); loaded != XmlDocument::Loaded)
        return {.refusal = loaded == XmlDocument::Malformed ? "Soubor není platné XML." : "Soubor nelze otevřít."};
    if (!document.root().is("gml:FeatureCollection"))
        return {.refusal = "Soubor není GML se střechami a panely."};

    FeatureReader reader;
    for (const XmlNode member : document.root().children())
        if (member.is("gml:featureMember"))
            reader.read(member);
    return std::move(reader.result);
}
