// What the overview tells of a property besides its values: where and what it is, and its risks.
#pragma once

#include "analysis/overview/signs.h"
#include "valuation/open/loadedsheet.h"

#include <optional>

// In the order in which the overview sorts them.
enum class OverviewType : quint8 {
    Building = 1,
    ParcelWithBuilding, // that is part of it
    RightWithBuilding,
    Unit,
    BuildingRight,
    Parcel,
    OldParcel,
};

struct OverviewFacts {
    PropertyKey key;
    QString region, district, municipality, territory; // empty as far as the registers don't know them

    OverviewType type = OverviewType::Parcel;
    OverviewMarks typeMarks;
    QString name;
    qint64 nameOrder = 0; // sorts names of one kind by their numbers: 99, 100/2, 100/10
    quint32 area = 0;     // m² of land, or that a building covers by the territorial register
    QString kind, use;

    OverviewMarks map;
    OverviewMarks restrictions;
    quint32 restrictionCount = 0;
    quint32 protections = 0;
    std::optional<quint32> soilClass; // the most protected one; none for land without soil qualities
    OverviewMarks flood;

    // The area when it is that of land, else 0.
    quint32 landArea() const { return key.kind == PropertyKind::Building ? 0 : area; }
};

// The valued parcels of a sheet, then those of the simplified register, its buildings, units and building rights.
std::vector<OverviewFacts> factsOfSubject(const LV_Item &sheet);
