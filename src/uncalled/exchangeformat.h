// Parcels, buildings and areas in the forms in which the territorial register gives them to everybody.
#pragma once

#include "cadastre/registers/ruianbuilding.h"
#include "cadastre/registers/ruianparcel.h"
#include "cadastre/registers/ruianterritory.h"

// Read an element "vf:Parcela" or "vf:StavebniObjekt". Coordinates stay as they are in the document. False when the
// geometry makes no sense.
bool readExchangeFormat(XmlNode node, CUZK_RUIAN_Parcela &parcel);
bool readExchangeFormat(XmlNode node, CUZK_RUIAN_Stavba &building);

// An area of which only the box is known.
struct RuianAreaBox {
    static constexpr const char *element = CUZK_RUIAN_KU::element;
    static std::span<const Field> fields();

    quint32 KOD = 0;
    geo::Box box;
};
