// What the user has picked last, in whatever view: a loaded sheet or one of its properties. The object inspector and
// the commands for the selected property read it.
#pragma once

#include "foundation/propertykey.h"

#include <QString>

struct SelectedObject {
    PropertyKey property; // not set: nothing

    void Reset() { *this = {}; }
    // Selects it, and the inspector will show it.
    void select(const PropertyKey &key);

    // The property's own text; empty for a whole sheet.
    QString itemHeading() const;
};
extern SelectedObject g_Selected;
