// Looks for deeds among all that were ever downloaded, and copies them into the open valuation. Both ask before they
// take deeds of the cadastre's trial service, and views of legal relations then show what was found.
#pragma once

struct KN_JPV_Listina;

// All deeds of all loaded sheets; asks first.
void FindValuationDeedsInStore();
// One deed. Returns how many files there were for it.
int FindDeedInStore(KN_JPV_Listina &deed);
