// What the program may do on a computer that several people use.
#pragma once

#include <QString>

namespace platform {

// Whether it may change what belongs to all of them.
bool isAdministrator();

// Makes a folder that nobody but this user can enter, or takes the one that he has made there before. False when the path
// is a link, belongs to somebody else or can't be made.
bool makePrivateFolder(const QString &path);

} // namespace platform
