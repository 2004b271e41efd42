// The browser itself, and the owners that it reads for an access route.
#include "chapters/access.h"
#include "foundation/geo/projections.h"
#include "platform/platform.h"
#include "platform/sandbox.h"
#include "site.h"
#include "support/controls.h"
#include "support/test_files.h"
#include "support/valuation_fixture.h"
#include "valuation/access.h"
#include "views/cadastre/viewerdialog.h"
#include "views/chapters/places/accessview.h"

#include <QTest>

using testing::ElementsAre;

// For the address sanitizer: the engine deletes some objects by a wrong size, and leaves much to the end of the process.
extern "C" const char *__asan_default_options()
{
    return "new_delete_type_mismatch=0:detect_leaks=0";
}

namespace {

// The first browser decides where all of them keep their data.
class Engine : public testing::Environment {
    void SetUp() override
    {
        static const QTemporaryDir home;
        qputenv("XDG_DATA_HOME", home.path().toLocal8Bit());
        qputenv("XDG_CACHE_HOME", home.path().toLocal8Bit());
        qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--no-proxy-server");
        if (platform::browserSandbox() == platform::Sandbox::Forbidden) // as in many containers; the pages are our own
            qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
        platform::setProgramFolder(QDir(PROGRAM_FOLDER).absolutePath());
        const CWebBrowser first;
    }
};
const auto *const engine = testing::AddGlobalTestEnvironment(new Engine);

} // namespace

TEST(WebBrowser, KeepsPagesInItsOneViewAndAwayFromTheComputer)
{
    const QTemporaryDir folder;
    const QString secret =
        QUrl::fromLocalFile(fileWith(folder.filePath("secret.html"), "<title>secret</title>")).toString();
    Site site;
    site.offer("/one",
               "<script>alert('!'); document.title = confirm('?') ? 'agreed' : 'one'</script><p>\"a\\n\" &lt;</p>");
    site.offer("/two", "<title>two</title>");
    CWebBrowser browser;
    browser.show();
    EXPECT_EQ(browser.GetSource(), "");

    browser.Navigate(site.url("/one").remove("http://"));
    ASSERT_TRUE(comesToShow(browser, "one"));
    EXPECT_EQ(browser.GetSource(), site.url("/one"));
    EXPECT_EQ(run(browser, "document.body.innerHTML"), "<p>\"a\\n\" &lt;</p>");
    EXPECT_EQ(run(browser, "no.such.thing"), "");

    run(browser, QString("window.open('%1'); window.open('/two'); ''").arg(secret));
    ASSERT_TRUE(comesToShow(browser, "two"));
    EXPECT_EQ(std::ranges::count_if(QApplication::topLevelWidgets(), &QWidget::isVisible), 1);

    bool hasEnded = false;
    QObject::connect(&browser, &CWebBrowser::navigated, [&] { hasEnded = true; });
    browser.Navigate(secret);
    ASSERT_TRUE(waitFor([&] { return hasEnded; }));
    EXPECT_EQ(run(browser, "document.title"), "two");

    browser.trigger(WebView::Back);
    EXPECT_TRUE(comesToShow(browser, "one"));
}

TEST(WebBrowser, LeavesAPageThatWantsToKeepTheUser)
{
    Site site;
    site.offer("/keep", "<title>keep</title><body onclick='document.title = `clicked`' style='height: 100vh' "
                        "onbeforeunload='return `stay`'>");
    site.offer("/next", "<title>next</title>");
    CWebBrowser browser;
    browser.show();
    browser.Navigate(site.url("/keep"));
    ASSERT_TRUE(comesToShow(browser, "keep"));
    // Only a page that was used may ask, and one that isn't painted yet takes no click.
    ASSERT_TRUE(waitFor([&] {
        QTest::mouseClick(browser.windowHandle(), Qt::LeftButton);
        return run(browser, "document.title") == "clicked";
    }));
    browser.Navigate(site.url("/next"));
    EXPECT_TRUE(comesToShow(browser, "next"));
}

TEST(WebBrowser, RemembersWhatSitesStoreUntilItIsCleared)
{
    Site site;
    site.offer("/", "<script>document.title = `[${document.cookie}|${localStorage.user ?? ''}]`</script>");
    {
        CWebBrowser browser;
        browser.Navigate(site.url("/"));
        ASSERT_TRUE(comesToShow(browser, "[|]"));
        run(browser, "document.cookie = 'login=1; max-age=999'; localStorage.user = 'Jan'");
        browser.trigger(WebView::Reload);
        ASSERT_TRUE(comesToShow(browser, "[login=1|Jan]"));
        browser.readPage([](const QString &) { ADD_FAILURE() << "a browser that is gone has answered"; });
    }
    CWebBrowser browser;
    browser.Navigate(site.url("/"));
    ASSERT_TRUE(comesToShow(browser, "[login=1|Jan]"));
    browser.clearData();
    EXPECT_TRUE(comesToShow(browser, "[|]"));
}

