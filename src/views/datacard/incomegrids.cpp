#include "views/datacard/incomegrids.h"

#include "datacard/methods/incometables.h"
#include "datacard/store/allcards.h"
#include "foundation/unitprice.h"
#include "valuation/comparables.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/tabcontrols.h"

namespace {

using Lease = DKarta_VynosPronajate;
using Unleased = DKarta_VynosNepronajate;

// ---- what leased and unleased rows share

bool hasStoreys(const CardTab &tab)
{
    return tab.card().GetKind() != CardKind::Parcel;
}

template <class Row> GridColumn<Row> placeColumn(const CardTab &tab)
{
    GridColumn<Row> column = storeyColumn<Row>(tab, 66);
    return hasStoreys(tab) ? column : column.hide();
}

template <class Row> GridColumn<Row> areaColumn()
{
    const auto isNeeded = [](const Row &row) { return isMeasured(row) && needsSize(row); };
    return GridColumn<Row>("Výměra", 56, &Row::vymera).decimals(1).formula().edit().needed(isNeeded);
}

void showDecimals(const Unleased &row, Cell &cell)
{
    cell.decimals = decimalsOfUnitPrice(row.ob_najem_m2_mesic);
}

template <class Row> GridColumn<Row> yearlyRentColumn()
{
    return GridColumn<Row>("Kč/rok", 72, &Row::najem_rok).decimals(0).ground(computedGround);
}

// ---- leases

using LeaseColumn = GridColumn<Lease>;

MenuList tenantMenu(const std::vector<DKarta_VynosNajemce> &tenants)
{
    MenuList menu;
    for (const DKarta_VynosNajemce &tenant : tenants)
        menu.push_back(MenuEntry::item(std::ssize(menu), tenant.FormatText()));
    return menu.empty() ? MenuList{MenuEntry::heading("Zatím není zadán žádný nájemce")} : menu;
}

LeaseColumn knownTenantColumn(CardTab &tab)
{
    const auto choose = [&tab](Lease &lease, const CellClick &where) {
        const std::vector<DKarta_VynosNajemce> tenants = CollectTenants(g_DKarty, tab.card());
        if (const auto chosen = chooseAtCell(tenantMenu(tenants), where)) {
            static_cast<DKarta_VynosNajemce &>(lease) = tenants[std::size_t(*chosen)];
            tab.changed();
        }
    };
    return LeaseColumn("", 22).icon(menuIcon).onClick(choose).tip(
        [](const Lease &) { return "Převzít nájemce a smlouvu z jiného řádku nebo karty"; });
}

// The rent that was typed last holds, and the other one follows it.
LeaseColumn agreedRentColumn(const QString &title, double Lease::*rent, bool isMonthly)
{
    const auto markComputed = [isMonthly](const Lease &lease, Cell &cell) {
        if (lease.najem_zadane != isMonthly && !cell.isEmpty())
            cell.ground = computedGround;
    };
    return LeaseColumn(title, 66, rent).edit().adapt(markComputed).onEdit([isMonthly](Lease &lease) {
        lease.najem_zadane = isMonthly;
    });
}

// Without a rate of exchange or an index the agreed rent counts as nothing, which must not pass unseen.
LeaseColumn currencyColumn(const CardTab &tab)
{
    const auto lacksRate = [&tab](const Lease &lease) {
        return lease.mena_kod == Lease::EUR && tab.card().KursEUR == 0;
    };
    return LeaseColumn("měna", 42, &Lease::mena_kod)
        .choices(leaseCurrencies)
        .edit()
        .onEdit([](Lease &lease) { lease.mena = codeText(leaseCurrencies, int(lease.mena_kod)); })
        .adapt([lacksRate](const Lease &lease, Cell &cell) {
            if (lacksRate(lease))
                cell.ground = look::Colour::RedMark;
        })
        .tip([lacksRate](const Lease &lease) { return lacksRate(lease) ? "V metodice není zadán kurz EUR." : ""; });
}

LeaseColumn indexColumn(const CardTab &tab)
{
    const auto problemOf = [&tab](const Lease &lease) -> QString {
        if (lease.indexace != Lease::NotIndexed && lease.index == 0)
            return "Indexace vyžaduje datum smlouvy nebo úpravy a datum 'Zpracováno ke dni'.";
        if (const int missing = missingRateYear(lease, tab.card().ke_dni.year))
            return QString("V tabulce inflace chybí rok %1, index jeho růst cen neobsahuje.").arg(missing);
        return {};
    };
    return LeaseColumn("Index", 48, &Lease::index)
        .decimals(4)
        .ground(computedGround)
        .adapt([problemOf](const Lease &lease, Cell &cell) {
            if (!problemOf(lease).isEmpty())
                cell.ground = look::Colour::RedMark;
        })
        .tip(problemOf);
}

// ---- usual rents

// Land of one kind may have several uses, which only its rows name.
QString nameOf(const DKarta_Vymera_Cena &rent, const DKarta_Vynosova &income)
{
    const auto row = std::ranges::find_if(income.Nepronajate, ofCategory(rent.kategorie, rent.podkategorie));
    return rent.podkategorie && row != income.Nepronajate.end() ? *row->kategorie_txt
                                                                : GetKategorieText(rent.kategorie);
}

// ---- ratios

enum RatioColumn { Category, Layout, LeasedArea, UnleasedArea, LeasedIncome, UnleasedIncome, FirstRatio };

struct Ratio {
    const char *group, *title;
    int width;
    double IncomeRatios::*value;
};
constexpr Ratio ratios[] = {
    {"Poměry ploch [%]", "Pronaj.", 54, &IncomeRatios::leasedArea},
    {"Poměry ploch [%]", "Nepron.", 54, &IncomeRatios::unleasedArea},
    {"Poměry výnosů [%]", "Pronaj.", 58, &IncomeRatios::leasedIncome},
    {"Poměry výnosů [%]", "Nepron.", 58, &IncomeRatios::unleasedIncome},
    {"Podíl kategorie", "na výměře %", 78, &IncomeRatios::ofAllArea},
    {"Podíl kategorie", "na výnosu %", 78, &IncomeRatios::ofAllIncome},
};

} // namespace

