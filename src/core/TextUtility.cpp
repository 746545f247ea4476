/*
 * Wraps text in angle-bracket markup, or takes the brackets out of it.
 */
#include "core/TextUtility.h"

#include "engine/math/Scalars.h"

#include <fmt/core.h>

std::string TextUtility::ColorText(std::string_view text, std::string_view color, int sizePercentage) {
    // A size of 150 becomes 100, and a negative one 0.
    return fmt::format("<size={}%><color={}>{}</color></size>", Clamp(sizePercentage, 0, 100), color, text);
}

std::string TextUtility::WithoutMarkup(std::string text) {
    // Only the brackets go: "<b>Hi</b>" becomes "bHi/b".
    std::erase_if(text, [](char letter) { return letter == '<' || letter == '>'; });
    return text;
}
