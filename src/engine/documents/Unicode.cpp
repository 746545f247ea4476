#include "engine/documents/Unicode.h"

#include <unicode/locid.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace {

icu::UnicodeString Decode(std::string_view text) {
    return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), int32_t(text.size())));
}

std::string Encode(const icu::UnicodeString& text) {
    std::string encoded;
    return text.toUTF8String(encoded);
}

} // namespace

std::u16string Texts::ToUtf16(std::string_view text) {
    const icu::UnicodeString decoded = Decode(text);
    return {decoded.getBuffer(), size_t(decoded.length())};
}

std::u32string Texts::ToCodePoints(std::string_view text) {
    const icu::UnicodeString decoded = Decode(text);
    std::u32string points;
    for (int32_t at = 0; at < decoded.length(); at = decoded.moveIndex32(at, 1))
        points += char32_t(decoded.char32At(at));
    return points;
}

std::string Texts::ToUtf8(std::u16string_view text) {
    return Encode(icu::UnicodeString(text.data(), int32_t(text.size())));
}

std::string Texts::ToUtf8(std::u32string_view text) {
    icu::UnicodeString joined;
    for (const char32_t point : text)
        joined.append(UChar32(point));
    return Encode(joined);
}

int Texts::Length(std::string_view text) {
    return Decode(text).length();
}

std::string Texts::Upper(std::string_view text) {
    return Encode(Decode(text).toUpper(icu::Locale::getRoot()));
}

std::string Texts::Lower(std::string_view text) {
    return Encode(Decode(text).toLower(icu::Locale::getRoot()));
}

std::string Texts::Decomposed(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    const icu::Normalizer2* formD = icu::Normalizer2::getNFDInstance(status);
    return formD ? Encode(formD->normalize(Decode(text), status)) : std::string(text);
}

Texts::CharacterClass Texts::ClassOf(char32_t character) {
    const uint32_t category = U_GET_GC_MASK(UChar32(character));
    if (u_isUWhiteSpace(UChar32(character)))
        return CharacterClass::Space;
    if (category & U_GC_L_MASK)
        return CharacterClass::Letter;
    if (category & U_GC_ND_MASK)
        return CharacterClass::Digit;
    if (category & U_GC_M_MASK)
        return CharacterClass::Mark;
    if (category & U_GC_P_MASK)
        return CharacterClass::Punctuation;
    if (category & U_GC_S_MASK)
        return CharacterClass::Symbol;
    return CharacterClass::Other;
}
