// For functions that fail and tell why.
#pragma once

#include <QString>

// Gives the caller the reason, if it wants one, and returns false or whatever else stands for failure.
template <class Result = bool> Result fail(QString *error, const QString &why, Result result = false)
{
    if (error)
        *error = why;
    return result;
}
