// The tabs that describe a building or a unit: construction, technical state, energy and accessories.
#include "datacard/facts/descriptions.h"
#include "valuation/head.h"
#include "views/datacard/editor_fixture.h"

#include <QTabBar>

using user::Answer;

namespace {

using DescriptionTabs = EditorFixture;

enum Column { Name, Replace, Append, Description, Completion };
// Three captions stand among the elements.
enum Row { Walls = 2, Windows = 9, FirstOwn = 25, RowCount = 28 };

bool isEnabled(QWidget &tab, int id)
{
    return control<QWidget>(tab, id)->isEnabled();
}

} // namespace

TEST(Descriptions, HeatingIsNamedWithItsSource)
{
    const std::pair<int, const char *> cases[] = {
        {1, "dálkový(zdroj mimo budovu)"},
        {9, "ústřední - biomasa"},
        {14, "lokální - solární energie"},
        {21, "ústřední - plyn - Plynový kondenzační kotel(novější)"},
        {63, "lokální - elektřina - Elektrické podlahové vytápění"},
        {112, "ústřední - dřevo - Kotel na kusové dřevo(nedávno instalovaný)"},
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
    Grid &table = grid(openTab(house, TabId::Construction), 1166);
    ASSERT_EQ(table.rowCount(), RowCount);
    const auto pick = [&table](Row row, Column column, const QString &text) {
        inNextMenu(text);
        clickCell(table, row, column);
        return cellText(table, row, Description);
    };
    EXPECT_EQ(pick(Windows, Append, "dřevěná zdvojená"), "dřevěná zdvojená");
    EXPECT_EQ(pick(Windows, Replace, "plastová s trojsklem"), "plastová s trojsklem");
    EXPECT_EQ(pick(Windows, Append, "EURO"), "plastová s trojsklem, dřevěná EURO");
    EXPECT_EQ(pick(Walls, Replace, "Cihly"), "Cihly, tvárnice, cihlové bloky");
    EXPECT_TRUE(houseCard().changed);
    EXPECT_FALSE(table.edit(Walls, Description));
    EXPECT_FALSE(table.edit(Windows, Name));
    typeInCell(table, FirstOwn, Name, "bazén");
    EXPECT_EQ(*houseCard().Provedeni.Konstrukce.at(22).Nazev, "bazén");
}

TEST_F(DescriptionTabs, ElementsAreDescribedByLettersOneAfterTheOther)
{
    openTab(house);
    QTabBar &tabs = *windowOf(house)->tabBar();
    QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(2).center());
    settle();
    QWidget *focused = frame.focusWidget();
    Grid &table = grid(*windowOf(house)->currentTab(), 1166);
    ASSERT_EQ(focused, &table);
    for (const char *text : {"kamenné", "Monolit"}) {
        inNextMenu(text);
        QTest::keyClick(&table, Qt::Key_Space);
        settle();
    }
    EXPECT_EQ(cellText(table, 1, Description), "kamenné");
    EXPECT_EQ(cellText(table, Walls, Description), "Monolit");
}

TEST_F(DescriptionTabs, CompletionInTheTableReachesThePresentPrice)
{
    houseCard().CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    CardTab &tab = openTab(house, TabId::Construction);
    EXPECT_TRUE(isShown(tab, 1053));
    EXPECT_FALSE(isShown(tab, 1007));
    choose(tab, 1002, "zadat v tabulce");
    typeInCell(grid(tab, 1166), Walls, Completion, "50");
    EXPECT_EQ(shown(tab, 1007), "90");
    EXPECT_EQ(houseCard().CenyRekap.Dokonceno, 90);
    choose(tab, 1002, "přímo");
    type(tab, 1007, "75");
    EXPECT_EQ(houseCard().CenyRekap.Dokonceno, 75);
}

TEST_F(DescriptionTabs, ConstructionIsCopiedAfterAQuestion)
{
    DKartaJednotka &source = card<DKartaJednotka>(secondFlat);
    source.Provedeni.Konstrukce.at(0).Popis = "kamenné";
    CardTab &tab = openTab(flat, TabId::Construction);
    EXPECT_FALSE(isShown(tab, 1053));
    for (const Answer answer : {Answer::No, Answer::Yes}) {
        user.willAnswer({answer});
        inNextMenu(source.GetDisplayName());
        press(tab, 1155);
        EXPECT_EQ(cellText(grid(tab, 1166), 1, Description), answer == Answer::Yes ? "kamenné" : "");
    }
    EXPECT_TRUE(flatCard().changed);
}

