#pragma once

#include "engine/math/Color.h"

#include <optional>
#include <string_view>

/// The colours that content/Theme.json gives names to. Content, markup, code and the tools that draw all go by it.
namespace Theme {

/// False, with a line in the log, if the file can't be read. Without one there are no names.
bool Load();

/// Reads a name, a name with an opacity ("Night 70%"), or whatever `Color::Parse` reads.
std::optional<Color> ParseColor(std::string_view text);
/// The same for code: throws if there is no such colour.
Color ColorOf(std::string_view name);

} // namespace Theme
