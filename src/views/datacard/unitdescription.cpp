#include "views/datacard/unitdescription.h"

#include "views/datacard/tabcontrols.h"

using Flat = DKarta_Jednotka_Popis;

// A slip of the finger must not ask for lists of a million storeys.
static constexpr int mostStoreys = 999;

ComboItems storeysOfAnyHouse()
{
    constexpr quint32 highest = 30, deepest = 3;
    std::vector<ComboPodlaziItem> storeys = storeyChoices(0, highest, 0);
    const std::vector<ComboPodlaziItem> cellars = storeyChoices(deepest, 0, 0);
    storeys.insert(storeys.end(), cellars.rbegin(), cellars.rend());
    return storeyItems(storeys);
}

// The boxes stand as on a compass.
void addOrientation(CardTab &tab)
{
    constexpr int width = 12;
    Form &form = tab.form;
    const auto add = [&](int id, const char *text, bool Flat::*faces) -> FormItem & {
        return form.check(id, text, faces).columns(width);
    };
    form.group("Orientace oken");
    add(1584, "sz", &Flat::okna_sz);
    add(1578, "sever", &Flat::okna_s).beside();
    add(1582, "sv", &Flat::okna_sv).beside();
    add(1581, "západ", &Flat::okna_z);
    form.add({}, new QWidget).columns(width).beside();
    add(1580, "východ", &Flat::okna_v).beside();
    add(1585, "jz", &Flat::okna_jz);
    add(1579, "jih", &Flat::okna_j).beside();
    add(1583, "jv", &Flat::okna_jv).beside();
}

void addUnitDescription(CardTab &tab)
{
    Form &form = tab.form;
    form.group("Jednotka");
    form.combo(storeyOfFlat, "Podlaží ve kterém se byt nachází", &Flat::podlaziKod, storeysOfAnyHouse())
        .decisive() // the rooms go along
        .columns(9)
        .needed();
    form.edit(1131, "Počet NP domu celkem", &Flat::dum_np).max(mostStoreys).columns(8).blankZero().needed().beside();
    form.combo(1837, "Velikost bytu", &Flat::byt_velikostKod, &Flat::byt_velikost, Flat::byt_velikostTable)
        .columns(9)
        .needed();
    form.combo(1834, "Výtah", &Flat::vytah, QStringList{"", "Ano", "Ne"}).beside();
}
