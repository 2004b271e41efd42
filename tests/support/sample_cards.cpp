#include "support/sample_cards.h"

#include "foundation/formula/formula.h"
#include "foundation/rounding.h"
#include "valuation/comparables.h"
#include "valuation/open/openvaluation.h"

namespace {

using enum StoreyKind;
using Expense = DKarta_VynosVydaje;

constexpr quint32 cellar = storeyCode(Underground, 1), upperFloor = storeyCode(AboveGround, 2),
                  attic = storeyCode(Attic, 1);
enum RoomType : quint32 { MainRoom = 1, SlopedRoom = 2, Stairs = 20 };

template <class Stored> void choose(quint32 &code, Stored &text, CodeTable table, quint32 chosen)
{
    code = chosen;
    text = codeText(table, int(chosen));
}

template <class Row> Row &addRow(std::vector<Row> &rows, quint32 storey, quint32 kategorie, double area)
{
    Row &row = rows.emplace_back();
    row.setCategory(*GetKategorie(kategorie));
    row.umisteni_ID = storey;
    row.vymera = area;
    return row;
}

DKarta_Vymera_Item &addArea(DKarta_Vymery &areas, quint32 storey, const char *name, const QString &formula,
                            quint32 kategorie)
{
    DKarta_Vymera_Item &row = addRow(areas.Vymery, storey, kategorie, formulaResultOf(formula).value);
    row.nazev = name;
    row.vymera_txt = QString(formula).replace('.', ',');
    return row;
}

DKarta_Vymera_Item &addRoom(DKarta_Vymery &areas, quint32 storey, const char *name, const QString &formula,
                            quint32 type = MainRoom)
{
    DKarta_Vymera_Item &row = addArea(areas, storey, name, formula, category::Residential);
    row.setCountableType(*std::ranges::find(countableTypesOfBuildings(), type, &CountableType::code));
    return row;
}

void addStorey(DKarta_Prostor &space, quint32 part, quint32 storey, const QString &formula, double height,
               double coefficient = 0)
{
    space.Podlazi.push_back({.cast = part,
                             .podlazi_kod_od = storey,
                             .vyska = height,
                             .zastavena_plocha_txt = QString(formula).replace('.', ','),
                             .zastavena_plocha = formulaResultOf(formula).value,
                             .koef = coefficient});
    space.Podlazi.back().countStoreys();
}

void describeElements(DKarta_Provedeni &construction, CodeTable descriptions)
{
    for (DKarta_Provedeni_Konstrukce &element : construction.Konstrukce)
        element.Popis = codeText(descriptions, int(element.ID));
}

void priceLand(DKartaParcela &land, double cost, double market)
{
    land.NakladovaP.cena_m2 = cost;
    land.PorovnavaciP.Ceny_Lock = DKarta_PorovnavaciP::EnteredPrices;
    land.PorovnavaciP.PlochaZ.cena_m2 = market;
}

// ---- the house

void describeHouseState(DKartaStavba &house)
{
    CUZK_RUIAN_Stavba &registered = house.stavbaRUIAN;
    registered.Dokonceni = {14, 10, 1987};
    registered.Konst = registered.Bytu = registered.Kanal = registered.Plyn = registered.Voda = 1;
    registered.Podlazi = 3;
    registered.Vytah = 2;
    registered.Vytapnei = 11;
    registered.ZPlocha = 139;

    DKarta_TechStav &state = house.TechStav;
    choose(state.StavKod, state.Stav, DKarta_TechStav::StavTable, 3);
    choose(state.NedostatkyKod, state.Nedostatky, DKarta_TechStav::NedostatkyTable, 2);
    state.nedostatky_popis = "vlhkost zdiva v severním rohu sklepa, vlasové trhliny v omítce garáže";
    state.Dokonceni = registered.Dokonceni;
    state.opotrebeni = 28;
    state.Rekonstrukce = DKarta_TechStav::Partial;
    state.Rek_rok = 2020;
    state.Rek_flag = 1 << DKarta_TechStav::FacadeBit | 1 << DKarta_TechStav::WindowsAndDoorsBit;

    static constexpr IdText elements[] = {
        {1, "z prostého betonu, s izolací proti zemní vlhkosti"},
        {2, "Cihly, tvárnice, cihlové bloky"},
        {3, "nespalné do nosníků"},
        {4, "sedlová s krovem dřevěným"},
        {5, "betonová tašková"},
        {6, "žlaby a svody z pozinkovaného plechu"},
        {7, "kontaktní zateplení 140 mm se silikonovou omítkou"},
        {8, "plastové vchodové, vnitřní dřevěné do obložek, sekční vrata"},
        {9, "plastová s izolačním trojsklem"},
        {10, "betonové s dřevěným obkladem"},
        {21, "vápenné štukové omítky"},
        {22, "keramické v koupelně, na WC a za kuchyňskou linkou"},
        {23, "dubové vlysy, keramická dlažba"},
        {24, "Centrální domovní - zemní plyn"},
        {25, "230 V a 400 V s jističi, bleskosvod"},
        {26, "studená i teplá voda v plastu"},
        {27, "plastové potrubí"},
        {29, "zásobník u plynového kotle"},
        {30, "varná deska indukční, trouba, myčka nádobí, digestoř"},
        {31, "vana, sprchový kout, umyvadlo, WC"},
    };
    describeElements(house.Provedeni, elements);
    for (DKarta_Provedeni_Konstrukce &element : house.Provedeni.Konstrukce)
        element.PopisKod = element.DataType == element.Walls     ? registered.Konst
                           : element.DataType == element.Heating ? registered.Vytapnei
                                                                 : 0;
}

void describeEnergy(DKarta_PENB &e)
{
    choose(e.VyhlaskaKod, e.Vyhlaska, e.VyhlaskaTable, 4);
    choose(e.NeobnovitelnaKod, e.Neobnovitelna, e.TridaTable, 3);
    e.DatumPorizeniEPC = {18, 11, 2021};
    e.ZpracovatelEPC = "Ing. Radovan Teplý, oprávnění č. 9912";
    e.CelkovaDodanaEnergie = 118;
    e.NeobnovitelnaPrimarniEnergie = 131.5;
    e.ReferencniPrimarniEnergie = 142;
    e.EnergetickyVztaznaPlocha = 231.8;
    choose(e.TypSvitidel, e.TypSvitidel_txt, e.TypSvitidelTable, 4);
    choose(e.DZObvodovychSten, e.DZObvodovychSten_txt, e.ZatepleniTable, 3);
    choose(e.DZStrechy, e.DZStrechy_txt, e.ZatepleniTable, 1);
    choose(e.VymenaVyplniOtvoru, e.VymenaVyplniOtvoru_txt, e.VymenaVyplniOtvoruTable, 3);
    choose(e.ZdrojTeplaTUV, e.ZdrojTeplaTUV_txt, e.ZdrojTeplaTUVTable, 1);
    choose(e.ZpusobVetraniNemovitosti, e.ZpusobVetraniNemovitosti_txt, e.ZpusobVetraniNemovitostiTable, 3);
    e.VenkovniStiniciTechnika = e.Fotovoltaika = true;
    e.VykonFotovoltaiky = 4.5;
    choose(e.VyuzitiProdukceFotovoltaiky, e.VyuzitiProdukceFotovoltaiky_txt, e.VyuzitiProdukceFotovoltaikyTable, 2);
}

void costHouse(DKartaStavba &house)
{
    enum : quint32 { Dwelling = 1, Garage };
    DKarta_Prostor &space = house.Prostor;
    space.PP_pocet = 1;
    space.NP_pocet = space.rozdeleni_podlazi = 2;
    space.vypocet = true;
    addStorey(space, Dwelling, storeyCode(Foundations), "11.4*9.8", 0.3);
    addStorey(space, Dwelling, cellar, "5.6*9.8", 2.4);
    addStorey(space, Dwelling, groundFloor, "11.4*9.8+2.4*1.5", 2.95);
    addStorey(space, Dwelling, upperFloor, "11.4*9.8", 2.9);
    addStorey(space, Dwelling, storeyCode(Roof, 1), "11.4*9.8", 3.6, 0.5);
    addStorey(space, Garage, groundFloor, "3.8*6.25", 2.7);
    space.Recalculate();

    house.Nakladova.casti_cena = true;
    house.Nakladova.cena_m3_cast0 = 8400;
    house.Nakladova.cena_m3_cast1 = 5200;
    house.NakladovaP.cena_m2 = 1450;
}

void compareHouse(DKarta_Vymery &areas)
{
    areas.zdroj = "vlastní zaměření při prohlídce a projekt z roku 1985";
    addRoom(areas, cellar, "sklep", "4.9*5.2", CountableType::StorageOutside);
    addRoom(areas, cellar, "kotelna", "4.9*3.6", CountableType::StorageOutside);
    addRoom(areas, groundFloor, "obývací pokoj", "6.1*5.2");
    addRoom(areas, groundFloor, "kuchyně s jídel. koutem", "4.3*5.2");
    addRoom(areas, groundFloor, "koupelna s WC", "2.6*3.1");
    addRoom(areas, groundFloor, "chodba", "5.4*2.2+1.9*1.3");
    addRoom(areas, groundFloor, "schodiště samostatné", "2.2*3.4", Stairs);
    addArea(areas, groundFloor, "garáž", "3.4*5.8", category::ParkingArea);
    addRoom(areas, upperFloor, "ložnice", "4.6*5.2");
    addRoom(areas, upperFloor, "dětský pokoj", "5.8*5.2");
    addRoom(areas, upperFloor, "koupelna", "9.4");
    addRoom(areas, upperFloor, "balkon", "4.5*1.4", CountableType::Balcony);
    areas.Ceny_Lock = false;
    areas.Ceny = {{category::Residential, 0, 41'500}, {category::ParkingArea, 0, 14'000}};
    areas.korekce_proc = -3;
    areas.komentar = "Srážka zohledňuje vlhkost ve sklepě a původní, nezateplenou střechu.";
}

void letHouse(DKarta_Vynosova &income)
{
    DKarta_VynosPronajate &garage = addRow(income.Pronajate, groundFloor, category::ParkingArea, 19.72);
    garage.najemce = "Bedřich Soused";
    garage.smlouva_od = {1, 4, 2023};
    garage.indexace = DKarta_VynosNajemce::ByCSU;
    garage.najem_zadane = true;
    garage.najem_mesic = 1200;
    garage.komentar = "Výpovědní doba je tři měsíce.";
    addRow(income.Nepronajate, groundFloor, category::Residential, 83.97).nazev = "přízemí";
    addRow(income.Nepronajate, upperFloor, category::Residential, 63.48).nazev = "patro";
    income.Ceny_Lock = false;
    income.Ceny = {{category::Residential, 0, 172.5}};
    income.ztraty_neobsazenost_proc = 4;
    income.ztraty_slevy_proc = 1.5;
    income.Vydaje = {{expense::maintenance.toString(), Expense::PerCentOfReproduction, 0.4},
                     {expense::administration.toString(), Expense::PerCentOfIncome, 2},
                     {expense::insurance.toString(), Expense::Amount, 0, 7400},
                     {expense::propertyTax.toString(), Expense::Amount, 0, 2860}};
    income.kapitalizace = 4.25;
    income.komentar = "Domy se v obci pronajímají zřídka, výnosová hodnota proto slouží jen ke kontrole. Nájemné je "
                      "vyšší než průměr nabídek, protože ty počítají s celou podlahovou plochou.";
}

// ---- the units

void describeBlock(DKartaJednotka &unit)
{
    CUZK_RUIAN_Stavba &registered = unit.stavbaRUIAN;
    registered.Konst = 4;
    registered.Bytu = 36;
    registered.Podlazi = unit.Jednotka_Popis.dum_np = 5;
    registered.Kanal = registered.Plyn = registered.Voda = registered.Vytah = 1;
    registered.Vytapnei = 2;
    unit.Jednotka_Popis.vytah = "Ano";

    DKarta_TechStav &state = unit.TechStav;
    choose(state.StavKod, state.Stav, DKarta_TechStav::StavTable, 3);
    choose(state.StavKod2, state.Stav2, DKarta_TechStav::StavTable, 2);
    choose(state.NedostatkyKod, state.Nedostatky, DKarta_TechStav::NedostatkyTable, 1);
    state.odhadem = true;
    state.Dokonceni_odhad = 1974;
    state.opotrebeni = 35;
    state.Rekonstrukce = DKarta_TechStav::Complete;
    state.Rek_rok = 2012;

    static constexpr IdText elements[] = {
        {2, "Stěnové panely"},
        {4, "plochá střecha"},
        {9, "plastová s izolačním dvojsklem"},
        {24, "Centrální dálkové (kotel mimo stavbu)"},
    };
    describeElements(unit.Provedeni, elements);
    DKarta_PENB &e = unit.PENB;
    choose(e.VyhlaskaKod, e.Vyhlaska, e.VyhlaskaTable, e.noCertificate);
    choose(e.DuvodNezajisteniPENB, e.DuvodNezajisteniPENB_txt, e.DuvodNezajisteniPENBTable, 5);
}

void addAccessories(DKarta_Jedn_Prislusenstvi &accessories)
{
    accessories.Stani_venkovni = {.used = true,
                                  .stani = 1,
                                  .cena = 120'000,
                                  .zajisteni = 2,
                                  .nemovitost = "2772/1 ostatní plocha",
                                  .popis = "dlážděné stání č. 4 u západního štítu",
                                  .dokument = "smlouva o užívání ze dne 2. 5. 2018"};
    accessories.Predzahradka = {
        .used = true, .vymera = 24, .cena_m2 = 2500, .zajisteni = 1, .popis = "oplocený trávník pod lodžií"};
    accessories.Predzahradka.Calculate();
}

void describeFlat(DKartaJednotka &flat, double area)
{
    constexpr quint32 flatsOnFloor = 9;
    const quint32 index = flat.jednotkaKN.CISLO_JEDNOTKY - 1, rooms = 2 + index % 3;
    const quint32 storey = storeyCode(AboveGround, 2 + index / flatsOnFloor);
    DKarta_Jednotka_Popis &description = flat.Jednotka_Popis;
    description.Popis = "Byt v zatepleném panelovém domě má zděné jádro, zasklenou lodžii a sklepní kóji.";
    description.podlaziKod = storey;
    choose(description.byt_velikostKod, description.byt_velikost, description.byt_velikostTable, rooms);
    description.okna_j = true;
    description.okna_z = rooms > 2;
    flat.TechStav.Rekonstrukce2 = DKarta_TechStav::Partial;
    flat.TechStav.Rek2_rok = 2019;
    flat.TechStav.Rek2_flag = 1 << DKarta_TechStav::SanitaryBit | 1 << DKarta_TechStav::KitchenBit;

    constexpr double besideRooms = 19.3;
    addRoom(flat.Vymery, storey, "pokoje", QString::number(area - besideRooms));
    addRoom(flat.Vymery, storey, "kuchyně", "3*3.2");
    addRoom(flat.Vymery, storey, "koupelna s WC", "3.9");
    addRoom(flat.Vymery, storey, "předsíň", "5.8");
    addRoom(flat.Vymery, storey, "lodžie zasklená", "3.5*1.2", CountableType::Balcony);
    addRoom(flat.Vymery, cellar, "sklep", "2.4", CountableType::StorageOutside);
    flat.Nakladova.vymera_zdroj = DKarta_Jedn_Nakladova::MainRooms;
    if (index == 0)
        addAccessories(flat.Prislusenstvi);

    if (index % 4 == 3) {
        addRow(flat.Vynosova.Nepronajate, storey, category::Residential, area).nazev = "volný byt";
        return;
    }
    static constexpr const char *tenants[] = {"Libuše Vymyšlená", "Ctirad Nebyl", "Hedvika a Oskar Bájní"};
    DKarta_VynosPronajate &lease = addRow(flat.Vynosova.Pronajate, storey, category::Residential, area);
    lease.najemce = tenants[index % std::size(tenants)];
    lease.smlouva_od = {1, 7, quint16(2021 + index % 5)};
    lease.do_urcita = true;
    lease.smlouva_do = {30, 6, 2028};
    lease.najem_m2_mesic = 195 + 5 * (index % 5);
}

void describeShop(DKartaJednotka &shop, double area)
{
    shop.Jednotka_Popis.Popis = "Provozovna v přízemí s výlohou a vlastním vchodem z ulice.";
    addArea(shop.Vymery, groundFloor, "prodejna", QString::number(area - 18), category::NonResidential).K1 = 1.1;
    addArea(shop.Vymery, groundFloor, "sklad", "4.5*4", category::Storage).K2 = 0.85;
    shop.Vymery.K1 = shop.Vymery.K2 = true;

    DKarta_VynosPronajate &lease = addRow(shop.Vynosova.Pronajate, groundFloor, category::NonResidential, area);
    lease.najemce = "Smyšlené pekařství s.r.o.";
    lease.smlouva_od = {1, 1, 2019};
    lease.uprava_najmu = {1, 1, 2024};
    lease.mena_kod = DKarta_VynosNajemce::EUR;
    lease.mena = "EUR";
    lease.indexace = DKarta_VynosNajemce::ByEurostat;
    lease.najem_m2_mesic = 8.5;
}

void describeGarage(DKartaJednotka &garage, double area)
{
    garage.Jednotka_Popis.Popis = "Garáž pro jedno osobní auto s výklopnými vraty.";
    addArea(garage.Vymery, groundFloor, "garáž", QString::number(area), category::ParkingPlace).ks = 1;
    addRow(garage.Vynosova.Nepronajate, groundFloor, category::ParkingPlace, area).ks = 1;
}

} // namespace

