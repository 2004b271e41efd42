// What the territorial register adds to the loaded sheets: where they lie on the map, whether it agrees with them, and
// addresses.
#pragma once

#include "valuation/open/loadedsheets.h"

struct Adresa;
struct CUZK_RUIAN_Stavba;
struct Pristup;
struct Pristupy;
class LoadRun;

// Around the sheet's parcels and those that its other properties stand on, all of them or only the valued ones.
geo::Box GetLVBox(const LV_Item &sheet, bool subjectOnly);
// Around the parcels that its legal relations name.
geo::Box GetJPVBox(const LV_Item &sheet);
// Puts the route's map around the valued properties of its territories.
void ComputeMapBox(Pristup &route, const LoadedSheets &sheets);
// The same for all routes after the valued properties may have changed. Where the register tells no place, a map stays.
void placeAccessRoutes(Pristupy &routes, const LoadedSheets &sheets);
// Notes on every parcel and building of the sheet how well the register agrees with it.
void CheckRUIANMatch(LV_Item &sheet);

// The address of one of the register's buildings in that territory.
Adresa addressOf(quint32 KU, const CUZK_RUIAN_Stavba &building);

enum class AddressResult { AreaNotLoaded, NotFound, Found };
// Fills the address of a building, or of its entrance with that house number. Without the building's record it holds the
// territory and the municipality only.
AddressResult FillAdresaFromRUIAN(quint32 KU, const KN_StavbaBase &building, Adresa &address, quint32 houseNumber = 0);
// The same for land: there is a position but no street and number.
AddressResult FillAdresaFromRUIANParcela(quint32 KU, const KN_ParcelaBase &parcel, Adresa &address);

// The steps of loading that need the register.
void loadRegisterAreas(LoadRun &run);
void findPlaces(LoadRun &run);
