#include "localserver/store/TextRules.h"

#include "engine/documents/Unicode.h"
#include "localserver/store/Refusal.h"

#include <algorithm>
#include <fmt/core.h>

bool IsName(const std::string& name, int shortest, int longest) {
    const std::u32string characters = Texts::ToCodePoints(name);
    const auto isBlank = [](char32_t each) { return Texts::ClassOf(each) == Texts::CharacterClass::Space; };
    const auto isControl = [](char32_t each) { return each < U' '; };
    return !std::ranges::all_of(characters, isBlank) && std::ranges::none_of(characters, isControl) &&
           Texts::Length(name) >= shortest && Texts::Length(name) <= longest;
}

void RequireName(const std::string& name, int shortest, int longest) {
    Require(IsName(name, shortest, longest),
            fmt::format("A name is one line of {} to {} characters", shortest, longest));
}

Json ParsePeersJson(std::string_view text) {
    constexpr int mostValues = 10'000;
    if (std::ranges::count(text, ',') > mostValues)
        throw JsonError("it holds too many values");
    return Json::ParseOrThrow(text);
}
