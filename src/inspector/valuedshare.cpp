#include "inspector/valuedshare.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *caption = "Podíl na LV";

static bool confirmShare(const QString &question, const PosudekVlItem &share, const QString &person)
{
    const QString fraction = QString("%1 / %2").arg(share.P_CITATEL).arg(share.P_JMENOVATEL);
    return user::confirm(question + "\r\n\r\n" + fraction + "\r\n\r\nPodíl osoby:\r\n\r\n" + person, caption);
}

// No key stands for all sheets.
static void tellOfNewShare(const PropertyKey &key)
{
    for (const auto &sheet : g_Posudek.sheets->items)
        sheet->filter.Apply(*sheet);
    notices::post(Notice::ValuedShareChanged, {.property = key});
    notices::post(Notice::PropertyListChanged);
    notices::post(Notice::LegalRelationsChanged);
    notices::post(Notice::MapChanged);
}

static void clearShare(const PropertyKey &key, const PosudekVlItem &share, const QString &person)
{
    if (!confirmShare(QString("Zrušit u LV %1 oceňovaný podíl ").arg(key.sheet), share, person))
        return;
    g_Posudek.sheets->list.RemoveValuedOwner(key.territory, key.sheet, share.VL_ID);
    tellOfNewShare(key);
}

// Whether there were any, and the user wanted them.
static bool offerOtherSheets(quint64 owner, const QString &person)
{
    const QStringList others = g_Posudek.sheets->unvaluedShares(owner);
    const QString question = "Nastavit podíl osoby %1\r\n i na dalších LV ?\r\n\r\n%2";
    if (others.isEmpty() || !user::confirm(question.arg(person, others.join("\r\n")), caption))
        return false;
    g_Posudek.sheets->valueAllShares(owner);
    return true;
}

// An overview, or an extract of a part, names only some of the owners. Who has just agreed to a sixth must learn that
// the price is that of the whole.
static void valueWholeIfAllAreChosen(const LV_Item &sheet)
{
    constexpr double roundingOfSum = 1e-9;
    const ValuedShare chosen = LoadedSheets::GetValuedShare(sheet);
    g_Posudek.sheets->dropChoiceOfAllOwners(sheet);
    if (LoadedSheets::GetValuedShare(sheet).share > chosen.share + roundingOfSum)
        user::warn(QString("U LV %1 se oceňuje celek, nikoli podíl %2.\r\n\r\n"
                           "Podíl lze zvolit jen na listu vlastnictví, který uvádí i ostatní vlastníky.")
                       .arg(sheet.LV_Cislo)
                       .arg(chosen.text),
                   caption);
}

static void setShare(const PropertyKey &key, const PosudekVlItem &share, const QString &person)
{
    if (!confirmShare(QString("Nastavit u LV %1 oceňovaný podíl na").arg(key.sheet), share, person))
        return;
    g_Posudek.sheets->list.AddValuedOwner(key.territory, key.sheet, share.VL_ID, share.P_CITATEL, share.P_JMENOVATEL);
    const bool onOthers = offerOtherSheets(share.VL_ID, person);
    // Only now: with an empty list this sheet would be among the others.
    if (const LV_Item *sheet = g_Posudek.sheets->find(key))
        valueWholeIfAllAreChosen(*sheet);
    tellOfNewShare(onOthers ? PropertyKey() : key);
}

void OnSetValuedShare(const PropertyKey &key, const PosudekVlItem &share)
{
    const LV_Item *sheet = g_Posudek.sheets->find(key);
    if (!sheet)
        return;
    const auto owner = std::ranges::find(sheet->Vlastnici, share.VL_ID, &KN_Vlastnik::id);
    if (owner == sheet->Vlastnici.end())
        return;
    const QString person = owner->FormatText(KN_OsobaBase::AllIds, false);
    if (sheet->isValuedOwner(share.VL_ID))
        clearShare(key, share, person);
    else
        setShare(key, share, person);
}