TEST(CadastreViewer, TakesNoOwnersFromHalfOfAPage)
{
    Site site;
    const QByteArray page = "<h2>Vlastníci, jiní oprávnění</h2><table summary='Vlastníci, jiní oprávnění'>"
                            + QByteArray("<tr><td>Jan Novák<td>1/400").repeated(400) + "</table>";
    site.offer("/owners", page);
    site.cut("/owners");
    Web2Dlg dialog(site.url("/owners"));
    dialog.show();
    CWebBrowser &browser = *control<CWebBrowser>(dialog, "Webová stránka");
    const auto showsOwners = [&] { return run(browser, "document.querySelector('td').innerText") == "Jan Novák"; };
    // A slow engine that is asked all the time doesn't come to show the page.
    ASSERT_TRUE(waitFor([&] { return !site.requestsFor("/owners").empty() && !browser.isPossible(WebView::Stop); }));
    ASSERT_TRUE(waitFor(showsOwners));
    run(browser, "''"); // results of scripts come in order
    run(browser, "''");
    EXPECT_EQ(dialog.owners(), "");

    site.offer("/owners", page);
    browser.trigger(WebView::Reload);
    ASSERT_TRUE(waitFor([&] { return !dialog.isVisible(); }));
    EXPECT_TRUE(dialog.owners().startsWith("400 vlastníků"));
}

using AccessOwners = ValuationFixture;

TEST_F(AccessOwners, AreAskedForOneByOneUntilTheUserGivesUp)
{
    Site site;
    const QByteArray owners = "<h2>Vlastníci, jiní oprávnění</h2><table summary='Vlastníci, jiní oprávnění'>"
                              "<tr><th>Vlastnické právo<tr><td>Obec Lhota, č. p. 1<td></table>";
    site.offer("/viewer/MapaIdentifikace.aspx", "<title>check</title><a href='/viewer/owners'>dál</a>");
    site.offer("/viewer/owners", owners);

    Pristup &route = addRoute(*g_Posudek.pristupy, *g_Posudek.sheets, 0);
    geo::Point place;
    geo::g_MercatorToKrovak.inverse({-743081.2, -1043257.8}, place);
    for (const auto &[owner, position] :
         {std::pair("Jan Novák", place), {"", {}}, {"", place}, {"", place}, {"", place}}) {
        PristupParcela &parcel = route.Parcely.emplace_back();
        parcel.Id = route.Parcely.size();
        parcel.vlastnik = owner;
        parcel.Pos = position;
    }
    Pristup_View view(route.id);
    g_Posudek.pristupy->changed = false;

    // The user passes the first check, and closes the second dialog.
    int checks = 0;
    QTimer person;
    QObject::connect(&person, &QTimer::timeout, [&] {
        auto *dialog = qobject_cast<Web2Dlg *>(QApplication::activeModalWidget());
        if (!dialog || dialog->property("seen").toBool())
            return;
        dialog->setProperty("seen", true);
        CWebBrowser &browser = *control<CWebBrowser>(*dialog, "Webová stránka");
        EXPECT_TRUE(comesToShow(browser, "check"));
        if (++checks == 1)
            browser.ExecuteScript("document.links[0].click()", [](const QString &) {});
        else
            control(*dialog, "Zavřít")->click();
    });
    person.start(10);
    control(view, "Načíst vlastníky z nahlížení KN")->click();

    EXPECT_EQ(checks, 2);
    EXPECT_EQ(site.requestsFor("/viewer/MapaIdentifikace.aspx").at(0).path,
              "/viewer/MapaIdentifikace.aspx?l=KN&x=-743081&y=-1043258");
    QStringList names;
    for (const PristupParcela &parcel : route.Parcely)
        names += parcel.vlastnik;
    EXPECT_THAT(names, ElementsAre("Jan Novák", "", "Obec Lhota, č. p. 1", "", ""));
    EXPECT_EQ(route.Parcely[2].is_riziko, PristupParcela::NoRisk);
    EXPECT_TRUE(g_Posudek.pristupy->changed);
}
