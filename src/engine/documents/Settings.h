#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// What the game remembers on this device: texts and whole numbers by key. They live in one file that only its owner
// can read, and that is replaced as a whole, so that a crash leaves the last saved state.
namespace Settings {

/// Forgets all values and reads those of the folder. With an empty path they live in memory only, as they do before
/// the first call. A file that can't be read is logged and set aside.
void Open(const std::filesystem::path& folder);
/// The folder in the user's home that is the game's own.
std::filesystem::path UserFolder();

bool Has(std::string_view key);
std::vector<std::string> Keys();
/// `otherwise` when the key is missing or holds the other kind of value.
int Int(std::string_view key, int otherwise = 0);
std::string Text(std::string_view key, std::string otherwise = {});

void Set(std::string_view key, int value);
void Set(std::string_view key, std::string value);
void Remove(std::string_view key);

/// Returns when the values are on the disk; false, with a line in the log, when they aren't.
bool Save();
/// The latest attempt to write them.
bool HasSaveFailed();

} // namespace Settings
