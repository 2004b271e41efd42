#include "valuation/open/selection.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/notices.h"
#include "valuation/open/openvaluation.h"

SelectedObject g_Selected;

void SelectedObject::select(const PropertyKey &key)
{
    property = key;
    notices::post(Notice::RefreshInspector);
}

QString SelectedObject::sheetHeading() const
{
    const LV_Item *sheet = g_Posudek.sheets->find(property);
    if (!sheet)
        return {};
    return QString("%1  %2,  LV %3").arg(sheet->KU_Kod).arg(KU_Table.name(sheet->KU_Kod)).arg(sheet->LV_Cislo);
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
