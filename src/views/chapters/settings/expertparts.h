// What the two dialogs of experts' opinions share.
#pragma once

#include "toolkit/grid/column.h"
#include "valuation/experts.h"

using PersonColumn = GridColumn<ZP_Osoby>;

// Name, authorisation and activity.
std::vector<PersonColumn> personColumns(const QString &activityTitle, bool editable);
constexpr char signatureIcon[] = "document-sign";

// The acts and decrees on experts, in the collection of laws.
enum class ExpertLaw { Act, DecreeOnWork, DecreeOnFields };
void openLaw(ExpertLaw law);
