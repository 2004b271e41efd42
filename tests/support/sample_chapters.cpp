#include "support/sample_chapters.h"

#include "analysis/analyses.h"
#include "cadastre/territory/ruianmanager.h"
#include "chapters/access.h"
#include "chapters/floods.h"
#include "chapters/risklists.h"
#include "chapters/riskservice.h"
#include "chapters/sourcelists.h"
#include "chapters/zoningpictures.h"
#include "datacard/store/cardstore.h"
#include "foundation/files.h"
#include "foundation/geo/projections.h"
#include "valuation/comparables.h"
#include "valuation/conclusion.h"
#include "valuation/head.h"
#include "valuation/locality.h"
#include "valuation/methodology.h"
#include "valuation/noise.h"
#include "valuation/open/farmland.h"
#include "valuation/risks.h"
#include "valuation/sources.h"
#include "valuation/zoningplan.h"

#include <QPainter>
#include <QPdfWriter>

namespace {

// ---- chapters

void listSources(const char *publicOnes, const std::vector<PodkladyDalsi1> &others)
{
    Podklady &sources = *g_Posudek.podklady;
    UpdatePodkladyLV(g_Posudek);
    sources.prevzato_dne = {10, 9, 2026};
    sources.verejne_enable = sources.pravni_enable = true;
    sources.verejne = QString("Katastr nemovitostí a katastrální mapa\r\n") + publicOnes;
    sources.pravni = "Zákon č. 151/1997 Sb., o oceňování majetku\r\nZákon č. 89/2012 Sb., občanský zákoník";
    sources.Dalsi = others;
    sources.changed = true;
}

void inspect(const char *participant)
{
    g_Posudek.mistopis->prohlidka_datum = {15, 9, 2026};
    g_Posudek.mistopis->prohlidka_ucast = participant;
    g_Posudek.mistopis->changed = true;
}

void listHouseSources()
{
    Podklady &sources = *g_Posudek.podklady;
    listSources("Územní plán městyse Větrný Jeníkov",
                {{{.podklady = true}, "Kolaudační rozhodnutí", "Stavební úřad Jihlava", "14. 6. 1987"},
                 {{.podklady = true}, "Studie půdní vestavby", "Ing. arch. Bořivoj Krokev", "březen 2026"}});

    const QString study = g_Posudek.folders.work + "/studie.pdf";
    {
        QPdfWriter pdf(study);
        QPainter(&pdf).drawRect(1000, 1000, 6000, 4000);
    }
    AttachDalsiPodkladFile(g_Posudek, sources.Dalsi.back(), study);
}

void locate(quint32 use, quint32 place, quint32 surroundings)
{
    Mistopis &locality = *g_Posudek.mistopis;
    locality.Vyuziti_txt = codeText(Mistopis::VyuzitiTable, int(locality.Vyuziti = use));
    locality.PolohaVObci_txt = codeText(Mistopis::PolohaVObciTable, int(locality.PolohaVObci = place));
    locality.OkoliNemovitosti_txt =
        codeText(Mistopis::OkoliNemovitostiTable, int(locality.OkoliNemovitosti = surroundings));
}

void describeLocality()
{
    Mistopis &locality = *g_Posudek.mistopis;
    locality.popis =
        "Samostatně stojící rodinný dům s garáží, zahradou a vlastní příjezdovou cestou tvoří jeden celek. "
        "Vlastníci jej užívají k trvalému bydlení.";
    locality.char_obce =
        "Větrný Jeníkov je městys 13 km severozápadně od Jihlavy. Má základní a mateřskou školu, poštu, "
        "lékaře a obchod.\r\nDům stojí v klidné ulici na jižním okraji zástavby.";
    locate(1, 33, 1);
    locality.DopravniDostupnost = 0b111000;
    inspect("Ing. Vavřinec Jeřábek, vlastník");

    *g_Posudek.hluk = {.Enable = 1,
                       .Ldvn = 50,
                       .Ldvn_txt = "50-55",
                       .Prohlidka = "Silnice II. třídy byla při prohlídce slyšet jen ze zahrady.",
                       .changed = true};
}

void describeZoning()
{
    *g_Posudek.uzemniPlan = {.enable = true,
                             .schvalen = "12. 4. 2018",
                             .zdroj = "https://example.org/vetrny-jenikov/uzemni-plan",
                             .druh_uzemi = "plochy smíšené obytné",
                             .regulativ = "Nejvýše dvě nadzemní podlaží a podkroví, zastavěnost pozemku do 35 %.",
                             .dalsi_info = "V sousedství se nepřipravuje žádná změna.",
                             .changed = true};
    QImage plan(1200, 700, QImage::Format_RGB32);
    plan.fill(QColor(235, 240, 200));
    QPainter(&plan).fillRect(300, 150, 600, 400, QColor(240, 150, 130));
    plan.save(zoningPicturePath(g_Posudek, 0));
}

void describeAccess()
{
    constexpr quint32 street = 9007;
    const quint32 KU = g_Posudek.sheets->GetMainKU();
    Pristup &route = addRoute(*g_Posudek.pristupy, *g_Posudek.sheets, KU, "Příjezd od návsi");
    findAccess(*g_Posudek.sheets, KU).addTo(route);
    const auto area = g_RuianManager.FindKU(KU);
    addParcel(route, *std::ranges::find(area->parcely, street, &CUZK_RUIAN_Parcela::CIS), KU);
    for (PristupParcela &parcel : route.Parcely)
        parcel.vlastnik = parcel.vecne_bremeno.isEmpty() ? "Zemědělská Vysočina, s.r.o." : "Sousedík Bohuslav";
    rateRoute(route);
    route.zavady_txt = codeText(Pristup::zavadyTable, int(route.zavady_kod = Pristup::hasDefects));
    route.zavada = "ztížené podmínky v zimním období";
    route.komentar = "Posledních 60 m obec v zimě neudržuje.";
    route.r_text = "Ulice leží na pozemku soukromé společnosti a přístup po ní není smluvně zajištěn.";
    route.is_podminka = 1;
    route.p_text = "Vlastníci doloží, že je ulice veřejně přístupnou účelovou komunikací.";
}

Riziko comment(const char *text)
{
    return {.is_riziko = Riziko::Commented, .r_text = text, .applies = true};
}

// The rights in the parts C and D of the sheets, by their proceedings.
void commentRights(const QMap<QString, const char *> &comments)
{
    for (Rizika_LVC &right : g_Posudek.rizika->rizika_LVC)
        if (comments.contains(right.rizeni))
            static_cast<Riziko &>(right) = comment(comments[right.rizeni]);
}

void judgeRisks()
{
    Rizika &risks = *g_Posudek.rizika;
    commentRights({{"V-3120/2011-707", "Kabel vede podél ulice a užívání pozemků neomezuje."},
                   {"V-6640/2014-707", "Kanalizace slouží i oceňovanému domu."},
                   {"Z-902/2013-707", "Výměry byly zpřesněny, ocenění počítá s novými."}});
    static_cast<Riziko &>(risks.rizika_LVC.at(0)) = {.is_riziko = Riziko::Risk,
                                                     .r_text = "Zástavní právo zajišťuje úvěr, který bude splacen.",
                                                     .is_podminka = 1,
                                                     .p_text = "Zástavní právo a zákaz zcizení budou vymazány.",
                                                     .applies = true};
    static_cast<Riziko &>(risks.rizika_LVB1.at(0)) = comment("Břemeno zajišťuje přístup na zahradu.");
    risks.rating_text = codeText(Rizika::ratingTable, int(risks.rating = 1));
}

// Nothing lies in a flood zone: the answer of the risk service, as loading keeps it.
void excludeFloods()
{
    for (const auto &sheet : g_Posudek.sheets->items) {
        QByteArray parcels;
        for (const quint64 id : CollectDibavodIds(*sheet))
            parcels += "<parcelRisk><parcelId>" + QByteArray::number(id)
                       + "</parcelId><parcelRiskFlood>0</parcelRiskFlood></parcelRisk>";
        const QString path = floodAnswerPath(g_Posudek.folders.dibavod, *sheet);
        writeFileSafely(path, "<s:Envelope xmlns:s='http://www.w3.org/2003/05/soap-envelope'><s:Body><GetRisksResponse>"
                              "<GetRisksResult><parcelRisks>"
                                  + parcels
                                  + "</parcelRisks></GetRisksResult></GetRisksResponse></s:Body></s:Envelope>");
        Dibavod_Parcely answer;
        answer.LoadResponseFile(path);
        ApplyDibavod(answer, *sheet);
    }
    Rizika &risks = *g_Posudek.rizika;
    risks.pojisteni_zaplava_text = codeText(Rizika::pojisteni_zaplavaTable, int(risks.pojisteni_zaplava = 1));
    risks.changed = true;
}

// ---- the conclusion

void conclude(const char *reasons, const char *strengths, const char *weaknesses, quint32 saleability)
{
    *g_Posudek.zaver = {.komentar = reasons,
                        .silne_stranky = strengths,
                        .slabe_stranky = weaknesses,
                        .prodejnost_kod = saleability,
                        .prodejnost_txt = codeText(Zaver::prodejnostTable, int(saleability)),
                        .changed = true};
}

// ---- comparables

// Each lies a little further from the valued properties than the one before.
AnalyzaItem &offer(AnalyzaList &list, quint32 category, const char *name, double area, double price,
                   const KN_CenovyUdaj &sale = {})
{
    const Adresa &address = g_Posudek.head->adresa;
    const double away = 600.0 * double(list.items.size() + 1);
    geo::Point degrees;
    geo::g_MercatorToWgs84.forward({address.POS_X + (list.kind.land ? -away : away), address.POS_Y + away / 2},
                                   degrees);
    PorovnavaciDB data{.obec_kod = address.ObecKod,
                       .datum = {2, 9, 2026},
                       .POS_lat = degrees.y,
                       .POS_lon = degrees.x,
                       .zdroj = list.kind.sales ? "cenový údaj katastru" : "reality.example.org",
                       .nazev = name,
                       .vymera = area,
                       .cena = price};
    setCategory(data, GetKategorie(category).value());
    AnalyzaItem &item = list.add(data, sale);
    if (!list.kind.sales) {
        item.db.url = QString("https://reality.example.org/inzerat/%1").arg(qint64(price + area));
        item.upr.K1 = 0.92;
        item.upr.K1_popis = "nabídková cena";
    }
    item.db.changed = item.upr.changed = true;
    return item;
}

KN_CenovyUdaj saleOf(const CUZK_RUIAN_Parcela &parcel, const char *proceeding)
{
    KN_CenovyUdaj sale{.Rizeni_id = parcel.Id, .Rizeni_V = proceeding};
    KN_CenovyUdaj_Nemovitost &land = sale.Nemovitosti.emplace_back();
    land.DEF_X = parcel.Pos.x;
    land.DEF_Y = parcel.Pos.y;
    land.Poly = {parcel.Poly};
    return sale;
}

KN_CenovyUdaj saleOfHouse()
{
    const auto area = g_RuianManager.FindKU(g_Posudek.sheets->GetMainKU());
    const quint64 underLastHouse = area->stavby.back().IdParc;
    return saleOf(*std::ranges::find(area->parcely, underLastHouse, &CUZK_RUIAN_Parcela::Id), "V-3053/2026-707");
}

KN_CenovyUdaj saleOfLand(quint32 number, const char *proceeding)
{
    const auto area = g_RuianManager.FindKU(g_Posudek.sheets->GetMainKU());
    return saleOf(*std::ranges::find(area->parcely, number, &CUZK_RUIAN_Parcela::CIS), proceeding);
}

void evaluate()
{
    g_Analyzy.EvaluatePorovnavaci(g_Posudek, g_DKarty);
    g_Analyzy.EvaluateVynosova(g_Posudek, g_DKarty);
}

} // namespace

