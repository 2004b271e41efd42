#include "valuation/head.h"

#include "cadastre/registers/territorytables.h"
#include "valuation/banks.h"

std::span<const Field> Adresa::fields()
{
    static constexpr Field table[] = {
        field<&Adresa::KatastrKod>("KatastrKod"),
        field<&Adresa::ObecKod>("ObecKod"),
        field<&Adresa::CastObce>("CastObce"),
        field<&Adresa::Momc>("Momc"),
        field<&Adresa::AdresniMistoKod>("AdresniMistoKod"),
        field<&Adresa::UliceKod>("UliceKod"),
        field<&Adresa::UliceNazev>("UliceNazev"),
        field<&Adresa::typCisloDomovni>("typCisloDomovni"),
        field<&Adresa::CisloDomovni>("CisloDomovni"),
        field<&Adresa::CisloOrientacni>("CisloOrientacni"),
        field<&Adresa::CisloOrientacniPismeno>("CisloOrientacniPismeno"),
        inMemory<&Adresa::PSC>(),
        field<&Adresa::POS_X>("POS_X", {.decimals = 2}),
        field<&Adresa::POS_Y>("POS_Y", {.decimals = 2}),
    };
    return table;
}

QString Adresa::FormatAddress() const
{
    AresSubjekt seat;
    seat.nazevUlice = UliceNazev;
    seat.nazevCastiObce = CASTOBCE_Table.name(CastObce);
    seat.nazevObce = OBEC_Table.name(ObecKod);
    seat.nazevMestskehoObvodu = MOMC_Table.name(Momc);
    seat.typCisloDomovni = typCisloDomovni;
    seat.cisloDomovni = CisloDomovni;
    seat.cisloOrientacni = CisloOrientacni;
    seat.cisloOrientacniPismeno = CisloOrientacniPismeno;
    seat.psc = PSC;
    return seat.FormatAddressLines();
}

Adresa::Details Adresa::FormatDetails(bool withPosition) const
{
    Details details;
    if (const KuRow *territory = KU_Table.find(KatastrKod)) {
        const auto add = [&](const char *name, const auto &table, quint32 code) {
            if (const auto *row = table.find(code))
                details.emplace_back(name, row->nazev);
        };
        add("Kraj:", KRAJ_Table, territory->kraj);
        add("Okres:", OKRES_Table, territory->okres);
        add("Obec:", OBEC_Table, territory->obec);
        details.emplace_back("KÚ:", QString("%1  [%2]").arg(territory->nazev).arg(KatastrKod));
    }
    if (withPosition && AdresniMistoKod != 0)
        details.emplace_back("Adr. místo:", QString::number(AdresniMistoKod));
    if (withPosition && POS_X != 0)
        details.emplace_back("POS:", QString("%1, %2").arg(POS_X, 0, 'f', 2).arg(POS_Y, 0, 'f', 2));
    return details;
}

