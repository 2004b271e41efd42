// The settings of a database in the words of its ODBC driver.
#pragma once

#include "portfolio/configdb.h"

#include <optional>

// No value can add a keyword of its own; there is no string when the driver has no safe form for one of them. It holds
// the password, so it is never shown or logged.
std::optional<QString> connectionString(const ConfigDB1 &settings);

// What FreeTDS takes only from the file that the variable FREETDSCONF names; empty when the settings need no such file.
QByteArray freeTdsConfiguration(const ConfigDB1 &settings);
