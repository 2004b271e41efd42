// Which tabs each kind of card has, in their order, and when they are shown.
#pragma once

#include "datacard/card.h"
#include "datacard/cardkey.h"

class CardTab;

// One id for each class of tab.
enum class TabId {
    Information = 1,
    Energy,
    Construction,
    Condition,
    EnclosedSpace,
    LandCost,
    LandComparison,
    Areas,
    LandDeduction,
    Income,
    UnitCost,
    Accessories,
};

struct TabRule {
    CardKind kind;
    TabId id;
    const char *title;
    CardTab *(*create)(const CardKey &key, QWidget *parent);
    bool (*applies)(const DKartaBase &card) = nullptr; // always, without one
    const char *icon = "";
};

std::span<const TabRule> tabRules();
