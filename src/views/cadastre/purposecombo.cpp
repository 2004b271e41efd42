#include "views/cadastre/purposecombo.h"

#include "toolkit/forms/formitem.h"
#include "wsdp/purposes.h"

void FillUcelKodCombo(FormItem &combo, quint32 storedKod)
{
    ComboItems items;
    for (const WsdpUcel &purpose : wsdpPurposes(storedKod))
        items.append({purpose.kod, purpose.nazev});
    combo.setItems(items);
}
