#include "valuation/methodology.h"

#include "foundation/rounding.h"

#include <cmath>

std::span<const Field> MetodikaCena::fields()
{
    static constexpr Field table[] = {
        field<&MetodikaCena::Cena_typ>("Cena_typ"),
        field<&MetodikaCena::Cena_trzni_stavby>("Cena_trzni_stavby"),
        field<&MetodikaCena::Cena_trzni_pozemky>("Cena_trzni_pozemky"),
        field<&MetodikaCena::Cena_trzni_jednotky>("Cena_trzni_jednotky"),
        field<&MetodikaCena::Cena_trzni_ps>("Cena_trzni_ps"),
        field<&MetodikaCena::Nakladova>("Nakladova"),
        field<&MetodikaCena::Nakladova_jednotka>("Nakladova_jednotka"),
        field<&MetodikaCena::Vynosova>("Vynosova"),
        field<&MetodikaCena::Vynosova_poz>("Vynosova_poz"),
        field<&MetodikaCena::Porovnavaci>("Porovnavaci"),
        field<&MetodikaCena::Porovnavaci_poz>("Porovnavaci_poz"),
    };
    return table;
}

std::span<const Field> DKarta_VynosVydaje::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_VynosVydaje::vydaj_nazev>("vydaj_nazev"),
        field<&DKarta_VynosVydaje::vydaj_typ>("vydaj_typ"),
        field<&DKarta_VynosVydaje::vydaj_proc>("vydaj_proc"),
        field<&DKarta_VynosVydaje::vydaj_castka>("vydaj_castka"),
    };
    return table;
}

// In hundreds, which a small amount would vanish in.
static double roundExpense(double amount)
{
    constexpr double small = 1000;
    return roundHalfUp(amount, std::abs(amount) < small ? 1 : 100);
}

void DKarta_VynosVydaje::Calculate(double totalIncome, double reproductionValue)
{
    if (vydaj_typ == Amount)
        vydaj_proc = 0;
    else if (vydaj_typ == PerCentOfIncome)
        vydaj_castka = roundExpense(totalIncome * vydaj_proc / 100);
    else if (vydaj_typ == PerCentOfReproduction)
        vydaj_castka = roundExpense(reproductionValue * vydaj_proc / 100);
}

std::span<const Field> VynosNaklady::fields()
{
    static constexpr Field table[] = {
        field<&VynosNaklady::kapitalizace_hromadne>("kapitalizace_hromadne"),
        field<&VynosNaklady::kapitalizace>("kapitalizace"),
        field<&VynosNaklady::vydaje_hromadne>("vydaje_hromadne"),
        field<&VynosNaklady::vydaje_vypocet>("vydaje_vypocet"),
        field<&VynosNaklady::Vydaje>("Vydaje"),
    };
    return table;
}

PM_PredmetExport::PM_PredmetExport(Mode mode)
    : mode(mode)
{
    const bool picked = mode == PickedProperties;
    NEM_KRAJ = picked;
    NEM_VLASTNIK = picked;
    NEM_VLASTNIK_PODIL = picked;
    NEM_JPV = picked;
    NEM_MAP = picked ? 0 : 1;
    NEM_MAP_M = picked ? 50 : 20;
}

std::span<const Field> PM_PredmetExport::fields()
{
    static constexpr Field table[] = {
        inMemory<&PM_PredmetExport::mode>(),
        field<&PM_PredmetExport::LV_VLASTNIK>("LV_VLASTNIK"),
        field<&PM_PredmetExport::LV_VLASTNIK_PODIL>("LV_VLASTNIK_PODIL"),
        field<&PM_PredmetExport::LV_JPV>("LV_JPV"),
        field<&PM_PredmetExport::LV_MAP>("LV_MAP"),
        field<&PM_PredmetExport::LV_OSM>("LV_OSM"),
        field<&PM_PredmetExport::LV_ZM>("LV_ZM"),
        field<&PM_PredmetExport::LV_OFOTO>("LV_OFOTO"),
        field<&PM_PredmetExport::LV_DIBAVOD>("LV_DIBAVOD"),
        field<&PM_PredmetExport::LV_MAP_M>("LV_MAP_M"),
        field<&PM_PredmetExport::LV_MAP_KEEP>("LV_MAP_KEEP"),
        field<&PM_PredmetExport::NEM_KRAJ>("NEM_KRAJ"),
        field<&PM_PredmetExport::NEM_VLASTNIK>("NEM_VLASTNIK"),
        field<&PM_PredmetExport::NEM_VLASTNIK_PODIL>("NEM_VLASTNIK_PODIL"),
        field<&PM_PredmetExport::NEM_JPV>("NEM_JPV"),
        field<&PM_PredmetExport::NEM_MAP>("NEM_MAP"),
        field<&PM_PredmetExport::NEM_OSM>("NEM_OSM"),
        field<&PM_PredmetExport::NEM_ZM>("NEM_ZM"),
        field<&PM_PredmetExport::NEM_OFOTO>("NEM_OFOTO"),
        field<&PM_PredmetExport::NEM_DIBAVOD>("NEM_DIBAVOD"),
        field<&PM_PredmetExport::NEM_MAP_M>("NEM_MAP_M"),
        field<&PM_PredmetExport::NEM_MAP_KEEP>("NEM_MAP_KEEP"),
        field<&PM_PredmetExport::ZPOZEMKY>("ZPOZEMKY"),
        field<&PM_PredmetExport::LES_POZEMKY>("LES_POZEMKY"),
        field<&PM_PredmetExport::OST_POZEMKY>("OST_POZEMKY"),
    };
    return table;
}

