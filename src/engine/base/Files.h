#pragma once

#include "engine/base/Bytes.h"

#include <optional>
#include <string>

/// Whole files, by their path in the file system.
namespace Files {

bool Exists(const std::string& path);
/// Nothing if the file is missing or can't be read.
std::optional<Bytes> Read(const std::string& path);
std::optional<std::string> ReadText(const std::string& path);
bool Write(const std::string& path, std::string_view content);

} // namespace Files
