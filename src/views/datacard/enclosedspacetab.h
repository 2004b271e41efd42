// The tab with the storeys of a building, its enclosed volume and its value by the cost method.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Prostor : public CardTab {
public:
    View_DKarta_Prostor(const CardKey &key, QWidget *parent);

private:
    DKarta_Prostor &space() const { return part<DKarta_Prostor>(); }
    DKarta_Nakladova &cost() const { return part<DKarta_Nakladova>(); }
    bool isPricedByArea() const { return card().CenyRekap.VecnaJednotka; }
    double quantityOfPart(std::size_t index) const;

    void addStoreys();
    void addTable();
    void addBuildingCost();
    void addPart(std::size_t index);
    void addConnections();
    void addResults();
    void addHelpTexts();

    void beginPartPrices();
    void endPartPrices();
    void clearTable();
    void setCommonConnections();

    void OnDataChanged(int id) override;
    void calculate() override;
    void showCard() override;
    void showCost();

    // The price of the whole building while its parts have their own, and whether it is that of a square metre.
    std::optional<std::pair<double, bool>> typedPrice;
    Grid *table = nullptr;
    FormRange entered, tabulated, method, reproduction, material;
    std::array<FormRange, buildingParts> parts;
};
