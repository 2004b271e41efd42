// An account for the cadastre's web services, as far as it is no secret.
#pragma once

#include "foundation/record.h"

struct WsdpAccount {
    static constexpr const char *element = "Account";
    static std::span<const Field> fields();

    // A free account is a public authority's: it pays nothing, but names its case and purpose in each order.
    enum Kind : quint32 { None = 0, Paying = 1, Free = 2, TrialPaying = 11, TrialFree = 12 };
    static constexpr Kind kindOf(bool trial, bool free)
    {
        return trial ? (free ? TrialFree : TrialPaying) : (free ? Free : Paying);
    }

    Text<100> description;
    Text<100> user;
    Kind kind = Paying;

    bool isTrial() const { return kind == TrialPaying || kind == TrialFree; }
    bool isFree() const { return kind == Free || kind == TrialFree; }
    // What people know it by.
    QString name() const { return description.isEmpty() ? *user : *description; }
    // Two lines for a question about money: who pays, and whether it is for real.
    QString FormatText() const;
};