void sample::describeHouse(DKartaStavba &house)
{
    house.NazevStavby = "Rodinný dům";
    house.Popis = "Samostatně stojící, částečně podsklepený dům se dvěma nadzemními podlažími a přistavěnou garáží. "
                  "Stojí v klidné ulici na jižním okraji městyse a je napojen na všechny sítě.\r\nV roce 2020 byl "
                  "zateplen a dostal nová okna. Půda není využita.";
    house.CenyRekap.Komentar = "Hodnota zahrnuje zastavěný pozemek, přípojky a venkovní úpravy.";
    describeHouseState(house);
    describeEnergy(house.PENB);
    costHouse(house);
    compareHouse(house.Vymery);
    letHouse(house.Vynosova);
}

void sample::convertAttic(DKartaStavba &house)
{
    house.NazevStavby = "Rodinný dům s podkrovím";
    house.Popis = "Podle projektu z května 2026 vzniknou na půdě dva pokoje a střecha bude zateplena.";
    house.TechStav.opotrebeni = 20;
    choose(house.PENB.DZStrechy, house.PENB.DZStrechy_txt, DKarta_PENB::ZatepleniTable, 3);
    house.Prostor.podkrovi_pocet = 1;
    addStorey(house.Prostor, 1, attic, "11.4*9.8", 0.9, 1);
    house.Prostor.Recalculate();
    addRoom(house.Vymery, attic, "pokoj", "5.1*4.6", SlopedRoom).vymera_pod13 = 4.1;
    addRoom(house.Vymery, attic, "pracovna", "4.2*4.6", SlopedRoom).vymera_pod13 = 3.4;
    house.Vymery.korekce_proc = 0;
    house.Vymery.komentar = QString();
    addRow(house.Vynosova.Nepronajate, attic, category::Residential, 35.28).nazev = "podkroví";
}

