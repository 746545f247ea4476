#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"

#include <string_view>
#include <vector>

class Sprite;

/// What the tags round a character make of it.
struct TextStyle {
    /// From `<size=N>`; 0 for the label's size times `scale`.
    float fixedSize = 0;
    float scale = 1;
    std::optional<Color> color;

    float SizeIn(float labelSize) const { return fixedSize > 0 ? fixedSize : labelSize * scale; }
    bool operator==(const TextStyle&) const = default;
};

struct StyledCharacter {
    /// The code that a picture has.
    static constexpr char32_t pictureCode = 0xFFFC;

    char32_t code = 0;
    TextStyle style;
    Ref<Sprite> picture;
};

/// Replaces `characters` by those of `text`. What is no known tag, or any tag without `markup`, stays as it is written.
void ReadMarkup(std::string_view text, bool markup, std::vector<StyledCharacter>& characters);
