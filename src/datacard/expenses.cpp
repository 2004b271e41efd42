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

static bool isValuedBuilding(const DKartaBase &card)
{
    return card.GetKind() == CardKind::Building && !card.isFuture() && card.inSubject;
}

bool hasCentralExpenses(const DKartaBase &card, const VynosNaklady &central)
{
    return central.vydaje_hromadne && isValuedBuilding(card);
}

static bool isAmount(const Expense &item)
{
    return item.vydaj_typ == Expense::Amount;
}

// An amount is the card's own part of the central one.
static bool stemsFrom(const Expense &own, const Expense &central)
{
    return own.vydaj_nazev == central.vydaj_nazev && own.vydaj_typ == central.vydaj_typ
           && (isAmount(own) || own.vydaj_proc == central.vydaj_proc);
}

bool hasOwnRate(const DKartaBase &card, const VynosNaklady &central)
{
    const DKarta_Vynosova *income = card.GetVynosova();
    return income && income->kapitalizace != 0 && income->kapitalizace != central.kapitalizace;
}

bool hasOwnExpenses(const DKartaBase &card, const VynosNaklady &central)
{
    if (!isValuedBuilding(card) || !card.UsesVynosova())
        return false;
    const auto &own = card.GetVynosova()->Vydaje;
    return !own.empty() && !std::ranges::equal(own, central.Vydaje, stemsFrom);
}

bool needsCentralRecalculation(const DKartaBase &card, const VynosNaklady &central)
{
    if (!card.UsesVynosova())
        return false;
    const DKarta_Vynosova &income = *card.GetVynosova();
    if (central.kapitalizace_hromadne && income.kapitalizace != central.kapitalizace)
        return true;
    if (!hasCentralExpenses(card, central))
        return false;
    const bool weighsAnew = card.CenyRekap.VynosovaPlocha_Zmena || card.CenyRekap.VynosovaHrubyVynos_Zmena;
    return !std::ranges::equal(income.Vydaje, central.Vydaje, stemsFrom)
           || (weighsAnew && std::ranges::any_of(central.Vydaje, isAmount));
}
