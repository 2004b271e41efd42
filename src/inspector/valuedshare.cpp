#include "inspector/valuedshare.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *caption = "Podíl na LV";

static bool confirmShare(const QString &question, const PosudekVlItem &share, const QString &person,
                         const QString &together = {})
{
    const QString fraction = QString("%1 / %2").arg(share.P_CITATEL).arg(share.P_JMENOVATEL);
    const QString sum = together.isEmpty() ? "" : "\r\n\r\nSpolu s dosud vybranými podíly: " + together + '.';
    return user::confirm(question + "\r\n\r\n" + fraction + "\r\n\r\nPodíl osoby:\r\n\r\n" + person + sum, caption);
}

// The owner of an overview is chosen for all of its sheets, though he may have another share of each.
static QString forOverview(const char *action, const LV_Item &sheet)
{
    return QString("%1 u všech LV přehledu vlastnictví ?\r\n\r\nU LV %2 je to").arg(action).arg(sheet.LV_Cislo);
}

// No key stands for all sheets.
static void tellOfNewShare(const LoadedSheets &sheets, const PropertyKey &key)
{
    for (const auto &sheet : sheets.items)
        sheet->filter.Apply(*sheet);
    notices::post(Notice::ValuedShareChanged, {.property = key});
    notices::post(Notice::PropertyListChanged);
    notices::post(Notice::LegalRelationsChanged);
    notices::post(Notice::MapChanged);
}

static void clearShare(LoadedSheets &sheets, const LV_Item &sheet, const PosudekVlItem &share, const QString &person)
{
    const bool isOverview = sheet.source == SheetSource::Overview;
    if (!confirmShare(isOverview ? forOverview("Zrušit oceňovaný podíl", sheet)
                                 : QString("Zrušit u LV %1 oceňovaný podíl ").arg(sheet.LV_Cislo),
                      share, person))
        return;
    sheets.list.RemoveValuedOwner(sheet.KU_Kod, sheet.LV_Cislo, share.VL_ID);
    tellOfNewShare(sheets, isOverview ? PropertyKey() : sheet.key());
}

// Whether there were any, and the user wanted them.
static bool offerOtherSheets(LoadedSheets &sheets, quint64 owner, const QString &person)
{
    const QStringList others = sheets.unvaluedShares(owner);
    const QString question = "Nastavit podíl osoby %1\r\n i na dalších LV ?\r\n\r\n%2";
    if (others.isEmpty() || !user::confirm(question.arg(person, others.join("\r\n")), caption))
        return false;
    sheets.valueAllShares(owner);
    return true;
}

static void setShare(LoadedSheets &sheets, const LV_Item &sheet, const PosudekVlItem &share, const QString &person)
{
    const bool isOverview = sheet.source == SheetSource::Overview;
    if (!confirmShare(isOverview ? forOverview("Nastavit oceňovaný podíl", sheet)
                                 : QString("Nastavit u LV %1 oceňovaný podíl na").arg(sheet.LV_Cislo),
                      share, person, LoadedSheets::togetherWithChosen(sheet, share)))
        return;
    sheets.valueShare(sheet, share.VL_ID);
    const bool onOthers = offerOtherSheets(sheets, share.VL_ID, person);
    // Only now: with an empty list this sheet would be among the others.
    sheets.dropChoiceOfAllOwners(sheet);
    tellOfNewShare(sheets, onOthers || isOverview ? PropertyKey() : sheet.key());
}

void OnSetValuedShare(PosudekData &valuation, const PropertyKey &key, const PosudekVlItem &share)
{
    LoadedSheets &sheets = *valuation.sheets;
    const LV_Item *sheet = sheets.find(key);
    if (!sheet)
        return;
    const auto owner = std::ranges::find_if(
        sheet->Vlastnici, [&share](const KN_Vlastnik &listed) { return listed.id == share.VL_ID && listed.owns(); });
    if (owner == sheet->Vlastnici.end())
        return;
    const QString person = owner->FormatText(KN_OsobaBase::AllIds, false);
    if (sheet->isValuedOwner(share.VL_ID))
        clearShare(sheets, *sheet, share, person);
    else
        setShare(sheets, *sheet, share, person);
}
