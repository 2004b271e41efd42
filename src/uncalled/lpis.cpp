#include "uncalled/lpis.h"

#include "foundation/geo/projections.h"

std::span<const Field> LPIS_Uzivatel::fields()
{
    static constexpr Field table[] = {
        field<&LPIS_Uzivatel::IDUZIVATELE>("ns2:IDUZIVATELE"),
        field<&LPIS_Uzivatel::OBCHODNIJMENO>("ns2:OBCHODNIJMENO"),
    };
    return table;
}

std::span<const Field> LPIS_DPB::fields()
{
    static constexpr Field table[] = {
        field<&LPIS_DPB::IDDPB>("ns2:IDDPB"),
        field<&LPIS_DPB::CTVEREC>("ns2:CTVEREC"),
        field<&LPIS_DPB::ZKOD>("ns2:ZKOD"),
        field<&LPIS_DPB::VYMERA>("ns2:VYMERA"),
        field<&LPIS_DPB::VYMERAOPV>("ns2:VYMERAOPV"),
        field<&LPIS_DPB::KULTURA>("ns2:KULTURA"),
        field<&LPIS_DPB::KULTURAID>("ns2:KULTURAID"),
        field<&LPIS_DPB::KULTURANAZEV>("ns2:KULTURANAZEV"),
        field<&LPIS_DPB::UZIVATEL>(LPIS_Uzivatel::element),
        inMemory<&LPIS_DPB::Poly>(),
        inMemory<&LPIS_DPB::box>(),
    };
    return table;
}

void LPIS_DPB::afterRead(XmlNode node)
{
    // The register draws in the national plane.
    geo::Polygon outline;
    if (readWkt(node.raw("ns2:GEOMETRIE"), outline) && geo::g_MercatorToKrovak.inverse(outline, Poly))
        box = envelope(Poly);
}
