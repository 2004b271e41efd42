#include "valuation/prices.h"

#include "valuation/comparables.h"

#include <algorithm>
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

static auto sortKey(const ZPCena &row)
{
    return std::tie(row.KATUZE_KOD, row.CISLO_TEL, row.DRUPOZ_KOD, row.ZPF);
}

bool operator<(const ZPCena &a, const ZPCena &b)
{
    return sortKey(a) < sortKey(b);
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

ZPCena ZemedelskePozemkyCeny::keyOf(quint32 KU, quint32 LV, quint32 druh, quint32 ZPF) const
{
    return {Metodika == WholeValuation ? 0 : KU, Metodika == BySheet ? LV : 0, druh, ZPF};
}

std::optional<double> ZemedelskePozemkyCeny::GetCena(quint32 KU, quint32 LV, quint32 druh, quint32 ZPF,
                                                     const AnalyzaVyhodnoceni &analysis) const
{
    const ZPCena key = keyOf(KU, LV, druh, ZPF);
    const auto row = std::ranges::find(Ceny, sortKey(key), sortKey);
    const std::optional<double> base = analysis.chosenPrice(druh);
    if (row == Ceny.end() || !base)
        return {};
    return *base * (1 + row->koeficient / 100);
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
