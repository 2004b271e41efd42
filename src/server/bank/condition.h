// The technical state of a building or a unit, as several sections of the bank's document tell it.
#pragma once

#include "datacard/facts/condition.h"
#include "foundation/xml.h"

namespace bank {

// 0 when it isn't known.
quint32 yearOfCompletion(const DKarta_TechStav &state);
void writeYearOfCompletion(XmlNode node, const DKarta_TechStav &state);
// The state of the building and its last reconstruction.
void writeCondition(XmlNode node, const DKarta_TechStav &state);
// The last reconstruction of the unit itself.
void writeUnitReconstruction(XmlNode node, const DKarta_TechStav &state);

} // namespace bank
