#include "valuation/open/deeds.h"

#include "foundation/files.h"
#include "foundation/writetogether.h"

#include <QFileInfo>

#include <algorithm>

ListinyStore g_Listiny, g_ListinyNaZkousku;

void forEachDeed(LV_Item &sheet, const std::function<void(KN_JPV_Listina &)> &visit)
{
    for (auto *part : {&sheet.CastB1, &sheet.CastC, &sheet.CastD})
        for (KN_JPV &relation : *part)
            for (KN_JPV_Listina &deed : relation.JPV_LISTINY)
                visit(deed);
    for (KN_Nabyvaci &title : sheet.CastE)
        visit(title.Listina);
}

template <class Visit> static int sumOverDeeds(const LoadedSheets &sheets, Visit visit)
{
    int sum = 0;
    for (const auto &sheet : sheets.items)
        forEachDeed(*sheet, [&](KN_JPV_Listina &deed) { sum += visit(deed); });
    return sum;
}

// A deed is found by its id; one without an id by its proceeding, which may have several files.
QStringList deedFiles(const KN_JPV_Listina &deed, const ListinyStore &store)
{
    if (!deed.LISTIN_ID)
        return store.FindByRizeni(deed.IDENT_RIZENI.label());
    const auto id = std::ranges::find(store.ids, deed.LISTIN_ID);
    return id != store.ids.end() ? QStringList(store.paths[id - store.ids.begin()]) : QStringList();
}

int MarkDeedsInListiny(LoadedSheets &sheets)
{
    return sumOverDeeds(sheets, [&sheets](KN_JPV_Listina &deed) {
        deed.inStore = !deedFiles(deed, sheets.listiny).isEmpty();
        return int(deed.inStore);
    });
}

int countDeedInStore(const KN_JPV_Listina &deed, const ListinyStore &store)
{
    return deed.inStore ? 0 : int(deedFiles(deed, store).size());
}

int countDeedsInStore(const LoadedSheets &sheets, const ListinyStore &store)
{
    return sumOverDeeds(sheets, [&store](const KN_JPV_Listina &deed) { return countDeedInStore(deed, store); });
}

int CopyDeedFromStore(KN_JPV_Listina &deed, const ListinyStore &store, const QString &folder)
{
    if (deed.inStore)
        return 0;
    const QStringList files = deedFiles(deed, store);
    for (const QString &file : files)
        if (CopyFileChecked(store.root + '/' + file, folder + '/' + QFileInfo(file).fileName(), false))
            deed.inStore = true;
    return int(files.size());
}

int CopyDeedsFromStore(LoadedSheets &sheets, const ListinyStore &store, const QString &folder)
{
    WriteTogether together;
    const int count =
        sumOverDeeds(sheets, [&](KN_JPV_Listina &deed) { return CopyDeedFromStore(deed, store, folder); });
    if (QString error; !together.finish(&error))
        reportUnwritten(folder, error);
    return count;
}
