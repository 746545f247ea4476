#pragma once

#include <optional>
#include <string>
#include <string_view>

// Changes of long texts, as deltas carry them. A patch is a row of hunks: "@@ -48,5 +48,5 @@" gives start and length
// before and after in UTF-16 units, then each line is kept (" "), removed ("-") or added ("+") text, percent-encoded.

/// The patch that turns `from` into `to`; empty when they are equal.
std::string MakeTextPatch(std::string_view from, std::string_view to);

/// The patched text. Nothing when the patch is malformed or the text lacks what a hunk expects.
std::optional<std::string> ApplyTextPatch(std::string_view text, std::string_view patch);
