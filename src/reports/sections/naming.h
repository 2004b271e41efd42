// What reports call a property and a share, alike in headings, captions, the recapitulation and the log.
#pragma once

#include "foundation/propertykey.h"

#include <QString>

struct DKartaBase;

// "Parcela 2176", "Jednotka 5566/1 (byt)": by its card, and without one by the text that lists have for it.
QString propertyName(PropertyKind kind, const QString &listed, const DKartaBase *card = nullptr);

// "1/2 + 1/4", from the text of a sheet's valued shares.
QString shareText(const QString &valuedShares);