void sample::describeHouseChapters()
{
    UpdateRizika(*g_Posudek.rizika, *g_Posudek.sheets, StaleRisks::Keep);
    listHouseSources();
    describeLocality();
    describeZoning();
    describeAccess();
    judgeRisks();
    excludeFloods();
    // The figures are those of compareHouse and of the house's card.
    conclude("Cena domu 41 500 Kč/m² je vyšší než průměr analýzy trhu, 34 094 Kč/m², protože každá platí pro jinou "
             "plochu. Inzeráty uvádějí celou podlahovou plochu, výpočet však započítává sklepy, schodiště a balkon jen "
             "zčásti: z 216,59 m² je to 172,16 m².\r\nPodle analýzy by dům s běžnou zahradou stál 216,59 m² × "
             "34 094 Kč/m², zhruba 7 380 000 Kč. Výsledek v současném stavu je o 630 000 Kč vyšší. Z toho 342 000 Kč "
             "připadá na 300 m² zahrady, které lze podle územního plánu zastavět, a zbytek na zateplené průčelí "
             "a fotovoltaiku, které porovnávané domy nemají.\r\nBudoucí stav předpokládá půdní vestavbu podle "
             "předložené studie.",
             "Dům má od roku 2020 nová okna a zateplené průčelí. Část zahrady lze zastavět.",
             "Sklep je vlhký a poslední úsek příjezdu vede po soukromém pozemku.", 1);
}

