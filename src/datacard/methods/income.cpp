#include "datacard/methods/income.h"

#include "foundation/rounding.h"
#include "valuation/comparables.h"

#include <tuple>

std::span<const Field> DKarta_VynosNepronajate::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_VynosNepronajate::umisteni_ID>("umisteni_ID"),
        field<&DKarta_VynosNepronajate::kategorie>("kategorie"),
        field<&DKarta_VynosNepronajate::podkategorie>("podkategorie"),
        field<&DKarta_VynosNepronajate::kategorie_txt>("kategorie_txt"),
        field<&DKarta_VynosNepronajate::kategorie_jednotka>("kategorie_jednotka"),
        field<&DKarta_VynosNepronajate::nazev>("nazev"),
        field<&DKarta_VynosNepronajate::vymera>("vymera"),
        field<&DKarta_VynosNepronajate::ks>("ks"),
        field<&DKarta_VynosNepronajate::K1>("K1"),
        field<&DKarta_VynosNepronajate::K2>("K2"),
        field<&DKarta_VynosNepronajate::K3>("K3"),
        field<&DKarta_VynosNepronajate::ob_mena_kod>("ob_mena_kod"),
        field<&DKarta_VynosNepronajate::ob_najem_m2_mesic>("ob_najem_m2_mesic"),
        field<&DKarta_VynosNepronajate::najem_rok>("najem_rok"),
    };
    return table;
}

std::span<const Field> TakenOverArea::fields()
{
    static constexpr Field table[] = {
        field<&TakenOverArea::kategorie>("kategorie"),
        field<&TakenOverArea::podkategorie>("podkategorie"),
        field<&TakenOverArea::quantity>("mnozstvi"),
    };
    return table;
}

std::span<const Field> DKarta_Vynosova::fields()
{
    static constexpr Field table[] = {
        field<&DKarta_Vynosova::K1>("K1"),
        field<&DKarta_Vynosova::K2>("K2"),
        field<&DKarta_Vynosova::K3>("K3"),
        field<&DKarta_Vynosova::Ceny_Lock>("Ceny_Lock"),
        field<&DKarta_Vynosova::pronajate_m2>("pronajate_m2"),
        field<&DKarta_Vynosova::nepronajate_m2>("nepronajate_m2"),
        field<&DKarta_Vynosova::pronajate_prijem>("pronajate_prijem"),
        field<&DKarta_Vynosova::nepronajate_prijem>("nepronajate_prijem"),
        field<&DKarta_Vynosova::prijem_celkem>("prijem_celkem"),
        field<&DKarta_Vynosova::ztraty_neobsazenost_proc>("ztraty_neobsazenost_proc"),
        field<&DKarta_Vynosova::ztraty_neobsazenost>("ztraty_neobsazenost"),
        field<&DKarta_Vynosova::ztraty_slevy_proc>("ztraty_slevy_proc"),
        field<&DKarta_Vynosova::ztraty_slevy>("ztraty_slevy"),
        field<&DKarta_Vynosova::prijem_hruby>("prijem_hruby"),
        field<&DKarta_Vynosova::vydaje>("vydaje"),
        field<&DKarta_Vynosova::prijem_cisty>("prijem_cisty"),
        field<&DKarta_Vynosova::kapitalizace>("kapitalizace"),
        field<&DKarta_Vynosova::vynosova_hodnota>("vynosova_hodnota", {.decimals = 2}),
        field<&DKarta_Vynosova::komentar>("komentar"),
        field<&DKarta_Vynosova::Pronajate>("Pronajate"),
        field<&DKarta_Vynosova::Nepronajate>("Nepronajate"),
        field<&DKarta_Vynosova::takenOver>("PrevzateVymery", {.optional = true}),
        field<&DKarta_Vynosova::Vydaje>("Vydaje"),
        field<&DKarta_Vynosova::Ceny>("Ceny"),
        inMemory<&DKarta_Vynosova::SumK>(),
    };
    return table;
}

// ---- usual rents

DKarta_Vymera_Cena *DKarta_Vynosova::GetJCena(quint32 kategorie, quint32 podkategorie, const AnalyzaVyhodnoceni &rents)
{
    const auto rent = std::ranges::find_if(Ceny, ofCategory(kategorie, podkategorie));
    if (rent == Ceny.end())
        return nullptr;
    if (Ceny_Lock)
        rent->jcena = rents.chosenPrice(kategorie).value_or(rent->jcena);
    return &*rent;
}

