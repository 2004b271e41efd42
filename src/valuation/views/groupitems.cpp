#include "valuation/views/groupitems.h"

ComboItems groupItems(bool withDeleted)
{
    QStringList texts;
    for (const SkupinySeznam &group : g_PosudkyList.groups)
        if (withDeleted || !group.deleted)
            texts.append(group.description.isEmpty() ? group.name
                                                     : QString("%1  (%2)").arg(group.name, group.description));
    return texts;
}
