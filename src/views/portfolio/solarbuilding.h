// The building on the solar view: which property it was opened for. Its roofs and panels are g_SolarNem.
#pragma once

#include "foundation/propertykey.h"
#include "portfolio/solar/current.h"

class SolarBuilding {
public:
    // Saves the building before and loads that of the property. False when it has none with solar data: then everything
    // stays as it is. A building that can't be saved stays on the view.
    bool open(const PropertyKey &property);
    // Reads its file anew.
    void reload();
    // The sheets have changed, and the building may stand on another one now: a building that an import found moves to
    // the office's sheet once that comes.
    void follow();
    // The valuation is being closed.
    void forget();

    const PropertyKey &property() const { return shownProperty; }
    // Whether it is what the user has picked last.
    bool isSelected() const;
    // Whether its file was read, so that it may be written again.
    bool canBeChanged() const { return !g_SolarNem.path.isEmpty(); }
    // Its file is missing or foreign, or holds no place that could be shown.
    bool isUnreadable() const;

    // The user has switched panels off or on: notes it and shows the new figures in the inspector.
    void changed();
    // Switches one of the two review flags; the list of properties shows them.
    void toggle(bool Solar_Nem::*flag);
    // Works out what the panels give, for the inspector's page.
    void UpdateSolarSummary() const;

private:
    PropertyKey shownProperty;
    quint64 id = 0; // of the building in the cadastre
};
extern SolarBuilding g_SolarBuilding;
