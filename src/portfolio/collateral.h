// All that the collateral database holds on one asset.
#pragma once

#include "portfolio/collateraltables.h"

struct Pledra_Asset {
    quint64 ASSET_ID = 0;
    Data<CPledra_LV> sheets;
    Data<CPledra_Parcela> parcels;
    Data<CPledra_Stavba> buildings;
    Data<CPledra_Jednotka> units;
    Data<CPledra_Pravo> buildingRights;
    Data<CPledra_Dokument> documents;
    Data<CPledra_DokumentVazba> links;
    // Those of them that are in favour of the bank.
    Data<CPledra_Dokument> bankDocuments;
    Data<CPledra_DokumentVazba> bankLinks;

    // A table whose statement fails stays empty, and the others are loaded.
    void Load(DBCore &database, quint64 assetId);

    int usedBuildings() const;
};

// The asset's rows in the list of assets, one for each client, by their numbers.
Data<CCLCR> loadClients(DBCore &database, quint64 assetId);
