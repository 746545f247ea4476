#include "engine/documents/TextPatch.h"

#include "engine/documents/Codes.h"
#include "engine/documents/CommonSubsequence.h"
#include "engine/documents/Unicode.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include <vector>

namespace {

constexpr size_t contextStep = 4;
// Peers find a hunk's place with a search that handles 32 units, the last step of context on both sides included.
constexpr size_t longestPattern = 32 - 2 * contextStep;
// A peer may have written the patch, and must not keep this program busy with it.
constexpr size_t mostWork = 1'000'000;
constexpr std::string_view unescaped = " !#$&'()*+,-./:;=?@_~";

/// A stretch of the old text and the stretch of the new text that takes its place, in code points.
struct Change {
    size_t fromBegin, fromEnd, toBegin, toEnd;
};

/// Changes that lie closer together than their contexts are long become one.
std::vector<Change> FindChanges(std::u32string_view from, std::u32string_view to) {
    std::vector<CommonElement> common =
        CommonSubsequence(from.size(), to.size(), [&](size_t a, size_t b) { return from[a] == to[b]; });
    common.push_back({from.size(), to.size()});

    std::vector<Change> changes;
    CommonElement next;
    for (const CommonElement& element : common) {
        if (element.left > next.left || element.right > next.right) {
            if (changes.empty() || next.left - changes.back().fromEnd >= 2 * contextStep)
                changes.push_back({next.left, 0, next.right, 0});
            changes.back().fromEnd = element.left;
            changes.back().toEnd = element.right;
        }
        next = {element.left + 1, element.right + 1};
    }
    return changes;
}

size_t UnitCount(std::u32string_view text) {
    return text.size() + std::ranges::count_if(text, [](char32_t point) { return point > 0xFFFF; });
}

std::u32string_view Surroundings(std::u32string_view text, size_t begin, size_t end, size_t context) {
    const size_t first = begin - std::min(begin, context);
    return text.substr(first, end + context - first);
}

/// How much text on either side makes a place unmistakable.
size_t ContextFor(std::u32string_view text, size_t begin, size_t end) {
    size_t context = 0;
    for (;; context += contextStep) {
        const std::u32string_view pattern = Surroundings(text, begin, end, context);
        if (pattern.size() >= longestPattern || text.find(pattern) == text.rfind(pattern))
            return context + contextStep;
    }
}

std::string RangeText(size_t start, size_t length) {
    if (length == 0)
        return fmt::format("{},0", start);
    if (length == 1)
        return fmt::format("{}", start + 1);
    return fmt::format("{},{}", start + 1, length);
}

std::string Line(char sign, std::u32string_view text) {
    return text.empty() ? "" : sign + Codes::PercentEncode(Texts::ToUtf8(text), unescaped) + '\n';
}

std::string HunkText(std::u32string_view text, size_t begin, size_t end, std::u32string_view added) {
    const size_t context = ContextFor(text, begin, end);
    const size_t first = begin - std::min(begin, context);
    const std::u32string_view before = text.substr(first, begin - first);
    const std::u32string_view removed = text.substr(begin, end - begin);
    const std::u32string_view after = text.substr(end, context);

    const size_t start = UnitCount(text.substr(0, first));
    const size_t kept = UnitCount(before) + UnitCount(after);
    return fmt::format("@@ -{} +{} @@\n{}{}{}{}", RangeText(start, kept + UnitCount(removed)),
                       RangeText(start, kept + UnitCount(added)), Line(' ', before), Line('-', removed),
                       Line('+', added), Line(' ', after));
}

struct Hunk {
    size_t start = 0;
    std::u16string expected;
    std::u16string replacement;
};

/// Only the new start matters: it counts in the text as the earlier hunks left it.
std::optional<size_t> ParseStart(std::string_view header) {
    const size_t plus = header.find(" +");
    if (!header.starts_with("@@ -") || !header.ends_with(" @@") || plus == std::string_view::npos)
        return std::nullopt;
    size_t start = 0;
    const char* end = header.data() + header.size();
    const auto [rest, error] = std::from_chars(header.data() + plus + 2, end, start);
    if (error != std::errc())
        return std::nullopt;
    const bool isEmptyRange = std::string_view(rest, end).starts_with(",0 ");
    return isEmptyRange || start == 0 ? start : start - 1;
}

bool AddLine(Hunk& hunk, std::string_view line) {
    const char sign = line.front();
    const std::optional<std::string> decoded = Codes::PercentDecode(line.substr(1));
    if (!decoded || (sign != ' ' && sign != '-' && sign != '+'))
        return false;
    const std::u16string text = Texts::ToUtf16(*decoded);
    if (sign != '+')
        hunk.expected += text;
    if (sign != '-')
        hunk.replacement += text;
    return true;
}

std::optional<std::vector<Hunk>> ParseHunks(std::string_view patch) {
    std::vector<Hunk> hunks;
    while (!patch.empty()) {
        const std::string_view line = patch.substr(0, patch.find('\n'));
        patch.remove_prefix(std::min(line.size() + 1, patch.size()));
        if (line.empty())
            continue;
        if (const std::optional<size_t> start = ParseStart(line))
            hunks.emplace_back().start = *start;
        else if (hunks.empty() || !AddLine(hunks.back(), line))
            return std::nullopt;
    }
    return hunks;
}

/// For each beginning of `text`, how long the longest of its ends is with which it also begins.
std::vector<size_t> RepeatedBeginnings(std::u16string_view text) {
    std::vector<size_t> lengths(text.size());
    for (size_t i = 1, length = 0; i < text.size(); ++i) {
        while (length > 0 && text[i] != text[length])
            length = lengths[length - 1];
        length += text[i] == text[length];
        lengths[i] = length;
    }
    return lengths;
}

/// One walk through the text: looking anew from each place would take a hostile one's length times that of `wanted`.
size_t FindNearest(std::u16string_view text, std::u16string_view wanted, size_t place) {
    if (wanted.empty())
        return std::min(place, text.size());
    const std::vector<size_t> repeated = RepeatedBeginnings(wanted);
    size_t behind = text.npos;
    for (size_t i = 0, fitting = 0; i < text.size(); ++i) {
        while (fitting > 0 && (fitting == wanted.size() || text[i] != wanted[fitting]))
            fitting = repeated[fitting - 1];
        fitting += text[i] == wanted[fitting];
        if (fitting < wanted.size())
            continue;
        const size_t found = i + 1 - wanted.size();
        if (found >= place)
            return behind == text.npos || found - place <= place - behind ? found : behind;
        behind = found;
    }
    return behind;
}

} // namespace

