#include "cadastre/registers/places.h"

#include <gtest/gtest.h>

static QString namesOf(const auto &rows)
{
    QStringList names;
    for (const auto *row : rows)
        names += row->nazev;
    return names.join(", ");
}

TEST(Places, BelongTogether)
{
    for (const KuRow &territory : KU_Table.rows()) {
        const auto place = placeOfTerritory(territory.kod);
        ASSERT_TRUE(place && !place->district->skryty) << territory.nazev;
        EXPECT_EQ(place->district->kod, territory.okres ? territory.okres : 9999) << territory.nazev;
    }
    EXPECT_FALSE(placeOfTerritory(0));
    const MunicipalityRow &town = *placeOfTerritory(600024)->municipality;
    EXPECT_EQ(namesOf(territoriesOf(town)), "Abertamy, Hřebečná");
    EXPECT_EQ(namesOf(partsOf(town)), "Abertamy, Hřebečná");
}

TEST(Places, AreFoundByCodeOrName)
{
    const std::pair<const char *, const char *> cases[] = {
        {" 732630 ", "Prachatice"},
        {"7326", ""},
        {"RACHATICE", "Prachatice, Staré Prachatice"},
        {"HŘEBEČNÁ", "Hřebečná"},
        {"aš", "Aš"},
        {"Pr", ""},
        {"", ""},
    };
    for (const auto &[typed, found] : cases)
        EXPECT_EQ(namesOf(searchPlaces(KU_Table, typed)), found) << typed;
}
