#pragma once

#include <string>
#include <string_view>

// Texts are UTF-8 everywhere. Limits on names and the positions in text patches count UTF-16 units, as peers do.
// Every conversion replaces what is broken by U+FFFD.
namespace Texts {

std::u16string ToUtf16(std::string_view text);
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::string ToUtf8(std::u32string_view text);

/// The number of UTF-16 units.
int Length(std::string_view text);

/// Case mapping that is the same in every language.
std::string Upper(std::string_view text);
std::string Lower(std::string_view text);

/// Normal form D: letters and their accents as characters of their own.
std::string Decomposed(std::string_view text);

enum class CharacterClass { Letter, Digit, Mark, Space, Punctuation, Symbol, Other };
CharacterClass ClassOf(char32_t character);

} // namespace Texts
