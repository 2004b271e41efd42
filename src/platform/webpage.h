// Pages that the program shows in the user's browser. Addresses come from files, too: from somebody else's archive or an
// office's settings. Anything but a web page could open a document there, or start a program.
#pragma once

#include <QString>

namespace platform {

bool isWebPage(const QString &address);
// False when nothing was opened.
bool openWebPage(const QString &address);

} // namespace platform
