// The tabs that describe a building or a unit: construction, technical state, energy and accessories.
#include "datacard/facts/descriptions.h"
#include "valuation/head.h"
#include "views/datacard/editor_fixture.h"

#include <QTabBar>

using user::Answer;

namespace {

using DescriptionTabs = EditorFixture;

enum Menu { Replace = 1, Append }; // icons in columns without a heading
// Three captions stand among the elements.
enum Row { Walls = 2, Windows = 9, FirstOwn = 25, RowCount = 28 };

} // namespace

TEST(Descriptions, HeatingIsNamedWithItsSource)
{
    const std::pair<int, const char *> cases[] = {
        {1, "dálkový (zdroj mimo budovu)"},
        {9, "ústřední - biomasa"},
        {14, "lokální - solární energie"},
        {21, "ústřední - plyn - Plynový kondenzační kotel (novější)"},
        {63, "lokální - elektřina - Elektrické podlahové vytápění"},
        {112, "ústřední - dřevo - Kotel na kusové dřevo (nedávno instalovaný)"},
        {124, "lokální - tepelné čerpadlo - Elektrické tepelné čerpadlo vzduch / vzduch"},
        {99, "bez vytápění"},
    };
    for (const auto &[code, text] : cases) {
        DKarta_Provedeni_Konstrukce heating{.DataType = DKarta_Provedeni_Konstrukce::Heating};
        setDescription(heating, code);
        EXPECT_EQ(*heating.Popis, text);
        EXPECT_EQ(heating.PopisKod, quint32(code));
    }
}

TEST_F(DescriptionTabs, ElementsAreDescribedFromTheirMenus)
{
    Grid &table = grid(openTab(house, TabId::Construction), "Provedení konstrukcí");
    ASSERT_EQ(table.rowCount(), RowCount);
    const auto pick = [&table](Row row, Menu column, const QString &text) {
        inNextMenu(text);
        clickCell(table, row, column);
        return cellText(table, row, "Provedení");
    };
    EXPECT_EQ(pick(Windows, Append, "dřevěná zdvojená"), "dřevěná zdvojená");
    EXPECT_EQ(pick(Windows, Replace, "plastová s trojsklem"), "plastová s trojsklem");
    EXPECT_EQ(pick(Windows, Append, "EURO"), "plastová s trojsklem, dřevěná EURO");
    EXPECT_EQ(pick(Walls, Replace, "Cihly"), "Cihly, tvárnice, cihlové bloky");
    EXPECT_TRUE(houseCard().changed);
    EXPECT_FALSE(openCell(table, Walls, "Provedení"));
    EXPECT_FALSE(openCell(table, Windows, "Konstrukce"));
    typeInCell(table, FirstOwn, "Konstrukce", "bazén");
    EXPECT_EQ(*houseCard().Provedeni.Konstrukce.at(22).Nazev, "bazén");
}

TEST_F(DescriptionTabs, ElementsAreDescribedByLettersOneAfterTheOther)
{
    openTab(house);
    QTabBar &tabs = *windowOf(house)->tabBar();
    QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(2).center());
    settle();
    QWidget *focused = frame.focusWidget();
    Grid &table = grid(*windowOf(house)->currentTab(), "Provedení konstrukcí");
    ASSERT_EQ(focused, &table);
    for (const char *text : {"kamenné", "Monolit"}) {
        inNextMenu(text);
        QTest::keyClick(&table, Qt::Key_Space);
        settle();
    }
    EXPECT_EQ(cellText(table, 1, "Provedení"), "kamenné");
    EXPECT_EQ(cellText(table, Walls, "Provedení"), "Monolit");
}

TEST_F(DescriptionTabs, CompletionInTheTableReachesThePresentPrice)
{
    houseCard().CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    CardTab &tab = openTab(house, TabId::Construction);
    EXPECT_TRUE(isShown(tab, "K výpočtu použít"));
    EXPECT_FALSE(isShown(tab, "Celkem: Dokončeno %"));
    choose(tab, "Rozestavěnost", "zadat v tabulce");
    typeInCell(grid(tab, "Provedení konstrukcí"), Walls, "Dokonč. %", "50");
    EXPECT_EQ(shown(tab, "Celkem: Dokončeno %"), "90");
    EXPECT_EQ(houseCard().CenyRekap.Dokonceno, 90);
    choose(tab, "Rozestavěnost", "přímo");
    type(tab, "Celkem: Dokončeno %", "75");
    EXPECT_EQ(houseCard().CenyRekap.Dokonceno, 75);
}

TEST_F(DescriptionTabs, ConstructionIsCopiedAfterAQuestion)
{
    DKartaJednotka &source = card<DKartaJednotka>(secondFlat);
    source.Provedeni.Konstrukce.at(0).Popis = "kamenné";
    CardTab &tab = openTab(flat, TabId::Construction);
    EXPECT_FALSE(isShown(tab, "K výpočtu použít"));
    for (const Answer answer : {Answer::No, Answer::Yes}) {
        user.willAnswer({answer});
        inNextMenu(source.GetDisplayName());
        press(tab, "Kopírovat z");
        EXPECT_EQ(cellText(grid(tab, "Provedení konstrukcí"), 1, "Provedení"), answer == Answer::Yes ? "kamenné" : "");
    }
    EXPECT_TRUE(flatCard().changed);
}

