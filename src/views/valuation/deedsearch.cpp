#include "views/valuation/deedsearch.h"

#include "foundation/notices.h"
#include "foundation/user.h"
#include "toolkit/forms/waitcursor.h"
#include "valuation/open/deeds.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *caption = "Listiny";

static void scanStores()
{
    const WaitCursor wait;
    g_Listiny.Scan();
    g_ListinyNaZkousku.Scan();
}

static QString foundIn(const ListinyStore &store, int number, const char *what)
{
    return QString("V úložišti %1 nalezeno  %2  %3\r\n\r\n(Prohledáno %4 listin)")
        .arg(store.label)
        .arg(number)
        .arg(what)
        .arg(store.paths.size());
}

static bool wantsTrialDeeds(int number, const char *what)
{
    return number > 0 && user::confirm(foundIn(g_ListinyNaZkousku, number, what) + "\r\n\r\nVložit ?", caption);
}

void FindValuationDeedsInStore()
{
    if (!user::confirm(
            "Vyhledat pro toto ocenění listiny v úložišti ?\r\n\r\n(hledají se všechny listiny ze všech LV v "
            "ocenění mezi všemi dříve staženými listinami v úložišti)",
            caption))
        return;
    scanStores();
    constexpr const char *what = "listin pro toto ocenění.";
    LoadedSheets &sheets = *g_Posudek.sheets;
    const QString &folder = g_Posudek.folders.listiny;
    int found = CopyDeedsFromStore(sheets, g_Listiny, folder);
    user::tell(foundIn(g_Listiny, found, what), caption);
    if (wantsTrialDeeds(countDeedsInStore(sheets, g_ListinyNaZkousku), what))
        found += CopyDeedsFromStore(sheets, g_ListinyNaZkousku, folder);
    if (found)
        notices::send(Notice::LegalRelationsChanged);
}

int FindDeedInStore(KN_JPV_Listina &deed)
{
    scanStores();
    constexpr const char *what = "listin.";
    const QString &folder = g_Posudek.folders.listiny;
    int found = CopyDeedFromStore(deed, g_Listiny, folder);
    if (found)
        user::tell(foundIn(g_Listiny, found, what), caption);
    else if (wantsTrialDeeds(countDeedInStore(deed, g_ListinyNaZkousku), what))
        found = CopyDeedFromStore(deed, g_ListinyNaZkousku, folder);
    if (found)
        notices::send(Notice::LegalRelationsChanged);
    return found;
}
