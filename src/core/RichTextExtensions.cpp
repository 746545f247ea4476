/*
 * Groups the digits of an amount in threes, for labels that get a number or a text.
 */
#include "core/RichTextExtensions.h"

#include "engine/base/Strings.h"
#include "engine/interface/text/Text.h"

std::string RichTextExtensions::GetCurrencyString(int amount) {
    std::string text = std::to_string(amount);
    const int firstDigit = amount < 0 ? 1 : 0;
    // Works from the right so that insertions don't shift the places still to come: 1234567
    // becomes "1234 567", then "1 234 567". Stopping at the first digit keeps -123456 from
    // becoming "- 123 456".
    for (int at = static_cast<int>(text.size()) - 3; at > firstDigit; at -= 3)
        text.insert(at, " ");
    return text;
}

void RichTextExtensions::SetCurrencyText(Text& label, int amount) {
    label.SetText(GetCurrencyString(amount));
}

void RichTextExtensions::SetCurrencyText(Text& label, std::string_view text) {
    // Text that is no whole number is shown unchanged, with its blanks.
    if (const std::optional<int> amount = ParseNumber<int>(Trim(text)))
        SetCurrencyText(label, *amount);
    else
        label.SetText(text);
}
