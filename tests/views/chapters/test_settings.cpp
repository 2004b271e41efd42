#include "datacard/card.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardstore.h"
#include "foundation/files.h"
#include "foundation/net/services.h"
#include "support/controls.h"
#include "support/http_server.h"
#include "support/test_frame.h"
#include "support/valuation_fixture.h"
#include "toolkit/grid/grid.h"
#include "valuation/conclusion.h"
#include "valuation/methodology.h"
#include "valuation/prices.h"
#include "valuation/protocols.h"
#include "valuation/useridentity.h"
#include "views/chapters/conclusionview.h"
#include "views/chapters/install.h"
#include "views/chapters/methodologyview.h"
#include "views/chapters/monitoringview.h"
#include "views/chapters/photos/protocollist.h"
#include "views/chapters/photos/protocolview.h"
#include "views/chapters/settings/expertsettingsdialog.h"
#include "views/chapters/settings/identitydialog.h"
#include "views/chapters/settings/processorsdialog.h"

using testing::ElementsAre;
using testing::IsEmpty;
using user::Answer;

namespace {

class SettingsViews : public ValuationFixture, public TestFrame {
protected:
    SettingsViews()
    {
        folders().user = place.path();
        g_ZPCfg.path = place.filePath("Config_ZP.xml");
        g_UserIdentity.path = place.filePath("Config_Zpracovatel.xml");
        installChapters(shell);
        shell.SetMode(FrameMode::Valuation);
        frame.show();
    }
    ~SettingsViews() override
    {
        documents.closeAll();
        g_DKarty.DeleteAll();
        g_ZPCfg = {};
        g_UserIdentity = {};
    }

    // As its file has it.
    template <class Part> static Part stored(const QString &path)
    {
        Part part;
        loadOwnFile(part, path);
        return part;
    }
    template <class Part> static Part storedPart(const QString &name)
    {
        return stored<Part>(g_Posudek.folders.root + '/' + name);
    }
};

} // namespace

TEST_F(SettingsViews, MethodsHoldForBothStatesAndResultsForEach)
{
    PosudekMetodika &methodology = *g_Posudek.metodika;
    methodology.budouci.Cena_typ = 7;
    QWidget &view = *documents.open(View_Metodika::kind);
    EXPECT_FALSE(isShown(view, "Výsledek - závěr, budoucí stav"));
    press(view, "Budoucí stav");
    EXPECT_TRUE(isShown(view, "Výsledek - závěr, budoucí stav"));

    choose(view, "Porovnávací parcely", "ANO");
    choose(view, "Závěr: hodnota staveb", "Výnosovou");
    choose(view, "Výsledek - závěr", "Věcná");
    EXPECT_FALSE(isEnabled(view, "Závěr: hodnota staveb"));
    EXPECT_TRUE(isEnabled(view, "Závěr: hodnota staveb, budoucí stav"));
    documents.close(&view);

    const auto saved = storedPart<PosudekMetodika>("Metodika.xml");
    EXPECT_EQ(saved.budouci.Porovnavaci_poz, 1u);
    EXPECT_EQ(saved.soucasna.Cena_trzni_stavby, 1u);
    EXPECT_EQ(saved.budouci.Cena_trzni_stavby, 0u);
    EXPECT_EQ(saved.soucasna.Cena_typ, 2u);
    EXPECT_EQ(saved.budouci.Cena_typ, 7u);
}

TEST_F(SettingsViews, TheCardsHearOfTheMethodologyBeforeTheirWindowsDo)
{
    QWidget &view = *documents.open(View_Metodika::kind);
    using namespace Notice;
    QList<AnyNotice> heard;
    const std::vector<AnyNotice> changes = {
        SolarSwitchChanged, MonitoringSwitchChanged, MethodsChanged,  PropertyListChanged, SubjectChanged,
        MapChanged,         LegalRelationsChanged,   CardsChanged,    ValuesChanged,       CardMethodsChanged,
        CardDateChanged,    CardCoefficientsChanged, AnalysesChanged, AnalysesRecalculate, CardsRecalculate};
    for (const AnyNotice &notice : changes)
        notices::receive({notice}, &view, [&heard, notice] { heard += notice; });
    const auto told = [&heard] {
        QCoreApplication::processEvents();
        return std::exchange(heard, {});
    };
    told();

    choose(view, "Nákladová metoda", "NE");
    EXPECT_THAT(told(), ElementsAre(MethodsChanged, CardMethodsChanged, CardsChanged, ValuesChanged));
    type(view, "Kurs Kč/EUR", "2");
    EXPECT_THAT(told(), ElementsAre(CardDateChanged, CardsChanged, ValuesChanged));
    type(view, "K1", "poloha");
    EXPECT_THAT(told(), IsEmpty());
    user.willAnswer({Answer::No, Answer::Yes});
    press(view, "Přepsat názvy K1-3 na všech datových kartách");
    EXPECT_THAT(told(), IsEmpty());
    press(view, "Přepsat názvy K1-3 na všech datových kartách");
    EXPECT_THAT(told(), ElementsAre(CardCoefficientsChanged, CardsChanged));
    press(view, "Povolit v ocenění FVE (solární panely)");
    EXPECT_THAT(told(), ElementsAre(SolarSwitchChanged));
    EXPECT_TRUE(FileExists(g_Posudek.folders.solar));
}

