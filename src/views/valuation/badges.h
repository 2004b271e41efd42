// Small signs that stand over the corner of an icon.
#pragma once

#include <QIcon>

// A number of one digit.
QIcon numberBadge(int number);
