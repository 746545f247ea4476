/*
 * Turns UTF-8 text into characters that each carry their style. ReadMarkup walks through the text
 * and offers what stands between angle brackets to a MarkupReader, which changes its open sizes
 * and colours or adds a character; what it refuses is read as plain text.
 */
#include "engine/interface/text/Markup.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Theme.h"
#include "engine/base/Strings.h"
#include "engine/interface/text/Font.h"
#include "engine/render/Sprite.h"

#include <unicode/utf8.h>

#include <algorithm>

namespace {

constexpr float largestSize = 1000;

/// Takes `word`, in any letter case, off the beginning of `text`.
bool Take(std::string_view& text, std::string_view word) {
    // A text shorter than the word gives a shorter piece, which can't be equal. On failure the
    // text is untouched, so Apply can try the next word.
    if (!EqualsIgnoringCase(text.substr(0, word.size()), word))
        return false;
    text.remove_prefix(word.size());
    return true;
}

std::string_view Unquoted(std::string_view value) {
    // The length is checked so that a single quote mark doesn't count as both the opening and the
    // closing one.
    const bool quoted = value.size() >= 2 && value.front() == '"' && value.back() == '"';
    return quoted ? value.substr(1, value.size() - 2) : value;
}

/// The name becomes part of a path, so it must not lead anywhere else.
bool IsPlainName(std::string_view name) {
    return !name.empty() && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

class MarkupReader {
public:
    explicit MarkupReader(std::vector<StyledCharacter>& characters) : characters(characters) {}

    void Add(char32_t code, Ref<Sprite> picture = {}) {
        // Only the innermost size counts, and sizes and colours are stacked apart, so their tags
        // may overlap without closing each other.
        TextStyle style = sizes.empty() ? TextStyle{} : sizes.back();
        if (!colors.empty())
            style.color = colors.back();
        characters.push_back({code, style, std::move(picture)});
    }

    /// `tag` is what stands between the angle brackets. False if it is none.
    bool Apply(std::string_view tag) {
        if (Take(tag, "size="))
            return OpenSize(Unquoted(tag));
        if (Take(tag, "color="))
            return OpenColor(Unquoted(tag));
        if (Take(tag, "sprite="))
            return AddPicture(tag);
        if (EqualsIgnoringCase(tag, "/size"))
            return Close(sizes);
        if (EqualsIgnoringCase(tag, "/color"))
            return Close(colors);
        if (!EqualsIgnoringCase(tag, "br"))
            return false;
        Add(U'\n');
        return true;
    }

private:
    bool OpenSize(std::string_view value) {
        const bool relative = value.ends_with('%');
        const std::optional<float> number = ParseNumber<float>(value.substr(0, value.size() - relative));
        // Written as a negated range so that a NaN is refused as well.
        if (!number || !(*number > 0 && *number <= largestSize))
            return false;
        // A percentage refers to the label's size, not to the enclosing tag: 50% inside a fixed
        // size of 40 is half the label's size.
        sizes.push_back(relative ? TextStyle{.scale = *number / 100} : TextStyle{.fixedSize = *number});
        return true;
    }

    bool OpenColor(std::string_view value) {
        const std::optional<Color> color = Theme::ParseColor(value);
        if (color)
            colors.push_back(*color);
        return color.has_value();
    }

    bool AddPicture(std::string_view value) {
        const std::size_t nameEnd = std::min(value.find(' '), value.size());
        const std::string_view name = Unquoted(value.substr(0, nameEnd));
        std::string_view rest = Trim(value.substr(nameEnd));
        // Without an index the first picture is taken; an index that can't be parsed refuses the
        // whole tag.
        const std::optional<std::size_t> index = Take(rest, "index=") ? ParseNumber<std::size_t>(Unquoted(rest)) : 0;
        if (!IsPlainName(name) || !index)
            return false;
        const Ref<InlinePictures> pictures = Assets::Load<InlinePictures>("Fonts/Pictures/" + std::string(name));
        if (!pictures || *index >= pictures->sprites.size())
            return false;
        Add(StyledCharacter::pictureCode, pictures->sprites[*index]);
        return true;
    }

    template<class Stack>
    static bool Close(Stack& open) {
        // A closing tag with nothing to close is still accepted, so it vanishes from the text.
        if (!open.empty())
            open.pop_back();
        return true;
    }

    std::vector<StyledCharacter>& characters;
    std::vector<TextStyle> sizes;
    std::vector<Color> colors;
};

} // namespace

void ReadMarkup(std::string_view text, bool markup, std::vector<StyledCharacter>& characters) {
    characters.clear();
    MarkupReader reader(characters);
    for (std::size_t offset = 0; offset < text.size();) {
        if (markup && text[offset] == '<') {
            const std::size_t end = text.find('>', offset);
            // After a refusal only the bracket itself is read as text, so in "a < b" a real tag
            // further on is still found.
            if (end != std::string_view::npos && reader.Apply(text.substr(offset + 1, end - offset - 1))) {
                offset = end + 1;
                continue;
            }
        }
        UChar32 code = 0;
        // This moves the offset on even over malformed bytes, which become U+FFFD, so the loop
        // ends.
        U8_NEXT_OR_FFFD(text.data(), offset, text.size(), code);
        if (code != '\r')
            reader.Add(code == '\t' ? ' ' : code);
    }
}
