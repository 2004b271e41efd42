// Price data as the cadastral office sells them: a zip archive for a territory, with an XML document for each month.
#pragma once

#include "pricedata/pricerecord.h"

#include <optional>

// The records of all its months, with their descriptions parsed, but neither completed nor classified. None unless the
// whole archive could be read; error then tells why.
std::optional<KN_CenoveUdaje> LoadZip(const QString &path, QString *error = nullptr);
