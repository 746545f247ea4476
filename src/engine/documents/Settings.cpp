#include "engine/documents/Settings.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/PrivateFile.h"
#include "engine/documents/Json.h"

#include <cstdlib>

namespace {

std::filesystem::path file;
Json values = Json::Object();
bool hasUnsavedChanges = false;
bool hasSaveFailed = false;

bool IsInt(const Json& value) {
    return value.GetKind() == Json::Kind::Whole && std::in_range<int>(value.AsWhole());
}

Json ReadValues() {
    const std::optional<Bytes> content = Files::Read(file);
    if (!content)
        throw JsonError("it can't be read");
    Json read = Json::ParseOrThrow(AsText(*content));
    for (const auto& [key, value] : read.Members())
        if (!value.IsText() && !IsInt(value))
            Log::Error(fmt::format("{}: \"{}\" is neither a text nor a whole number", file.string(), key));
    return read;
}

/// The next save would overwrite what somebody may still be able to rescue.
void SetAside(std::string_view reason) {
    const std::string aside = file.string() + ".broken";
    std::error_code ignored;
    std::filesystem::rename(file, aside, ignored);
    Log::Error(fmt::format("{}: {}; it is kept as {}", file.string(), reason, aside));
}

void SetValue(std::string_view key, Json value) {
    if (values[key] == value)
        return;
    values.Set(key, std::move(value));
    hasUnsavedChanges = true;
}

} // namespace

void Settings::Open(const std::filesystem::path& folder) {
    file = folder.empty() ? folder : folder / "settings.json";
    values = Json::Object();
    hasUnsavedChanges = false;
    hasSaveFailed = false;
    if (file.empty() || !Files::Exists(file))
        return;
    try {
        values = ReadValues();
    } catch (const JsonError& error) {
        SetAside(error.what());
    }
}

std::filesystem::path Settings::UserFolder() {
    if (const char* dataHome = std::getenv("XDG_DATA_HOME"); dataHome && *dataHome)
        return std::filesystem::path(dataHome) / "vantor";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/vantor";
}

bool Settings::Has(std::string_view key) {
    return values.Has(key);
}

std::vector<std::string> Settings::Keys() {
    std::vector<std::string> keys;
    for (const JsonMember& member : values.Members())
        keys.push_back(member.name);
    return keys;
}

int Settings::Int(std::string_view key, int otherwise) {
    const Json& value = values[key];
    return IsInt(value) ? value.As<int>() : otherwise;
}

std::string Settings::Text(std::string_view key, std::string otherwise) {
    const Json& value = values[key];
    return value.IsText() ? value.AsText() : otherwise;
}

void Settings::Set(std::string_view key, int value) {
    SetValue(key, value);
}

void Settings::Set(std::string_view key, std::string value) {
    SetValue(key, std::move(value));
}

void Settings::Remove(std::string_view key) {
    hasUnsavedChanges |= values.Remove(key);
}

bool Settings::Save() {
    if (file.empty() || !hasUnsavedChanges)
        return true;
    const auto written = WritePrivateFile(file, values.Text(Json::Layout::Indented));
    if (!written)
        Log::Error("The settings were not saved: " + written.error());
    hasUnsavedChanges = !written;
    hasSaveFailed = !written;
    return written.has_value();
}

bool Settings::HasSaveFailed() {
    return hasSaveFailed;
}
