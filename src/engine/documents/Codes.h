#pragma once

#include "engine/base/Bytes.h"

#include <expected>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The small encodings that files and wires use. All of them work on any thread.
namespace Codes {

Bytes Gzip(std::span<const uint8_t> data);

/// The unpacked data, or why there is none. The limit stops a small message that would fill the memory.
std::expected<Bytes, std::string> Gunzip(std::span<const uint8_t> packed, size_t limit = size_t(8) << 20);

/// 40 lower-case hexadecimal digits.
std::string Sha1(std::string_view text);

std::string ToBase64(std::span<const uint8_t> data);
/// Nothing when the text is not padded Base64 of the standard alphabet.
std::optional<Bytes> FromBase64(std::string_view text);

/// A random UUID, 8-4-4-4-12 in lower case. It can't be guessed and doesn't depend on the game's seed.
std::string NewUuid();

/// Letters and digits that can't be guessed, for tokens and keys.
std::string NewSecret(size_t length);
/// Compares in a time that doesn't tell where two secrets differ.
bool AreEqualSecrets(std::string_view a, std::string_view b);

/// Writes every byte but letters, digits and the `unescaped` ones as %XX.
std::string PercentEncode(std::string_view text, std::string_view unescaped);
std::optional<std::string> PercentDecode(std::string_view text);
/// A value in a form or a query: blanks become "+".
std::string FormEncode(std::string_view text);

} // namespace Codes
