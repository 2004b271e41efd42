// The pages are invented; they have the pieces that the readers look for.
#include "analysis/advertaddress.h"
#include "analysis/listings/listingpages.h"
#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/geo/projections.h"
#include "support/ruian_world.h"
#include "support/sample_territories.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

static const QString first = "https://www.sreality.cz/detail/", second = "https://reality.idnes.cz/detail/prodej/1/";

static QString dataLayer(const QString &members)
{
    return "<script>dataLayer.push({\n\t\"event\": \"viewDetail\",\n\t" + members + "\n});</script>";
}

TEST(ListingPages, OnlyPagesOfOneAdvertBelongToAPortal)
{
    const std::pair<QString, Portal> cases[] = {
        {first + "prodej/dum/1", Portal::Sreality},
        {second, Portal::Second},
        {"https://www.sreality.cz/hledani/detail/1", Portal::None},
        {"https://www.sreality.cz.example.org/detail/1", Portal::None},
        {"", Portal::None},
    };
    for (const auto &[address, portal] : cases)
        EXPECT_EQ(portalOfAdvert(address), portal) << address.toStdString();
}

TEST(SrealityPage, GivesAllThatItShows)
{
    const SampleTerritories territories;
    const auto &area = g_RuianManager.areas().list().front();
    geo::Point middle;
    geo::g_MercatorToWgs84.forward(
        geo::Point{(area.box.min.x + area.box.max.x) / 2, (area.box.min.y + area.box.max.y) / 2}, middle);
    QString page = QString(R"(<meta property="og:image" content="https://img.example/main.jpg?a=1&amp;b=2">
        <h1 class="t">Prodej domu 1&nbsp;120 m²<br>Polní, Lhota</h1>
        <p class="MuiTypography-root MuiTypography-body1 css-x1">1%12 3%150&nbsp;000 Kč</p>
        <p aria-hidden="true" class="e">C</p><p aria-hidden="true">Úsporná</p><div>podle č.&nbsp;264/2020 Sb.</div>
        <pre class="d"><p>Sklon &lt;5 %, plot &gt; 2 m</p><p>Studna<br>Kůlna</p></pre>
        <div class="MuiBox-root css-e2su9m">Užitná plocha 1 1%120 m²</div>
        <div class="MuiBox-root css-e2su9m">Plocha pozemku <!-- -->845 m²</div>
        <div class="MuiBox-root css-e2su9m">Zastavěná plocha 96,5 m<sup>2</sup></div>
        <img alt="logo" loading="lazy" src="/logo.png"><img alt="" src="//img.example/early/watermark/sreality.png">)")
                       .replace("%1", "\u200B");
    for (int i = 0; i < 7; ++i)
        page += QString(R"(<img alt="" loading="lazy" src="//i/%1/watermark/sreality.png">)").arg(i);
    page +=
        QString::asprintf(R"(<a href="https://mapy.com/fnc/v1/showmap?center=%.7f,%.7f&amp;z=1">)", middle.x, middle.y);

    const Listing listing = ParseSrealityPage(first + "prodej/dum/rodinny/lhota/42", page);
    const PorovnavaciDB &db = listing.db;
    EXPECT_EQ(db.zdroj, "www.sreality.cz");
    EXPECT_EQ(db.nazev, "Prodej domu 1\u00A0120 m²");
    EXPECT_EQ(db.lokalita, "Polní, Lhota");
    EXPECT_EQ(db.popis, "Sklon <5 %, plot > 2 m\r\nStudna\r\nKůlna");
    EXPECT_THAT((std::array{db.cena, db.vymera, db.pozemek, db.zast_plocha}), ElementsAre(12'350'000, 1120, 845, 96.5));
    EXPECT_EQ(db.penb, "C Úsporná");
    EXPECT_EQ(db.penb_vyhlaska, "č. 264/2020 Sb.");
    EXPECT_EQ(db.KatuzeKod, area.KOD);
    EXPECT_EQ(db.obec_kod, KU_Table.find(area.KOD)->obec);
    EXPECT_THAT(listing.pictures, ElementsAre("https://img.example/main.jpg?a=1&b=2", "//i/1/watermark/sreality.png",
                                              "//i/2/watermark/sreality.png", "//i/3/watermark/sreality.png",
                                              "//i/4/watermark/sreality.png"));
    EXPECT_FALSE(listing.isIncomplete);

    const Listing changed =
        ParseSrealityPage(first + "prodej/pozemek/les/1", page.replace("<pre", "<div").replace("Užitná", "Jiná"));
    EXPECT_TRUE(changed.isIncomplete);
    EXPECT_THAT((std::array{changed.db.cena, changed.db.vymera, changed.db.pozemek}), ElementsAre(12'350'000, 845, 0));
}

TEST(SrealityPage, TheAddressTellsOfferAndCategory)
{
    const std::tuple<const char *, quint32, quint32, const char *> cases[] = {
        {"pronajem/byt/2%2Bkk/praha/1", 2, 100, "2+kk"},
        {"drazby/pozemek/komercni/x/1", 1, 201, ""},
        {"podily/pozemek/rybnik/1", 1, 11, ""},
        {"prodej/komercni/sklad/1", 1, 120, ""},
        {"prodej/komercni/kancelare/1", 1, 110, ""},
        {"dum/rodinny/1", 0, 100, ""},
        {"prodej/ostatni/garaz/1", 1, 0, ""},
        {"", 0, 0, ""},
    };
    for (const auto &[path, type, category, layout] : cases) {
        const PorovnavaciDB db = ParseSrealityPage(first + path, "").db;
        EXPECT_EQ(std::tuple(db.typ, db.kategorie_druh, *db.dispozice), std::tuple(type, category, QString(layout)))
            << path;
    }
}

TEST(Portal2Page, GivesAllThatItShows)
{
    const QString shown = "<meta property=\"og:image\" content=\"https://i/preview.jpg\"><span>menu</span>"
                          "<h1 class=\"b-detail__title\">\n<span>Prodej bytu 2+kk</span></h1>"
                          "<p class=\"b-detail__info\">\n\t<i></i>Krátká, Brno\n</p>"
                          "<div class=\"b-desc pt-10 mt-10\">\n\t<h2>Byt</h2>\n\t<p>Světlý<br>\n\ttichý</p>\n\n</div>"
                          "<dt>Zastavěná plocha</dt>\n<dd>\n1 250 m<sup>2</sup></dd>"
                          "<dt>PENB</dt><dd>B (vyhl. č. 78/2013 Sb.)</dd>";
    const QString gallery =
        R"(<div class="b-gallery carousel"><a href="https://i/plan.png"></a><a href="https://i/1.jpg"
        class="x"></a><a href="https://i/2.jpg?s=1"></a></div><a href="https://i/other.jpg">)";
    const QString layer = dataLayer(R"("listing_price": "4590000", "listing_area": 54.5, "listing_lat": "49.2",
        "listing_lon": "16.6", "listing_localityCity": "BRNO", "listing_localityCityArea": "židenice",
        "listing_variant": "Prodej", "listing_category": "Byty\/2+kk")");

    const Listing listing = ParsePortal2Page(second, layer + shown + gallery);
    const PorovnavaciDB &db = listing.db;
    EXPECT_THAT((QStringList{db.zdroj, db.url, db.nazev, db.lokalita, db.popis, db.dispozice, db.kategorie_txt, db.penb,
                             db.penb_vyhlaska}),
                ElementsAre("reality.idnes.cz", second, "Prodej bytu 2+kk", "Krátká, Brno", "Byt\r\nSvětlý\r\ntichý",
                            "2+kk", "bytové", "B Velmi úsporná", "č. 78/2013 Sb."));
    EXPECT_THAT((std::array{db.cena, db.vymera, db.zast_plocha, db.POS_lat, db.POS_lon}),
                ElementsAre(4'590'000, 54.5, 1250, 49.2, 16.6));
    EXPECT_EQ(OBEC_Table.name(db.obec_kod), "Brno");
    EXPECT_EQ(CASTOBCE_Table.name(db.CastObce), "Židenice");
    EXPECT_THAT(listing.pictures, ElementsAre("https://i/1.jpg", "https://i/2.jpg?s=1"));

    const Listing bare = ParsePortal2Page(second, shown);
    EXPECT_EQ(bare.db.nazev, "Prodej bytu 2+kk");
    EXPECT_EQ(bare.db.typ, ListingType::Unknown);
    EXPECT_EQ(bare.db.obec_kod, 0u);
    EXPECT_THAT(bare.pictures, ElementsAre("https://i/preview.jpg"));

    const PorovnavaciDB district = ParsePortal2Page(second, dataLayer(R"("listing_localityCity": "Praha 6")")).db;
    EXPECT_EQ(MOMC_Table.name(district.Momc), "Praha 6");
    EXPECT_EQ(OBEC_Table.name(district.obec_kod), "Praha");
}

TEST(Portal2Page, ThePositionDecidesBetweenMunicipalitiesOfOneName)
{
    const SampleTerritories territories;
    const auto municipalityAt = [](const QString &city, const geo::Point &place) {
        geo::Point degrees;
        geo::g_MercatorToWgs84.forward(place, degrees);
        const QString members = R"("listing_localityCity": "%1", "listing_lat": %2, "listing_lon": %3)";
        const QString layer = dataLayer(members.arg(city).arg(degrees.y, 0, 'f', 7).arg(degrees.x, 0, 'f', 7));
        return ParsePortal2Page(second, layer).db.obec_kod;
    };
    std::map<quint32, geo::Point> places; // of the municipalities, a territory each
    std::vector<CUZK_RUIAN_KU> outlines;
    for (const KuRow &territory : KU_Table.rows())
        if (OBEC_Table.name(territory.obec) == "Nová Ves" && !places.contains(territory.obec)) {
            const double x = 1'500'000 + 30'000.0 * double(places.size()), y = 6'400'000;
            places[territory.obec] = {x - 100, y - 100}; // portals are not exact
            outlines.emplace_back().KOD = territory.kod;
            outlines.back().Poly = {{{{x, y}, {x + 900, y}, {x + 900, y + 900}, {x, y}}, {}}};
        }
    RuianWorld().writeIndex(g_RuianManager.cacheFolder(), outlines);
    g_RuianManager.start();
    ASSERT_TRUE(g_RuianManager.waitForAreas(std::atomic<int>(0)));
    ASSERT_GT(places.size(), 5u);
    for (const auto &[municipality, place] : places)
        EXPECT_EQ(municipalityAt("Nová Ves", place), municipality);
    EXPECT_EQ(OBEC_Table.name(municipalityAt("Brno", {1, 1})), "Brno");
    EXPECT_EQ(ParsePortal2Page(second, dataLayer(R"("listing_localityCity": "Nová Ves")")).db.obec_kod, 0u);
}

TEST(Portal2Page, FiguresWithoutEndCountAsMissing)
{
    const QString members = R"("listing_price": "%1", "listing_area": 1e308, "listing_landArea": 700)";
    const PorovnavaciDB db = ParsePortal2Page(second, dataLayer(members.arg(QString(400, '9')))).db;
    EXPECT_THAT((std::array{db.cena, db.vymera, db.pozemek}), ElementsAre(0, 0, 700));
}

TEST(Portal2Page, TheDataLayerTellsOfferAndCategory)
{
    const std::tuple<const char *, const char *, quint32, quint32, double> cases[] = {
        {"Pronájem", "Pozemek/Zahrada", 2, 5, 700},
        {"Dražba", "Pozemek/Zemědělská půda", 1, 2, 700},
        {"Výměna", "Pozemek", 0, 0, 700},
        {"Prodej", "Dům/Samostatný", 1, 100, 0},
        {"Prodej", "Komerční nemovitost/Výrobní prostory", 1, 130, 0},
        {"Prodej", "Komerční nemovitost/Kanceláře", 1, 110, 0},
    };
    for (const auto &[offer, kind, type, category, area] : cases) {
        const QString members = R"("listing_landArea": "700", "listing_variant": "%1", "listing_category": "%2")";
        const PorovnavaciDB db = ParsePortal2Page(second, dataLayer(members.arg(offer, kind))).db;
        EXPECT_EQ(std::tuple(db.typ, db.kategorie_druh, db.vymera, db.pozemek),
                  std::tuple(type, category, area, 700 - area))
            << kind;
    }
}
