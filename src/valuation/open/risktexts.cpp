#include "valuation/open/risktexts.h"

#include "valuation/risks.h"

#include <algorithm>

static const KN_JPV *findRelation(const Rizika_LVC_ID &right, const LoadedSheets &sheets)
{
    const LV_Item *sheet = sheets.find(right.KATUZE_KOD, right.CISLO_TEL);
    if (!sheet)
        return nullptr;
    for (const auto *part : {&sheet->CastC, &sheet->CastD, &sheet->CastB1})
        if (const auto found = std::ranges::find(*part, right.HJPV_ID, &KN_JPV::HJPV_ID); found != part->end())
            return &*found;
    return nullptr;
}

QString FormatRightsText(const Rizika_LVC &rights, const LoadedSheets &sheets)
{
    QStringList headings = rights.FormatLVs(true); // one for neighbouring rights on the same sheet
    QStringList text, burdened;
    const Rizika_LVC_ID *previous = nullptr;
    for (const Rizika_LVC_ID &right : rights.ID) {
        if (!previous || !onSameSheet(*previous, right)) {
            text += headings.takeFirst();
            burdened.clear();
        }
        previous = &right;
        const KN_JPV *relation = findRelation(right, sheets);
        const QString side = relation ? relation->Povinni.FormatText() : QString();
        // A pledge and the ban on sale that comes with it mostly burden the same.
        if (side.isEmpty() || burdened.contains(side))
            continue;
        burdened += side;
        text += side;
    }
    return text.join("\r\n");
}
