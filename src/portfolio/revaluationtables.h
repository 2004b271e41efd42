// The tables of the client's database of revaluations, as far as the program relies on them.
#pragma once

#include "portfolio/table.h"

// The head of a revaluation.
struct CREV_Oceneni : DbRow {
    qint32 ID_Oceneni = column("ID_Oceneni");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID"); // version in the archive
    Text<81> POSUDEK = column("POSUDEK");
    qint32 Zdroj = column("Zdroj");
    Text<81> ZIP_FNAME = column("ZIP_FNAME");
    qint32 TypKod = column("TypKod");
    Text<26> TypText = column("TypText");
    Text<81> Ucel = column("Ucel");
    Text<6> KrajKod = column("KrajKod");
    Text<7> OkresKod = column("OkresKod");
    qint32 ObecKod = column("ObecKod");
    qint32 KatastrKod = column("KatastrKod");
    Text<51> Obec = column("Obec");
    Text<81> Ulice = column("Ulice");
    quint32 cp = column("cp");
    quint32 ce = column("ce");
    DateDMY DatumVyhotoveni = column("DatumVyhotoveni");
    DateDMY DatumKeDni = column("DatumKeDni");
    bool BudouciStav = column("BudouciStav"); // the future state is valued
    quint32 s_lv = column("s_lv");
    quint32 s_parcely = column("s_parcely");
    quint32 s_stavby = column("s_stavby");
    quint32 s_jednotky = column("s_jednotky");
    quint32 s_prava = column("s_prava");
    quint32 b_lv = column("b_lv");
    quint32 b_parcely = column("b_parcely");
    quint32 b_stavby = column("b_stavby");
    quint32 b_jednotky = column("b_jednotky");
    quint32 b_prava = column("b_prava");
    Text<10000> ZduvodneniCeny = column("ZduvodneniCeny");
};

// Its values, of the current state (S_) and of the future one (B_).
struct CREV_Kontrola : DbRow {
    qint32 ID_Kontrola = column("ID_Kontrola");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    Text<81> POSUDEK = column("POSUDEK");
    quint32 Typ = column("Typ"); // 1 a correction by hand, 2 a valuation
    DateDMY DatumKontroly = column("DatumKontroly");
    quint32 PredmetKod = column("PredmetKod");
    Text<101> PredmetText = column("PredmetText");
    double S_ObvyklaCena = column("S_ObvyklaCena");
    double S_VecnaPlocha = column("S_VecnaPlocha");
    bool S_VecnaPlocha_err = column("S_VecnaPlocha_err");
    double S_VecnaHodnota = column("S_VecnaHodnota");
    double S_ReprodukcniHodnota = column("S_ReprodukcniHodnota");
    double S_ReprodukcniHodnotaProPojisteni = column("S_ReprodukcniHodnotaProPojisteni");
    double S_ReprodukcniHodnotaHlavniStavby = column("S_ReprodukcniHodnotaHlavniStavby");
    double S_PorovnavaciPlocha = column("S_PorovnavaciPlocha");
    double S_PorovnavaciCena = column("S_PorovnavaciCena");
    double S_PorovnavaciHodnota = column("S_PorovnavaciHodnota");
    double S_VynosovaPlocha = column("S_VynosovaPlocha");
    double S_VynosovaHrubyVynos = column("S_VynosovaHrubyVynos");
    double S_VynosovaObsazenost = column("S_VynosovaObsazenost");
    double S_VynosovaNaklady = column("S_VynosovaNaklady");
    double S_VynosovaKapitalizace = column("S_VynosovaKapitalizace");
    double S_VynosovaHodnota = column("S_VynosovaHodnota");
    double S_HodnotaPozemku = column("S_HodnotaPozemku");
    double S_Plocha = column("S_Plocha");
    double S_PlochaPozemku = column("S_PlochaPozemku");
    double S_ZastavenaPlocha = column("S_ZastavenaPlocha");
    double S_ObestavenyProstor = column("S_ObestavenyProstor");
    double B_ObvyklaCena = column("B_ObvyklaCena");
    double B_VecnaPlocha = column("B_VecnaPlocha");
    double B_VecnaHodnota = column("B_VecnaHodnota");
    double B_ReprodukcniHodnota = column("B_ReprodukcniHodnota");
    double B_ReprodukcniHodnotaProPojisteni = column("B_ReprodukcniHodnotaProPojisteni");
    double B_ReprodukcniHodnotaHlavniStavby = column("B_ReprodukcniHodnotaHlavniStavby");
    double B_PorovnavaciPlocha = column("B_PorovnavaciPlocha");
    double B_PorovnavaciCena = column("B_PorovnavaciCena");
    double B_PorovnavaciHodnota = column("B_PorovnavaciHodnota");
    double B_VynosovaPlocha = column("B_VynosovaPlocha");
    double B_VynosovaHrubyVynos = column("B_VynosovaHrubyVynos");
    double B_VynosovaObsazenost = column("B_VynosovaObsazenost");
    double B_VynosovaNaklady = column("B_VynosovaNaklady");
    double B_VynosovaKapitalizace = column("B_VynosovaKapitalizace");
    double B_VynosovaHodnota = column("B_VynosovaHodnota");
    double B_HodnotaPozemku = column("B_HodnotaPozemku");
    double B_Plocha = column("B_Plocha");
    double B_PlochaPozemku = column("B_PlochaPozemku");
    double B_ZastavenaPlocha = column("B_ZastavenaPlocha");
    double B_ObestavenyProstor = column("B_ObestavenyProstor");
    double KupniCena = column("KupniCena");
    DateDMY KupniCenaZeDne = column("KupniCenaZeDne");
    quint32 PolohaVObci = column("PolohaVObci");
    quint32 NapojeniNaSite = column("NapojeniNaSite"); // 1 electricity, 2 water, 4 sewer
    quint32 DopravniDostupnost = column("DopravniDostupnost");
    quint32 Konstrukce = column("Konstrukce");
    quint32 Vytapeni = column("Vytapeni");
    quint32 StavebneTechnickyStavDomu = column("StavebneTechnickyStavDomu");
    quint32 RekonstrukceDomu = column("RekonstrukceDomu");
    quint32 RokDilciRekonstrukceDomu = column("RokDilciRekonstrukceDomu");
    quint32 StavebneTechnickyStavBytu = column("StavebneTechnickyStavBytu");
    quint32 RekonstrukceBytu = column("RekonstrukceBytu");
    quint32 RokCelkoveRekonstrukceBytu = column("RokCelkoveRekonstrukceBytu");
    quint32 RokDilciRekonstrukceBytu = column("RokDilciRekonstrukceBytu");
    quint32 PovodnovaZona = column("PovodnovaZona");
    double def_x = column("def_x");
    double def_y = column("def_y");
};