void sample::describeFlatsChapters()
{
    listSources(
        "Územní plán Ostravy",
        {{{.podklady = true}, "Prohlášení vlastníka", "Smyšlené bytové družstvo", "14. 1. 2016"},
         {{.podklady = true}, "Přehled nájemních smluv", "Smyšlené bytové družstvo", "1. 9. 2026"},
         {{.podklady = true}, "Kupní smlouvy na byty v sousedních domech", "Smyšlené bytové družstvo", "2025 a 2026"}});
    Mistopis &locality = *g_Posudek.mistopis;
    locality.popis =
        "Třicet šest bytů, dvě provozovny a dvě garáže tvoří celý bytový dům. Většina z nich je pronajata.";
    locality.char_obce = "Poruba je obytná část Ostravy se školami, nemocnicí a obchody.\r\nDům stojí na sídlišti tři "
                         "minuty chůze od zastávky tramvaje.";
    locate(2, 32, 1);
    locality.DopravniDostupnost = 0b110010;
    inspect("předseda družstva");

    UpdateRizika(*g_Posudek.rizika, *g_Posudek.sheets, StaleRisks::Keep);
    commentRights({{"V-3310/2020-807", "Zástavní právo zajišťuje úvěr, pro který se ocenění zpracovává."}});
    excludeFloods();
    conclude("Rozhoduje výnosová hodnota, protože dům je z větší části pronajatý a kupující by platil za jeho výnos. "
             "Volné byty jsou oceněny nájemným 215 Kč/m², za jaké byly v domě uzavřeny poslední smlouvy.\r\n"
             "Porovnávací hodnota vychází z cen, za které družstvo v letech 2025 a 2026 prodalo byty v sousedních "
             "domech. Od výnosové se liší o méně než 5 %.",
             "Dům je po celkové rekonstrukci a téměř plně obsazený.",
             "Celý dům koupí jen investor. Průkaz energetické náročnosti se teprve zpracovává.", 2);
}

