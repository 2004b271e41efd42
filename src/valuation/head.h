// The head of a valuation: what its title page and its order say.
#pragma once

#include "foundation/codetable.h"
#include "valuation/clients.h"
#include "valuation/identity.h"

// The address of the main property.
struct Adresa {
    using Details = QList<std::pair<QString, QString>>; // names with their values

    static constexpr const char *element = "";
    static std::span<const Field> fields();

    quint32 KatastrKod = 0;
    quint32 ObecKod = 0;
    quint32 CastObce = 0;
    quint32 Momc = 0;
    quint32 AdresniMistoKod = 0;
    quint32 UliceKod = 0;
    Text<50> UliceNazev;
    quint32 typCisloDomovni = 1; // 1 "č.p.", 2 "č.e."
    quint32 CisloDomovni = 0;
    quint32 CisloOrientacni = 0;
    Text<2> CisloOrientacniPismeno;
    quint32 PSC = 0; // comes from the register with the main property; no file holds it
    double POS_X = 0;
    double POS_Y = 0;

    // As on an envelope, in two or three lines.
    QString FormatAddress() const;
    // Region, district, municipality and territory of the address, with the address point on request.
    Details FormatDetails(bool withPosition) const;
};

struct PosudekHead : PosudekBase {
    static constexpr const char *fileRoot = "Nem_head";
    static std::span<const Field> fields();

    static constexpr quint32 otherPurpose = 100; // which UcelJiny tells
    static const CodeTable Odhad_ZpTable, UcelTable, PredmetTable, BankaTable, BankaUcelTable, ZP_OborTable;

    quint32 Odhad_Zp = 0;
    Text<200> Nazev_dlouhy;
    quint32 UcelKod = 0;
    Text<80> Ucel;
    Text<300> UcelJiny;
    DateDMY zpracovano;
    DateDMY ke_dni;               // the day at which the present state is valued
    bool hasDayOfExtract = false; // the program took that day from an ownership sheet
    quint32 Vyhotoveni_tisk = 1;
    bool Vyhotoveni_el = true;
    quint32 PredmetKod = 0;
    Text<64> PredmetText;
    Objednatel objednatel;
    Adresa adresa;

    // an expert's opinion
    quint32 ZnalecKod = 0;
    Text<40> ZP_EV;
    Text<80> ZP_Obor1 = "Ekonomika - Oceňování nemovitých věcí";
    Text<80> ZP_Obor2;
    quint32 WSDP_UcelKod = 0;
    Text<40> CisloJednaci;
    bool Dolozka_127_ors = false;

    // a bank's order
    bool banka_pro = false;
    quint64 banka_ico = 0; // 0 none, 1 one that only its name tells
    Text<100> banka;
    DateDMY banka_objednavka_dne;
    quint32 banka_ucel_kod = 0;
    Text<40> banka_ucel_txt;
    Text<40> banka_ID;
    Text<60> banka_poradce;
    Text<20> banka_poradce_telefon;
    Text<40> banka_poradce_email;
    bool shodny_platce = false;
    Objednatel platce;

    // how much is valued
    quint32 ku_no = 0;
    quint32 lv_no = 0;
    quint32 parcely_no = 0;
    quint32 stavby_sam_no = 0;
    quint32 stavby_souc_no = 0;
    quint32 jednotky_no = 0;
    quint32 ps_no = 0;
    quint32 pze_no = 0;
    quint32 vymera_parcel = 0;

    bool changed = false;
    bool damaged = false; // in a list: its file is missing or can't be read, and all that is known is its folder's name
    bool renamed = false; // in a list: somebody has given its folder another name by hand, so that it can't be opened
};