void setLeasedColumns(Grid &grid, CardTab &tab, RowCommands &rows)
{
    using Column = LeaseColumn;
    const QString contract = "Nájemce / smlouva", agreed = "Smluvní nájemné", indexation = "Indexace";
    grid.setRecords([&tab]() -> auto & { return tab.part<DKarta_Vynosova>().Pronajate; },
                    {
                        placeColumn<Lease>(tab),
                        categoryColumn<Lease>(tab),
                        knownTenantColumn(tab).under(contract),
                        Column("Nájemce", 120, &Lease::najemce).under(contract).stretch().edit(),
                        Column("Od", 68, &Lease::smlouva_od).under(contract).edit(),
                        Column("Do", 68, &Lease::smlouva_do).under(contract).edit(),
                        Column("Úprava", 68, &Lease::uprava_najmu).under(contract).edit(),
                        areaColumn<Lease>().orBelow(),
                        piecesColumn<Lease>(),
                        agreedRentColumn("/m2/měsíc", &Lease::najem_m2_mesic, false).under(agreed),
                        agreedRentColumn("/měsíc", &Lease::najem_mesic, true).under(agreed).decimals(0),
                        currencyColumn(tab).under(agreed),
                        Column("Zdroj", 58, &Lease::indexace).under(indexation).choices(indexationSources).edit(),
                        indexColumn(tab).under(indexation),
                        Column("Kč/m2/měsíc", 80, &Lease::ob_najem_m2_mesic).under("Obvyklé").edit(),
                        yearlyRentColumn<Lease>().under("Vypočtené"),
                        rows.bin<Lease>(),
                    },
                    [](const Lease &, GridRow &row) { row.lines = 2; });
    grid.setFrozenColumns(hasStoreys(tab) ? 2 : 1); // up to the category
}

void setUnleasedColumns(Grid &grid, CardTab &tab, RowCommands &rows)
{
    using Column = GridColumn<Unleased>;
    grid.setRecords(
        [&tab]() -> auto & { return tab.part<DKarta_Vynosova>().Nepronajate; },
        {
            placeColumn<Unleased>(tab),
            categoryColumn<Unleased>(tab),
            Column("Místnost / prostor", 130, &Unleased::nazev).stretch().edit(),
            areaColumn<Unleased>().orBelow(),
            piecesColumn<Unleased>(),
            Column("K1", 40, &Unleased::K1).edit(),
            Column("K2", 40, &Unleased::K2).edit(),
            Column("K3", 40, &Unleased::K3).edit(),
            Column("Kč/m2/měsíc", 80, &Unleased::ob_najem_m2_mesic).adapt(showDecimals).ground(computedGround),
            yearlyRentColumn<Unleased>(),
            rows.bin<Unleased>(),
        },
        [](const Unleased &, GridRow &row) { row.lines = 2; });
}

