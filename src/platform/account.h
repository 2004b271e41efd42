// What the program may do on a computer that several people use.
#pragma once

#include <QString>

#include <filesystem>

namespace platform {

// Whether it may change what belongs to all of them.
bool isAdministrator();

// Makes a folder that nobody but this user can enter, or takes the one that he has made there before. False when the path
// is a link, belongs to somebody else or can't be made.
bool makePrivateFolder(const QString &path);

// Gives a file or folder of this user the group of another one, and lets it do what it may do there, or neither.
void takeOverGroup(const std::filesystem::path &path, const std::filesystem::path &other);

} // namespace platform