bool DKarta_Vynosova::SyncCeny(const AnalyzaVyhodnoceni &rents, std::vector<DKarta_Vymera_Cena> &former)
{
    std::vector<DKarta_Vymera_Cena> used;
    for (const DKarta_Vymera_Cena &rent : Ceny) {
        const auto isAlike = ofCategory(rent.kategorie, rent.podkategorie);
        if (std::ranges::any_of(used, isAlike))
            continue;
        if (std::ranges::any_of(Nepronajate, isAlike)) {
            used.push_back(rent);
        } else {
            std::erase_if(former, isAlike);
            former.push_back(rent);
        }
    }
    bool changed = used.size() != Ceny.size();
    Ceny = used; // in place, since a table may be showing them

    for (const DKarta_VynosNepronajate &row : Nepronajate) {
        const auto isAlike = ofCategory(row.kategorie, row.podkategorie);
        if (std::ranges::none_of(Ceny, isAlike)) {
            const auto known = std::ranges::find_if(former, isAlike);
            Ceny.push_back(known != former.end() ? *known : DKarta_Vymera_Cena{row.kategorie, row.podkategorie});
            changed = true;
        }
        GetJCena(row.kategorie, row.podkategorie, rents); // takes over a locked rent
    }
    return changed;
}

// ---- rows

void DKarta_Vynosova::CalculatePronajate(int year, double rateOfEUR)
{
    for (DKarta_VynosPronajate &row : Pronajate)
        row.CalculateNajem(year, rateOfEUR);
}

double DKarta_Vynosova::CalculateNepronajate(DKarta_VynosNepronajate &row, const AnalyzaVyhodnoceni &rents)
{
    const DKarta_Vymera_Cena *usual = GetJCena(row.kategorie, row.podkategorie, rents);
    row.ob_najem_m2_mesic = withCoefficients(usual ? usual->jcena : 0, row, *this);
    row.najem_rok = roundHalfUp(row.quantity() * row.ob_najem_m2_mesic * 12);
    return row.najem_rok;
}

static bool byStoreyAndCategory(const AreaRow &a, const AreaRow &b)
{
    return std::tie(a.umisteni_ID, a.kategorie) < std::tie(b.umisteni_ID, b.kategorie);
}

bool DKarta_Vynosova::sortLeased()
{
    return sortRowsBy(Pronajate, byStoreyAndCategory);
}

bool DKarta_Vynosova::sortUnleased()
{
    return sortRowsBy(Nepronajate, byStoreyAndCategory);
}

bool DKarta_Vynosova::sortRows()
{
    const bool leasedMoved = sortLeased();
    return sortUnleased() || leasedMoved;
}

// ---- sums

DKarta_VynosSumK_Item::Figures &DKarta_VynosSumK_Item::Figures::operator+=(const Figures &other)
{
    vymera += other.vymera;
    ks += other.ks;
    prijem += other.prijem;
    return *this;
}

void DKarta_Vynosova::BuildSumK(std::span<const DKarta_Vymera_Sum> categorySums)
{
    using Item = DKarta_VynosSumK_Item;
    const auto itemOf = [this](const AreaRow &row) -> Item & {
        const auto item = std::ranges::find(SumK, row.kategorie, &Item::kategorie);
        return item != SumK.end() ? *item
                                  : SumK.emplace_back(Item{false, row.kategorie, row.podkategorie, row.kategorie_txt});
    };

    SumK.clear();
    for (const DKarta_Vymera_Sum &sum : categorySums)
        if (!sum.isTotal && (sum.vymera != 0 || sum.ks != 0))
            SumK.push_back({false, sum.kategorie, sum.podkategorie, sum.text, {sum.vymera, sum.ks}});
    for (const DKarta_VynosPronajate &row : Pronajate)
        if (row.counts())
            itemOf(row).leased += {row.vymera, row.ks, row.najem_rok};
    for (const DKarta_VynosNepronajate &row : Nepronajate)
        itemOf(row).unleased += {row.vymera, row.ks, row.najem_rok};

    Item total{.isTotal = true, .text = totalRowText};
    for (const Item &item : SumK) {
        total.comparative += item.comparative;
        total.leased += item.leased;
        total.unleased += item.unleased;
    }
    SumK.insert(SumK.begin(), std::move(total));
}

// ---- the value

double DKarta_Vynosova::Calculate(std::span<const DKarta_Vymera_Sum> categorySums, double reproductionValue)
{
    BuildSumK(categorySums);
    const DKarta_VynosSumK_Item &total = SumK.front();
    pronajate_m2 = total.leased.vymera;
    nepronajate_m2 = total.unleased.vymera;
    pronajate_prijem = total.leased.prijem;
    nepronajate_prijem = total.unleased.prijem;
    prijem_celkem = pronajate_prijem + nepronajate_prijem;

    ztraty_neobsazenost = roundHalfUp(prijem_celkem * ztraty_neobsazenost_proc / 100);
    const double whenOccupied = prijem_celkem - ztraty_neobsazenost;
    ztraty_slevy = roundHalfUp(whenOccupied * ztraty_slevy_proc / 100);
    prijem_hruby = roundHalfUp(whenOccupied - ztraty_slevy);

    vydaje = 0;
    for (DKarta_VynosVydaje &item : Vydaje) {
        item.Calculate(prijem_celkem, reproductionValue);
        vydaje += item.vydaj_castka;
    }
    prijem_cisty = prijem_hruby - vydaje;

    vynosova_hodnota = kapitalizace != 0 ? valueAt(kapitalizace) : 0;
    return vynosova_hodnota;
}

double DKarta_Vynosova::valueAt(double rate) const
{
    return roundHalfUp(prijem_cisty * 100 / rate);
}
