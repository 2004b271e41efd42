#include "inspector/selection.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/notices.h"
#include "pricedata/loaded.h"
#include "valuation/open/loadedsheets.h"
#include "valuation/open/titleprices.h"

SelectedObject g_Selected;

void SelectedObject::select(const PropertyKey &key)
{
    *this = {.property = key};
    notices::post(Notice::RefreshInspector);
}

void SelectedObject::selectParcel(quint32 KU, const CUZK_RUIAN_Parcela &parcel)
{
    *this = {.ruianArea = KU, .ruianParcel = parcel};
    notices::post(Notice::RefreshInspector);
}

void SelectedObject::selectPrices(PriceGroup group)
{
    *this = {.prices = std::move(group)};
    notices::post(Notice::RefreshInspector);
    if (!prices.members.empty())
        notices::send(Notice::SelectPriceRecord, {.record = prices.members.front().record});
}

void SelectedObject::selectPurchase(QString proceeding)
{
    *this = {.purchase = std::move(proceeding)};
    notices::post(Notice::RefreshInspector);
}

void SelectedObject::addSolar(SolarVypocet summary)
{
    solar = std::move(summary);
    notices::post(Notice::RefreshInspector);
}

bool SelectedObject::isSameAs(const SelectedObject &other) const
{
    const auto parcelOf = [](const SelectedObject &selected) {
        return selected.ruianParcel ? selected.ruianParcel->Id : 0;
    };
    return property == other.property && prices.members == other.prices.members && purchase == other.purchase
           && ruianArea == other.ruianArea && parcelOf(*this) == parcelOf(other);
}

QString SelectedObject::sheetHeading() const
{
    return QString("%1  %2,  LV %3")
        .arg(QString::number(property.territory), KU_Table.name(property.territory), QString::number(property.sheet));
}

// The inspector tells more of a property than lists do.
static QString fullText(const PropertyPointer &property)
{
    if (auto *const *parcel = std::get_if<KN_Parcela_Ex *>(&property))
        return (*parcel)->FormatText(true);
    if (auto *const *building = std::get_if<KN_Stavba_Ex *>(&property))
        return (*building)->FormatText();
    if (auto *const *right = std::get_if<KN_PS *>(&property))
        return (*right)->FormatText();
    return FormatNemText(property);
}

QString SelectedObject::itemHeading(const LoadedSheets &sheets) const
{
    const auto found = sheets.findProperty(property);
    return found ? fullText(found->property) : QString();
}

std::vector<quint32> SelectedObject::priceRecords() const
{
    const PriceGroup group =
        property.isItem() ? salesOfProperty(g_CenoveUdaje, property.territory, property.id) : prices;
    std::vector<quint32> records;
    for (const PriceGroup::Member &member : group.members)
        if (member.record < g_CenoveUdaje.records.size())
            records.push_back(member.record);
    return records;
}

const KN_CenovyUdaj *SelectedObject::purchaseRecord() const
{
    return purchase.isEmpty() ? nullptr : titlePrices().findProceeding(purchase);
}
