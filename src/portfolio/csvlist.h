// The lists in which the corporate client names what is to be imported. Fields are separated by ";", without quoting.
#pragma once

#include "foundation/text.h"

#include <optional>
#include <vector>

// One line of a list. Its ids are numbers, so no text of a file ever reaches a statement.
struct SolarCsvImportItem {
    static constexpr std::size_t maxCandidates = 10;

    Text<30> CLUID;
    quint64 ASSET_ID = 0;
    std::vector<quint64> candidates; // ids of revaluations, in the order in which they are tried

    bool operator==(const SolarCsvImportItem &) const = default;
};

using SolarCsvList = std::vector<SolarCsvImportItem>;

// There is no list when the file can't be read or its first line doesn't begin with the columns
// "CLUID;ASSET_ID;REV_ID",
std::optional<SolarCsvList> ReadRevaluationCsv(const QString &path);
// or with "ASSET_ID".
std::optional<SolarCsvList> ReadAssetCsv(const QString &path);
