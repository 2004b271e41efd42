#pragma once

#include <QString>

#include <atomic>
#include <filesystem>

// The path as the standard library takes it.
std::filesystem::path systemPath(const QString &path);

// Copies a file's content and permissions to a new file: 0, or the system's error code.
int copyFileContent(const std::filesystem::path &source, const std::filesystem::path &target);

// Why there is no new folder in the one around it. A share whose disk is full gives another reason.
int reasonWithoutFolder(const std::error_code &error, const std::filesystem::path &around);

// Removes a file, or a folder with all that is in it, as far as that goes. False when something stays. What lies behind a
// link may belong to others, and is never removed with it.
bool removeTree(const std::filesystem::path &path, const std::atomic<bool> &stop = false);
