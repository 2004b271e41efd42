#pragma once

#include <QString>

#include <filesystem>

// The path as the standard library takes it.
std::filesystem::path systemPath(const QString &path);

// Copies a file's content and permissions to a new file: 0, or the system's error code.
int copyFileContent(const std::filesystem::path &source, const std::filesystem::path &target);
