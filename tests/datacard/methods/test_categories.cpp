#include "cards.h"
#include "datacard/areas/categorylist.h"

// Items by their ids, lines as slashes, submenus in brackets.
static QString outline(const MenuList &menu)
{
    QStringList words;
    for (const MenuEntry &entry : menu) {
        switch (entry.kind) {
        case MenuEntry::Item: words << QString::number(entry.id); break;
        case MenuEntry::Line: words << "/"; break;
        case MenuEntry::Heading: words << entry.text; break;
        case MenuEntry::Submenu: words << '[' + outline(entry.entries) + ']'; break;
        }
    }
    return words.join(' ');
}

TEST(Categories, AreBuiltInOrKindsOfLand)
{
    EXPECT_EQ(GetKategorie(190)->unit, AreaUnit::Pieces);
    EXPECT_TRUE(GetKategorie(0));
    EXPECT_FALSE(GetKategorie(150));
    EXPECT_EQ(GetKategorieText(5), "zahrada");
    EXPECT_EQ(GetKategorieText(99), "zjednodušená evidence");
    EXPECT_EQ(GetKategorieText(150), "");
}

TEST(Categories, AreOfferedByUse)
{
    EXPECT_EQ(outline(buildingCategoryMenu(31)), "100 110 / 120 130 / 140 141 142 143 / 180 190");
    EXPECT_EQ(outline(buildingCategoryMenu(6)), "100 110 / 120 130 / 140 142 / 180 190 / [141 143]");
    EXPECT_EQ(outline(buildingCategoryMenu(18)), "/ 180 190 / [100 110 / 120 130 / 140 141 142 143]");
    EXPECT_EQ(outline(unitCategoryMenu(8)), "110 / 180 190 / [100 / 120 130 / 140 141 142 143]");
    EXPECT_EQ(landCategoryMenu().back().text, "parkovací stání  (ks)");

    const Kategorie own{.code = 14, .subcode = 19, .text = "ostatní plocha - zeleň"};
    const MenuList land = landCategoryMenu(own, true);
    EXPECT_THAT(outline(land).toStdString(),
                testing::StartsWith("10000 / 200 201 / 210 / 220 230 / 280 290 / **** Druh pozemku: **** 2 3 "));
    EXPECT_EQ(chosenCategory(land.front().id, own)->subcode, 19u);
    EXPECT_EQ(chosenCategory(14, own)->subcode, 0u);
}

TEST(CountableTypes, AreChosenWithARoom)
{
    const MenuList menu = countableTypeMenu(countableTypesOfBuildings());
    const auto cellar = chosenCountableType(countableTypesOfBuildings(), menu[6].entries[1].id).value();
    EXPECT_EQ(std::tie(cellar.type->code, cellar.type->coefficient, cellar.room), std::tuple(31u, 0.5, "sklep"));
    EXPECT_EQ(chosenCountableType(countableTypesOfBuildings(), menu.back().id).value().room, "");
    EXPECT_FALSE(chosenCountableType(countableTypesOfUnits(), menu.back().id));
    EXPECT_FALSE(chosenCountableType(countableTypesOfBuildings(), 31'010));
}

TEST(CategoryList, CountsEachCategoryInOneEntry)
{
    KategorieList list;
    list.AddCardCount(0, 0, 1);
    EXPECT_FALSE(list.changed);
    list.AddCardCount(100, 0, 2);
    list.AddComparable(0, 0, 1, 0, 1, true);
    EXPECT_TRUE(std::exchange(list.changed, false));
    list.AddComparable(100, 0, 3, 2, 0);
    list.AddCardCount(100, 0, 1);

    EXPECT_FALSE(list.changed);
    ASSERT_EQ(list.items.size(), 2u);
    const KategorieListItem &flats = list.items[0];
    EXPECT_EQ(std::tie(flats.dataCards, flats.comparables, flats.offers, flats.present), std::tuple(3, 3, 2, true));
}
