// How creditors and pledged properties read in the tables of pledges.
#pragma once

#include "valuation/open/pledges.h"

// The creditors of a pledge, with their addresses and numbers or by name alone.
QStringList creditorsInFull(const JPV_Veritel &pledge);
QStringList creditorNames(const JPV_Veritel &pledge);

// The type of a pledge and, on a second line, its proceeding and what fixes its rank.
QString pledgeAndRank(const JPV_Veritel &pledge);
// "2 / 3 (5)": valued properties on which it ranks first, all valued ones, and all that it burdens where those are more.
QString pledgedCounts(const JPV_Veritel &pledge);
// "bez 2 nemovitostí", beside a sum that lacks their values; empty for none.
QString withoutProperties(int number);

// "(1) Banka, a.s.": who ranks first on the property or on an owner's part of it, by his number among the model's
// creditors; a person a line.
QString firstCreditorOf(const JPV_Veritel_Nemovitosti &property, const ZastavyModel &model);
// "(2) Banka, a.s.,  (3) Novák Jan+ Nováková Eva": those who follow.
QString laterCreditorsOf(const JPV_Veritel_Nemovitosti &property, const ZastavyModel &model);
