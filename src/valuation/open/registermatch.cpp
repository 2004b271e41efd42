#include "valuation/open/registermatch.h"

#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/parallel.h"
#include "valuation/access.h"
#include "valuation/head.h"
#include "valuation/open/loadjob.h"

// ---- boxes

geo::Box GetLVBox(const LV_Item &sheet, bool subjectOnly)
{
    geo::Box box;
    for (const quint64 parcel : sheet.landOfProperties(subjectOnly))
        AddRuianParcelBox(sheet.KU_Kod, parcel, box);
    return box;
}

geo::Box GetJPVBox(const LV_Item &sheet)
{
    geo::Box box;
    for (const auto *part : {&sheet.CastB1, &sheet.CastC, &sheet.CastD})
        for (const KN_JPV &relation : *part)
            for (const KN_JPV_Strana *side : {&relation.Opravneni, &relation.Povinni})
                for (const KN_ParcelaBase &parcel : side->Parcely)
                    AddRuianParcelBox(parcel.KATUZE_KOD ? parcel.KATUZE_KOD : sheet.KU_Kod, parcel.IdKN, box);
    return box;
}

static geo::Box surroundingsOf(const Pristup &route, const LoadedSheets &sheets)
{
    geo::Box box;
    if (!route.KU1)
        return box;
    for (const quint32 KU : {route.KU1, route.KU2})
        if (KU)
            geo::extend(box, sheets.GetKUBox(KU));
    geo::ExpandBox(box, 20);
    return box;
}

void ComputeMapBox(Pristup &route, const LoadedSheets &sheets)
{
    route.auto_box = surroundingsOf(route, sheets);
}

// Files round coordinates to centimetres.
static bool isSameMap(const geo::Box &a, const geo::Box &b)
{
    constexpr double tolerance = 0.1;
    return std::max({std::abs(a.min.x - b.min.x), std::abs(a.min.y - b.min.y), std::abs(a.max.x - b.max.x),
                     std::abs(a.max.y - b.max.y)})
           < tolerance;
}

void placeAccessRoutes(Pristupy &routes, const LoadedSheets &sheets)
{
    for (Pristup &route : routes.list)
        if (const geo::Box box = surroundingsOf(route, sheets); !box.isEmpty() && !isSameMap(box, route.auto_box)) {
            route.auto_box = box;
            routes.changed = true;
        }
}

// ---- agreement

namespace {

// Compares the records of one sheet with the register.
class RegisterMatch {
public:
    explicit RegisterMatch(quint32 KU)
        : KU(KU)
    {
    }

    void check(KN_ParcelaBase &parcel)
    {
        const auto area = loadedArea(parcel.KATUZE_KOD);
        parcel.ruianMatch = area ? match(parcel, area->findParcel(parcel.IdKN)) : RuianMatch::AreaNotLoaded;
    }
    void check(KN_StavbaBase &building)
    {
        const auto area = loadedArea(building.KATUZE_KOD);
        building.ruianMatch = !area               ? RuianMatch::AreaNotLoaded
                              : building.exists() ? match(building, area->FindStavbaOnParcel(building.IdKN, 0))
                                                  : RuianMatch::NotFound;
    }
    template <class List> void checkAll(List &records)
    {
        for (auto &record : records)
            check(record);
    }
    void check(KN_Stavba_Ex &building)
    {
        check(static_cast<KN_StavbaBase &>(building));
        checkAll(building.ParcelyStavby);
    }

private:
    CUZK_RUIAN_Manager::Area loadedArea(quint32 own)
    {
        const quint32 code = own ? own : KU;
        if (!last || last->KOD != code)
            last = g_RuianManager.FindKU(code);
        return last && last->loaded ? last : nullptr;
    }

