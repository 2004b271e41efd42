#include "views/valuation/groupitems.h"

#include "valuation/open/valuationlist.h"

ComboItems groupItems(bool withDeleted)
{
    ComboItems items;
    for (int i = 0; const SkupinySeznam &group : g_PosudkyList.groups) {
        if (group.deleted && !withDeleted)
            continue;
        if (group.separator)
            items.append({separatorId, ""});
        const QString description = group.description.isEmpty() ? QString() : "  (" + group.description + ')';
        items.append({i++, group.name + description});
    }
    return items;
}