std::span<const Field> PM_Solar::fields()
{
    static constexpr Field table[] = {
        field<&PM_Solar::ENABLE>("ENABLE"),
        field<&PM_Solar::nominal_Wp>("nominal_Wp"),
        field<&PM_Solar::rozmer_x>("rozmer_x"),
        field<&PM_Solar::rozmer_y>("rozmer_y"),
        field<&PM_Solar::realizace_kc_fix>("realizace_kc_fix"),
        field<&PM_Solar::realizace_kc>("realizace_kc"),
        field<&PM_Solar::realizace_txt>("realizace_txt"),
        field<&PM_Solar::realizace10_kc_fix>("realizace10_kc_fix"),
        field<&PM_Solar::realizace10_kc>("realizace10_kc"),
        field<&PM_Solar::realizace10_txt>("realizace10_txt"),
        field<&PM_Solar::kWpX>("kWpX"),
        field<&PM_Solar::realizaceX_kc_fix>("realizaceX_kc_fix"),
        field<&PM_Solar::realizaceX_kc>("realizaceX_kc"),
        field<&PM_Solar::realizaceX_txt>("realizaceX_txt"),
        field<&PM_Solar::file_prefix>("file_prefix", {.fileName = true}),
        field<&PM_Solar::file_item>("file_item", {.item = "item"}),
        field<&PM_Solar::report_ident>("report_ident"),
        field<&PM_Solar::report_format>("report_format"),
        field<&PM_Solar::report_timing>("report_timing"),
    };
    return table;
}

std::span<const Field> PosudekMetodika::fields()
{
    static constexpr Field table[] = {
        field<&PosudekMetodika::CenaSB>("CenaSB"),
        field<&PosudekMetodika::DeveloperskyProjekt>("DeveloperskyProjekt"),
        field<&PosudekMetodika::ZemedelskePozemky>("ZemedelskePozemky"),
        field<&PosudekMetodika::soucasna>("MetodikaCena"),
        field<&PosudekMetodika::budouci>("MetodikaCena_Budouci"),
        field<&PosudekMetodika::zaokrouhlovani>("zaokrouhlovani"),
        field<&PosudekMetodika::K1>("K1"),
        field<&PosudekMetodika::K2>("K2"),
        field<&PosudekMetodika::K3>("K3"),
        field<&PosudekMetodika::KursEUR>("KursEUR"),
        field<&PosudekMetodika::pripojky_proc>("pripojky_proc"),
        field<&PosudekMetodika::VynosNaklady>("VynosNaklady"),
        field<&PosudekMetodika::Dibavod_disable>("Dibavod_disable"),
        field<&PosudekMetodika::SetupPrintPosudek>("SetupPrintPosudek"),
        field<&PosudekMetodika::SetupPrintPrehled>("SetupPrintPrehled"),
        field<&PosudekMetodika::Solar>("Solar"),
        field<&PosudekMetodika::Monitoring_ENABLE>("Monitoring_ENABLE"),
        inMemory<&PosudekMetodika::showWord>(),
        inMemory<&PosudekMetodika::changed>(),
    };
    return table;
}

// ---- code tables

static constexpr IdText priceTypes[] = {
    {0, "Tržní hodnota"},
    {1, "Obvyklá cena"},
    {2, "Věcná hodnota"},
    {3, "Likvidační hodnota"},
};
const CodeTable MetodikaCena::Cena_typTable = priceTypes;

static constexpr IdText marketMethods[] = {{0, "Porovnávací metodou"}, {1, "Výnosovou metodou"}};
const CodeTable MetodikaCena::Cena_trzniTable = marketMethods;

static constexpr IdText costUnits[] = {{0, "výpočet přes prostor [m3]"}, {1, "výpočet přes plochu [m2]"}};
const CodeTable MetodikaCena::Nakladova_jednotkaTable = costUnits;

static constexpr IdText landInIncome[] = {{0, "NE"}, {1, "ANO - jen pro vybrané"}};
const CodeTable MetodikaCena::Vynosova_pozTable = landInIncome;

static constexpr IdText surroundings[] = {{20, "+ 20m"}, {50, "+ 50m"}, {100, "+ 100m"}};
const CodeTable PM_PredmetExport::OkoliTable = surroundings;

// A file's name may hold all of them, a report's header the first six.
static constexpr IdText fileItem[] = {
    {0, ""},
    {1, "ISKN id stavby"},
    {2, "RUIAN kod stavby"},
    {3, "ASSET_ID"},
    {4, "REV_ID"},
    {5, "CLUID"},
    {6, "PLEDRA KLIENT (text)"},
    {7, "ICO z LV"},
    {8, "VLASTNIK z LV (text)"},
    {9, "N (pro nevhodné)"},
};
const CodeTable PM_Solar::file_itemTable = fileItem;
const CodeTable PM_Solar::report_identTable = CodeTable(fileItem).first(6);

static constexpr IdText reportFormat[] = {{0, "PDF"}, {1, "Word"}, {2, "PDF + Word"}};
const CodeTable PM_Solar::report_formatTable = reportFormat;

static constexpr IdText multiples[] = {
    {0, "Automaticky"}, {1, "1"}, {10, "10"}, {100, "100"}, {1000, "1 000"}, {10000, "10 000"}, {100000, "100 000"},
};
const CodeTable PosudekMetodika::zaokrouhlovaniTable = multiples;