    static RuianMatch match(const KN_ParcelaBase &parcel, const CUZK_RUIAN_Parcela *found)
    {
        if (!found)
            return RuianMatch::NotFound;
        const auto differs = [](quint32 cadastre, quint32 registered) { return cadastre && cadastre != registered; };
        if (differs(parcel.VYMERA_PARCELY, found->VYM) || differs(parcel.DRUPOZ_KOD, found->DRUPOZ)
            || differs(parcel.ZPVYPA_KOD, found->ZPVYPA))
            return RuianMatch::Different;
        return geo::isEmpty(found->Poly) ? RuianMatch::PointOnly : RuianMatch::Complete;
    }

    static RuianMatch match(const KN_StavbaBase &building, const CUZK_RUIAN_Stavba *found)
    {
        if (!found)
            return RuianMatch::NotFound;
        if (found->Typ != building.TYPBUD_KOD || found->Vyuziti != building.ZPVYBU_KOD)
            return RuianMatch::Different;
        return geo::isEmpty(found->Poly) ? RuianMatch::PointOnly : RuianMatch::Complete;
    }

    const quint32 KU;
    CUZK_RUIAN_Manager::Area last; // records of one territory mostly lie together
};

} // namespace

void CheckRUIANMatch(LV_Item &sheet)
{
    RegisterMatch match(sheet.KU_Kod);
    const auto checkIfExists = [&match](KN_StavbaBase &building) {
        if (building.exists())
            match.check(building);
    };
    for (KN_Parcela_Ex &parcel : sheet.Parcely) {
        match.check(static_cast<KN_ParcelaBase &>(parcel));
        checkIfExists(parcel.SOUCASTI_STAVBA);
        checkIfExists(parcel.STAVBA_NA_PARCELE);
        match.checkAll(parcel.STAVBA_NA_VICE_PARCELACH);
    }
    match.checkAll(sheet.Stavby);
    for (KN_Jednotka &unit : sheet.Jednotky) {
        match.checkAll(unit.Stavby);
        for (KN_Parcela_Ex &parcel : unit.Parcely)
            match.check(static_cast<KN_ParcelaBase &>(parcel));
    }
    for (KN_PS &right : sheet.PravaStavby) {
        match.checkAll(right.PARCELY);
        checkIfExists(right.SOUCASTI_STAVBA);
    }
}

// ---- addresses

static void beginAddress(quint32 KU, Adresa &address)
{
    address = {};
    address.KatastrKod = KU;
    if (const KuRow *territory = KU_Table.find(KU))
        address.ObecKod = territory->obec;
}

Adresa addressOf(quint32 KU, const CUZK_RUIAN_Stavba &building)
{
    Adresa address;
    beginAddress(KU, address);
    address.CastObce = building.CastObce;
    address.Momc = building.Momc;
    address.AdresniMistoKod = building.AMKod;
    address.UliceKod = building.UlKod;
    address.UliceNazev = building.Ulice;
    address.typCisloDomovni = building.Typ == 2 ? 2 : 1;
    address.CisloDomovni = building.CislaDomovni.empty() ? 0 : building.CislaDomovni.front();
    address.CisloOrientacni = building.CO;
    address.CisloOrientacniPismeno = building.COP;
    address.PSC = building.PSC;
    address.POS_X = building.Pos.x;
    address.POS_Y = building.Pos.y;
    return address;
}

AddressResult FillAdresaFromRUIAN(quint32 KU, const KN_StavbaBase &building, Adresa &address, quint32 houseNumber)
{
    beginAddress(KU, address);
    const auto area = g_RuianManager.FindKU(KU);
    if (!area)
        return AddressResult::AreaNotLoaded;
    const bool hasNumber = building.TYPBUD_KOD == 1 || building.TYPBUD_KOD == 2;
    if (houseNumber == 0 && hasNumber)
        houseNumber = building.CISLO_DOMOVNI->section(',', 0, 0).trimmed().toUInt();
    const CUZK_RUIAN_Stavba *found = area->FindStavbaOnParcel(building.IdKN, houseNumber);
    if (!found)
        return AddressResult::NotFound;
    address = addressOf(KU, found->atHouseNumber(houseNumber));
    return AddressResult::Found;
}

