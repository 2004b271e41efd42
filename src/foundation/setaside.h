// Files that can't be read make room without being lost.
#pragma once

class QString;

// Renames the file as a save would name the copy of an unreadable one. False when it stays where it is.
bool setAside(const QString &path);
