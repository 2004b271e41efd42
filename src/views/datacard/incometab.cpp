#include "views/datacard/incometab.h"

#include "datacard/expenses.h"
#include "datacard/methods/incometables.h"
#include "datacard/unleasedareas.h"
#include "foundation/net/services.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "platform/webpage.h"
#include "toolkit/forms/menu.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/expensegrid.h"
#include "views/datacard/incomegrids.h"
#include "views/datacard/tabcontrols.h"

#include <QLabel>

namespace {

using Income = DKarta_Vynosova;

enum Control { Fill = 1216, PriceLock = 1314, RateLock = 1317, Rate = 1375 };

// The leases have so many columns that they take all the room there is.
constexpr int widestTable = 1700;
constexpr int widestSideTable = 460;
constexpr int tableWidth = 664; // its neighbour goes below before its texts are cut

const VynosNaklady &central()
{
    return g_Posudek.metodika->VynosNaklady;
}

// A figure that the next steps build on.
FormItem &subtotal(FormItem &figure)
{
    return figure.blankZero().unit("Kč").font(1, 600);
}

} // namespace

View_DKarta_Vynos::View_DKarta_Vynos(const CardKey &key, QWidget *parent)
    : CardTab(key, parent)
{
    bindPart<Income>();
    form.wide(widestTable);
    addLeased();
    form.wide(widestTable);
    addUnleased();
    form.column(widestSideTable);
    addUsualRents();
    form.wide(widestTable);
    addRatios();
    form.wide(widestTable);
    addIncome();
    form.column();
    addExpenses();
    form.wide(widestTable);
    addCapitalisation();
    addComment();
    form.column(widestSideTable);
    addSensitivity();
    addResult(1058, 1395, "Výnosová hodnota", [this] { return income().vynosova_hodnota; });
    addIndexationHelp();
}

// ---- the sources of income

template <class Row>
RowCommands *View_DKarta_Vynos::addSourceCommands(Grid *grid, std::vector<Row> Income::*list, const QString &emptyText)
{
    const auto add = [this, list] {
        if (const auto storey = storeyOfNewRow(card(), "Výnos"))
            (income().*list).emplace_back().umisteni_ID = *storey;
    };
    const auto remove = [this, list](int row) { (income().*list).erase((income().*list).begin() + row); };
    return addRowCommands(grid, {.caption = "Zdroje výnosu", .add = add, .remove = remove, .emptyText = emptyText});
}

void View_DKarta_Vynos::addSortButton(int id, bool (Income::*sort)())
{
    const auto run = [this, sort] {
        if ((income().*sort)())
            changed();
    };
    form.button(id, "Seřadit tabulku", "view-sort", run).beside();
}

void View_DKarta_Vynos::addLeased()
{
    form.group("Zdroje výnosu - pronajaté plochy", 1273)
        .info("Pronajaté plochy.\r\nVyplňujte podle skutečných nájemních smluv.\r\n\r\nObvyklé nájemné se vyplní jen "
              "tam, kde smluvní výrazně neodpovídá trhu (pak se počítá s obvyklým).\r\n\r\nVýpočet indexace vyžaduje "
              "vyplněné datum 'Zpracováno ke dni' - Ocenění - Základní informace.");
    leased = new Grid;
    leased->setAccessibleName("Pronajaté plochy");
    RowCommands *rows = addSourceCommands(leased, &Income::Pronajate, "Zatím žádné pronajaté plochy.");
    setLeasedColumns(*leased, *this, *rows);
    rows->addButton(form, 1213).setText("Přidat řádek - pronajaté");
    addSortButton(1277, &Income::sortLeased);
    addGrid(1166, leased)->fitRows(2);
    rent = &addResultNote();
    connect(leased, &Grid::selectionChanged, this, &View_DKarta_Vynos::showRent);
}

