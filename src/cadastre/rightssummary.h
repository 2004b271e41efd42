// How many rights of each kind burden one property.
#pragma once

#include "cadastre/relation.h"

#include <QHash>

#include <array>

struct KN_LV_Ex;

struct Bank {
    quint32 ico;
    const char *name;
};
// The banks whose pledges are counted one by one.
extern const std::array<Bank, 43> Banky_Seznam;

class KN_JPV_Souhrn {
public:
    enum Counter {
        NamedBankPledges = 0, // contractual pledges, by creditor
        NamedBankSaleBans = 1,
        NamedBankBurdenBans = 2,
        FirstBank = 3, // contractual pledges of the first bank of Banky_Seznam, the others follow
        ExecutorPledges = 53,
        OtherPledges = 54,
        Restrictions = 55, // of disposal
        OtherRights = 56,
        UnitOwnership = 58,
        CounterCount = 59
    };
    quint32 operator[](int counter) const { return counters[std::size_t(counter)]; }
    // Those of all banks of Banky_Seznam together.
    quint32 bankPledges() const;

    // Adds one relation. With a bank's name, its pledges and bans go to counters of their own.
    void Count(const KN_JPV &relation, const QString &bank = {});

private:
    void countPledge(const KN_JPV &relation, const QString &bank);

    std::array<quint32, CounterCount> counters{};
};

// What burdens each item of a sheet. Its relations are sorted once, since a pledge may name thousands of items.
class RightsOfItems {
public:
    explicit RightsOfItems(const KN_LV_Ex &sheet);

    KN_JPV_Souhrn of(PropertyKind kind, quint64 IdKN) const;

private:
    void add(const KN_JPV &relation, PropertyKind kind, quint64 IdKN);

    QHash<PropertyKey, std::vector<const KN_JPV *>> relations; // the sheet's own; keys have only kind and id
};
