#pragma once

#include <filesystem>

// Copies a file's content and permissions to a new file: 0, or the system's error code.
int copyFileContent(const std::filesystem::path &source, const std::filesystem::path &target);