TEST_F(SettingsViews, OnlyASettledKindOfPriceReachesTheCards)
{
    QWidget &view = *documents.open(View_Metodika::kind);
    auto *kinds = control<QComboBox>(view, "Výsledek - závěr");
    kinds->setFocus();
    for (int key = 0; key < 3; ++key)
        QTest::keyClick(kinds, Qt::Key_Down);
    EXPECT_EQ(g_Posudek.metodika->soucasna.Cena_typ, 0u);
    QTest::keyClick(kinds, Qt::Key_Tab);
    EXPECT_EQ(g_Posudek.metodika->soucasna.Cena_typ, 3u);
}

TEST_F(SettingsViews, UnitPricesDontChangeTheirQuantitySilently)
{
    g_DKarty.Create<DKartaStavba>({600016, 1})->Nakladova.cena_m3 = 6500;
    g_DKarty.Create<DKartaStavba>({600016, 1, true})->Nakladova.cena_m3_cast1 = 4000;
    g_DKarty.Create<DKartaStavba>({600016, 2});
    QWidget &view = *documents.open(View_Metodika::kind);
    user.willAnswer({Answer::No, Answer::Yes});
    choose(view, "Nákladová staveb", "výpočet přes plochu");
    EXPECT_TRUE(user.heard.value(0).contains("počet karet: 2"));
    EXPECT_EQ(g_Posudek.metodika->soucasna.Nakladova_jednotka, 0u);
    EXPECT_EQ(control<QComboBox>(view, "Nákladová staveb")->currentIndex(), 0);
    EXPECT_EQ(pricedBuildings(g_DKarty).size(), 2u);

    choose(view, "Nákladová staveb", "výpočet přes plochu");
    EXPECT_EQ(g_Posudek.metodika->soucasna.Nakladova_jednotka, 1u);
    EXPECT_THAT(pricedBuildings(g_DKarty), IsEmpty());
    choose(view, "Nákladová staveb", "výpočet přes prostor");
    EXPECT_EQ(user.heard.size(), 2);
}

TEST_F(SettingsViews, ADevelopersProjectHasNothingOfDataCards)
{
    g_Posudek.metodika->DeveloperskyProjekt = g_Posudek.metodika->CenaSB = true;
    QWidget &view = *documents.open(View_Metodika::kind);
    for (const char *name : {"Výsledek - závěr", "Výsledek - závěr, budoucí stav", "Budoucí stav", "Nákladová metoda",
                             "K1", "Kurs Kč/EUR"})
        EXPECT_FALSE(isShown(view, name)) << name;
    EXPECT_TRUE(isShown(view, "Zaokrouhlovat ceny") && isShown(view, "Nenačítat povodňová rizika"));
}

TEST_F(SettingsViews, TheConclusionFollowsTheCardsOfBothStates)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    g_DKarty.DeleteAll();
    QWidget &view = *documents.open(View_Zaver::kind);
    const auto rows = [&view] {
        notices::send(Notice::ValuesChanged);
        QStringList texts;
        for (const Grid *grid : {control<Grid>(view, "Současná cena"), control<Grid>(view, "Budoucí cena")})
            for (int row = 1; grid->isVisibleTo(&view) && row < grid->rowCount(); ++row)
                texts += grid->row(row)[0].text() + ": " + grid->row(row)[1].text().remove(" Kč");
        return texts;
    };
    EXPECT_THAT(rows(), ElementsAre("Tržní hodnota: 0"));

    auto *card = g_DKarty.Create<DKartaStavba>({sheet.KU_Kod, sheet.Parcely.at(0).IdKN});
    card->DK_Typ = CardType::BuildingOnParcel;
    DKarta_Ceny &prices = card->CenyRekap;
    prices.Podil_Zadan = true;
    prices.Podil_Hodnota = 0.5;
    prices.Cena = prices.PorovnavaciHodnota = 1'234'568;
    prices.Cena_Budouci = 9'000'000;
    prices.VecnaHodnota = 800'000;
    const char *withoutOthers = "bez nemovitostí, jejichž hodnota nebyla stanovena (počet: 2): ";
    EXPECT_THAT(rows(), ElementsAre("Tržní hodnota: 617 000", withoutOthers, "Věcná hodnota staveb: 400 000",
                                    "Porovnávací hodnota: 617 284"));

    PosudekMetodika &methodology = *g_Posudek.metodika;
    methodology.CenaSB = true;
    methodology.zaokrouhlovani = 100;
    methodology.budouci.Cena_typ = 1;
    methodology.soucasna.Nakladova = methodology.soucasna.Porovnavaci = 0;
    EXPECT_THAT(rows(), ElementsAre("Tržní hodnota: 617 300", withoutOthers, "Obvyklá cena: 4 500 000", withoutOthers));

    prices.SB_stav = DKarta_Ceny::BothStates;
    prices.Dokonceno = 40;
    prices.soucasna.Cena_typ = MetodikaCena::CostValue;
    EXPECT_EQ(rows().at(2), "(rozestavěné stavby se počítají jako dokončené): ");

    g_DKarty.Create<DKartaParcela>({sheet.KU_Kod, sheet.Parcely.at(1).IdKN});
    EXPECT_THAT(rows(),
                testing::Contains("Hodnotu neurčuje žádná povolená metoda (počet: 1), viz Ocenění - Metodika: "));
}

