// Deletes reports at the office, which is never done but on the user's request.
#pragma once

#include <QtGlobal>

#include <vector>

// Asks once, with a warning about those that are paid for but not saved.
void removeReports(const std::vector<quint64> &ids);
