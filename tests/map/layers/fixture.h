// An open valuation whose sheets the register knows, and the map's state as it is at the program's start.
#pragma once

#include "cadastre/territory/ruianmanager.h"
#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "pricedata/loaded.h"
#include "support/sample_territories.h"
#include "support/valuation_fixture.h"

class MapFixture : public ValuationFixture {
protected:
    ~MapFixture() override
    {
        state = {};
        g_Selected.Reset();
        ResetPriceDataSelection();
        QCoreApplication::processEvents();
    }

    static const CUZK_RUIAN_Parcela &record(const LV_Item &sheet, const KN_ParcelaBase &parcel)
    {
        return *g_RuianManager.FindKU(sheet.KU_Kod)->findParcel(parcel.IdKN);
    }
    static geo::Point yard(const LV_Item &sheet, const KN_ParcelaBase &parcel)
    {
        return SampleTerritories::yardOf(record(sheet, parcel));
    }
    // The street that runs along the first parcels of the sheet.
    static const CUZK_RUIAN_Parcela &street(const LV_Item &sheet)
    {
        const auto &parcels = g_RuianManager.FindKU(sheet.KU_Kod)->parcely;
        return *std::ranges::find(parcels, 9007u, &CUZK_RUIAN_Parcela::CIS);
    }
    // Loads one recorded sale for each of them.
    static void sell(std::initializer_list<const CUZK_RUIAN_Parcela *> parcels)
    {
        KN_CenoveUdaje sales;
        for (const CUZK_RUIAN_Parcela *parcel : parcels) {
            KN_CenovyUdaj &sale = sales.records.emplace_back();
            KN_CenovyUdaj_Nemovitost &property = sale.Nemovitosti.emplace_back();
            property.IdKN = parcel->Id;
            property.DEF_X = parcel->Pos.x;
            property.DEF_Y = parcel->Pos.y;
            property.Poly = {parcel->Poly};
            sale.Box = property.Box = parcel->box;
        }
        setLoadedPriceData(std::move(sales));
    }

    SampleTerritories territories;
    MapState &state = g_MapState;
};
