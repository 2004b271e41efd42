#include "support/gml_file.h"

static QByteArray element(const QByteArray &tag, const QByteArray &content)
{
    return '<' + tag + '>' + content + "</" + tag + ">\n";
}

static QByteArray ringOf(const QByteArray &tag, const geo::Ring &ring)
{
    QByteArray positions;
    for (const geo::Point &point : ring)
        positions += QByteArray::number(point.x, 'f', 8) + ' ' + QByteArray::number(point.y, 'f', 8) + ' ';
    return element(tag, element("gml:LinearRing", element("gml:posList", positions.trimmed())));
}

static QByteArray surfaceOf(const geo::Polygon &outline)
{
    QByteArray rings = ringOf("gml:exterior", outline.outer);
    for (const geo::Ring &hole : outline.inner)
        rings += ringOf("gml:interior", hole);
    return element("gml:Surface", element("gml:patches", element("gml:PolygonPatch", rings)));
}

static QByteArray keysOf(quint64 building, quint64 parcel)
{
    return element("fme:KOD_STAVEBNIHO_OBJEKTU", QByteArray::number(building))
           + element("fme:ID_PARCELY", QByteArray::number(parcel));
}

GmlFile &GmlFile::roof(quint64 building, quint64 parcel, const geo::Polygon &outline, const char *azimuth)
{
    return feature(element("fme:STRECHY", keysOf(building, parcel) + element("fme:TYP_STRECHY", "1")
                                              + element("fme:AZIMUTH", azimuth) + element("fme:PLOCHA", "48.25")
                                              + element("gml:surfaceProperty", surfaceOf(outline))));
}

GmlFile &GmlFile::panels(quint64 building, quint64 parcel, const std::vector<geo::Polygon> &outlines)
{
    QByteArray members;
    for (const geo::Polygon &outline : outlines)
        members += element("gml:surfaceMember", surfaceOf(outline));
    return feature(
        element("fme:PANELY",
                keysOf(building, parcel) + element("gml:multiSurfaceProperty", element("gml:MultiSurface", members))));
}

GmlFile &GmlFile::feature(const QByteArray &xml)
{
    features += element("gml:featureMember", xml);
    return *this;
}

QByteArray GmlFile::bytes() const
{
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
           + element("gml:FeatureCollection", element("gml:boundedBy", {}) + features);
}

geo::Polygon rectangle(const geo::Point &corner, double width, double height)
{
    const auto [x, y] = corner;
    return {{{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}, {x, y}}, {}};
}
