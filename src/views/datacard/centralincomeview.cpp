#include "views/datacard/centralincomeview.h"

#include "datacard/expenses.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardstore.h"
#include "foundation/notices.h"
#include "foundation/number.h"
#include "foundation/user.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/expensegrid.h"

namespace {

enum Control { HasRate = 1002, Rate = 1375, HasExpenses = 1204, Division = 1053, Unborne = 1302 };

constexpr int widest = 760;

} // namespace

static VynosNaklady &central()
{
    return g_Posudek.metodika->VynosNaklady;
}

static void expensesEdited()
{
    g_Posudek.metodika->changed = true;
    if (central().vydaje_hromadne)
        notices::post(Notice::CardsRecalculate);
}

// One click would otherwise wipe out what was typed into any number of cards, and unticking doesn't bring it back.
static bool mayReplace(const QString &question, std::size_t cards, const QString &values = {})
{
    const QString loss =
        QString("Počet dotčených datových karet: %1\r\nPůvodní hodnoty se po vypnutí volby nevrátí.").arg(cards);
    const notices::Hold hold; // a recalculation that waits would replace them before the answer
    return cards == 0 || user::confirmCautiously(question + values + "\r\n\r\n" + loss, "Výnosová - společné");
}

static bool mayReplaceRates()
{
    const auto count =
        std::ranges::count_if(g_DKarty.all(), [](const DKartaBase *card) { return hasOwnRate(*card, central()); });
    return mayReplace("Nahradit kapitalizační míry zadané v datových kartách společnou mírou ?", std::size_t(count));
}

static QString describe(const DKarta_VynosVydaje &expense)
{
    const QString figure = expense.vydaj_typ == DKarta_VynosVydaje::Amount
                               ? FormatGrouped0(expense.vydaj_castka) + " Kč/rok"
                               : QString::number(expense.vydaj_proc) + " %";
    return namesOf({expense}).front() + ": " + figure;
}

static bool mayReplaceExpenses()
{
    constexpr qsizetype most = 10;
    const auto replaced = replacedExpenses(g_DKarty, central());
    QStringList lost;
    for (const auto &ofBuilding : replaced)
        std::ranges::transform(ofBuilding, std::back_inserter(lost), describe);
    QString values = "\r\n\r\n" + lost.first(std::min(lost.size(), most)).join("\r\n");
    if (lost.size() > most)
        values += QString("\r\na další (celkem %1)").arg(lost.size());
    return mayReplace("Nahradit výdaje zadané v datových kartách staveb společnými výdaji ?", replaced.size(), values);
}

View_AnalyzaVynosHromadne::View_AnalyzaVynosHromadne(QWidget *parent)
    : MyFormView(parent)
    , grid(new DKarta_VVydaje_GridCtrl([]() -> auto & { return central().Vydaje; }))
{
    form.record([] { return &central(); });
    form.wide(widest);
    addRate();
    addExpenses();
    connect(grid, &Grid::edited, this, expensesEdited);
    notices::receive({Notice::CardsChanged, Notice::ValuesChanged}, this, [this] { showUnborne(); });
    refresh();
}

void View_AnalyzaVynosHromadne::addRate()
{
    form.group("Kapitalizační míra společná", 1300)
        .info(
            "Zadaná kapitalizační míra se nastaví ke všem nemovitostem s výnosovou metodou.\r\n(v současném i budoucím "
            "stavu)\r\nNa datových kartách bude kapitalizace uzamčená a nelze ji tam měnit.");
    form.check(HasRate, "Použít stejnou kapitalizaci pro všechny nemovitosti", &VynosNaklady::kapitalizace_hromadne);
    form.edit(Rate, "Kapitalizační míra [%]", &VynosNaklady::kapitalizace).blankZero().alignRight().columns(8);
}

void View_AnalyzaVynosHromadne::addExpenses()
{
    form.group("Celkové výdaje a rozpočítané mezi všechny stavby", 1301)
        .info("Zde zadané výdaje se rozpočítávají pouze mezi stavby (datové karty stavby).\r\n"
              "(jednotky, parcely a PS tím nejsou dotčené)\r\n"
              "Výdaje počítané procentem z příjmu nebo z reprodukční hodnoty se přímo přenesou do "
              "nákladů k nemovitosti.\r\n\r\nVýdaje zadané částkou:\r\n\r\nZde zadaná částka se rozdělí mezi všechny "
              "(cenotvorné) stavby podle poměru výměr nebo hrubého příjmu.\r\n\r\nVhodné třeba pro areál s více "
              "stavbami, kde jsou známé jen výdaje za celek.");
    form.check(HasExpenses, "Zadat celkové výdaje a rozpočítat je mezi všechny stavby", &VynosNaklady::vydaje_hromadne);
    expenses = form.range([this] {
        form.combo(Division, "Rozpočítat výdaje podle", &VynosNaklady::vydaje_vypocet,
                   QStringList{"podle výměr", "podle hrubého příjmu"})
            .decisive();
        form.label("Výdaje spojené s vlastnictvím a provozem nemovitosti");
        form.add(1222, {}, grid).fill();
        grid->addButton(form, 1213);
    });
    form.warning(Unborne, {}, "Společné výdaje nikdo nenese !");
}

void View_AnalyzaVynosHromadne::showUnborne()
{
    const QStringList names = namesOf(unborneExpenses(g_DKarty, central()));
    form[Unborne].setVisible(!names.isEmpty());
    form[Unborne].setText("Žádnou hodnotu nesnižují: " + names.join(", ")
                          + ".\r\n\r\nVýdaje nesou jen oceňované stavby s výnosovou metodou, zadané částky v poměru "
                            "jejich výměr nebo příjmů. Výdaje jednotek a pozemků zadejte v jejich datových kartách.");
}

void View_AnalyzaVynosHromadne::refresh()
{
    grid->refresh();
    form.DataToControls();
}

void View_AnalyzaVynosHromadne::OnDataChanged(int id)
{
    if (id == HasRate && central().kapitalizace_hromadne) {
        central().kapitalizace_hromadne = mayReplaceRates();
        form.DataToControls(id);
    } else if (id == HasExpenses && central().vydaje_hromadne) {
        central().vydaje_hromadne = mayReplaceExpenses();
        form.DataToControls(id);
    }
    form[Rate].setEnabled(central().kapitalizace_hromadne, "Nejdříve zaškrtněte stejnou kapitalizaci.");
    expenses.setEnabled(central().vydaje_hromadne, "Nejdříve zaškrtněte celkové výdaje.");
    showUnborne();
    if (id == 0)
        return;
    g_Posudek.metodika->changed = true;
    // Switched off, the cards keep what they were given, and only lose their locks.
    const bool isInForce = id == HasRate || id == Rate ? central().kapitalizace_hromadne : central().vydaje_hromadne;
    notices::post(isInForce ? Notice::CardsRecalculate : Notice::CardsChanged);
}

void View_AnalyzaVynosHromadne::OnActivateView(bool active)
{
    if (!active)
        g_Posudek.Save(*g_Posudek.metodika);
}
