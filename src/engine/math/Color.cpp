/*
 * Reads colours from names or hexadecimal digits and writes them back as digits. Both forms pass
 * through one number with red in the highest byte and alpha in the lowest. `Hex` leaves out the
 * '#', which `Parse` needs.
 */
#include "engine/math/Color.h"

#include "engine/base/Strings.h"

#include <fmt/core.h>

#include <charconv>

namespace {

constexpr std::pair<std::string_view, std::uint32_t> namedColors[] = {
    {"black", 0x000000FF},  {"blue", 0x0000FFFF},    {"brown", 0xA52A2AFF},     {"clear", 0x00000000},
    {"cyan", 0x00FFFFFF},   {"gray", 0x808080FF},    {"green", 0x008000FF},     {"grey", 0x808080FF},
    {"lime", 0x00FF00FF},   {"magenta", 0xFF00FFFF}, {"lightblue", 0xADD8E6FF}, {"orange", 0xFFA500FF},
    {"purple", 0x800080FF}, {"red", 0xFF0000FF},     {"silver", 0xC0C0C0FF},    {"white", 0xFFFFFFFF},
    {"yellow", 0xFFFF00FF},
};

Color FromBits(std::uint32_t rgba) {
    const auto channel = [rgba](int shift) { return static_cast<std::uint8_t>(rgba >> shift); };
    return Color32(channel(24), channel(16), channel(8), channel(0));
}

} // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    for (const auto& [name, rgba] : namedColors)
        if (EqualsIgnoringCase(text, name))
            return FromBits(rgba);
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return {};
    std::uint32_t bits = 0;
    const char* end = text.data() + text.size();
    // Parsing stops at the first character that is no hexadecimal digit, so "#12G456" ends early
    // and is refused. Eight digits at most always fit into 32 bits.
    if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end)
        return {};
    // Six digits get an opaque alpha: "#FF8000" becomes 0xFF8000FF.
    return FromBits(text.size() == 7 ? bits << 8 | 0xFF : bits);
}

std::string Color::Hex() const {
    const Color32 bytes = *this;
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", bytes.r, bytes.g, bytes.b, bytes.a);
}
