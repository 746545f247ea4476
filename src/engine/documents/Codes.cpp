#include "engine/documents/Codes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <stdexcept>

#define ZLIB_CONST
#include <zlib.h>

namespace {

constexpr int gzipWindowBits = MAX_WBITS + 16;
constexpr int defaultMemoryLevel = 8;
/// Players type secrets from another screen, so none of these can be taken for another.
constexpr std::string_view readable = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789";
constexpr std::string_view lettersAndDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

bool IsLetterOrDigit(char character) {
    return lettersAndDigits.contains(character);
}

std::string Hex(std::span<const uint8_t> data) {
    return fmt::format("{:02x}", fmt::join(data, ""));
}

void FillUnguessably(std::span<uint8_t> data) {
    if (RAND_bytes(data.data(), int(data.size())) != 1)
        throw std::runtime_error("The system gives no random numbers");
}

} // namespace

Bytes Codes::Gzip(std::span<const uint8_t> data) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindowBits, defaultMemoryLevel,
                     Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> ending(&stream, deflateEnd);
    Bytes packed(deflateBound(&stream, data.size()));
    stream.next_in = data.data();
    stream.avail_in = uInt(data.size());
    stream.next_out = packed.data();
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    return packed;
}

std::expected<Bytes, std::string> Codes::Gunzip(std::span<const uint8_t> packed, size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipWindowBits) != Z_OK)
        throw std::bad_alloc();
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> ending(&stream, inflateEnd);
    stream.next_in = packed.data();
    stream.avail_in = uInt(packed.size());

    Bytes data;
    std::array<uint8_t, 16384> piece;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        stream.next_out = piece.data();
        stream.avail_out = uInt(piece.size());
        result = inflate(&stream, Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END)
            return std::unexpected(fmt::format("Broken gzip data: {}", stream.msg ? stream.msg : "it ends too early"));
        if (stream.total_out > limit)
            return std::unexpected(fmt::format("The gzip data unpacks to more than {} bytes", limit));
        data.insert(data.end(), piece.data(), stream.next_out);
    }
    return data;
}

std::string Codes::Sha1(std::string_view text) {
    std::array<uint8_t, SHA_DIGEST_LENGTH> digest;
    SHA1(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    return Hex(digest);
}

std::string Codes::ToBase64(std::span<const uint8_t> data) {
    std::string text((data.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), data.data(), int(data.size()));
    return text;
}

std::optional<Bytes> Codes::FromBase64(std::string_view text) {
    // The library lets blanks and misplaced padding through.
    const std::string_view digits = text.substr(0, text.find_last_not_of('=') + 1);
    const size_t padding = text.size() - digits.size();
    const auto isDigit = [](char digit) { return IsLetterOrDigit(digit) || digit == '+' || digit == '/'; };
    if (text.size() % 4 != 0 || padding > 2 || !std::ranges::all_of(digits, isDigit))
        return std::nullopt;

    Bytes data(text.size() / 4 * 3);
    if (!text.empty())
        EVP_DecodeBlock(data.data(), reinterpret_cast<const uint8_t*>(text.data()), int(text.size()));
    data.resize(data.size() - padding);
    return data;
}

std::string Codes::NewUuid() {
    std::array<uint8_t, 16> bits;
    FillUnguessably(bits);
    bits[6] = (bits[6] & 0x0F) | 0x40; // version 4
    bits[8] = (bits[8] & 0x3F) | 0x80; // the standard variant
    std::string uuid = Hex(bits);
    for (const size_t dash : {8, 13, 18, 23})
        uuid.insert(dash, 1, '-');
    return uuid;
}

std::string Codes::NewSecret(size_t length) {
    std::string secret;
    while (secret.size() < length) {
        uint8_t drawn = 0;
        FillUnguessably({&drawn, 1});
        // Drawing again, where a remainder would favour the first letters.
        if (const size_t index = drawn % 64; index < readable.size())
            secret += readable[index];
    }
    return secret;
}

bool Codes::AreEqualSecrets(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string Codes::PercentEncode(std::string_view text, std::string_view unescaped) {
    std::string encoded;
    for (const char character : text) {
        if (IsLetterOrDigit(character) || unescaped.contains(character))
            encoded += character;
        else
            encoded += fmt::format("%{:02X}", uint8_t(character));
    }
    return encoded;
}

std::optional<std::string> Codes::PercentDecode(std::string_view text) {
    std::string decoded;
    for (size_t at = 0; at < text.size(); ++at) {
        if (text[at] != '%') {
            decoded += text[at];
            continue;
        }
        const std::string_view digits = text.substr(at + 1, 2);
        uint8_t byte = 0;
        if (digits.size() != 2 || std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr != digits.data() + 2)
            return std::nullopt;
        decoded += char(byte);
        at += 2;
    }
    return decoded;
}

std::string Codes::FormEncode(std::string_view text) {
    std::string encoded = PercentEncode(text, " *-._");
    std::ranges::replace(encoded, ' ', '+');
    return encoded;
}
