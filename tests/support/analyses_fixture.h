// An open valuation with data cards and empty analyses, which are loaded, saved and evaluated as in the program. All
// four methods that they serve are on. Link `analysis`.
#pragma once

#include "analysis/analyses.h"
#include "analysis/analysiswiring.h"
#include "support/cards_fixture.h"
#include "valuation/methodology.h"

// On CardsFixture, or on a fixture with windows that derives from it.
template <class Cards> class Analysed : public Cards {
protected:
    Analysed()
    {
        connectAnalyses(&receiver);
        methods().Porovnavaci_poz = methods().Vynosova_poz = 1;
        g_Posudek.metodika->changed = true;
        notices::send(Notice::CardMethodsChanged);
        g_Analyzy.Load(g_Posudek, g_DKarty); // the valuation was opened before
    }

    static MetodikaCena &methods() { return g_Posudek.metodika->soucasna; }

    // Adds a comparable of 100 m² and returns its id.
    static QUuid addComparable(AnalyzaList &list, quint32 category, double unitPrice)
    {
        PorovnavaciDB data{.vyber_cena = EnteredPrice::PerUnit, .vymera = 100, .cena_m2 = unitPrice};
        if (category != category::None)
            setCategory(data, GetKategorie(category).value());
        return list.add(data).id();
    }

    // Gives the flat one room of that area, whose price is locked to the market analysis.
    void giveFlatArea(double area) const
    {
        DKarta_Vymera_Item &room = this->flatCard().Vymery.Vymery.emplace_back();
        room.setCategory(*GetKategorie(category::Residential));
        room.vymera = area;
        this->flatCard().changed = true;
    }

private:
    QObject receiver;
};

using AnalysesFixture = Analysed<CardsFixture>;
