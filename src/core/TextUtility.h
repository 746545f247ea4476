#pragma once

#include <string>
#include <string_view>

namespace TextUtility {

inline constexpr std::string_view LightBlueColor = "#00AEFF";

/// `text` in the markup for a colour and a size of at most 100 percent.
std::string ColorText(std::string_view text, std::string_view color, int sizePercentage = 100);
/// Without angle brackets: what a player wrote then can't colour or enlarge the text around it.
std::string WithoutMarkup(std::string text);

} // namespace TextUtility
