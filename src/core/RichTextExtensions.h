#pragma once

#include <string>
#include <string_view>

class Text;

/// How every price and balance is written: "1 234 567", in all languages.
namespace RichTextExtensions {

std::string GetCurrencyString(int amount);
void SetCurrencyText(Text& label, int amount);
/// A text that is no whole number is shown as it is.
void SetCurrencyText(Text& label, std::string_view text);

} // namespace RichTextExtensions