struct CREV_LV : DbRow {
    qint32 ID_LV = column("ID_LV");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    quint32 Stav = column("Stav"); // 0 current, 1 future
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint32 Vlastniku = column("Vlastniku");
    DateDMY DatumLV = column("DatumLV");
};

struct CREV_Parcela : DbRow {
    quint32 ID_Parcela = column("ID_Parcela");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    quint32 Stav = column("Stav");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    quint64 IdKN = column("IdKN");
    bool IsUsed = column("IsUsed"); // belongs to what is valued
    quint32 parc_druh_cislovani = column("parc_druh_cislovani");
    quint32 parc_cislo = column("parc_cislo");
    quint32 parc_poddeleni = column("parc_poddeleni");
    quint32 typ_kod = column("typ_kod");
    Text<100> typ = column("typ");
    quint32 druh_kod = column("druh_kod");
    Text<100> druh = column("druh");
    qint32 vyuziti_kod = column("vyuziti_kod");
    Text<100> vyuziti = column("vyuziti");
    quint32 vymera = column("vymera");
    quint32 SoucastiPozemkuJeStavba = column("SoucastiPozemkuJeStavba");
    quint32 NaPozemkuJeStavba = column("NaPozemkuJeStavba");
    quint32 NaPozemkuJeJednotka = column("NaPozemkuJeJednotka");
    quint32 NaPozemkuJePravo = column("NaPozemkuJePravo");
    quint64 IdStavba = column("IdStavba"); // IdKN of the building that stands on it
    double def_x = column("def_x");
    double def_y = column("def_y");
};

struct CREV_Stavba : DbRow {
    quint32 ID_Stavba = column("ID_Stavba");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    quint32 Stav = column("Stav");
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
    bool HlavniNemovitost = column("HlavniNemovitost");
    quint32 stavba_ruian_kod = column("stavba_ruian_kod");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
    double def_x = column("def_x");
    double def_y = column("def_y");
};

struct CREV_Jednotka : DbRow {
    quint32 ID_Jednotka = column("ID_Jednotka");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    quint32 Stav = column("Stav");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    bool IsUsed = column("IsUsed");
    quint64 IdKN = column("IdKN");
    quint32 CisloJednotky = column("CisloJednotky");
    quint32 CisloStavby = column("CisloStavby");
    quint32 typ_kod = column("typ_kod");
    Text<100> typ = column("typ");
    qint32 vyuziti_kod = column("vyuziti_kod");
    Text<100> vyuziti = column("vyuziti");
    quint32 podil_citatel = column("podil_citatel");
    quint32 podil_jmenovatel = column("podil_jmenovatel");
    quint64 Stavba_IdKN = column("Stavba_IdKN");
    quint32 stavba_ruian_kod = column("stavba_ruian_kod");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
};

struct CREV_Pravo : DbRow {
    quint32 ID_Pravo = column("ID_Pravo");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    quint32 Stav = column("Stav");
    quint32 Katastr = column("Katastr");
    quint32 LV = column("LV");
    bool IsUsed = column("IsUsed");
    quint64 IdKN = column("IdKN");
    qint32 ucel_kod = column("ucel_kod");
    Text<100> ucel = column("ucel");
    quint64 Stavba_IdKN = column("Stavba_IdKN");
    quint64 ref_parcela_IdKN = column("ref_parcela_IdKN");
};

// The state of repair.
struct CREV_Stav : DbRow {
    qint32 ID_Stav = column("ID_Stav");
    quint64 REV_ID = column("REV_ID");
    quint32 ARCH_ID = column("ARCH_ID");
    qint32 StavAutomat = column("StavAutomat");
    qint32 StavManual = column("StavManual");
    qint32 RegresAutomat = column("RegresAutomat");
    qint32 RegresManual = column("RegresManual");
};
