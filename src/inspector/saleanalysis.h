// Taking a recorded sale into the market analysis.
#pragma once

#include <QtGlobal>

class Analyzy;
class PosudekData;
struct KN_CenovyUdaj;

// Whether a comparable has been made of the sale.
bool isInAnalysis(const Analyzy &analyses, const KN_CenovyUdaj &sale);

// Asks, and makes the loaded price record with that index a comparable of the list for its kind of sale, unless it is one.
void OnAddPriceToAnalysis(const PosudekData &valuation, Analyzy &analyses, quint32 index);
