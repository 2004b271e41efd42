#include "datacard/areas/areas.h"

#include "datacard/areas/storeys.h"
#include "datacard/facts/changes.h"
#include "foundation/rounding.h"
#include "valuation/comparables.h"

#include <tuple>

std::span<const Field> DKarta_Vymera_Cena::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Vymera_Cena::kategorie>("kategorie"),
        field<&DKarta_Vymera_Cena::podkategorie>("podkategorie"),
        field<&DKarta_Vymera_Cena::jcena>("jcena"),
        field<&DKarta_Vymera_Cena::hodnota>("hodnota"),
        field<&DKarta_Vymera_Cena::puvod>("puvod", {.optional = true}),
    };
    return table;
}

std::span<const Field> DKarta_Vymera_Item::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Vymera_Item::umisteni_ID>("umisteni_ID"),
        field<&DKarta_Vymera_Item::kategorie>("kategorie"),
        field<&DKarta_Vymera_Item::podkategorie>("podkategorie"),
        field<&DKarta_Vymera_Item::kategorie_txt>("kategorie_txt"),
        field<&DKarta_Vymera_Item::kategorie_jednotka>("kategorie_jednotka"),
        field<&DKarta_Vymera_Item::nazev>("nazev"),
        field<&DKarta_Vymera_Item::vymera_txt>("vymera_txt"),
        field<&DKarta_Vymera_Item::vymera>("vymera"),
        field<&DKarta_Vymera_Item::vymera_pod13>("vymera_pod13"),
        field<&DKarta_Vymera_Item::ks>("ks"),
        field<&DKarta_Vymera_Item::K1>("K1"),
        field<&DKarta_Vymera_Item::K2>("K2"),
        field<&DKarta_Vymera_Item::K3>("K3"),
        field<&DKarta_Vymera_Item::hodnota>("hodnota"),
        field<&DKarta_Vymera_Item::z_typ_kod>("z_typ_kod"),
        field<&DKarta_Vymera_Item::z_calc_flag>("z_calc_flag"),
        field<&DKarta_Vymera_Item::z_typ_txt>("z_typ_txt"),
        field<&DKarta_Vymera_Item::z_koef>("z_koef"),
        field<&DKarta_Vymera_Item::z_vymera>("z_vymera"),
        field<&DKarta_Vymera_Item::z_redukce>("z_redukce"),
    };
    return table;
}

std::span<const Field> DKarta_Vymery::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Vymery::zdroj>("zdroj"),
        field<&DKarta_Vymery::zap_plochy>("zap_plochy"),
        field<&DKarta_Vymery::K1>("K1"),
        field<&DKarta_Vymery::K2>("K2"),
        field<&DKarta_Vymery::K3>("K3"),
        field<&DKarta_Vymery::Vymery>("Vymery"),
        field<&DKarta_Vymery::Ceny_Lock>("Ceny_Lock"),
        field<&DKarta_Vymery::Ceny>("Ceny"),
        field<&DKarta_Vymery::PodlahovaPlocha>("PodlahovaPlocha"),
        field<&DKarta_Vymery::PlochaBytova>("PlochaBytova"),
        field<&DKarta_Vymery::PlochaNebytova>("PlochaNebytova"),
        field<&DKarta_Vymery::PPHlavnichMistnosti>("PPHlavnichMistnosti"),
        field<&DKarta_Vymery::PPBalkon>("PPBalkon"),
        field<&DKarta_Vymery::PPTerasa>("PPTerasa"),
        field<&DKarta_Vymery::PPSklad>("PPSklad"),
        field<&DKarta_Vymery::PPGaraz>("PPGaraz"),
        field<&DKarta_Vymery::GarazVObjektu>("GarazVObjektu"),
        field<&DKarta_Vymery::GarazPocetStani>("GarazPocetStani"),
        field<&DKarta_Vymery::ZapocitatelnaPlocha>("ZapocitatelnaPlocha"),
        field<&DKarta_Vymery::celkem_hodnota>("celkem_hodnota"),
        field<&DKarta_Vymery::korekce_proc>("korekce_proc"),
        field<&DKarta_Vymery::korekce>("korekce"),
        field<&DKarta_Vymery::komentar>("komentar"),
        field<&DKarta_Vymery::PorovnavaciHodnota>("PorovnavaciHodnota"),
        field<&DKarta_Vymery::PorovnavaciPlocha>("PorovnavaciPlocha"),
        field<&DKarta_Vymery::PorovnavaciCena>("PorovnavaciCena"),
        field<&DKarta_Vymery::ZapocitatelnaPlocha>("ZapocitatelnaPlocha", {.use = FieldForm::Repeated}),
        field<&DKarta_Vymery::Stani_ks>("Stani_ks"),
        field<&DKarta_Vymery::Stani_m2>("Stani_m2"),
        inMemory<&DKarta_Vymery::categorySums>(),
        inMemory<&DKarta_Vymery::storeySums>(),
    };
    return table;
}

// ---- unit prices

bool noteOrigins(std::vector<DKarta_Vymera_Cena> &prices, bool areLocked, const AnalyzaVyhodnoceni &analysis)
{
    bool hasLost = false;
    for (DKarta_Vymera_Cena &price : prices)
        hasLost |= noteOrigin(price.puvod, areLocked, price.jcena, analysis.chosenPrice(price.kategorie));
    return hasLost;
}

