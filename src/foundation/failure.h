// For functions that return false and tell why.
#pragma once

#include <QString>

// Gives the caller the reason, if it wants one, and returns false.
inline bool fail(QString *error, const QString &why)
{
    if (error)
        *error = why;
    return false;
}