std::string MakeTextPatch(std::string_view from, std::string_view to) {
    std::u32string text = Texts::ToCodePoints(from);
    const std::u32string goal = Texts::ToCodePoints(to);
    std::string patch;
    for (const Change& change : FindChanges(text, goal)) {
        const size_t removedSize = change.fromEnd - change.fromBegin;
        const std::u32string added = goal.substr(change.toBegin, change.toEnd - change.toBegin);
        patch += HunkText(text, change.toBegin, change.toBegin + removedSize, added);
        text.replace(change.toBegin, removedSize, added);
    }
    return patch;
}

std::optional<std::string> ApplyTextPatch(std::string_view text, std::string_view patch) {
    const std::optional<std::vector<Hunk>> hunks = ParseHunks(patch);
    if (!hunks)
        return std::nullopt;
    std::u16string patched = Texts::ToUtf16(text);
    size_t work = 0;
    for (const Hunk& hunk : *hunks) {
        size_t place = hunk.start;
        // Hunks fit where they say, unless the text has changed meanwhile. Only then is there something to look for.
        if (place > patched.size() || patched.compare(place, hunk.expected.size(), hunk.expected) != 0) {
            work += patched.size() + hunk.expected.size();
            if (work > mostWork)
                return std::nullopt;
            place = FindNearest(patched, hunk.expected, hunk.start);
        }
        if (place == patched.npos)
            return std::nullopt;
        patched.replace(place, hunk.expected.size(), hunk.replacement);
    }
    return Texts::ToUtf8(patched);
}
