// An open valuation with data cards: a house, a flat, a field and a building right with its house, all from the sheets
// of tests/samples. The cards are loaded, saved and kept up to date as in the program. Link `datacard`.
#pragma once

#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "datacard/store/cardwiring.h"
#include "support/valuation_fixture.h"

class CardsFixture : public ValuationFixture {
protected:
    CardsFixture()
    {
        connectDataCards(&receiver);
        g_DKarty.folder = g_Posudek.folders.dkarty; // the valuation was opened before
        const auto sample = [](const char *name) { return PosudekData::NewFile{QString(SAMPLES_DIR) + '/' + name}; };
        g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {sample("house_with_garden.xml"), sample("block_of_flats.xml"),
                                                    sample("farm.xml"), sample("building_right.xml")});
        valueOnlyFew();
        StartLoad(g_Posudek);
        g_Posudek.Save();
    }

    // Valued are these, and no others.
    PropertyKey house, garden, flat, secondFlat, field, buildingRight;

    static CardKey keyOf(const PropertyKey &property, bool future = false)
    {
        return {property.territory, property.id, future};
    }
    template <class Card> static Card &card(const PropertyKey &property, bool future = false)
    {
        Card *found = g_DKarty.find<Card>(keyOf(property, future));
        return found ? *found : throw std::runtime_error("no such card");
    }
    DKartaStavba &houseCard() const { return card<DKartaStavba>(house); }
    DKartaJednotka &flatCard() const { return card<DKartaJednotka>(flat); }
    DKartaParcela &fieldCard() const { return card<DKartaParcela>(field); }
    DKartaStavba &buildingRightCard() const { return card<DKartaStavba>(buildingRight); }

    // Closes the valuation as it is, and opens it again.
    void reopen()
    {
        g_Posudek.Close();
        ASSERT_TRUE(g_Posudek.Open(identity, "OCENENI"));
    }

    static LV_Item &sheetOf(const char *fileName)
    {
        return **std::ranges::find(g_Posudek.sheets->items, QString(fileName), &LV_Item::fileName);
    }

private:
    // All of a new sheet is valued, and hundreds of cards would slow down each test.
    void valueOnlyFew()
    {
        LoadedSheets &sheets = *g_Posudek.sheets;
        for (PosudekLVitem &entry : sheets.list.LV) {
            QString error;
            EXPECT_TRUE(sheets.load(entry, g_Posudek.folders.lv, error));
            entry.NEM_LIST.clear();
            sheets.ApplySubject(*sheets.items.back(), LoadedSheets::Subject::Saved);
        }
        const auto value = [&sheets](LV_Item &sheet, auto &property) {
            sheets.setValued(sheet, &property, true);
            return sheet.key(&property);
        };
        LV_Item &home = sheetOf("house_with_garden.xml"), &flats = sheetOf("block_of_flats.xml"),
                &farm = sheetOf("farm.xml"), &right = sheetOf("building_right.xml");
        constexpr quint32 arableLand = 2;
        house = value(home, home.Parcely.at(0));
        garden = value(home, home.Parcely.at(1));
        flat = value(flats, flats.Jednotky.at(0));
        secondFlat = value(flats, flats.Jednotky.at(1));
        field = value(farm, *std::ranges::find(farm.Parcely, arableLand, &KN_Parcela_Ex::DRUPOZ_KOD));
        buildingRight = value(right, right.PravaStavby.at(0));
    }

    QObject receiver;
};
