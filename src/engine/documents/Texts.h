#pragma once

#include "engine/base/Event.h"
#include "engine/documents/Unicode.h"

#include <array>
#include <fmt/format.h>
#include <span>
#include <string>
#include <string_view>

struct DateTime;

// What players read, in their language: one table a language in content/Texts, "en" at first.
namespace Texts {

/// The empty text when the language has no such key.
std::string Of(std::string_view key);

/// Fills {0}, {1} ...; "{{" and "}}" are single braces. A place without a value stays as it is written.
std::string Fill(std::string_view pattern, std::span<const std::string> values);

template<class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
    return Fill(pattern, std::array<std::string, sizeof...(Values)>{fmt::to_string(values)...});
}

/// "xx" or "xx-YY".
const std::string& Language();
/// Raises `changed` if it is another one. A language without a table is refused with a line in the log.
bool SetLanguage(std::string language);
inline Event<> changed;
/// Forgets the table and the language, quietly: for an engine that begins anew.
void Reset();

// For players only, as the language's country writes them; never for files or wires.
std::string Number(double value, int decimals = 0);
std::string ShortDate(DateTime date);
/// "$" for "USD": the sign that is used where the currency is at home. The code itself when there is none.
std::string CurrencySign(std::string_view isoCode);

} // namespace Texts
