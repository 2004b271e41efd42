#include "cadastre/registers/ruianterritory.h"

#include <algorithm>

std::span<const Field> CUZK_RUIAN_KU::fields()
{
    static constexpr Field table[] = {
        field<&CUZK_RUIAN_KU::KOD>("KOD"),
        field<&CUZK_RUIAN_KU::Poly>("Poly"),
        field<&CUZK_RUIAN_KU::Border>("Border", {.item = "KOD"}),
        inMemory<&CUZK_RUIAN_KU::box>(),
    };
    return table;
}

void CUZK_RUIAN_KU::afterRead(XmlNode)
{
    // The first zero ends the list.
    Border.erase(std::find(Border.begin(), Border.end(), 0u), Border.end());
    Border.resize(std::min(Border.size(), maxNeighbours));
    box = envelope(Poly);
}

std::span<const Field> CUZK_RUIAN_Boundary::fields()
{
    static constexpr Field table[] = {
        field<&CUZK_RUIAN_Boundary::Id1>("Id1"),
        field<&CUZK_RUIAN_Boundary::Id2>("Id2"),
    };
    return table;
}
