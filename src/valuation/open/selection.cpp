#include "valuation/open/selection.h"

#include "foundation/notices.h"
#include "valuation/open/openvaluation.h"

SelectedObject g_Selected;

void SelectedObject::select(const PropertyKey &key)
{
    property = key;
    notices::post(Notice::RefreshInspector);
}

// The inspector tells more of a property than lists do.
static QString fullText(const NemPointer &property)
{
    if (auto *const *parcel = std::get_if<KN_Parcela_Ex *>(&property))
        return (*parcel)->FormatText(true);
    if (auto *const *building = std::get_if<KN_Stavba_Ex *>(&property))
        return (*building)->FormatText();
    if (auto *const *right = std::get_if<KN_PS *>(&property))
        return (*right)->FormatText();
    return FormatNemText(property);
}

QString SelectedObject::itemHeading() const
{
    const auto found = g_Posudek.sheets->findProperty(property);
    return found ? fullText(found->property) : QString();
}
