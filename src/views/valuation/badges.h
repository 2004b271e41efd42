// Small signs in lists and over the corners of icons.
#pragma once

#include <QIcon>

// A number of one digit.
QIcon numberBadge(int number);

// The name of the icon that tells what the user thinks of a roof.
QString roofStateIcon(bool reviewed, bool unsuitable);
