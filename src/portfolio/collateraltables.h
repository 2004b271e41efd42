// The tables of the client's collateral database, as far as the program relies on them.
#pragma once

#include "portfolio/table.h"

// The list of assets: a row for each client of each one.
struct CCLCR : DbRow {
    quint64 ASSET_ID = column("ASSET_ID");
    quint64 REV_ID = column("REV_ID");
    quint32 ACTIVE = column("ACTIVE");
    quint64 BASE_VALUE = column("BASE_VALUE");
    Text<4> CURRENCY = column("CURRENCY");
    Text<10> CLIENT_CATEGORY = column("CLIENT_CATEGORY");
    quint64 IC_RC = column("IC_RC"); // the client's company or birth number
    Text<256> KLIENT_NAZEV = column("KLIENT_NAZEV");
    Text<7> UTVAR_code = column("UTVAR_code"); // the client's organisational unit
    Text<101> UTVAR = column("UTVAR");
    quint32 COLLATERAL_CODE = column("COLLATERAL_CODE");
};

struct CPledra_LV : DbRow {
    qint32 ID_LV = column("ID_LV");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    DateDMY DatumLV = column("DatumLV");
};

struct CPledra_Parcela : DbRow {
    quint32 ID_Parcela = column("ID_Parcela");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint64 IdKN = column("IdKN");
    bool IdKN_Valid = column("IdKN_Valid");
    bool IsUsed = column("IsUsed"); // belongs to what is valued
    quint32 parc_druh_cislovani = column("parc_druh_cislovani");
    quint32 parc_cislo = column("parc_cislo");
    quint32 parc_poddeleni = column("parc_poddeleni");
    quint32 typ_kod = column("typ_kod");
    Text<100> typ = column("typ");
    quint32 druh_kod = column("druh_kod");
    Text<100> druh = column("druh");
    quint32 vyuziti_kod = column("vyuziti_kod");
    Text<100> vyuziti = column("vyuziti");
    quint32 vymera = column("vymera");
    quint32 SoucastiPozemkuJeStavba = column("SoucastiPozemkuJeStavba");
    quint32 NaPozemkuJeStavba = column("NaPozemkuJeStavba");
    quint32 NaPozemkuJeJednotka = column("NaPozemkuJeJednotka");
    quint32 NaPozemkuJePravo = column("NaPozemkuJePravo");
    Text<40> uuid = column("uuid");
    Text<40> stavba_uuid = column("stavba_uuid"); // of the building that stands on it
    Text<40> pravo_uuid = column("pravo_uuid");
    bool IsRefParcela = column("IsRefParcela");
    quint32 stavba_ruian_kod = column("stavba_ruian_kod");
    quint64 stavba_IdKN = column("stavba_IdKN");
};

struct CPledra_Stavba : DbRow {
    qint32 ID_Stavba = column("ID_Stavba");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint64 IdKN = column("IdKN");
    bool IsUsed = column("IsUsed");
    qint32 typ_kod = column("typ_kod");
    Text<100> typ = column("typ");
    qint32 vyuziti_kod = column("vyuziti_kod");
    Text<100> vyuziti = column("vyuziti");
    Text<21> cp = column("cp"); // house numbers
    bool StavbaSoucastiPozemku = column("StavbaSoucastiPozemku");
    bool StavbaSoucastiPrava = column("StavbaSoucastiPrava");
    bool StavbaObsahujeJednotky = column("StavbaObsahujeJednotky");
    Text<40> uuid = column("uuid");
    quint32 stavba_ruian_kod = column("stavba_ruian_kod");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
};

struct CPledra_Jednotka : DbRow {
    quint32 ID_Jednotka = column("ID_Jednotka");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint64 IdKN = column("IdKN");
    bool IsUsed = column("IsUsed");
    quint32 CisloJednotky = column("CisloJednotky");
    quint32 CisloStavby = column("CisloStavby");
    quint32 typ_kod = column("typ_kod");
    Text<100> typ = column("typ");
    qint32 vyuziti_kod = column("vyuziti_kod");
    Text<100> vyuziti = column("vyuziti");
    quint32 podil_citatel = column("podil_citatel");
    quint32 podil_jmenovatel = column("podil_jmenovatel");
    Text<40> uuid = column("uuid");
    Text<40> stavba_uuid = column("stavba_uuid");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
    quint64 stavba_IdKN = column("stavba_IdKN");
};

struct CPledra_Pravo : DbRow {
    quint32 ID_Pravo = column("ID_Pravo");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint64 IdKN = column("IdKN");
    bool IsUsed = column("IsUsed");
    qint32 ucel_kod = column("ucel_kod");
    Text<100> ucel = column("ucel");
    Text<40> uuid = column("uuid");
    Text<40> stavba_uuid = column("stavba_uuid");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
};

struct CPledra_Dokument : DbRow {
    quint32 ID_Dokument = column("ID_Dokument");
    quint64 ASSET_ID = column("ASSET_ID");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    Text<40> uuid = column("uuid");
    qint32 vztah_kod = column("vztah_kod");
    Text<100> vztah = column("vztah");
    Text<30> v_kod = column("v_kod");
    Text<32000> popis = column("popis");
};

// Which property a document concerns.
struct CPledra_DokumentVazba : DbRow {
    quint32 ID_DokumentVazba = column("ID_DokumentVazba");
    quint64 ASSET_ID = column("ASSET_ID");
    Text<40> dokument_uuid = column("dokument_uuid");
    qint32 typ_nemovitosti = column("typ_nemovitosti");
    Text<40> nemovitost_uuid = column("nemovitost_uuid");
};
