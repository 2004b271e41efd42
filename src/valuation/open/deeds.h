// The deeds on which legal relations rest, as PDF files: which of them the valuation has, and which lie in the
// program's deed stores.
#pragma once

#include "valuation/open/loadedsheets.h"

// The deeds of the sheet's legal relations, then those of its acquisition titles.
void forEachDeed(LV_Item &sheet, const std::function<void(KN_JPV_Listina &)> &visit);

// Notes on every deed whether its file lies in the valuation's own folder. Returns how many do.
int MarkDeedsInListiny(LoadedSheets &sheets);

// The files that a store has for a deed, by their paths below its root.
QStringList deedFiles(const KN_JPV_Listina &deed, const ListinyStore &store);

// How many files a store has for a deed, or for all deeds, that the valuation lacks.
int countDeedInStore(const KN_JPV_Listina &deed, const ListinyStore &store);
int countDeedsInStore(const LoadedSheets &sheets, const ListinyStore &store);
// Copies them into the folder. Returns how many there were; a file that could not be copied was reported.
int CopyDeedFromStore(KN_JPV_Listina &deed, const ListinyStore &store, const QString &folder);
int CopyDeedsFromStore(LoadedSheets &sheets, const ListinyStore &store, const QString &folder);

// The deeds that were ever downloaded, from the cadastre and from its trial service.
extern ListinyStore g_Listiny, g_ListinyNaZkousku;
