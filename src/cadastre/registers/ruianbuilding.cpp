#include "cadastre/registers/ruianbuilding.h"

#include "cadastre/registers/buildingtypes.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/geo/projections.h"
#include "foundation/rounding.h"

#include <QStringList>

#include <algorithm>
#include <cmath>
#include <limits>

std::span<const Field> CUZK_RUIAN_Stavba::fields()
{
    using S = CUZK_RUIAN_Stavba;
    static constexpr Field table[] = {
        field<&S::Id>("Id"),
        field<&S::CislaDomovni>("CislaDomovni", {.item = "C", .optional = true}),
        field<&S::IdParc>("IdParc"),
        field<&S::Typ>("Typ"),
        field<&S::Vyuziti>("Vyuziti"),
        field<&S::CastObce>("CastObce"),
        field<&S::Momc>("Momc"),
        field<&S::IsKnId>("IsKnId"),
        field<&S::ISPIRE_Id>("ISPIRE_Id"),
        field<&S::Dokonceni>("Dokonceni"),
        field<&S::Konst>("Konst"),
        field<&S::Bytu>("Bytu"),
        field<&S::Podlazi>("Podlazi"),
        field<&S::PPlocha>("PPlocha"),
        field<&S::Kanal>("Kanal"),
        field<&S::Plyn>("Plyn"),
        field<&S::Voda>("Voda"),
        field<&S::Vytah>("Vytah"),
        field<&S::Vytapnei>("Vytapnei"),
        field<&S::ZPlocha>("ZPlocha"),
        field<&S::ObProstor>("ObProstor"),
        field<&S::Pos>("Pos"),
        field<&S::Poly>("Poly"),
        inMemory<&S::hasCurves>(),
        inMemory<&S::box>(),
        field<&S::AMKod>("AMKod", {.optional = true}),
        field<&S::UlKod>("UlKod", {.optional = true}),
        field<&S::Ulice>("Ulice", {.optional = true}),
        field<&S::CO>("CO", {.optional = true}),
        field<&S::COP>("COP", {.optional = true}),
        field<&S::PSC>("PSC", {.optional = true}),
    };
    return table;
}

void CUZK_RUIAN_Stavba::afterRead(XmlNode)
{
    // The first zero ends the list.
    CislaDomovni.erase(std::find(CislaDomovni.begin(), CislaDomovni.end(), 0u), CislaDomovni.end());
    CislaDomovni.resize(std::min(CislaDomovni.size(), maxHouseNumbers));

    if (!isEmpty(Poly)) {
        box = envelope(Poly);
    } else if (Pos.x != 0 && Pos.y != 0) {
        box = {Pos, Pos};
        ExpandBox(box, ZPlocha == 0 ? 25 : std::sqrt(2.0 * ZPlocha) / 2);
    }
}

QString CUZK_RUIAN_Stavba::houseNumbers() const
{
    QStringList texts;
    for (const quint32 number : CislaDomovni)
        texts += QString::number(number);
    return texts.join(", ");
}

QString CUZK_RUIAN_Stavba::FormatNumbers() const
{
    return TYPBUD_Table.shortName(Typ) + " " + houseNumbers();
}

QString CUZK_RUIAN_Stavba::FormatLabel() const
{
    const QString part = CASTOBCE_Table.name(CastObce);
    QString label;
    if (UlKod != 0)
        label = *Ulice + " ";
    else if (CastObce != 0)
        label = part + " ";
    label += houseNumbers();
    if (CO != 0)
        label += "/" + QString::number(CO);
    label += COP;
    if (UlKod != 0 && CastObce != 0)
        label += ", " + part;
    return label;
}

quint32 CUZK_RUIAN_Stavba::ComputeBuiltUpArea() const
{
    constexpr double most = std::numeric_limits<quint32>::max();
    const double area = roundHalfUp(geo::groundArea(Poly));
    return area > 0 ? quint32(std::min(area, most)) : 0; // holes of a damaged outline can be larger than the building
}

CUZK_RUIAN_Stavba CUZK_RUIAN_Stavba::atHouseNumber(quint32 number) const
{
    CUZK_RUIAN_Stavba entrance = *this;
    const auto found = std::ranges::find(CislaDomovni, number);
    if (found == CislaDomovni.end())
        return entrance;
    entrance.CislaDomovni = {number};
    if (found != CislaDomovni.begin()) {
        entrance.AMKod = entrance.CO = 0;
        entrance.COP = {};
    }
    return entrance;
}

bool CompareStavbaByTyp(const CUZK_RUIAN_Stavba *a, const CUZK_RUIAN_Stavba *b)
{
    return a->Typ < b->Typ;
}
