#pragma once

#include <expected>
#include <filesystem>
#include <string>
#include <string_view>

enum class IfPresent { Replace, Keep };

/// Writes a file that only its owner can read, making its folder if need be. It is on the disk when the call returns;
/// whenever the program is killed or the power fails, the file holds either all of the old or all of the new content.
std::expected<void, std::string> WritePrivateFile(const std::filesystem::path& path, std::string_view content,
                                                  IfPresent ifPresent = IfPresent::Replace);
