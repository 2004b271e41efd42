#include "cadastre/territory/ruianareas.h"

#include "cadastre/registers/ruianterritory.h"
#include "foundation/number.h"

#include <algorithm>
#include <bit>

// ---- the compact form of the index: the points of a ring as pairs of doubles, lowest byte first, in base64

static_assert(sizeof(geo::Point) == 2 * sizeof(double) && std::endian::native == std::endian::little);

static bool readRing(XmlNode node, const char *countTag, const char *pointsTag, geo::Ring &ring)
{
    const std::string_view text = node.raw(pointsTag);
    const std::size_t count = uintFromXml(node.raw(countTag));
    if (count > text.size()) // that many can't be in there
        return false;
    ring.resize(count);
    return decodeBase64(text, ring.data(), count * sizeof(geo::Point));
}

static bool readPolygon(XmlNode node, bool second, geo::Polygon &polygon)
{
    const char *const tags[2][4] = {{"P1_O_SZ", "P1_O", "P1_I_SZ", "P1_I"}, {"P2_O_SZ", "P2_O", "P2_I_SZ", "P2_I"}};
    const auto &[outerCount, outer, innerCount, inner] = tags[second];
    if (!readRing(node, outerCount, outer, polygon.outer))
        return false;
    return !node.child(inner) || readRing(node, innerCount, inner, polygon.inner.emplace_back());
}

static bool readCompact(XmlNode node, CUZK_RUIAN_KU &area)
{
    const quint32 polygons = uintFromXml(node.raw("MPSZ"));
    area.Poly.resize(std::min(polygons, 2u));
    for (std::size_t i = 0; i < area.Poly.size(); ++i)
        if (!readPolygon(node, i == 1, area.Poly[i]))
            return false;
    return !isEmpty(area.Poly);
}

RuianResult CUZK_RUIAN_KU_ALL::load(const QString &path, const std::atomic<int> &stop)
{
    clear();
    XmlDocument document;
    if (const RuianResult result = loadRuianFile(document, path); result != RuianLoaded)
        return result;
    const XmlNode list = document.root().child(CUZK_RUIAN_KU::element);
    areas.reserve(std::size_t(list.childCount()));
    for (XmlNode node : list.children()) {
        if (stop != 0)
            break;
        CUZK_RUIAN_KU area;
        if (!node.is(CUZK_RUIAN_KU::element) || !readCompact(node, area))
            continue;
        ReadXml(area, node); // what both forms have in common
        areas.push_back({area.KOD, std::move(area.Border), area.box, PackedOutline(area.Poly)});
    }
    BuildGeoMap();
    return RuianLoaded;
}

void CUZK_RUIAN_KU_ALL::clear()
{
    areas.clear();
    grid = {};
}

// ---- finding areas

void CUZK_RUIAN_KU_ALL::BuildGeoMap()
{
    // The country in cells of 10 km. What reaches beyond them can't be one of its areas.
    constexpr int cell = 10000, columns = 76, rows = 45;
    constexpr geo::Point corner{134 * cell, 619 * cell};
    const geo::Box country{corner, {corner.x + columns * cell, corner.y + rows * cell}};
    grid = BoxGrid(country, columns, rows);
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const geo::Box &box = areas[i].box;
        if (box.min.x >= country.min.x && box.min.y >= country.min.y && box.max.x < country.max.x
            && box.max.y < country.max.y)
            grid.enter(box, int(i));
    }
}

quint32 CUZK_RUIAN_KU_ALL::FindKuAtPoint(const geo::Point &point) const
{
    for (const int number : grid.near(point)) {
        const Area &area = areas[std::size_t(number)];
        if (overlap({point, point}, area.box)
            && std::ranges::any_of(area.outline.unpacked(),
                                   [&](const geo::Polygon &polygon) { return coveredBy(point, polygon); }))
            return area.KOD;
    }
    return 0;
}

const CUZK_RUIAN_KU_ALL::Area *CUZK_RUIAN_KU_ALL::find(quint32 KOD) const
{
    const auto found = std::find_if(areas.begin(), areas.end(), [&](const auto &area) { return area.KOD == KOD; });
    return found == areas.end() ? nullptr : &*found;
}