void View_DKarta_Vynos::addUnleased()
{
    form.group("Nepronajaté plochy", 1274)
        .info("Ostatní nepronajaté plochy oceněné obvyklou cenou.\n\nVyplňte nejdříve pronajaté plochy (pokud jsou "
              "takové informace k dispozici)");
    unleased = new Grid;
    unleased->setAccessibleName("Nepronajaté plochy");
    form.needWidth(tableWidth);
    RowCommands *rows =
        addSourceCommands(unleased, &Income::Nepronajate,
                          "Zatím žádné nepronajaté plochy. Převezme je tlačítko Doplnit plochy podle výměr.");
    setUnleasedColumns(*unleased, *this, *rows);
    rows->addButton(form, 1214).setText("Přidat řádek - nepronajaté");
    form.button(Fill, "Doplnit plochy podle výměr", "tools-wizard", [this] { OnFillNepronajate(); })
        .info("Doplní plochy podle dispozice zadané na záložce výměry.\r\nOdečte zadané pronajaté plochy.\r\nFunkci "
              "lze použít pouze pokud je tabulka prázdná.\r\n\r\nNa výběr je sumarizace ploch (podle kategorie, "
              "podlaží) nebo přesný přepis z výměr.")
        .beside();
    addSortButton(1278, &Income::sortUnleased);
    form.button(1217, "Vymazat celou tabulku", "edit-delete", [this] { OnClearNepronajate(); }).beside();
    addGrid(1167, unleased)->fitRows(2);
    addCoefficients(
        *this, {&Income::K1, &Income::K2, &Income::K3},
        "\r\n\r\nKoeficienty nelze použít při přímém zadávání jednotkových cen ke každé nepronajaté ploše.");
}

void View_DKarta_Vynos::addUsualRents()
{
    form.group("Obvyklé ceny pro nepronajaté plochy", 1276)
        .info("Obvyklé ceny pro nepronajaté plochy.\r\n\r\nKaždá kategorie plochy má pouze jednu cenu - zadá se "
              "zde.\r\n\r\nUpravit cenu pro různé plochy stejné kategorie lze volitelně pomocí koeficientů K1-3");
    addPriceLock(form, PriceLock, [this] { OnCenyLock(); });
    rents = addGrid(1082);
    setUsualRentColumns(*rents, *this);
    rents->fitRows(2);
    rents->setEmptyText("Ceny se zadávají podle kategorií nepronajatých ploch.");
}

void View_DKarta_Vynos::addRatios()
{
    form.group("Sumarizace zdrojů výnosu (po kategoriích)", 1275)
        .info("Přehledová tabulka součtů výměr po kategoriích.\r\nPorovnává výměry z dispozice (porovnávací) a zadané "
              "pronajaté a nepronajaté plochy.\r\n\r\nRozdíl ve výměrách může upozornit na chybu v "
              "zadávání.\r\n\r\nProcentní poměry mají význam hlavně pro složitější objekty (s více kategoriemi ploch)");
    ratios = addGrid(1221);
    SetupRatioGrid(*ratios);
    ratios->fitRows();
    ratios->setPassedByTab();
}

// ---- from the income to the value

void View_DKarta_Vynos::addIncome()
{
    form.group("Příjmy z nájmu");
    subtotal(form.computed(2277, "Celkové potenciální příjmy z nájmu", &Income::prijem_celkem));
    form.computed(2270, "Ztráty z neobsazenosti", &Income::ztraty_neobsazenost).blankZero().unit("Kč");
    form.edit(2265, {}, &Income::ztraty_neobsazenost_proc)
        .named("Ztráty z neobsazenosti v %")
        .blankZero()
        .unit("%")
        .columns(5)
        .beside()
        .info("Ztráty z neobsazenosti\r\n\r\nKvalifikovaný odhad odhadce, jaké procento nemovitosti bude "
              "neobsazené.\r\n\r\nDosahované procento pronajmutí prostor se vypočte jako 100% - ztráty z neobsazenosti "
              "v %.");
    form.computed(2271, "Ztráty z poskytnutých slev na nájmu", &Income::ztraty_slevy).blankZero().unit("Kč");
    form.edit(2266, {}, &Income::ztraty_slevy_proc)
        .named("Ztráty z poskytnutých slev v %")
        .blankZero()
        .unit("%")
        .columns(5)
        .beside();
    subtotal(form.computed(2276, "Hrubý příjem z nájmu", &Income::prijem_hruby));
}