TEST_F(SettingsViews, APurchasePriceHasHellersOnlyWhereItNeedsThem)
{
    for (const auto &[price, shown] : {std::pair(7'850'000.0, "7 850 000"), {7'850'000.5, "7 850 000.50"}}) {
        g_Posudek.zaver->kupni_cena = price;
        QWidget &view = *documents.open(View_Zaver::kind);
        EXPECT_EQ(control<QLineEdit>(view, "Kupní cena")->text(), shown);
        documents.close(&view);
    }
}

TEST_F(SettingsViews, AHiddenPurchasePriceIsKept)
{
    QWidget &view = *documents.open(View_Zaver::kind);
    press(view, "Vyhodnotit (je známa kupní cena)");
    type(view, "Kupní cena", "12 345 678,-");
    choose(view, "Druh dokladu", "Kupní smlouva podepsaná");
    press(view, "Vyhodnotit (je známa kupní cena)");
    EXPECT_FALSE(isShown(view, "Kupní cena") || isShown(view, "Připravené texty: Vyhodnocení"));
    documents.close(&view);
    const auto saved = storedPart<Zaver>("Zaver.xml");
    EXPECT_EQ(saved.kupni_cena, 12'345'678);
    EXPECT_EQ(*saved.kupni_doklad_txt, "Kupní smlouva podepsaná");
}

