// Whole valuations as an appraiser leaves them before he prints, for the tests and benchmarks of what reads all of one.
// Link `sample_valuation`; with a TileServer beside it their maps can be drawn.
//
//     SampleValuation sample(SampleValuation::House, SampleValuation::ExpertOpinion);
//     sample.card<DKartaStavba>().Nakladova.cena_m3 = 7000;    // g_Posudek is open, and g_DKarty has its cards
//     sample.recalculate();
#pragma once

#include "datacard/store/cardstore.h"
#include "support/sample_territories.h"
#include "support/test_user.h"
#include "valuation/open/openvaluation.h"

#include <QObject>

class SampleValuation {
public:
    enum Kind {
        House, // with garden and drive, by all three methods, with photographs and a future state, for a bank
        Flats, // forty units, most of them leased, by their income
        Farm,  // half of two hundred parcels and six barns
        Empty, // as it is right after it was created
    };
    enum Form { Valuation, ExpertOpinion };

    // Opens it in folders of its own, and gives the program its user. Only one lives at a time.
    explicit SampleValuation(Kind kind, Form form = Valuation);
    ~SampleValuation();

    // Loads a further sheet of tests/samples, all of it valued.
    LV_Item &addSheet(const QString &fileName);
    // Lets the cards follow whatever was changed in them and in the valuation.
    void recalculate();
    // Gives a list of photographs these, and no others: "Uvod", or the id of a property.
    void setPhotos(const QString &list, const QStringList &captions);

    LV_Item &sheet(std::size_t index = 0) const { return *g_Posudek.sheets->items.at(index); }
    // The cards of a kind are counted in the order of the sheets.
    template <class Card> Card &card(std::size_t index = 0, bool future = false) const
    {
        const auto cards = g_DKarty.list<Card>(future);
        return index < cards.size() ? cards[index] : throw std::out_of_range("no such card");
    }

    QTemporaryDir place;
    TestUser user;

private:
    void makeFolders();
    void fillHouse();
    void fillFlats();
    void fillFarm();

    SampleTerritories territories;
    QObject receiver;
};
