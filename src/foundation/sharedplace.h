// Several accounts of a computer or an office may work in the folders CFG, DATA and KN. Whatever is new there belongs to the
// group of the folder around it, which may do with it what it may do there. Where the user isn't in that group, it stays his.
#pragma once

#include <QString>

// For a new file, or a new folder with all that is in it. Nothing happens anywhere else.
void shareAsAround(const QString &path);
// For a complete file that is about to get its name, and may replace another one.
void shareAsBefore(const QString &complete, const QString &target);