void View_DKarta_Vynos::addExpenses()
{
    form.group("Výdaje spojené s vlastnictvím a provozem nemovitosti", 1318)
        .info("Výdaje spojené s vlastnictvím a provozem nemovitosti.\r\n\r\nPokud je tabulka zamčená - jsou výdaje "
              "nastavené hromadně na záložce\r\nAnalýza nájemného - Výnosová metoda společné údaje.\r\n\r\nHromadné "
              "výdaje se aplikují pouze na STAVBY v SOUČASNÉM STAVU.");
    expenses = new DKarta_VVydaje_GridCtrl([this]() -> auto & { return income().Vydaje; });
    expenses->setReproductionValue([this] { return card().CenyRekap.ReprodukcniHodnota; });
    form.needWidth(tableWidth);
    expenses->addButton(form, 1215);
    addGrid(1222, expenses)->setAccessibleName("Výdaje");
    subtotal(form.computed(2278, "Celkové výdaje", &Income::vydaje));
}

void View_DKarta_Vynos::addCapitalisation()
{
    form.group("Metoda přímé kapitalizace");
    subtotal(form.computed(2268, "Čistý příjem z nájmu", &Income::prijem_cisty));
    form.edit(Rate, "Kapitalizační míra [%]", &Income::kapitalizace)
        .blankZero()
        .unit("%")
        .columns(14)
        .font(1, 600)
        .needed();
    auto *lock = new QLabel;
    lock->setPixmap(look::icon(lockedIcon).pixmap(20));
    form.add(RateLock, {}, lock)
        .tip("Hromadné zadání kapitalizace\n\nHodnota kapitalizace je uzamčena.\r\n\r\nKapitalizace je zadána společně "
             "pro všechny nemovitosti na záložce  Analýza nájemného - Výnosová metoda společné údaje.")
        .beside();
}

void View_DKarta_Vynos::addComment()
{
    static constexpr IdText texts[] = {
        {1, "Ocenění bylo provedeno na základě sjednaného nájemného u pronajatých ploch, které je v místě a čase "
            "obvyklé, a obvyklého nájemného u ploch nepronajatých."},
        {2, "Ocenění bylo provedeno na základě obvyklého nájemného, protože sjednané nájemné není v místě a čase "
            "obvyklé."},
        {3, "Ocenění bylo provedeno na základě sjednaného nájemného, které lze považovat za obvyklé nájemné."},
    };
    form.longText(1297, "Komentář", &Income::komentar)
        .lines(6)
        .userTexts(4001, "dk_vynos_komentar", UserTextPlace::AppendLine, texts);
}

void View_DKarta_Vynos::addSensitivity()
{
    using Column = GridColumn<>;
    form.group("Analýza citlivosti hodnoty nemovitosti na kapitalizační míru");
    sensitivity = addGrid(1223);
    sensitivity->setColumns({Column("Kapitalizace %", 90).rightAligned().showZero().suffix(" %"),
                             Column("Výnosová hodnota", 120).rightAligned().decimals(0).stretch()});
    sensitivity->fitRows(7);
    connect(sensitivity, &Grid::selectionChanged, this, &View_DKarta_Vynos::OnSensitivitySelChanged);
}

void View_DKarta_Vynos::addIndexationHelp()
{
    constexpr QChar digitWideBlank(0x2007);
    const auto figure = [&](double rate) { return QString("%1").arg(rate, 4, 'f', 1, digitWideBlank); };
    QString text = "K výpočtu indexace nájmu se použije\r\nmeziroční index spotřebitelských cen k 12 měsíci:\r\n\r\n"
                   "Rok\tČSÚ\tEurostat";
    for (const InflationRate &rate : inflationRates())
        text += QString("\r\n%1\t%2\t%3").arg(rate.year).arg(figure(rate.csu), figure(rate.eurostat));
    addHelp(1300, "Indexace smluvního nájmu", text).link("Míra inflace - ČSÚ\nMíra inflace - Eurostat", [] {
        platform::openWebPage(services().inflationCSU);
        platform::openWebPage(services().inflationEurostat);
    });
}