TEST_F(DescriptionTabs, AgeAndReconstructionsFollowWhatIsChosen)
{
    g_Posudek.head->ke_dni = {};
    CardTab &tab = openTab(flat, TabId::Condition);
    EXPECT_TRUE(isShown(tab, 3992));
    flatCard().ke_dni = {.day = 14, .month = 6, .year = 2024};
    type(tab, 1194, "15.6.2000");
    EXPECT_FALSE(isShown(tab, 3992));
    EXPECT_EQ(shown(tab, 3991), "23");
    press(tab, 1019);
    type(tab, 1007, "1990");
    EXPECT_EQ(shown(tab, 3991), "34");

    EXPECT_FALSE(isEnabled(tab, 9001));
    choose(tab, 3961, "vykazuje");
    inNextMenu("krovů");
    press(tab, 9001);
    EXPECT_EQ(*flatCard().TechStav.nedostatky_popis, "porucha krovů");

    press(tab, 1255);
    press(tab, 1266);
    EXPECT_FALSE(isEnabled(tab, 1261));
    press(tab, 1256);
    EXPECT_FALSE(isEnabled(tab, 1269));
    EXPECT_TRUE(isEnabled(tab, 1204));
    EXPECT_EQ(flatCard().TechStav.Rek2_flag, 4u);
    EXPECT_EQ(flatCard().TechStav.Rek_flag, 0u);
}

TEST_F(DescriptionTabs, CertificateAsksWhatItsDecreeHas)
{
    CardTab &tab = openTab(house, TabId::Energy);
    const std::pair<const char *, std::vector<int>> cases[] = {
        {"Ne", {1207, 1362}},
        {"Ano dle vyhlášky 264", {1193, 1207, 1360}},
        {"Ano dle vyhlášky 78", {1193, 1207, 1360, 1363}},
        {"Ano dle vyhlášky 222", {1193, 1207, 1360}},
        {"", {1207}},
    };
    for (const auto &[decree, expected] : cases) {
        choose(tab, 2618, decree);
        std::vector<int> visible = {1061, 1063, 1193, 1207, 1360, 1362, 1363, 1365};
        std::erase_if(visible, [&tab](int id) { return !isShown(tab, id); });
        EXPECT_EQ(visible, expected) << decree;
    }
    choose(tab, 1060, "Ano, solární");
    choose(tab, 1006, "Nucené větrání");
    press(tab, 1008);
    EXPECT_TRUE(isShown(tab, 1365) && isShown(tab, 1061) && isShown(tab, 1063));
    EXPECT_EQ(*houseCard().PENB.ZpusobVetraniNemovitosti_txt, "Nucené větrání s rekuperací");
}

TEST_F(DescriptionTabs, AccessoriesCountWhileTheyAreTicked)
{
    CardTab &tab = openTab(flat, TabId::Accessories);
    const DKarta_Jedn_Prislusenstvi &accessories = flatCard().Prislusenstvi;
    press(tab, 1215);
    type(tab, 1009, "35");
    type(tab, 1010, "1234,5");
    EXPECT_EQ(shown(tab, 1011), "43 208");
    press(tab, 1002);
    type(tab, 1216, "350 000");
    EXPECT_EQ(flatCard().CenyRekap.Jednotka_Garaze, 350'000);
    EXPECT_EQ(accessories.Stani_venkovni.cena, 0u);

    inNextMenu("(bytový dům)");
    press(tab, 1218);
    EXPECT_EQ(accessories.Stani_vnitrni.nem_IdKN, flatCard().stavbaKN.IdKN);
    inNextMenu("(zastavěná plocha");
    press(tab, 1222);
    EXPECT_EQ(accessories.Predzahradka.nem_IdKN, flatCard().parcelaKN.IdKN);
    EXPECT_FALSE(isEnabled(tab, 1053));
    choose(tab, 1080, "Smlouva");
    EXPECT_TRUE(isEnabled(tab, 1053));

    press(tab, 1215);
    EXPECT_FALSE(isShown(tab, 1009));
    EXPECT_EQ(flatCard().CenyRekap.Jednotka_Predzahradka, 0);
    EXPECT_EQ(accessories.Predzahradka.cena, 43'208);
}
