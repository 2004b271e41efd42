// The rounding of all calculations: a half goes up, also below zero, so -2.5 gives -2.
#pragma once

#include <cmath>

// To whole units.
inline double roundHalfUp(double value)
{
    return std::floor(value + 0.5);
}

// To a multiple of a power of ten, such as 100 or 0.01.
inline double roundHalfUp(double value, double step)
{
    const double steps = roundHalfUp(value / step);
    // Dividing by 100 gives the very number that a file's "215.45" reads back as; multiplying by 0.01 may miss it.
    return step < 1 ? steps / roundHalfUp(1 / step) : steps * step;
}
