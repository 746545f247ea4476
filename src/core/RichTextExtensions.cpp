#include "core/RichTextExtensions.h"

#include "engine/base/Strings.h"
#include "engine/interface/text/Text.h"

#include <charconv>

std::string RichTextExtensions::GetCurrencyString(int amount) {
    std::string text = std::to_string(amount);
    const int firstDigit = amount < 0 ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > firstDigit; at -= 3)
        text.insert(at, " ");
    return text;
}

void RichTextExtensions::SetCurrencyText(Text& label, int amount) {
    label.SetText(GetCurrencyString(amount));
}

void RichTextExtensions::SetCurrencyText(Text& label, std::string_view text) {
    const std::string_view digits = Trim(text);
    int amount = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), amount);
    if (error == std::errc() && end == digits.data() + digits.size())
        SetCurrencyText(label, amount);
    else
        label.SetText(text);
}
