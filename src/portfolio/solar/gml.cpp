#include "portfolio/solar/gml.h"

#include "foundation/number.h"
#include "foundation/parallel.h"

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

// One member of the file: a surface of a roof, or a group of panels.
struct Feature {
    XmlNode member;
    XmlNode node; // within it; none when it is neither
    std::vector<Solar_Strecha> roofs;
    std::vector<Solar_Panel> panels;
    QStringList badOutlines; // of what: "střechy", "panelu č. 2"
};

} // namespace

static void readRoof(Feature &feature)
{
    const XmlNode node = feature.node;
    auto outline = readOutline(node.at("gml:surfaceProperty|gml:Surface|gml:patches"));
    if (!outline)
        return feature.badOutlines.append("střechy");
    feature.roofs.push_back({
        .TYP_STRECHY = uintFromXml(node.raw("fme:TYP_STRECHY")),
        .AZIMUTH = uintFromXml(node.raw("fme:AZIMUTH")),
        .PLOCHA_STRECHY = realFromXml(node.raw("fme:PLOCHA")),
        .Strecha_Poly = std::move(*outline),
    });
}

static void readPanels(Feature &feature)
{
    int number = 0;
    for (const XmlNode surface : feature.node.at("gml:multiSurfaceProperty|gml:MultiSurface").children()) {
        ++number;
        if (auto outline = readOutline(surface.child("gml:Surface").child("gml:patches")))
            feature.panels.push_back({std::move(*outline)});
        else
            feature.badOutlines += QString("panelu č. %1").arg(number);
    }
    if (number == 0)
        feature.badOutlines += "panelů";
}

static void readFeature(Feature &feature)
{
    if (const XmlNode panels = feature.member.child("fme:PANELY"); panels.child(buildingCode)) {
        feature.node = panels;
        readPanels(feature);
    } else if (const XmlNode roof = feature.member.child("fme:STRECHY"); roof.child(buildingCode)) {
        feature.node = roof;
        readRoof(feature);
    }
}

// A building has the parcel of its first feature.
static SolarGml gatherByBuilding(std::vector<Feature> &features)
{
    SolarGml result;
    std::unordered_map<quint64, std::size_t> places; // of the buildings, by their codes
    int number = 0;
    for (Feature &feature : features) {
        ++number;
        if (!feature.node) {
            result.skipped += QString("Prvek č. %1: není střecha ani panely stavby.").arg(number);
            continue;
        }
        const quint64 code = uint64FromXml(feature.node.raw(buildingCode));
        const auto [place, isNew] = places.try_emplace(code, result.buildings.size());
        if (isNew)
            result.buildings.push_back({.Ruian_s = code, .IdKn_p = uint64FromXml(feature.node.raw("fme:ID_PARCELY"))});
        Solar_Nem &building = result.buildings[place->second];
        std::ranges::move(feature.roofs, std::back_inserter(building.Strechy));
        std::ranges::move(feature.panels, std::back_inserter(building.Panely));
        for (const QString &what : feature.badOutlines)
            result.skipped += QString("Prvek č. %1 (stavba RUIAN %2): vadný obrys %3.").arg(number).arg(code).arg(what);
    }
    return result;
}

SolarGml ReadSolarGml(const QString &path)
{
    XmlDocument document;
    if (const auto loaded = document.load(path); loaded != XmlDocument::Loaded)
        return {.refusal = loaded == XmlDocument::Malformed ? "Soubor není platné XML." : "Soubor nelze otevřít."};
    if (!document.root().is("gml:FeatureCollection"))
        return {.refusal = "Soubor není GML se střechami a panely."};

    std::vector<Feature> features;
    for (const XmlNode member : document.root().children())
        if (member.is("gml:featureMember"))
            features.push_back({member});
    forEachInParallel(features, readFeature);
    return gatherByBuilding(features);
}
