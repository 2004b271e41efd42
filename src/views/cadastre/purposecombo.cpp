#include "views/cadastre/purposecombo.h"

#include "toolkit/forms/formitem.h"
#include "wsdp/purposes.h"

void FillUcelKodCombo(FormItem &combo, quint32 storedCode)
{
    ComboItems items;
    for (const WsdpPurpose &purpose : wsdpPurposes(storedCode))
        items.append({purpose.kod, purpose.nazev});
    combo.setItems(items);
}
