// The owner's expenses: how they are entered, the lists to begin with, and which cards take those of the valuation.
#pragma once

#include "datacard/card.h"
#include "foundation/codetable.h"

inline constexpr IdText expenseTypes[] = {
    {DKarta_VynosVydaje::Amount, "zadaná částka"},
    {DKarta_VynosVydaje::PerCentOfIncome, "% příjmu z nájmu"},
    {DKarta_VynosVydaje::PerCentOfReproduction, "% reprodukční hodnoty"},
};

// The usual lists of expenses, and the items of the one with that id; they have no amounts yet.
CodeTable expenseTemplates();
std::vector<DKarta_VynosVydaje> expensesOfTemplate(qint64 id);

QStringList namesOf(const std::vector<DKarta_VynosVydaje> &expenses);

// Whether the expense is left out because there is no reproduction value to take it from.
bool lacksReproductionValue(const DKarta_VynosVydaje &item, double reproductionValue);

// An amount is compared in crowns, anything else by its rate.
bool isSameExpense(const DKarta_VynosVydaje &a, const DKarta_VynosVydaje &b);

// Whether the card's expenses are those of the valuation. Only buildings in their current state take them, of the
// amounts only those that are valued.
bool hasCentralExpenses(const DKartaBase &card, const VynosNaklady &central);

// What is lost when others take the place of these expenses: an own one, or another figure of one that is named alike.
std::vector<DKarta_VynosVydaje> lostExpenses(std::vector<DKarta_VynosVydaje> own,
                                             const std::vector<DKarta_VynosVydaje> &others);

// Whether the card has a rate that switching the central one on would replace by another.
bool hasOwnRate(const DKartaBase &card, const VynosNaklady &central);