TEST_F(DescriptionTabs, AgeAndReconstructionsFollowWhatIsChosen)
{
    g_Posudek.head->ke_dni = {};
    CardTab &tab = openTab(flat, TabId::Condition);
    EXPECT_TRUE(isShown(tab, "Nelze spočítat stáří !"));
    flatCard().ke_dni = {.day = 14, .month = 6, .year = 2024};
    type(tab, "Datum dokončení stavby", "15.6.2000");
    EXPECT_FALSE(isShown(tab, "Nelze spočítat stáří !"));
    EXPECT_EQ(shown(tab, "Stáří roků"), "23");
    press(tab, "odhadem rok");
    type(tab, "Rok dokončení stavby", "1990");
    EXPECT_EQ(shown(tab, "Stáří roků"), "34");

    EXPECT_FALSE(isEnabled(tab, "Připravené texty"));
    choose(tab, "viditelné technické nedostatky stavby nebo jednotky", "vykazuje");
    inNextMenu("krovů");
    press(tab, "Připravené texty");
    EXPECT_EQ(*flatCard().TechStav.nedostatky_popis, "porucha krovů");

    press(tab, "Minulé rekonstrukce jednotky: dílčí rekonstrukce");
    press(tab, "kuchyňská linka");
    EXPECT_FALSE(isEnabled(tab, "střecha"));
    press(tab, "Minulé rekonstrukce jednotky: celková rekonstrukce");
    EXPECT_FALSE(isEnabled(tab, "ostatní"));
    EXPECT_TRUE(isEnabled(tab, "Rok dílčí nebo celkové rekonstrukce jednotky"));
    EXPECT_EQ(flatCard().TechStav.Rek2_flag, 4u);
    EXPECT_EQ(flatCard().TechStav.Rek_flag, 0u);
}

TEST_F(DescriptionTabs, CertificateAsksWhatItsDecreeHas)
{
    CardTab &tab = openTab(house, TabId::Energy);
    const QString picture = "Obrázek průkazu", excuse = "Důvod nezajištění PENB",
                  primary = "Klasifikační třída (Primární energie z neobnovitelných zdrojů)",
                  total = "Klasifikační třída (Celková dodaná energie)", panels = "Počet panelů termického systému",
                  recovery = "Rozsah nuceného větrání s rekuperací", production = "Využití produkce fotovoltaiky";
    const std::pair<const char *, QStringList> cases[] = {
        {"Ne", {excuse}},
        {"Ano dle vyhlášky 264", {picture, primary}},
        {"Ano dle vyhlášky 78", {picture, primary, total}},
        {"Ano dle vyhlášky 222", {picture, primary}},
        {"", {}},
    };
    for (const auto &[decree, expected] : cases) {
        choose(tab, "PENB je k dispozici", decree);
        QStringList visible = {picture, primary, total, excuse, panels, recovery, production};
        visible.removeIf([&tab](const QString &name) { return !isShown(tab, name); });
        EXPECT_EQ(visible, expected) << decree;
        EXPECT_TRUE(isShown(tab, "Výkon kombinovaných zdrojů pro vytápění / chlazení [kWh]")) << decree;
    }
    choose(tab, "Využití solární energie pro ohřev TUV", "Ano, solární");
    choose(tab, "Způsob větrání nemovitosti", "Nucené větrání");
    press(tab, "Fotovoltaika");
    EXPECT_TRUE(isShown(tab, panels) && isShown(tab, recovery) && isShown(tab, production));
    EXPECT_EQ(*houseCard().PENB.ZpusobVetraniNemovitosti_txt, "Nucené větrání s rekuperací");
}

TEST_F(DescriptionTabs, AccessoriesCountWhileTheyAreTicked)
{
    const QString garages = "Garáže a vnitřní stání náležející k jednotce (nezapsané v KN vlastnictvím)",
                  garden = "Předzahrádka náležející k jednotce (nezapsaná v KN vlastnictvím)";
    CardTab &tab = openTab(flat, TabId::Accessories);
    const DKarta_Jedn_Prislusenstvi &accessories = flatCard().Prislusenstvi;
    press(tab, garden);
    type(tab, "Výměra m2", "35");
    type(tab, "Jednotková cena /m2", "1234,5");
    EXPECT_EQ(shown(tab, "Cena"), "43 208");
    press(tab, garages);
    type(tab, garages + ": Cena", "350 000");
    EXPECT_EQ(flatCard().CenyRekap.Jednotka_Garaze, 350'000);
    EXPECT_EQ(accessories.Stani_venkovni.cena, 0u);

    inNextMenu("(bytový dům)");
    press(tab, garages + ": Vybrat nemovitost: Nemovitost");
    EXPECT_EQ(accessories.Stani_vnitrni.nem_IdKN, flatCard().stavbaKN.IdKN);
    inNextMenu("(zastavěná plocha");
    press(tab, garden + ": Vybrat nemovitost: Nemovitost");
    EXPECT_EQ(accessories.Predzahradka.nem_IdKN, flatCard().parcelaKN.IdKN);
    EXPECT_FALSE(isEnabled(tab, garages + ": Podle dokumentu"));
    choose(tab, garages + ": Zajištění", "Smlouva");
    EXPECT_TRUE(isEnabled(tab, garages + ": Podle dokumentu"));

    press(tab, garden);
    EXPECT_FALSE(isShown(tab, "Výměra m2"));
    EXPECT_EQ(flatCard().CenyRekap.Jednotka_Predzahradka, 0);
    EXPECT_EQ(accessories.Predzahradka.cena, 43'208);
}
