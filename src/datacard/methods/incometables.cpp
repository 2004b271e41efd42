#include "datacard/methods/incometables.h"

#include "foundation/number.h"
#include "foundation/rounding.h"

static DKarta_VynosSumK_Item::Figures sourcesOf(const DKarta_VynosSumK_Item &row)
{
    auto both = row.leased;
    return both += row.unleased;
}

IncomeRatios ratiosOf(const DKarta_VynosSumK_Item &row, const DKarta_VynosSumK_Item &total)
{
    const auto perCent = [](double part, double whole) { return whole != 0 ? roundHalfUp(part * 100 / whole) : 0; };
    const auto own = sourcesOf(row), all = sourcesOf(total);
    return {perCent(row.leased.vymera, own.vymera),
            perCent(row.unleased.vymera, own.vymera),
            perCent(row.leased.prijem, own.prijem),
            perCent(row.unleased.prijem, own.prijem),
            row.isTotal ? 0 : perCent(own.vymera, all.vymera),
            row.isTotal ? 0 : perCent(own.prijem, all.prijem)};
}

bool matchesLayout(const DKarta_VynosSumK_Item &row)
{
    constexpr double unseen = 0.005; // the same areas give slightly other sums in another order
    const auto sources = sourcesOf(row);
    return std::abs(row.comparative.vymera - sources.vymera) < unseen && row.comparative.ks == sources.ks;
}

QString FormatAreaPieces(double area, quint32 pieces)
{
    return FormatGrouped1(area) + " m2" + (pieces ? QString("    %1 ks").arg(pieces) : QString());
}

QString FormatRent(const DKarta_VynosPronajate &lease)
{
    const QString unit = AreaUnit(lease.kategorie_jednotka) == AreaUnit::Pieces ? "ks" : "m2";
    const QString currency = lease.mena.isEmpty() ? QString("Kč") : *lease.mena;
    return QString("Vybraný nájem: %1 %4/%5/měsíc,  %2 %4/měsíc,  %3 Kč/rok")
        .arg(FormatGrouped2(lease.najem_m2_mesic), FormatGrouped0(lease.najem_mesic), FormatGrouped0(lease.najem_rok),
             currency, unit);
}

std::vector<SensitivityRow> sensitivityOf(const DKarta_Vynosova &income)
{
    constexpr int stepsEachWay = 3;
    constexpr double step = 0.25;
    std::vector<SensitivityRow> rows;
    if (income.kapitalizace == 0)
        return rows;
    for (int steps = -stepsEachWay; steps <= stepsEachWay; ++steps) {
        // A rate may become the card's own, and is then to read as if it were typed.
        const double rate = steps ? roundHalfUp(income.kapitalizace + steps * step, 0.0001) : income.kapitalizace;
        rows.push_back({rate, rate > 0 ? std::optional(income.valueAt(rate)) : std::nullopt});
    }
    return rows;
}
