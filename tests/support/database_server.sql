-- The tables of the corporate client's two databases, here in one. Their types differ on purpose: the program has to
-- take what it gets.
CREATE SCHEMA dbo;

CREATE TABLE dbo.CLCR (
    ASSET_ID numeric(20), REV_ID numeric(20), ACTIVE int, BASE_VALUE bigint, CURRENCY text, CLIENT_CATEGORY text,
    IC_RC numeric(20), KLIENT_NAZEV text, UTVAR_code text, UTVAR text, COLLATERAL_CODE int);

CREATE TABLE dbo.Pledra_LV (
    ID_LV int, ASSET_ID numeric(20), Katastr int, LV int, DatumLV date);

CREATE TABLE dbo.Pledra_Parcela (
    ID_Parcela int, ASSET_ID numeric(20), Katastr int, LV int, IdKN bigint, IdKN_Valid smallint, IsUsed smallint,
    parc_druh_cislovani int, parc_cislo int, parc_poddeleni int, typ_kod int, typ text, druh_kod int, druh text,
    vyuziti_kod int, vyuziti text, vymera int, SoucastiPozemkuJeStavba int, NaPozemkuJeStavba int,
    NaPozemkuJeJednotka int, NaPozemkuJePravo int, uuid text, stavba_uuid text, pravo_uuid text,
    IsRefParcela smallint, stavba_ruian_kod int, stavba_IdKN bigint);

CREATE TABLE dbo.Pledra_Stavba (
    ID_Stavba int, ASSET_ID numeric(20), Katastr int, LV int, IdKN bigint, IsUsed smallint, typ_kod int, typ text,
    vyuziti_kod int, vyuziti text, cp text, StavbaSoucastiPozemku smallint, StavbaSoucastiPrava smallint,
    StavbaObsahujeJednotky smallint, uuid text, stavba_ruian_kod int, ref_parcela_IdKN bigint);

CREATE TABLE dbo.Pledra_Jednotka (
    ID_Jednotka int, ASSET_ID numeric(20), Katastr int, LV int, IdKN bigint, IsUsed smallint, CisloJednotky int,
    CisloStavby int, typ_kod int, typ text, vyuziti_kod int, vyuziti text, podil_citatel int, podil_jmenovatel int,
    uuid text, stavba_uuid text, ref_parcela_IdKN bigint, stavba_IdKN bigint);

CREATE TABLE dbo.Pledra_Pravo (
    ID_Pravo int, ASSET_ID numeric(20), Katastr int, LV int, IdKN bigint, IsUsed smallint, ucel_kod int, ucel text,
    uuid text, stavba_uuid text, ref_parcela_IdKN bigint);

CREATE TABLE dbo.Pledra_Dokument (
    ID_Dokument int, ASSET_ID numeric(20), Katastr int, LV int, uuid text, vztah_kod int, vztah text, v_kod text,
    popis text);

CREATE TABLE dbo.Pledra_DokumentVazba (
    ID_DokumentVazba int, ASSET_ID numeric(20), dokument_uuid text, typ_nemovitosti int, nemovitost_uuid text);

CREATE TABLE dbo.REV_Oceneni (
    ID_Oceneni int, REV_ID numeric(20), ARCH_ID int, POSUDEK text, Zdroj int, ZIP_FNAME text, TypKod int,
    TypText text, Ucel text, KrajKod text, OkresKod text, ObecKod int, KatastrKod int, Obec text, Ulice text, cp int,
    ce int, DatumVyhotoveni timestamp, DatumKeDni timestamp, BudouciStav boolean, s_lv int, s_parcely int,
    s_stavby int, s_jednotky int, s_prava int, b_lv int, b_parcely int, b_stavby int, b_jednotky int, b_prava int,
    ZduvodneniCeny text);

