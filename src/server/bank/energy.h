// The energy certificate in the bank's document.
#pragma once

#include "datacard/facts/energy.h"
#include "foundation/xml.h"

namespace bank {

// Nothing while the card doesn't say whether there is a certificate.
void writeCertificate(XmlNode node, const DKarta_PENB &energy);
// The same in a child of that tag, with what is known of lights, insulation, hot water and equipment.
void writeEnergyOfBuilding(XmlNode building, const char *tag, const DKarta_PENB &energy);

} // namespace bank
