// Lets the user cut a piece out of the screen, with a tool of his desktop.
#pragma once

#include <QStringList>

namespace platform {

// The program and its arguments that ask for a piece of the screen and write it into the PNG file; they write nothing
// when the user gives up. Empty when the computer has no such tool.
QStringList screenClipCommand(const QString &file);

// The tools that would do, for people.
QString screenClipTools();

} // namespace platform
