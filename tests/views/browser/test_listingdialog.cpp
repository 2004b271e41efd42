// From a portal's page to a comparable.
#include "foundation/picture.h"
#include "site.h"
#include "support/analyses_fixture.h"
#include "support/controls.h"
#include "support/test_files.h"
#include "valuation/head.h"
#include "views/analysis/listingdialog.h"

#include <QLabel>

using testing::ElementsAre;

namespace {

class ListingDialog : public AnalysesFixture {
protected:
    ListingDialog() { dialog.show(); }

    void goTo(const QByteArray &path, const QString &html)
    {
        site.offer(path, "<title>" + path + "</title>" + html.toUtf8());
        browser.Navigate(site.url(path));
        ASSERT_TRUE(comesToShow(browser, path));
    }
    // Results of scripts come in order.
    void read()
    {
        control(dialog, "Načíst nemovitost z webu")->click();
        run(browser, "''");
    }
    QString text(const ControlName &name) { return control<QWidget>(dialog, name)->property("text").toString(); }

    Site site;
    WebDlg dialog;
    CWebBrowser &browser = *control<CWebBrowser>(dialog, "Webová stránka");
};

} // namespace

TEST_F(ListingDialog, AnAdvertIsReadCorrectedAndAddedOnce)
{
    site.offer("/1.jpg", bytesOf(photoFile(place.filePath("1.jpg"), {800, 600})));
    site.offer("/3.jpg", bytesOf(photoFile(place.filePath("3.jpg"))));
    goTo("/second/detail/7",
         QString(R"(<script>layer = {"event": "viewDetail", "listing_price": "4590000", "listing_area": "50",
        "listing_variant": "Prodej", "listing_category": "Byty/2+kk", "listing_localityCity": "Brno"}</script>
        <h1 class=b-detail__title><span></span></h1>
        <script>document.querySelector('span').textContent = 'Byt "U lípy" <A>'</script>
        <div class="b-gallery carousel"><a href="%1/1.jpg"></a><a href="%1/2.jpg"></a><a href="%1/3.jpg"></a></div>)")
             .arg(site.url("")));
    EXPECT_EQ(text("Adresa stránky"), site.url("/second/detail/7"));
    EXPECT_FALSE(isEnabled(dialog, "Přidat do analýzy"));

    read();
    EXPECT_THAT((QStringList{text("Název"), text("Cena"), text("+1")}),
                ElementsAre("Byt \"U lípy\" <A>", "4 590 000", "+1"));
    EXPECT_FALSE(control<QWidget>(dialog, "Nelze načíst přesnou polohu")->isVisible());
    type(dialog, "Cena", "4500000");
    control(dialog, "Přidat do analýzy")->click();

    const AnalyzaList &offers = g_Analyzy.PI;
    ASSERT_EQ(offers.items.size(), 1u);
    EXPECT_EQ(offers.items[0].db.cena_m2, 90'000);
    const auto photoSize = [&](int index) {
        return loadPicture(offers.GetPhotoPath(offers.items[0].id(), index)).size();
    };
    EXPECT_THAT((std::array{photoSize(0), photoSize(1), photoSize(2)}),
                ElementsAre(QSize(360, 270), QSize(80, 60), QSize(0, 0)));
    EXPECT_THAT((QStringList{text("Název"), text("+0")}), ElementsAre("", "+0"));

    user.heard.clear();
    read();
    control(dialog, "Přidat do analýzy")->click();
    EXPECT_THAT(user.heard, ElementsAre("Nelze vložit nemovitost\r\n\r\nInzerce se stejným url už je vložena."));
    EXPECT_NE(text("Název"), "");
    EXPECT_EQ(dialog.insertedCount(), 1);
}

TEST_F(ListingDialog, TheCategoryIsChosenFromTheList)
{
    goTo("/second/detail/8", R"(<script>layer = {"event": "viewDetail", "listing_price": "450000",
        "listing_area": "12", "listing_variant": "Prodej", "listing_category": "Ostatní"}</script>
        <h1 class=b-detail__title><span>Stání</span></h1>)");
    read();
    EXPECT_EQ(text("Kategorie"), "");
    inNextMenu("parkovací stání");
    press(dialog, "Vybrat kategorii plochy");
    EXPECT_THAT((QStringList{text("Kategorie"), text("Výměra")}), ElementsAre("parkovací stání", "1"));
    control(dialog, "Přidat do analýzy")->click();
    ASSERT_EQ(g_Analyzy.PI.items.size(), 1u);
    const PorovnavaciDB &db = g_Analyzy.PI.items[0].db;
    EXPECT_EQ(std::pair(db.kategorie_druh, db.cena_m2), std::pair(quint32(category::ParkingPlace), 450'000.0));
}

TEST_F(ListingDialog, TheAddressDecidesHowAPageIsRead)
{
    site.offer("/first/api/cs/v2/estates/42",
               R"({"recommendations_data": {"hash_id": 42}, "name": {"value": "Chata"}})");
    user.heard.clear();
    goTo("/first/detail/prodej/dum/42", "");
    read();
    EXPECT_EQ(text("Název"), "Chata");
    EXPECT_TRUE(control<QWidget>(dialog, "Nelze načíst přesnou polohu")->isVisible());

    goTo("/first/detail/prodej/", "");
    read();
    EXPECT_EQ(text("Název"), "Chata");

    for (const QByteArray path : {"/first/detail/43", "/first/hledani"}) {
        goTo(path, "");
        read();
        EXPECT_EQ(text("Název"), "");
    }
    ASSERT_EQ(user.heard.size(), 2);
    EXPECT_EQ(user.heard[0], "Nepodařilo se načíst nemovitost přes Sreality API.");
    EXPECT_TRUE(user.heard[1].startsWith("Nepodporovaná webová stránka."));
}