// ---- commands

void View_DKarta_Vynos::OnFillNepronajate()
{
    const QString caption = "Doplnit nepronajaté plochy";
    if (!income().Nepronajate.empty())
        return user::error("Doplnění ploch lze použít pouze pokud je tabulka prázdná.", caption);
    const auto way = ChoiceMenu().add(unleasedFillMenu(card())).choose(form[Fill].widget(), ChoiceMenu::Below);
    if (!way)
        return;
    const QString problems = fillUnleased(card(), UnleasedFill(*way)).text();
    changed();
    if (!problems.isEmpty())
        user::error(problems, caption);
    enterMissingRent(*rents); // which stands out of sight on a small screen
}

void View_DKarta_Vynos::OnClearNepronajate()
{
    if (income().Nepronajate.empty()
        || !user::confirm("Vymazat všechny řádky v tabulce ?", "Nepronajaté plochy", user::Icon::Warning))
        return;
    income().Nepronajate.clear();
    changed();
}

void View_DKarta_Vynos::OnCenyLock()
{
    if (!confirmPriceLock(income().Ceny_Lock, replacedPrices(income().Ceny, *g_Posudek.rentEvaluation)))
        return;
    income().Ceny_Lock = !income().Ceny_Lock;
    changed();
}

// The chosen rate becomes the middle one. The selection returns there, also from a row that can't be chosen.
void View_DKarta_Vynos::OnSensitivitySelChanged()
{
    const std::vector<SensitivityRow> rows = sensitivityOf(income());
    const auto chosen = std::size_t(sensitivity->currentRow());
    if (central().kapitalizace_hromadne || chosen >= rows.size() || !rows[chosen].value)
        return FillSensitivityGrid();
    income().kapitalizace = rows[chosen].rate;
    changed();
}

// ---- following the card

void View_DKarta_Vynos::calculate()
{
    card().changed |= dropUnusedEntries(income());
    card().changed |= income().SyncCeny(*g_Posudek.rentEvaluation, formerRents);
}

void View_DKarta_Vynos::showCard()
{
    showCoefficientNames(*this);
    showUnleasedColumns(*unleased, income());
    showPriceLock(form[PriceLock], income().Ceny_Lock);
    const auto *parcel = card().as<DKartaParcela>();
    FillRatioGrid(*ratios, income(), parcel ? std::optional(parcel->parcelaKN.VYMERA_PARCELY) : std::nullopt);
    expenses->setLocked(hasCentralExpenses(card(), central()));
    form[Rate].setEnabled(!central().kapitalizace_hromadne, sharedByAll);
    form[RateLock].setVisible(central().kapitalizace_hromadne);
    FillSensitivityGrid();
    showRent();
}

// The table has more columns than a small screen shows at once.
void View_DKarta_Vynos::showRent()
{
    const std::vector<DKarta_VynosPronajate> &leases = income().Pronajate;
    const auto row = std::size_t(leased->currentRow());
    rent->setVisible(!leases.empty());
    rent->setText(row < leases.size()
                      ? FormatRent(leases[row])
                      : QString("Pronajaté plochy: %1 Kč/rok").arg(FormatGrouped0(income().pronajate_prijem)));
}

void View_DKarta_Vynos::FillSensitivityGrid()
{
    sensitivity->refill([this] {
        for (const auto &[rate, value] : sensitivityOf(income())) {
            GridRow &row = sensitivity->addRow();
            row[0] = rate;
            row[1] = value.value_or(0);
            if (!value)
                row.setColour(look::Colour::Faint);
        }
    });
    if (sensitivity->rowCount() > 0)
        sensitivity->select(sensitivity->rowCount() / 2);
}
