#include "engine/documents/Texts.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/time/DateTime.h"

#include <charconv>
#include <map>
#include <memory>
#include <unicode/datefmt.h>
#include <unicode/numberformatter.h>
#include <unicode/timezone.h>
#include <unicode/ucurr.h>

namespace {

using Table = std::map<std::string, std::string, std::less<>>;

constexpr std::string_view firstLanguage = "en";

std::string language(firstLanguage);
std::optional<Table> table;

/// A regional language without a table of its own takes the general one.
std::optional<Table> ReadTable(std::string_view code) {
    std::string path = fmt::format("Texts/{}.json", code);
    if (!Content::Exists(path))
        path = fmt::format("Texts/{}.json", code.substr(0, code.find('-')));
    try {
        const Json document = Content::ReadJson(path);
        Table read;
        for (const auto& [key, text] : document.Members())
            read.emplace(key, text.AsText());
        return read;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{}: {}", path, error.what()));
        return std::nullopt;
    }
}

/// The value that "{n}" at the start of `place` stands for.
const std::string* ValueFor(std::string_view place, std::span<const std::string> values) {
    size_t index = 0;
    const char* end = place.data() + place.size();
    const auto [rest, error] = std::from_chars(place.data() + 1, end, index);
    const bool isPlace = place.front() == '{' && error == std::errc() && rest != end && *rest == '}';
    return isPlace && index < values.size() ? &values[index] : nullptr;
}

icu::Locale CurrentLocale() {
    return icu::Locale::createCanonical(language.c_str());
}

std::string ToText(const icu::UnicodeString& text) {
    return Texts::ToUtf8(std::u16string_view(text.getBuffer(), text.length()));
}

} // namespace

std::string Texts::Of(std::string_view key) {
    if (!table)
        table = ReadTable(language).value_or(Table());
    const auto found = table->find(key);
    return found == table->end() ? "" : found->second;
}

std::string Texts::Fill(std::string_view pattern, std::span<const std::string> values) {
    std::string text;
    while (!pattern.empty()) {
        if (const std::string* value = ValueFor(pattern, values)) {
            text += *value;
            pattern.remove_prefix(pattern.find('}') + 1);
        } else {
            text += pattern.front();
            pattern.remove_prefix(pattern.starts_with("{{") || pattern.starts_with("}}") ? 2 : 1);
        }
    }
    return text;
}

const std::string& Texts::Language() {
    return language;
}

bool Texts::SetLanguage(std::string wanted) {
    if (wanted == language)
        return true;
    std::optional<Table> read = ReadTable(wanted);
    if (!read)
        return false;
    language = std::move(wanted);
    table = std::move(read);
    changed.Raise();
    return true;
}

void Texts::Reset() {
    language = firstLanguage;
    table.reset();
}

std::string Texts::Number(double value, int decimals) {
    UErrorCode status = U_ZERO_ERROR;
    const auto formatter = icu::number::NumberFormatter::withLocale(CurrentLocale())
                               .precision(icu::number::Precision::fixedFraction(decimals));
    return ToText(formatter.formatDouble(value, status).toString(status));
}

std::string Texts::ShortDate(DateTime date) {
    const std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createDateInstance(icu::DateFormat::kShort, CurrentLocale()));
    if (!format)
        return date.Date().Iso();
    // The caller has chosen between local time and UTC already.
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    return ToText(format->format(UDate(date.UnixMilliseconds()), text));
}

std::string Texts::CurrencySign(std::string_view isoCode) {
    const std::u16string code = ToUtf16(isoCode);
    UErrorCode status = U_ZERO_ERROR;
    int32_t length = 0;
    const UChar* sign = ucurr_getName(code.c_str(), "en", UCURR_NARROW_SYMBOL_NAME, nullptr, &length, &status);
    return code.size() == 3 && U_SUCCESS(status) ? ToUtf8(std::u16string_view(sign, length)) : std::string(isoCode);
}
