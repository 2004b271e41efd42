// Where programs are installed, and how a new version of this one gets there.
#pragma once

#include <QString>

namespace platform {

// How the names of the packages end that this system installs.
QString packageExtension();

// Where the system keeps installed programs no data belong, not even those of an administrator who could write them.
bool isForPrograms(const QString &path);

// Hands a package to the system's installer, which asks for the administrator's password and works on after the program's
// end. It installs nothing but what the maker has promised and signed (tools/sign-release), whoever calls it. False when
// nothing was started: this copy of the program doesn't come from a package, or there is no installer.
bool installPackage(const QString &path, const QByteArray &release, const QByteArray &signature);

} // namespace platform
