#include "valuation/comparables.h"

std::span<const Field> PorovnavaciDB::fields()
{
    static constexpr Field table[] = {
        field<&PorovnavaciDB::obec_kod>("obec_kod"),
        field<&PorovnavaciDB::ID>("ID"),
        field<&PorovnavaciDB::licence>("licence"),
        field<&PorovnavaciDB::autor>("autor"),
        field<&PorovnavaciDB::vytvoreno>("vytvoreno"),
        field<&PorovnavaciDB::upraveno>("upraveno"),
        field<&PorovnavaciDB::datum>("datum"),
        field<&PorovnavaciDB::typ>("typ"),
        field<&PorovnavaciDB::kategorie_druh>("kategorie_druh"),
        field<&PorovnavaciDB::kategorie_vyuziti>("kategorie_vyuziti"),
        field<&PorovnavaciDB::kategorie_txt>("kategorie_txt"),
        field<&PorovnavaciDB::kategorie_jednotka>("kategorie_jednotka"),
        field<&PorovnavaciDB::KatuzeKod>("KatuzeKod"),
        field<&PorovnavaciDB::CastObce>("CastObce"),
        field<&PorovnavaciDB::Momc>("Momc"),
        field<&PorovnavaciDB::POS_lat>("POS_lat", {.decimals = 13}),
        field<&PorovnavaciDB::POS_lon>("POS_lon", {.decimals = 13}),
        field<&PorovnavaciDB::BOX_lb_lat>("BOX_lb_lat", {.decimals = 13}),
        field<&PorovnavaciDB::BOX_lb_lon>("BOX_lb_lon", {.decimals = 13}),
        field<&PorovnavaciDB::BOX_rt_lat>("BOX_rt_lat", {.decimals = 13}),
        field<&PorovnavaciDB::BOX_rt_lon>("BOX_rt_lon", {.decimals = 13}),
        field<&PorovnavaciDB::zdroj>("zdroj"),
        field<&PorovnavaciDB::nazev>("nazev"),
        field<&PorovnavaciDB::lokalita>("lokalita"),
        field<&PorovnavaciDB::dispozice>("dispozice"),
        field<&PorovnavaciDB::popis>("popis"),
        field<&PorovnavaciDB::url>("url"),
        field<&PorovnavaciDB::penb>("penb"),
        field<&PorovnavaciDB::penb_vyhlaska>("penb_vyhlaska"),
        field<&PorovnavaciDB::vyber_cena>("vyber_cena"),
        field<&PorovnavaciDB::vymera>("vymera"),
        field<&PorovnavaciDB::vymera_zadana>("vymera_zadana"),
        field<&PorovnavaciDB::cena>("cena"),
        field<&PorovnavaciDB::cena_m2>("cena_m2"),
        field<&PorovnavaciDB::ob_prostor>("ob_prostor"),
        field<&PorovnavaciDB::zast_plocha>("zast_plocha"),
        field<&PorovnavaciDB::pozemek>("pozemek"),
        field<&PorovnavaciDB::osm_okoli>("osm_okoli"),
        field<&PorovnavaciDB::orto_okoli>("orto_okoli"),
        inMemory<&PorovnavaciDB::changed>(),
    };
    return table;
}

std::span<const Field> PorovnavaciUpr::fields()
{
    static constexpr Field table[] = {
        field<&PorovnavaciUpr::obec_kod>("obec_kod"),
        field<&PorovnavaciUpr::ID>("ID"),
        field<&PorovnavaciUpr::K1>("K1"),
        field<&PorovnavaciUpr::K1_popis>("K1_popis"),
        field<&PorovnavaciUpr::K2>("K2"),
        field<&PorovnavaciUpr::K2_popis>("K2_popis"),
        field<&PorovnavaciUpr::K3>("K3"),
        field<&PorovnavaciUpr::K3_popis>("K3_popis"),
        field<&PorovnavaciUpr::K4>("K4"),
        field<&PorovnavaciUpr::K4_popis>("K4_popis"),
        field<&PorovnavaciUpr::K5>("K5"),
        field<&PorovnavaciUpr::K5_popis>("K5_popis"),
        field<&PorovnavaciUpr::K6>("K6"),
        field<&PorovnavaciUpr::K6_popis>("K6_popis"),
        field<&PorovnavaciUpr::K7>("K7"),
        field<&PorovnavaciUpr::K7_popis>("K7_popis"),
        field<&PorovnavaciUpr::zduvodneni>("zduvodneni"),
        field<&PorovnavaciUpr::KC>("KC"),
        field<&PorovnavaciUpr::cena_m2>("cena_m2"),
        field<&PorovnavaciUpr::disabled>("disabled"),
        inMemory<&PorovnavaciUpr::changed>(),
    };
    return table;
}

std::span<const Field> AnalyzaVyhodnoceniItem::fields()
{
    static constexpr Field table[] = {
        field<&AnalyzaVyhodnoceniItem::kategorie_druh>("kategorie_druh"),
        field<&AnalyzaVyhodnoceniItem::kategorie_vyuziti>("kategorie_vyuziti"),
        field<&AnalyzaVyhodnoceniItem::cena_m2_1>("cena_m2_1"),
        field<&AnalyzaVyhodnoceniItem::cena_m2_2>("cena_m2_2"),
        field<&AnalyzaVyhodnoceniItem::cena_prumer>("cena_prumer"),
        field<&AnalyzaVyhodnoceniItem::cena_median>("cena_median"),
        field<&AnalyzaVyhodnoceniItem::cena_vyber>("cena_vyber"),
        field<&AnalyzaVyhodnoceniItem::cena_user>("cena_user"),
        field<&AnalyzaVyhodnoceniItem::vyhodnoceni>("vyhodnoceni"),
        field<&AnalyzaVyhodnoceniItem::print_mode>("print_mode"),
        inMemory<&AnalyzaVyhodnoceniItem::offers>(),
        inMemory<&AnalyzaVyhodnoceniItem::sales>(),
        inMemory<&AnalyzaVyhodnoceniItem::dataCards>(),
        inMemory<&AnalyzaVyhodnoceniItem::isInCards>(),
    };
    return table;
}

std::span<const Field> AnalyzaVyhodnoceni::fields()
{
    static constexpr Field table[] = {
        field<&AnalyzaVyhodnoceni::List>("List"),
        field<&AnalyzaVyhodnoceni::osm_okoli>("osm_okoli"),
    };
    return table;
}

std::optional<double> AnalyzaVyhodnoceni::chosenPrice(quint32 kategorie_druh) const
{
    const auto row = std::find_if(List.begin(), List.end(), [&](const AnalyzaVyhodnoceniItem &item) {
        return item.kategorie_druh == kategorie_druh;
    });
    if (row == List.end())
        return {};
    if (row->cena_vyber == AnalyzaVyhodnoceniItem::Own) // until it is typed, cards keep the price that they have
        return row->cena_user != 0 ? std::optional(row->cena_user) : std::nullopt;
    // Comparables without a price are counted, but give no statistics: a card then keeps what was entered.
    const bool hasStatistics = row->cena_m2_1 != 0 || row->cena_prumer != 0 || row->cena_median != 0;
    if (row->offers + row->sales == 0 || !hasStatistics)
        return {};
    return row->cena_vyber == AnalyzaVyhodnoceniItem::Median ? row->cena_median : row->cena_prumer;
}
