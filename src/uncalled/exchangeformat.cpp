#include "uncalled/exchangeformat.h"

#include "foundation/number.h"

#include <variant>

std::span<const Field> RuianAreaBox::fields()
{
    static constexpr Field table[] = {
        field<&RuianAreaBox::KOD>("KOD"),
        field<&RuianAreaBox::box>("Box"),
    };
    return table;
}

// Where a number of the record stands below its element.
template <class R> struct NumberAt {
    const char *path;
    std::variant<quint32 R::*, quint64 R::*> member;
};

template <class R, std::size_t Count>
static void readNumbers(XmlNode node, const NumberAt<R> (&numbers)[Count], R &record)
{
    for (const NumberAt<R> &number : numbers)
        if (const XmlNode element = node.at(number.path))
            std::visit([&](auto member) { record.*member = uint64FromXml(element.raw()); }, number.member);
}

// ---- geometry

static bool readPosition(XmlNode geometry, geo::Point &point)
{
    const QByteArray text = QByteArray("POINT(") + geometry.at("gml:Point|gml:pos").raw() + ')';
    return geo::readWkt(text.constData(), point);
}

enum class Outline { None, Lines, Curves };

// Appends the polygon "((x y x y ...),(...))" when its border consists of straight lines.
static Outline appendPolygon(XmlNode surface, QByteArray &text)
{
    const XmlNode polygon = surface.child("gml:Polygon");
    QByteArray rings;
    for (const char *tag : {"gml:exterior", "gml:interior"})
        for (XmlNode border : polygon.children()) {
            if (!border.is(tag))
                continue;
            if (border.child("gml:Ring"))
                return Outline::Curves;
            rings += (rings.isEmpty() ? "(" : ",(") + QByteArray(border.at("gml:LinearRing|gml:posList").raw()) + ')';
        }
    if (!polygon.at("gml:exterior|gml:LinearRing|gml:posList"))
        return Outline::None;
    text += '(' + rings + ')';
    return Outline::Lines;
}

// ---- records

bool readExchangeFormat(XmlNode node, CUZK_RUIAN_Parcela &parcel)
{
    using P = CUZK_RUIAN_Parcela;
    static constexpr NumberAt<P> numbers[] = {
        {"pai:Id", &P::Id},
        {"pai:KmenoveCislo", &P::CIS},
        {"pai:PododdeleniCisla", &P::PODC},
        {"pai:VymeraParcely", &P::VYM},
        {"pai:ZpusobyVyuzitiPozemku", &P::ZPVYPA},
        {"pai:DruhCislovaniKod", &P::DRUHC},
        {"pai:DruhPozemkuKod", &P::DRUPOZ},
        {"pai:KatastralniUzemi|kui:Kod", &P::KU},
    };
    readNumbers(node, numbers, parcel);

    const XmlNode geometry = node.child("pai:Geometrie");
    QByteArray polygon = "POLYGON";
    const Outline outline = appendPolygon(geometry.child("pai:OriginalniHranice"), polygon);
    parcel.hasCurves = outline == Outline::Curves;
    const bool readable = readPosition(geometry.child("pai:DefinicniBod"), parcel.Pos)
                          && (outline != Outline::Lines || geo::readWkt(polygon.constData(), parcel.Poly));
    parcel.afterRead(node);
    return readable;
}

bool readExchangeFormat(XmlNode node, CUZK_RUIAN_Stavba &building)
{
    using S = CUZK_RUIAN_Stavba;
    static constexpr NumberAt<S> numbers[] = {
        {"soi:Kod", &S::Id},
        {"soi:IdentifikacniParcela|pai:Id", &S::IdParc},
        {"soi:TypStavebnihoObjektuKod", &S::Typ},
        {"soi:ZpusobVyuzitiKod", &S::Vyuziti},
        {"soi:CastObce|coi:Kod", &S::CastObce},
        {"soi:Momc|mci:Kod", &S::Momc},
        {"soi:IsknBudovaId", &S::IsKnId},
        {"soi:DruhKonstrukceKod", &S::Konst},
        {"soi:PocetBytu", &S::Bytu},
        {"soi:PocetPodlazi", &S::Podlazi},
        {"soi:PodlahovaPlocha", &S::PPlocha},
        {"soi:PripojeniKanalizaceKod", &S::Kanal},
        {"soi:PripojeniPlynKod", &S::Plyn},
        {"soi:PripojeniVodovodKod", &S::Voda},
        {"soi:VybaveniVytahemKod", &S::Vytah},
        {"soi:ZpusobVytapeniKod", &S::Vytapnei},
        {"soi:ZastavenaPlocha", &S::ZPlocha},
        {"soi:ObestavenyProstor", &S::ObProstor},
    };
    readNumbers(node, numbers, building);
    building.CislaDomovni.clear();
    for (XmlNode number : node.child("soi:CislaDomovni").children())
        if (number.is("com:CisloDomovni"))
            building.CislaDomovni.push_back(uintFromXml(number.raw()));
    dateFromXml(node.raw("soi:Dokonceni"), building.Dokonceni);

    const XmlNode geometry = node.child("soi:Geometrie");
    QByteArray polygons = "MULTIPOLYGON(";
    Outline outline = Outline::None;
    for (XmlNode member : geometry.at("soi:OriginalniHranice|gml:MultiSurface").children()) {
        outline = appendPolygon(member, polygons);
        if (outline != Outline::Lines)
            break;
    }
    polygons += ')';
    building.hasCurves = outline == Outline::Curves;
    const bool readable = readPosition(geometry.child("soi:DefinicniBod"), building.Pos)
                          && (outline != Outline::Lines || geo::readWkt(polygons.constData(), building.Poly));
    building.afterRead(node);
    return readable;
}