void sample::describeFarmChapters()
{
    listSources("Veřejný registr půdy LPIS",
                {{{.podklady = true}, "Lesní hospodářské osnovy", "Městský úřad Jihlava", "2021"}});
    Mistopis &locality = *g_Posudek.mistopis;
    locality.popis = "Oceňuje se polovina polí, luk, lesů a šesti stodol, které mají dva spoluvlastníci.";
    locality.char_obce = "Brtnice je město 12 km jihovýchodně od Jihlavy.\r\nPozemky leží v okolí města a jsou "
                         "přístupné z veřejných polních cest.";
    locate(3, 35, 4);
    inspect("Matouš Polívka, spoluvlastník");
    UpdateRizika(*g_Posudek.rizika, *g_Posudek.sheets, StaleRisks::Keep);
    commentRights({{"V-9120/2021-707", "Pacht lze vypovědět a pachtovné je obvyklé, cenu polí proto neovlivňuje."},
                   {"V-2210/2009-707", "Plynovod vede pod ornou půdou a běžnému hospodaření nebrání."},
                   {"Z-4501/2015-707", "Výměry byly zpřesněny, ocenění počítá s novými."}});
    excludeFloods();
    conclude("Ceny orné půdy vycházejí ze sjednaných cen v analýze trhu, v průměru 33,60 Kč/m². Podle bonity půdy jsou "
             "až o 3,80 Kč/m² vyšší. Ostatní pozemky a stodoly jsou oceněny podle prodejů v okrese, které zpracovatel "
             "sleduje.\r\nPro vypořádání se podíl oceňuje poměrnou částí ceny celku. Výjimkou je jedna stodola, u níž "
             "je srážka odůvodněna.",
             "Většina polí leží v ucelených půdních blocích.", "Stodoly jsou staré a jejich krovy potřebují opravu.",
             2);
}