TEST_F(SettingsViews, MonitoringKeepsTheKindsTextAndCodeTogether)
{
    g_Posudek.ceny->PredmetText = "Stodola";
    QWidget &view = *documents.open(View_Monitor::kind);
    EXPECT_EQ(control<QComboBox>(view, "Typ nemovitosti")->currentText(), "Stodola");
    choose(view, "Typ nemovitosti", "Nebytová jednotka  - skladová");
    type(view, "Obvyklá cena", "5 400 000 000,-");
    documents.close(&view);
    const auto saved = storedPart<PosudekCeny>("Ceny.xml");
    EXPECT_EQ(saved.PredmetKod, 34u);
    EXPECT_EQ(saved.ObvyklaCena, 5'400'000'000u);
}

TEST_F(SettingsViews, AProtocolIsCreatedFilledAndDeletedWithItsWindow)
{
    const QString folder = g_Posudek.folders.protokoly;
    for (const char *number : {"/2", "/10"})
        QDir().mkpath(folder + number);
    QWidget *list = documents.open(View_ProtokolList::kind);
    EXPECT_FALSE(isEnabled(*list, "Otevřít protokol"));
    user.willAnswer({Answer::Yes});
    press(*list, "Nový protokol");
    press(*list, "Otevřít protokol");
    QCoreApplication::processEvents();
    EXPECT_FALSE(documents.find(View_ProtokolList::kind));
    QWidget *protocol = documents.find(View_Protokol_Tabs::kind, "11");
    ASSERT_TRUE(protocol);

    type(*protocol, "Za přítomnosti", "stavbyvedoucí");
    list = documents.open(View_ProtokolList::kind);
    const auto saved = stored<Protokol>(folder + "/11/Protokol.xml");
    EXPECT_EQ(*saved.ProhlidkaPritomnost, "stavbyvedoucí");
    EXPECT_EQ(*saved.TypText, "Zpráva o stavu výstavby");

    QTest::keyClick(control<Grid>(*list, "Protokoly"), Qt::Key_End, Qt::ControlModifier);
    user.willAnswer({Answer::Yes});
    press(*list, "Vymazat protokol");
    EXPECT_THAT(documents.views(View_Protokol_Tabs::kind), IsEmpty());
    EXPECT_TRUE(g_Posudek.Save());
    EXPECT_THAT(folderNames(folder), testing::UnorderedElementsAre("2", "10"));
    EXPECT_EQ(g_Posudek.protokoly->nextNumber(), 11u);
}

TEST_F(SettingsViews, OnlyAFirmNamesItsExpert)
{
    const auto asksForExpert = [](const QString &capacity) {
        SetupZPDlg dialog;
        EXPECT_FALSE(isShown(dialog, "Příjmení") || isShown(dialog, "Znalci, konzultanti a další spolupracující osoby")
                     || isShown(dialog, "Upravit šablonu Úkol znaleckého posudku"));
        press(dialog, "Povolit Znalecké posudky");
        choose(dialog, "Znaleckou činnost vykonávám jako", capacity);
        return isShown(dialog, "Příjmení");
    };
    EXPECT_TRUE(asksForExpert("znalec"));
    EXPECT_FALSE(asksForExpert("znalecká kancelář"));

    IdentityDialog identity;
    press(identity, "fyzická osoba");
    type(identity, "Kontaktní osoba: Příjmení", "Nováková");
    press(identity, "Uložit");
    EXPECT_EQ(*stored<UserIdentity>(g_UserIdentity.path).kontakt.prijmeni, "Nováková");
    EXPECT_FALSE(asksForExpert("Znalec"));
}

TEST_F(SettingsViews, TheCapacityThatIsShownIsTheOneThatIsSaved)
{
    g_ZPCfg.enable = g_ZPCfg.changed = true;
    g_ZPCfg.opravneni = 1; // an office, from the time when the user was a firm
    ASSERT_TRUE(saveIfChanged(g_ZPCfg, g_ZPCfg.path));
    g_UserIdentity.pravni_osoba = true;
    SetupZPDlg dialog;
    press(dialog, "Uložit");
    EXPECT_EQ(stored<ZP_Cfg>(g_ZPCfg.path).opravneni, 0u);
}

TEST_F(SettingsViews, WhatTheRegisterFillsInIsSaved)
{
    const HttpServer server([](const HttpServer::Request &) {
        return HttpServer::Reply{
            .body = R"({"ico": "00001350", "obchodniJmeno": "Firma", "sidlo": {"nazevObce": "Lhota"}})"};
    });
    const auto before = std::exchange(services().companyRegister, server.url(""));
    g_ZPCfg.Znalec.ICO = 1350;
    SetupZPDlg dialog;
    press(dialog, "Doplnit údaje z ARES podle IČO nebo jména");
    press(dialog, "Uložit");
    services().companyRegister = before;
    EXPECT_EQ(*stored<ZP_Cfg>(g_ZPCfg.path).Znalec.nazevObce, "Lhota");
}

TEST_F(SettingsViews, ChangedSettingsAreLeftOnlyOnPurpose)
{
    QDir().mkpath(place.filePath("user"));
    g_ZPCfg.path = place.filePath("user/Config_ZP.xml");
    SetupZPDlg dialog;
    dialog.show();
    press(dialog, "Povolit Znalecké posudky");
    QDir().rmdir(place.filePath("user"));
    press(dialog, "Uložit");
    user.willAnswer({Answer::No, Answer::Yes});
    press(dialog, "Zpět");
    EXPECT_TRUE(dialog.isVisible());
    press(dialog, "Zpět");
    EXPECT_FALSE(dialog.isVisible() || g_ZPCfg.enable);
    EXPECT_EQ(user.heard.size(), 3);

    SetupZPDlg locked;
    EXPECT_TRUE(user.heard.last().startsWith("Nelze editovat soubor"));
    EXPECT_FALSE(isShown(locked, "Uložit") || isEnabled(locked, "Povolit Znalecké posudky"));
}

TEST_F(SettingsViews, ProcessorsAreKeptHoweverTheirDialogIsLeft)
{
    g_ZPCfg.Osoby = {{.Osoba = "Ing. Malá", .Znalec = 1, .Podpis = "mala.png"}};
    ZPZpracovateleDlg dialog;
    dialog.show();
    inNextMenu("Ing. Malá, znalec");
    press(dialog, "Přidat osobu");
    inNextMenu("Prázdný řádek");
    press(dialog, "Přidat osobu");
    QTest::keyClicks(dialog.focusWidget(), "Novak");
    dialog.close();

    const auto saved = storedPart<ZP_Zpracovatele>("ZP_Zpracovatele.xml");
    ASSERT_EQ(saved.Osoby.size(), 2u);
    EXPECT_EQ(*saved.Osoby[0].Podpis, "mala.png");
    EXPECT_EQ(*saved.Osoby[1].Osoba, "Novak");
}