AddressResult FillAdresaFromRUIANParcela(quint32 KU, const KN_ParcelaBase &parcel, Adresa &address)
{
    beginAddress(KU, address);
    const auto area = g_RuianManager.FindKU(KU);
    const CUZK_RUIAN_Parcela *found = area ? area->findParcel(parcel.IdKN) : nullptr;
    if (!found)
        return AddressResult::NotFound;
    address.POS_X = found->Pos.x;
    address.POS_Y = found->Pos.y;
    return AddressResult::Found;
}

// ---- loading

static QString areaLine(quint32 KU)
{
    return QString("  KÚ %1 %2\r\n").arg(KU).arg(KU_Table.name(KU));
}

static void downloadAreas(LoadRun &run, const std::vector<CUZK_RUIAN_Manager::Area> &areas)
{
    SFtpClient client({.stop = &run.progress.abortRequest()});
    QString error;
    if (g_RuianManager.ConnectAndGetIndexTime(client, &error) != 0) {
        const QString text =
            "NELZE SE PŘIPOJIT NA SFTP SERVER RUIAN !\r\nNelze kontrolovat aktuálnost RUIAN dat.\r\n\r\n" + error
            + "\r\n\r\n";
        run.log(text);
        run.fail(text);
        return;
    }
    run.begin(1, "Stahování RUIAN z internetu", int(areas.size()));
    run.log("\r\nStahuji RUIAN data z internetu ...\r\n\r\n");
    for (const auto &area : areas) {
        if (g_RuianManager.IsKuOutdated(area->KOD) != 0) {
            run.log(areaLine(area->KOD));
            if (g_RuianManager.DownloadKuFiles(client, area->KOD, &error) != 0)
                run.fail("Selhalo stažení RUIAN dat:" + areaLine(area->KOD) + error + "\r\n\r\n");
        }
        run.progress.advance(1);
    }
}

void loadRegisterAreas(LoadRun &run)
{
    for (const auto &sheet : run.sheets.items) {
        g_RuianManager.AddKU(sheet->KU_Kod);
        for (const quint32 KU : sheet->territories)
            if (KU)
                g_RuianManager.AddKU(KU);
    }
    const auto areas = g_RuianManager.registered();
    if (std::ranges::all_of(areas, [](const auto &area) { return area->loaded; })) {
        for (const auto &area : areas) // they stay when whoever loaded them lets go
            g_RuianManager.LoadKuFiles(area->KOD, ForValuation);
        return;
    }
    const bool hasServer = g_RuianManager.hasServer();
    if (hasServer)
        downloadAreas(run, areas);

    run.begin(1, "Načítání RUIAN z disku", int(areas.size()));
    run.log("\r\nNačítám RUIAN data z disku ...\r\n\r\n");
    forEachInParallel(areas, [&](const CUZK_RUIAN_Manager::Area &area) {
        const RuianResult result = LoadRuianKuGuarded(g_RuianManager, area->KOD, ForValuation);
        // Nobody expects data that no server provides.
        if (result != RuianLoaded && (hasServer || result != RuianMissing))
            run.fail(QString("KU %1 - nelze načíst - chyba (%2)\r\n").arg(area->KOD).arg(int(result)));
        run.progress.advance(1);
    });
    if (!hasServer)
        run.log("Datový server není nastaven.\r\n");
}

void findPlaces(LoadRun &run)
{
    run.log("\r\nPočítám souřadnice parcel ...\r\n");
    for (const auto &sheet : run.sheets.items) {
        sheet->allBox = GetLVBox(*sheet, false);
        sheet->subjectBox = GetLVBox(*sheet, true);
        sheet->relationsBox = GetJPVBox(*sheet);
        geo::extend(sheet->relationsBox, sheet->allBox);
        CheckRUIANMatch(*sheet);
    }
}
