/*
 * Holds the named colours in one map, which `Load` fills from the theme file and `ParseColor`
 * consults before it falls back on `Color::Parse`. Until `Load` has run no name is known, so it
 * must come before content or code that uses names.
 */
#include "engine/assets/Theme.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"

#include <map>

namespace {

constexpr std::string_view themeFile = "Theme.json";

std::map<std::string, Color, std::less<>> themeColors;

/// "70%" gives 0.7.
std::optional<float> ParseOpacity(std::string_view text) {
    if (!text.ends_with('%'))
        return {};
    // Takes whole percentages from 0 to 100; "120%" and a plain "70" give nothing.
    const std::optional<int> percent = ParseNumber<int>(text.substr(0, text.size() - 1));
    return percent && *percent >= 0 && *percent <= 100 ? std::optional(static_cast<float>(*percent) / 100)
                                                       : std::nullopt;
}

} // namespace

bool Theme::Load() {
    // Cleared first, so that loading again also forgets names that are no longer in the file.
    themeColors.clear();
    if (!Content::Exists(themeFile))
        return true;
    try {
        const Json theme = Content::ReadJson(themeFile);
        for (const auto& [name, value] : theme["colors"].Members()) {
            const std::optional<Color> color = Color::Parse(value.AsText());
            if (!color)
                value.ThrowExpected("a colour for " + name);
            themeColors.emplace(name, *color);
        }
        return true;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{}: {}", themeFile, error.what()));
        return false;
    }
}

std::optional<Color> Theme::ParseColor(std::string_view text) {
    const std::size_t space = text.find(' ');
    // Without a space, `substr` up to `npos` is the whole text. For "Night 70%" the name is
    // "Night", and a theme's name comes before anything `Color::Parse` would make of it.
    const auto named = themeColors.find(text.substr(0, space));
    if (named == themeColors.end())
        return Color::Parse(text);
    if (space == std::string_view::npos)
        return named->second;
    // Once the name is known, a bad opacity makes the whole result empty rather than going on to
    // `Color::Parse`.
    return ParseOpacity(text.substr(space + 1)).transform([&](float alpha) { return named->second.WithAlpha(alpha); });
}

Color Theme::ColorOf(std::string_view name) {
    if (const std::optional<Color> color = ParseColor(name))
        return *color;
    throw std::invalid_argument(fmt::format("the theme has no colour \"{}\"", name));
}