CREATE TABLE dbo.REV_Kontrola (
    ID_Kontrola int, REV_ID numeric(20), ARCH_ID int, POSUDEK text, Typ int, DatumKontroly timestamp, PredmetKod int,
    PredmetText text, S_ObvyklaCena float, S_VecnaPlocha float, S_VecnaPlocha_err boolean, S_VecnaHodnota float,
    S_ReprodukcniHodnota float, S_ReprodukcniHodnotaProPojisteni float, S_ReprodukcniHodnotaHlavniStavby float,
    S_PorovnavaciPlocha float, S_PorovnavaciCena float, S_PorovnavaciHodnota float, S_VynosovaPlocha float,
    S_VynosovaHrubyVynos float, S_VynosovaObsazenost float, S_VynosovaNaklady float, S_VynosovaKapitalizace float,
    S_VynosovaHodnota float, S_HodnotaPozemku float, S_Plocha float, S_PlochaPozemku float, S_ZastavenaPlocha float,
    S_ObestavenyProstor float, B_ObvyklaCena float, B_VecnaPlocha float, B_VecnaHodnota float,
    B_ReprodukcniHodnota float, B_ReprodukcniHodnotaProPojisteni float, B_ReprodukcniHodnotaHlavniStavby float,
    B_PorovnavaciPlocha float, B_PorovnavaciCena float, B_PorovnavaciHodnota float, B_VynosovaPlocha float,
    B_VynosovaHrubyVynos float, B_VynosovaObsazenost float, B_VynosovaNaklady float, B_VynosovaKapitalizace float,
    B_VynosovaHodnota float, B_HodnotaPozemku float, B_Plocha float, B_PlochaPozemku float, B_ZastavenaPlocha float,
    B_ObestavenyProstor float, KupniCena float, KupniCenaZeDne timestamp, PolohaVObci int, NapojeniNaSite int,
    DopravniDostupnost int, Konstrukce int, Vytapeni int, StavebneTechnickyStavDomu int, RekonstrukceDomu int,
    RokDilciRekonstrukceDomu int, StavebneTechnickyStavBytu int, RekonstrukceBytu int, RokCelkoveRekonstrukceBytu int,
    RokDilciRekonstrukceBytu int, PovodnovaZona int, def_x float, def_y float);

CREATE TABLE dbo.REV_LV (
    ID_LV int, REV_ID numeric(20), ARCH_ID int, Stav int, Katastr int, LV int, Vlastniku int, DatumLV timestamp);

CREATE TABLE dbo.REV_Parcela (
    ID_Parcela int, REV_ID numeric(20), ARCH_ID int, Stav int, Katastr int, LV int, IdKN bigint, IsUsed boolean,
    parc_druh_cislovani int, parc_cislo int, parc_poddeleni int, typ_kod int, typ text, druh_kod int, druh text,
    vyuziti_kod int, vyuziti text, vymera int, SoucastiPozemkuJeStavba int, NaPozemkuJeStavba int,
    NaPozemkuJeJednotka int, NaPozemkuJePravo int, IdStavba bigint, def_x float, def_y float);

CREATE TABLE dbo.REV_Stavba (
    ID_Stavba int, REV_ID numeric(20), ARCH_ID int, Stav int, Katastr int, LV int, IdKN bigint, IsUsed boolean,
    typ_kod int, typ text, vyuziti_kod int, vyuziti text, cp text, StavbaSoucastiPozemku boolean,
    StavbaSoucastiPrava boolean, StavbaObsahujeJednotky boolean, HlavniNemovitost boolean, stavba_ruian_kod int,
    ref_parcela_IdKN bigint, def_x float, def_y float);

CREATE TABLE dbo.REV_Jednotka (
    ID_Jednotka int, REV_ID numeric(20), ARCH_ID int, Stav int, Katastr int, LV int, IsUsed boolean, IdKN bigint,
    CisloJednotky int, CisloStavby int, typ_kod int, typ text, vyuziti_kod int, vyuziti text, podil_citatel int,
    podil_jmenovatel int, Stavba_IdKN bigint, stavba_ruian_kod int, ref_parcela_IdKN bigint);

CREATE TABLE dbo.REV_Pravo (
    ID_Pravo int, REV_ID numeric(20), ARCH_ID int, Stav int, Katastr int, LV int, IsUsed boolean, IdKN bigint,
    ucel_kod int, ucel text, Stavba_IdKN bigint, ref_parcela_IdKN bigint);

CREATE TABLE dbo.REV_Stav (
    ID_Stav int, REV_ID numeric(20), ARCH_ID int, StavAutomat int, StavManual int, RegresAutomat int, RegresManual int);
