#include "datacard/expenses.h"

using Expense = DKarta_VynosVydaje;

namespace {
enum Template { Estimate = 1, Itemised, OpexAndCapex };
}

CodeTable expenseTemplates()
{
    static constexpr IdText templates[] = {
        {Estimate, "výdaje odborným odhadem (procentem z příjmu)"},
        {Itemised, "výčtem výdajů"},
        {OpexAndCapex, "OPEX / CAPEX"},
    };
    return templates;
}

std::vector<Expense> expensesOfTemplate(qint64 id)
{
    static constexpr struct {
        Template owner;
        Expense::Type type;
        QStringView name;
    } items[] = {
        {Estimate, Expense::PerCentOfIncome, u"výdaje odborným odhadem"},
        {Itemised, Expense::Amount, expense::propertyTax},
        {Itemised, Expense::Amount, expense::insurance},
        {Itemised, Expense::PerCentOfIncome, expense::investments},
        {Itemised, Expense::PerCentOfIncome, expense::maintenance},
        {Itemised, Expense::Amount, expense::administration},
        {OpexAndCapex, Expense::Amount, u"nepřeúčtovatelné náklady (OPEX)"},
        {OpexAndCapex, Expense::Amount, u"investiční náklady (CAPEX)"},
    };
    std::vector<Expense> expenses;
    for (const auto &item : items)
        if (item.owner == id)
            expenses.push_back({item.name.toString(), item.type});
    return expenses;
}

QStringList namesOf(const std::vector<Expense> &expenses)
{
    QStringList names;
    for (const Expense &item : expenses)
        names += item.vydaj_nazev.isEmpty() ? QString("výdaj bez názvu") : *item.vydaj_nazev;
    return names;
}

bool lacksReproductionValue(const Expense &item, double reproductionValue)
{
    return item.vydaj_typ == Expense::PerCentOfReproduction && item.vydaj_proc != 0 && reproductionValue == 0;
}

static bool isCurrentBuilding(const DKartaBase &card)
{
    return card.GetKind() == CardKind::Building && !card.isFuture();
}

bool hasCentralExpenses(const DKartaBase &card, const VynosNaklady &central)
{
    return central.vydaje_hromadne && isCurrentBuilding(card);
}

static bool isSameKind(const Expense &a, const Expense &b)
{
    return a.vydaj_nazev == b.vydaj_nazev && a.vydaj_typ == b.vydaj_typ;
}

static double figureOf(const Expense &item)
{
    return item.vydaj_typ == Expense::Amount ? item.vydaj_castka : item.vydaj_proc;
}

bool isSameExpense(const Expense &a, const Expense &b)
{
    return isSameKind(a, b) && figureOf(a) == figureOf(b);
}

std::vector<Expense> lostExpenses(std::vector<Expense> own, const std::vector<Expense> &others)
{
    std::erase_if(own, [&others](const Expense &item) {
        const auto keeps = [&item](const Expense &other) {
            return isSameExpense(item, other) || (figureOf(item) == 0 && isSameKind(item, other));
        };
        return std::ranges::any_of(others, keeps);
    });
    return own;
}

bool hasOwnRate(const DKartaBase &card, const VynosNaklady &central)
{
    const DKarta_Vynosova *income = card.GetVynosova();
    return income && income->kapitalizace != 0 && income->kapitalizace != central.kapitalizace;
}