void sample::describeGarden(DKartaParcela &garden)
{
    garden.Popis = "Oplocená, mírně svažitá zahrada s ovocnými stromy navazuje na dům z jihu. Její část u ulice lze "
                   "podle územního plánu zastavět.";
    garden.CenyRekap.Komentar = "Zadní část zahrady je svažitá a nemá vlastní vjezd, její cena je proto nižší než "
                                "průměr nabídek.";
    priceLand(garden, 420, 480);
    garden.NakladovaP.rozdelit = true;
    garden.NakladovaP.cast_vymera = 300;
    garden.NakladovaP.cast_cena_m2 = 1450;
    DKarta_PorovnavaciP_Item &plot = garden.PorovnavaciP.Plocha1;
    plot.setCategory(*GetKategorie(category::ResidentialPlot));
    plot.vymera = 300;
    plot.cena_m2 = 1620;
}

void sample::describeDrive(DKartaParcela &drive)
{
    drive.Popis = "Příjezd ke garáži ze zámkové dlažby.";
    priceLand(drive, 350, 387.5);
}

void sample::describeUnit(DKartaJednotka &unit)
{
    enum Use : quint32 { Flat = 1, Garage = 3 };
    const double area = double(unit.jednotkaKN.PODIL_CITATEL) / 10;
    describeBlock(unit);
    unit.Jednotka_Popis.podlaziKod = groundFloor;
    switch (unit.jednotkaKN.ZPVYJE_KOD) {
    case Flat: describeFlat(unit, area); break;
    case Garage: describeGarage(unit, area); break;
    default: describeShop(unit, area);
    }
    unit.Nakladova.cena_m2 = 46'000;
    unit.Vymery.zdroj = "prohlášení vlastníka ze dne 14. 1. 2016";
    unit.Vymery.Ceny_Lock = unit.Vynosova.Ceny_Lock = false;
    unit.Vymery.Ceny = {{category::Residential, 0, 48'300},
                        {category::NonResidential, 0, 36'000},
                        {category::Storage, 0, 17'500},
                        {category::ParkingPlace, 0, 420'000}};
    unit.Vynosova.Ceny = {{category::Residential, 0, 215}, {category::ParkingPlace, 0, 1900}};
    std::vector<DKarta_Vymera_Cena> formerRents;
    unit.Vynosova.SyncCeny(*g_Posudek.rentEvaluation, formerRents);
    unit.Vynosova.ztraty_neobsazenost_proc = 5;
    unit.Vynosova.Vydaje = {{expense::maintenance.toString(), Expense::PerCentOfIncome, 9},
                            {expense::propertyTax.toString(), Expense::Amount, 0, roundHalfUp(area * 14)}};
}

void sample::describeBarn(DKartaStavba &barn)
{
    const double area = roundHalfUp(barn.parcelaRUIAN.VYM * 0.8);
    barn.NazevStavby = "Stodola";
    barn.Popis = "Přízemní zděná stodola s dřevěným krovem slouží ke skladování sena a strojů.";
    choose(barn.TechStav.StavKod, barn.TechStav.Stav, DKarta_TechStav::StavTable, 4);
    barn.TechStav.odhadem = true;
    barn.TechStav.Dokonceni_odhad = 1935;
    barn.TechStav.opotrebeni = 65;
    barn.Prostor.NP_pocet = 1;
    barn.Prostor.zplocha_1NP_r = barn.Prostor.zplocha_r = area;
    barn.Prostor.obestaveny_prostor_r = area * 6.5;
    barn.Prostor.Recalculate();
    barn.Nakladova.cena_m3 = 2900;
    barn.NakladovaP.cena_m2 = 320;
    addArea(barn.Vymery, groundFloor, "mlat a přístodolky", QString::number(area - 22), category::Storage);
    barn.Vymery.Ceny_Lock = false;
    barn.Vymery.Ceny = {{category::Storage, 0, 4800}};
}

void sample::describeFarmland(DKartaParcela &land)
{
    enum LandKind : quint32 { Arable = 2, Garden = 5, Meadow = 7, Forest = 10, BuiltUp = 13 };
    const double quality = land.parcelaKN.par_cis % 5 * 0.85;
    switch (land.parcelaKN.DRUPOZ_KOD) {
    case Arable: return priceLand(land, 7.42, 34 + quality);
    case Garden: return priceLand(land, 9.5, 45);
    case Meadow: return priceLand(land, 4.18, 24 + quality);
    case Forest:
        land.Popis = "Smrkový porost s příměsí buku, starý asi šedesát let.";
        return priceLand(land, 6.3, 29 + quality);
    case BuiltUp: return priceLand(land, 320, 350);
    default: return priceLand(land, 3, 12.5);
    }
}
