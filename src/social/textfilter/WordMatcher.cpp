/*
 * Finds listed words in a text and covers them with stars. `Mask` searches a lower-case copy and
 * writes into the original, so both must keep the same length and positions. The two lists differ
 * only in whether a letter beside the word excuses it.
 */
#include "social/textfilter/WordMatcher.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"

namespace {

/// Character by character, so that the positions stay those of the text.
std::u32string InLowerCase(std::u32string text) {
    // Lower case can be longer than the character it comes from; taking only the first code point
    // keeps the length.
    for (char32_t& character : text)
        character = Texts::ToCodePoints(Texts::Lower(Texts::ToUtf8(std::u32string(1, character)))).front();
    return text;
}

// A place past the end counts as no letter, so a word at the end of the text can stand alone.
bool IsLetterAt(const std::u32string& text, size_t index) {
    return index < text.size() && Texts::ClassOf(text[index]) == Texts::CharacterClass::Letter;
}

} // namespace

void WordMatcher::Describe(Description<WordMatcher>& d) {
    d.Field("anywhere", &WordMatcher::anywhere);
    d.Field("alone", &WordMatcher::alone);
}

Ref<WordMatcher> WordMatcher::Load() {
    return Assets::Load<WordMatcher>("Social/BadWords");
}

std::string WordMatcher::Mask(std::string_view text) const {
    std::u32string masked = Texts::ToCodePoints(text);
    const std::u32string lower = InLowerCase(masked);
    const auto starOut = [&](const std::string& listed, bool mustStandAlone) {
        const std::u32string word = Texts::ToCodePoints(listed);
        // Goes on one character further and not a whole word, so overlapping finds count too: "aa"
        // is found twice in "aaa". `lower` never gets stars, so one find can't hide another.
        for (size_t at = lower.find(word); at != lower.npos; at = lower.find(word, at + 1)) {
            const bool isAlone = (at == 0 || !IsLetterAt(lower, at - 1)) && !IsLetterAt(lower, at + word.size());
            if (isAlone || !mustStandAlone)
                masked.replace(at, word.size(), word.size(), U'*');
        }
    };
    for (const std::string& word : anywhere)
        starOut(word, false);
    for (const std::string& word : alone)
        starOut(word, true);
    return Texts::ToUtf8(masked);
}
