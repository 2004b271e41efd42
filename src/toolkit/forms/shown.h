// How the program's texts are put into controls. Many carry blanks and line breaks from a time when these made room
// for icons and narrow columns.
#pragma once

#include <QString>

// For labels and buttons: one line without blanks around it.
QString oneLine(const QString &text);

// For longer texts: their lines, without blank ones at the end.
QString linesOf(const QString &text);

// For tool tips: plain text whose first line is a title when an empty line follows, wrapped to a readable width.
QString tipOf(const QString &text);

// The same for a text of the user's, which has no title.
QString plainTip(const QString &text);

// A tip, finished by one of the above, of something that can't be used now. The reason stands below it.
QString tipWithReason(const QString &tip, const QString &whyNot);