DKarta_Vymera_Cena *DKarta_Vymery::GetJCena(quint32 kategorie, quint32 podkategorie, const AnalyzaVyhodnoceni &market)
{
    if (kategorie == category::None)
        return nullptr;
    const auto last = std::find_if(Ceny.rbegin(), Ceny.rend(), ofCategory(kategorie, podkategorie));
    DKarta_Vymera_Cena &price =
        last != Ceny.rend() ? *last : Ceny.emplace_back(DKarta_Vymera_Cena{kategorie, podkategorie});
    if (Ceny_Lock)
        price.jcena = market.chosenPrice(kategorie).value_or(price.jcena);
    return &price;
}

static double unitPriceOf(const AreaRow &row, DKarta_Vymery &areas, const AnalyzaVyhodnoceni &market)
{
    const DKarta_Vymera_Cena *price = areas.GetJCena(row.kategorie, row.podkategorie, market);
    return price ? price->jcena : 0;
}

// ---- rows

void DKarta_Vymera_Item::setCountableType(const CountableType &type)
{
    z_typ_kod = type.code;
    z_calc_flag = type.flags;
    z_typ_txt = type.shortText;
    z_koef = type.coefficient;
}

bool DKarta_Vymera_Item::countsOnItsStorey() const
{
    return !(z_calc_flag & CountableType::GroundFloorOnly) || umisteni_ID == groundFloor;
}

static void clearCountableType(DKarta_Vymera_Item &row)
{
    row.z_typ_kod = row.z_calc_flag = 0;
    row.z_typ_txt = QString();
    row.z_koef = 0;
    row.z_redukce = false;
}

// Values a row without regard to the others; true when it is valued by its countable area.
static bool valueAlone(DKarta_Vymera_Item &row, DKarta_Vymery &areas, const AnalyzaVyhodnoceni &market)
{
    const double price = unitPriceOf(row, areas, market);
    const bool isResidential = row.kategorie == category::Residential;
    if (!isResidential)
        clearCountableType(row);
    row.z_vymera = 0;
    if (!isResidential || !areas.zap_plochy) {
        row.hodnota = withCoefficients(row.quantity() * price, row, areas);
        return false;
    }

    row.z_redukce = false;
    if (row.kategorie_jednotka == AreaUnit::Pieces) {
        row.hodnota = row.ks * price;
        return false;
    }
    if (row.countsOnItsStorey() && row.kategorie_jednotka == AreaUnit::SquareMetres)
        row.z_vymera = std::max(0.0, row.vymera - row.vymera_pod13) * row.z_koef;
    row.hodnota = row.z_vymera * price;
    return true;
}

// The 20 % rule: balconies and terraces count by half, and together at most a fifth of the other countable area.
static void limitBalconies(DKarta_Vymery &areas, const AnalyzaVyhodnoceni &market)
{
    double balconies = 0, others = 0;
    for (const DKarta_Vymera_Item &row : areas.Vymery) {
        if (row.z_calc_flag & CountableType::BalconyLike)
            balconies += row.vymera;
        else
            others += row.z_vymera;
    }
    const double allowed = 0.2 * others, claimed = 0.5 * balconies;
    if (balconies == 0 || allowed >= claimed)
        return;
    for (DKarta_Vymera_Item &row : areas.Vymery) {
        if (!(row.z_calc_flag & CountableType::BalconyLike))
            continue;
        row.z_vymera = row.z_koef * row.vymera * allowed / claimed;
        row.z_redukce = true;
        row.hodnota = row.z_vymera * unitPriceOf(row, areas, market);
    }
}

bool DKarta_Vymera_Item::Calculate(DKarta_Vymery &areas, const AnalyzaVyhodnoceni &market)
{
    const bool wasReduced = z_redukce;
    if (!valueAlone(*this, areas, market))
        return false;
    limitBalconies(areas, market);
    return wasReduced || std::ranges::any_of(areas.Vymery, &DKarta_Vymera_Item::z_redukce);
}

// ---- the value

bool DKarta_Vymery::Calculate(const AnalyzaVyhodnoceni &market)
{
    // The limit comes after all rows. Between them it would see the old areas of those that follow.
    bool hasCountableRows = false;
    for (DKarta_Vymera_Item &row : Vymery)
        hasCountableRows |= valueAlone(row, *this, market);
    if (hasCountableRows)
        limitBalconies(*this, market);
    RebuildSums();
    return CalculateHodnota();
}

bool DKarta_Vymery::CalculateHodnota()
{
    const double value = categorySums.empty() ? 0 : categorySums.front().hodnota;
    PorovnavaciPlocha = categorySums.empty() ? 0 : categorySums.front().vymera;
    korekce = korekce_proc / 100 * value;
    PorovnavaciCena = PorovnavaciPlocha != 0 ? (value + korekce) / PorovnavaciPlocha : 0;
    return Changes().store(PorovnavaciHodnota, roundHalfUp(value + korekce));
}

// ---- order

bool CompareVymeraItems(const DKarta_Vymera_Item &a, const DKarta_Vymera_Item &b)
{
    return std::tie(a.umisteni_ID, a.kategorie, *a.nazev) < std::tie(b.umisteni_ID, b.kategorie, *b.nazev);
}

bool DKarta_Vymery::sortRows()
{
    return sortRowsBy(Vymery, CompareVymeraItems);
}