void sample::compareHouse()
{
    constexpr quint32 garden = 5;
    g_Analyzy.Load(g_Posudek, g_DKarty);
    AnalyzaItem &first = offer(g_Analyzy.PI, category::Residential, "Rodinný dům 5+1 s garáží", 162, 6'490'000);
    first.db.lokalita = "Větrný Jeníkov, u rybníka";
    first.db.dispozice = "5+1";
    first.db.zast_plocha = 118;
    first.db.pozemek = 912;
    first.db.penb = "D - méně úsporná";
    first.db.popis = "Zděný dům z roku 1991 po výměně oken a střechy. Vytápění plynem, vlastní studna.";
    first.upr.K5 = 0.95;
    first.upr.K5_popis = "po částečné rekonstrukci, v lepším stavu";
    first.upr.zduvodneni = "Dům je nabízen čtvrtý měsíc a jednou již zlevnil.";
    QImage photo(800, 600, QImage::Format_RGB32);
    photo.fill(QColor(170, 195, 215));
    photo.save(g_Analyzy.PI.GetPhotoPath(first.id(), 0));

    offer(g_Analyzy.PI, category::Residential, "Rodinný dům 4+1, Zbinohy", 128, 4'750'000);
    offer(g_Analyzy.PI, category::Residential, "Dvougenerační dům, Šimanov", 204, 7'200'000);
    offer(g_Analyzy.PP, category::Residential, "Rodinný dům č. p. 87", 141, 4'900'000, saleOfHouse());
    offer(g_Analyzy.PI_P, garden, "Zahrada u zástavby", 640, 420'000);
    offer(g_Analyzy.PI_P, garden, "Oplocená zahrada s ovocnými stromy", 1105, 690'000);
    offer(g_Analyzy.VI, category::Residential, "Pronájem domu 4+1", 130, 19'500);
    offer(g_Analyzy.VI, category::Residential, "Pronájem domu 5+kk se zahradou", 155, 24'000);
    evaluate();
    g_Posudek.marketEvaluation->List.at(0).vyhodnoceni = "Upravené ceny se od průměru liší nejvýše o 5 %.";
}

void sample::compareFarmland()
{
    constexpr quint32 arableLand = 2;
    g_Analyzy.Load(g_Posudek, g_DKarty);
    // A usual price follows from agreed prices alone.
    offer(g_Analyzy.PP_P, arableLand, "Orná půda, Brtnice", 24'310, 782'000, saleOfLand(7002, "V-1207/2026-707"));
    offer(g_Analyzy.PP_P, arableLand, "Pole v půdním bloku, Střížov", 51'870, 1'812'400,
          saleOfLand(7005, "V-2845/2026-707"));
    evaluate();

    ZemedelskePozemkyCeny &prices = *g_Posudek.zemedelskeCeny;
    BuildZPozemkySummary(prices, *g_Posudek.sheets);
    for (ZPCena &row : prices.Ceny)
        row.koeficient = 15 - 5.0 * row.ZPF;
    prices.changed = g_Posudek.metodika->ZemedelskePozemky = true;
}
