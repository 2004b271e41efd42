#include "valuation/open/valuedowners.h"

#include "valuation/sheets.h"

#include <algorithm>

std::vector<quint64> idsNaming(const KN_Vlastnik &owner, const KN_LV_Ex &sheet)
{
    std::vector<quint64> ids;
    const auto add = [&ids](const KN_OsobaBase &person) {
        ids.push_back(person.id);
        if (person.isCouple())
            ids.insert(ids.end(), {person.bsm1.id, person.bsm2.id});
    };
    add(owner);
    for (const KN_Vlastnik &manager : sheet.Vlastnici)
        if (!manager.owns())
            if (const auto owners = sheet.ownersManagedBy(manager); std::ranges::find(owners, &owner) != owners.end())
                add(manager);
    return ids;
}

// Each person once, though the sheet may list him several times.
static std::vector<PosudekVlItem> sharesOfAll(const LV_Item &sheet)
{
    std::vector<PosudekVlItem> shares;
    for (const KN_Vlastnik &owner : sheet.Vlastnici)
        if (owner.owns() && std::ranges::find(shares, owner.id, &PosudekVlItem::VL_ID) == shares.end())
            shares.push_back(sheet.shareOf(owner.id));
    return shares;
}

std::vector<ValuedOwner> valuedOwners(const LV_Item &sheet)
{
    std::vector<PosudekVlItem> shares = sheet.valuedShares();
    if (shares.empty())
        shares = sharesOfAll(sheet);
    std::vector<ValuedOwner> owners;
    double sum = 0;
    for (const PosudekVlItem &share : shares) {
        if (!share.P_CITATEL || !share.P_JMENOVATEL)
            return {ValuedOwner()};
        ValuedOwner &owner = owners.emplace_back();
        owner.part = double(share.P_CITATEL) / double(share.P_JMENOVATEL);
        sum += owner.part;
        for (const KN_Vlastnik &listed : sheet.Vlastnici)
            if (listed.id == share.VL_ID && listed.owns())
                std::ranges::copy(idsNaming(listed, sheet), std::back_inserter(owner.ids));
    }
    for (ValuedOwner &owner : owners)
        owner.part /= sum;
    return owners.empty() ? std::vector{ValuedOwner()} : owners;
}
