// A text of the program's own inside an office document. No reader sees it, and office programs keep it when they save.
#pragma once

#include <QString>

class Package;

// Takes the place of an earlier one, as a template may bring it along. The main part is that of the document itself.
void setOwnNote(Package &package, const QString &mainPart, const QString &text);
// Empty when the document has none or can't be read.
QString ownNote(const QString &path);
