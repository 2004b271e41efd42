#include "portfolio/collateral.h"

#include <algorithm>

static constexpr const char *ofBank = " AND vztah_kod=32 AND popis LIKE'%Česká spořitelna, a.s.%'";

void Pledra_Asset::Load(DBCore &database, quint64 assetId)
{
    ASSET_ID = assetId;
    const QString ofAsset = " WHERE ASSET_ID=" + QString::number(assetId);
    const auto load = [&](auto &data, const char *table, const char *order, const QString &condition = {}) {
        data.Load(database, QString("SELECT * FROM dbo.") + table + ofAsset + condition + " ORDER BY " + order);
    };
    load(sheets, "Pledra_LV", "Katastr,LV");
    load(parcels, "Pledra_Parcela", "Katastr,parc_druh_cislovani,parc_cislo,parc_poddeleni");
    load(buildings, "Pledra_Stavba", "Katastr,LV");
    load(units, "Pledra_Jednotka", "Katastr,LV,CisloStavby,CisloJednotky");
    load(buildingRights, "Pledra_Pravo", "Katastr,LV");
    load(documents, "Pledra_Dokument", "Katastr,LV,vztah_kod");
    load(links, "Pledra_DokumentVazba", "dokument_uuid");
    load(bankDocuments, "Pledra_Dokument", "Katastr,LV,vztah_kod,v_kod", ofBank);
    load(bankLinks, "Pledra_DokumentVazba", "dokument_uuid",
         " AND dokument_uuid IN (SELECT uuid FROM dbo.Pledra_Dokument" + ofAsset + ofBank + ')');
}

int Pledra_Asset::usedBuildings() const
{
    return int(std::ranges::count_if(buildings.rows, &CPledra_Stavba::IsUsed));
}

Data<CCLCR> loadClients(DBCore &database, quint64 assetId)
{
    Data<CCLCR> clients;
    clients.Load(
        database,
        QString("SELECT DISTINCT ASSET_ID,REV_ID,ACTIVE,BASE_VALUE,CURRENCY,CLIENT_CATEGORY,IC_RC,KLIENT_NAZEV,"
                "'' AS UTVAR_code,'' AS UTVAR,COLLATERAL_CODE FROM dbo.CLCR WHERE ASSET_ID=%1 ORDER BY IC_RC")
            .arg(assetId));
    return clients;
}
