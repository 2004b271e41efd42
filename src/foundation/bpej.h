// Soil-quality units (BPEJ) of agricultural land. Their codes are read as numbers: 7.29.11 is 72911.
#pragma once

#include <QtGlobal>

// The unit's protection class from 1 (the most valuable soil) to 5, 0 for a code that no class lists.
unsigned GetBpejProtectionClass(quint32 code);

// The official price in Kč per m², 0 where none is known.
double bpejPrice(quint32 code);