void showUnleasedColumns(Grid &grid, const DKarta_Vynosova &income)
{
    grid.showColumn("K1", income.K1);
    grid.showColumn("K2", income.K2);
    grid.showColumn("K3", income.K3);
}

void setUsualRentColumns(Grid &grid, CardTab &tab)
{
    using Rent = DKarta_Vymera_Cena;
    using Column = GridColumn<Rent>;
    const auto name = [&tab](const Rent &rent) { return nameOf(rent, tab.part<DKarta_Vynosova>()); };
    const auto markMissing = [](const Rent &rent, Cell &cell) {
        if (rent.kategorie == category::None)
            showMissingCategory(cell);
    };
    const auto isLost = [](const Rent &rent) { return rent.puvod == PriceOrigin::LostAnalysis; };
    const auto showLock = [&tab, isLost](const Rent &rent, Cell &cell) {
        const bool followsAnalysis = tab.part<DKarta_Vynosova>().Ceny_Lock;
        showUnitPrice(cell, followsAnalysis && g_Posudek.rentEvaluation->chosenPrice(rent.kategorie), isLost(rent));
    };
    grid.setRecords([&tab]() -> auto & { return tab.part<DKarta_Vynosova>().Ceny; },
                    {
                        Column("Kategorie plochy", 150, name).stretch().adapt(markMissing),
                        Column("Kč/m2/měsíc", 100, &Rent::jcena)
                            .edit()
                            .adapt(showLock)
                            .tip([isLost](const Rent &rent) { return lostPriceText(isLost(rent)); })
                            .onEdit([](Rent &rent) { rent.puvod = PriceOrigin::Entered; }),
                    });
}

void enterMissingRent(Grid &grid)
{
    constexpr int rentColumn = 1;
    for (int row = 0; row < grid.rowCount(); ++row)
        if (const Cell &rent = std::as_const(grid).row(row)[rentColumn]; rent.editable && rent.isEmpty()) {
            grid.setFocus(); // so that the page scrolls there
            grid.edit(row, rentColumn);
            return;
        }
}

void SetupRatioGrid(Grid &grid)
{
    using Column = GridColumn<>;
    const QString areas = "Výměry [m2]", income = "Výnos Kč/rok";
    std::vector columns = {
        Column("Kategorie plochy", 108).stretch(),
        Column("Dispozice (porovn.)", 126).under(areas).rightAligned(),
        Column("Pronajaté", 112).under(areas).rightAligned(),
        Column("Nepronajaté", 112).under(areas).rightAligned(),
        Column("Pronajaté", 76).under(income).orBelow().rightAligned().decimals(0),
        Column("Nepronajaté", 76).under(income).rightAligned().decimals(0),
    };
    for (const Ratio &ratio : ratios)
        columns.push_back(Column(ratio.title, ratio.width).under(ratio.group).rightAligned().decimals(0).suffix(" %"));
    grid.setColumns(columns);
    grid.setFrozenColumns(1);
}

void FillRatioGrid(Grid &grid, const DKarta_Vynosova &income, std::optional<quint32> parcelArea)
{
    constexpr double unseen = 0.05;
    const bool isExceeded = parcelArea && income.pronajate_m2 + income.nepronajate_m2 > *parcelArea + unseen;
    grid.refill([&] {
        for (DKarta_VynosSumK_Item sum : income.SumK) {
            if (sum.isTotal && parcelArea)
                sum.comparative.vymera = *parcelArea;
            GridRow &row = sum.isTotal ? grid.addSums() : grid.addRow();
            row[Category] = sum.text;
            if (!sum.isTotal && sum.kategorie == category::None)
                showMissingCategory(row[Category]);
            row[Layout] = FormatAreaPieces(sum.comparative.vymera, sum.comparative.ks);
            if (!matchesLayout(sum))
                row[Layout].icons = {look::icon("dialog-warning")};
            row[LeasedArea] = FormatAreaPieces(sum.leased.vymera, sum.leased.ks);
            row[UnleasedArea] = FormatAreaPieces(sum.unleased.vymera, sum.unleased.ks);
            if (sum.isTotal && isExceeded)
                row[LeasedArea].ground = row[UnleasedArea].ground = look::Colour::RedMark;
            row[LeasedIncome] = sum.leased.prijem;
            row[UnleasedIncome] = sum.unleased.prijem;
            const IncomeRatios own = ratiosOf(sum, income.SumK.front());
            for (int column = FirstRatio; const Ratio &ratio : ratios)
                row[column++] = own.*ratio.value;
        }
    });
}
