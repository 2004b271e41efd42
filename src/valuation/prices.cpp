#include "valuation/prices.h"

#include "valuation/comparables.h"

#include <tuple>

std::span<const Field> ZPCena::fields()
{
    static constexpr Field table[] = {
        field<&ZPCena::KATUZE_KOD>("KATUZE_KOD"), field<&ZPCena::CISLO_TEL>("CISLO_TEL"),
        field<&ZPCena::DRUPOZ_KOD>("DRUPOZ_KOD"), field<&ZPCena::ZPF>("ZPF"),
        field<&ZPCena::koeficient>("koeficient"), inMemory<&ZPCena::vymera>(),
    };
    return table;
}

bool operator<(const ZPCena &a, const ZPCena &b)
{
    return std::tie(a.KATUZE_KOD, a.CISLO_TEL, a.DRUPOZ_KOD, a.ZPF)
           < std::tie(b.KATUZE_KOD, b.CISLO_TEL, b.DRUPOZ_KOD, b.ZPF);
}

std::span<const Field> ZPCenaNakl::fields()
{
    static constexpr Field table[] = {
        field<&ZPCenaNakl::DRUPOZ_KOD>("DRUPOZ_KOD"),
        field<&ZPCenaNakl::cena_m2>("cena_m2"),
    };
    return table;
}

std::span<const Field> ZemedelskePozemkyCeny::fields()
{
    static constexpr Field table[] = {
        field<&ZemedelskePozemkyCeny::Metodika>("Metodika"),
        field<&ZemedelskePozemkyCeny::CenyNakl>("CenyNakl"),
        field<&ZemedelskePozemkyCeny::Ceny>("Ceny"),
        inMemory<&ZemedelskePozemkyCeny::changed>(),
    };
    return table;
}

std::optional<double> ZemedelskePozemkyCeny::GetCena(quint32 KU, quint32 LV, quint32 druh, quint32 ZPF,
                                                     const AnalyzaVyhodnoceni &analysis) const
{
    if (Metodika == WholeValuation)
        KU = 0;
    if (Metodika != BySheet)
        LV = 0;
    const auto row = std::find_if(Ceny.begin(), Ceny.end(), [&](const ZPCena &cena) {
        return std::tie(cena.KATUZE_KOD, cena.CISLO_TEL, cena.DRUPOZ_KOD, cena.ZPF) == std::tie(KU, LV, druh, ZPF);
    });
    if (row == Ceny.end())
        return {};
    return analysis.chosenPrice(druh).value_or(0) * (1 + row->koeficient / 100);
}

std::span<const Field> PosudekCeny::fields()
{
    static constexpr Field table[] = {
        field<&PosudekCeny::PredmetKod>("PredmetKod"),
        field<&PosudekCeny::PredmetText>("PredmetText"),
        field<&PosudekCeny::DatumKeDni>("DatumKeDni"),
        field<&PosudekCeny::KrajKod>("KrajKod"),
        field<&PosudekCeny::OkresKod>("OkresKod"),
        field<&PosudekCeny::ObecKod>("ObecKod"),
        field<&PosudekCeny::KatastrKod>("KatastrKod"),
        field<&PosudekCeny::CastObce>("CastObce"),
        field<&PosudekCeny::Ulice>("Ulice"),
        field<&PosudekCeny::CisloDomovni>("CisloDomovni"),
        field<&PosudekCeny::CisloOrientacni>("CisloOrientacni"),
        field<&PosudekCeny::CisloOrientacniPismeno>("CisloOrientacniPismeno"),
        field<&PosudekCeny::def_x>("def_x"),
        field<&PosudekCeny::def_y>("def_y"),
        field<&PosudekCeny::ObvyklaCena>("ObvyklaCena"),
        field<&PosudekCeny::CenaModel>("CenaModel"),
        field<&PosudekCeny::VecnaHodnota>("VecnaHodnota"),
        field<&PosudekCeny::ReprodukcniHodnota>("ReprodukcniHodnota"),
        field<&PosudekCeny::ZastavenaPlocha>("ZastavenaPlocha"),
        field<&PosudekCeny::ObestavenyProstor>("ObestavenyProstor"),
        field<&PosudekCeny::PodlahovaPlocha>("PodlahovaPlocha"),
        field<&PosudekCeny::VecnaOpotrebeni>("VecnaOpotrebeni"),
        field<&PosudekCeny::PorovnavaciHodnota>("PorovnavaciHodnota"),
        field<&PosudekCeny::PorovnavaciPlocha>("PorovnavaciPlocha"),
        field<&PosudekCeny::PorovnavaciJCena>("PorovnavaciJCena"),
        field<&PosudekCeny::VynosovaHodnota>("VynosovaHodnota"),
        field<&PosudekCeny::VynosovaPlocha>("VynosovaPlocha"),
        field<&PosudekCeny::VynosovaHrubyVynos>("VynosovaHrubyVynos"),
        field<&PosudekCeny::VynosovaObsazenost>("VynosovaObsazenost"),
        field<&PosudekCeny::VynosovaNaklady>("VynosovaNaklady"),
        field<&PosudekCeny::VynosovaKapitalizace>("VynosovaKapitalizace"),
        field<&PosudekCeny::PozemkyHodnota>("PozemkyHodnota"),
        field<&PosudekCeny::PozemkyVymera>("PozemkyVymera"),
        field<&PosudekCeny::KupniCena>("KupniCena"),
        field<&PosudekCeny::KupniCenaDatum>("KupniCenaDatum"),
        inMemory<&PosudekCeny::changed>(),
    };
    return table;
}
