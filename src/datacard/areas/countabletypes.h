// The types of rooms by which a dwelling's floor area becomes its countable area, and the menu that offers them.
#pragma once

#include "foundation/codetable.h"
#include "foundation/menulist.h"

#include <optional>

struct CountableType {
    // The codes that the sums of floor areas tell apart. No menu offers garages, but stored cards may have them.
    enum Code : quint32 { StorageInside = 30, StorageOutside = 31, Balcony = 40, Terrace = 41, Garage = 70 };
    enum Flag : quint32 {
        SlopedCeiling = 1,   // the area that is lower than 1.3 m is entered
        GroundFloorOnly = 2, // counts on no other storey
        BalconyLike = 4,     // all such rooms together are limited by the area of the others
    };

    quint32 code;
    double coefficient;
    const char *shortText;
    const char *menuText;
    quint32 flags;
    CodeTable rooms; // the names offered
};

// Those of buildings, and the fewer ones of units.
std::span<const CountableType> countableTypesOfBuildings();
std::span<const CountableType> countableTypesOfUnits();

// Each type with the names of its rooms in a submenu.
MenuList countableTypeMenu(std::span<const CountableType> types);

struct CountableChoice {
    const CountableType *type;
    QString room; // empty when only a type was chosen
};
// What an item of that menu stands for.
std::optional<CountableChoice> chosenCountableType(std::span<const CountableType> types, qint64 id);