std::span<const Field> PosudekHead::fields()
{
    static constexpr Field table[] = {
        inherits<PosudekHead, PosudekBase>(),
        field<&PosudekHead::Odhad_Zp>("Odhad_Zp"),
        field<&PosudekHead::Nazev_dlouhy>("Nazev_dlouhy"),
        field<&PosudekHead::UcelKod>("UcelKod"),
        field<&PosudekHead::Ucel>("Ucel"),
        field<&PosudekHead::UcelJiny>("UcelJiny"),
        field<&PosudekHead::zpracovano>("zpracovano"),
        field<&PosudekHead::ke_dni>("ke_dni"),
        field<&PosudekHead::hasDayOfExtract>("ke_dni_podle_LV", {.optional = true}),
        field<&PosudekHead::Vyhotoveni_tisk>("Vyhotoveni_tisk"),
        field<&PosudekHead::Vyhotoveni_el>("Vyhotoveni_el"),
        field<&PosudekHead::PredmetKod>("PredmetKod"),
        field<&PosudekHead::PredmetText>("PredmetText"),
        field<&PosudekHead::objednatel>("objednatel"),
        field<&PosudekHead::adresa>("adresa"),
        field<&PosudekHead::ZnalecKod>("ZnalecKod"),
        field<&PosudekHead::ZP_EV>("ZP_EV"),
        field<&PosudekHead::ZP_Obor1>("ZP_Obor1"),
        field<&PosudekHead::ZP_Obor2>("ZP_Obor2"),
        field<&PosudekHead::WSDP_UcelKod>("WSDP_UcelKod"),
        field<&PosudekHead::CisloJednaci>("CisloJednaci"),
        field<&PosudekHead::Dolozka_127_ors>("Dolozka_127_ors"),
        field<&PosudekHead::banka_pro>("banka_pro"),
        field<&PosudekHead::banka_ico>("banka_ico"),
        field<&PosudekHead::banka>("banka"),
        field<&PosudekHead::banka_objednavka_dne>("banka_objednavka_dne"),
        field<&PosudekHead::banka_ucel_kod>("banka_ucel_kod"),
        field<&PosudekHead::banka_ucel_txt>("banka_ucel_txt"),
        field<&PosudekHead::banka_ID>("banka_ID"),
        field<&PosudekHead::banka_poradce>("banka_poradce"),
        field<&PosudekHead::banka_poradce_telefon>("banka_poradce_telefon"),
        field<&PosudekHead::banka_poradce_email>("banka_poradce_email"),
        field<&PosudekHead::shodny_platce>("shodny_platce"),
        field<&PosudekHead::platce>("platce"),
        field<&PosudekHead::ku_no>("ku_no"),
        field<&PosudekHead::lv_no>("lv_no"),
        field<&PosudekHead::parcely_no>("parcely_no"),
        field<&PosudekHead::stavby_sam_no>("stavby_sam_no"),
        field<&PosudekHead::stavby_souc_no>("stavby_souc_no"),
        field<&PosudekHead::jednotky_no>("jednotky_no"),
        field<&PosudekHead::ps_no>("ps_no"),
        field<&PosudekHead::pze_no>("pze_no"),
        field<&PosudekHead::vymera_parcel>("vymera_parcel"),
        inMemory<&PosudekHead::changed>(),
        inMemory<&PosudekHead::damaged>(),
        inMemory<&PosudekHead::renamed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText kinds[] = {{0, "Ocenění"}, {1, "Znalecký posudek"}};
const CodeTable PosudekHead::Odhad_ZpTable = kinds;

static constexpr IdText purposes[] = {
    {0, ""},
    {1, "úvěrové jednání"},
    {6, "přecenění zajištění úvěru"},
    {2, "sjednání ceny při prodeji"},
    {3, "dědictví"},
    {4, "vypořádání podílového spoluvlastnictví"},
    {5, "vypořádání SJM"},
    {10, "insolvenční řízení"},
    {100, "jiný ..."},
};
const CodeTable PosudekHead::UcelTable = purposes;

static constexpr IdText subjects[] = {
    {0, ""},
    {100, "byt"},
    {101, "nebytová jednotka"},
    {separatorId, ""},
    {7, "rodinný dům"},
    {6, "bytový dům"},
    {103, "pozemek"},
    {8, "stavba pro rodinnou rekreaci"},
    {9, "stavba pro shromažďování většího počtu osob"},
    {10, "stavba pro obchod"},
    {11, "stavba ubytovacího zařízení"},
    {12, "stavba pro výrobu a skladování"},
    {13, "zemědělská stavba / areál"},
    {14, "stavba pro administrativu"},
    {15, "stavba občanského vybavení"},
    {16, "stavba technického vybavení"},
    {17, "stavba pro dopravu"},
    {18, "garáž"},
    {19, "jiná stavba"},
    {20, "víceúčelová stavba"},
    {separatorId, ""},
    {102, "areál"},
    {104, "čerpací stanice"},
    {105, "developerský projekt"},
};
const CodeTable PosudekHead::PredmetTable = subjects;

// The banks' company numbers.
static constexpr IdText banks[] = {
    {Banka_CS_Cfg::ICO, "Česká spořitelna, a.s."},  {Banka_FIO_Cfg::ICO, "Fio banka, a.s."}, {separatorId, ""},
    {1350, "Československá obchodní banka, a. s."}, {25672720, "MONETA Money Bank, a.s."},   {separatorId, ""},
    {1, "- Jiná (nepodporovaná) banka -"},
};
const CodeTable PosudekHead::BankaTable = banks;

static constexpr IdText loanPurposes[] = {
    {0, ""},        {1, "koupě"}, {2, "výstavba"}, {3, "změna stavby"}, {4, "rekonstrukce"}, {5, "refinancování"},
    {6, "leasing"}, {7, "jiné"},
};
const CodeTable PosudekHead::BankaUcelTable = loanPurposes;

static constexpr IdText expertFields[] = {{1, "Ekonomika - Oceňování nemovitých věcí"}};
const CodeTable PosudekHead::ZP_OborTable = expertFields;
