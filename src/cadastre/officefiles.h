// The cadastral office's XML files: extracts of one ownership sheet, and overviews of all that somebody owns.
#pragma once

#include "cadastre/sheet.h"

inline constexpr const char *extractRoot = "VypisZKatastruNemovitosti";
inline constexpr const char *overviewRoot = "PrehledVlastnictviSNemovitostmi";

// Reads the header of an extract.
void readExtractHeader(XmlNode root, KN_LV &header);
// Resets the sheet and reads the whole extract into it.
void readExtract(XmlNode root, KN_LV_Ex &sheet);

// The sheets that an overview lists. All have the same owner; file is noted as their source.
std::vector<KN_LV_Ex> readOverview(XmlNode root, const QString &file);
