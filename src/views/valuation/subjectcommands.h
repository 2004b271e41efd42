// Choosing which of the loaded properties are valued.
#pragma once

#include "foundation/propertykey.h"

#include <QSet>

class LVView;
class Shell;

void addSubjectCommands(Shell &shell, LVView &properties);

// Lets everybody work with what is valued now.
void settleSubject();
// These are valued no longer, and everybody hears of it.
void removeFromSubject(const QSet<PropertyKey> &properties);
