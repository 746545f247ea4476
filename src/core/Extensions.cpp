/*
 * Searches, cuts and prints byte arrays by viewing them as text, which compares raw bytes without
 * copying them. Both ways to split collect finished pieces in one pass and drop an unfinished end.
 */
#include "core/Extensions.h"

#include "engine/scene/SceneObject.h"

#include <stdexcept>

std::string Extensions::ToString(const Bytes* bytes) {
    return ToString(bytes, 0, bytes ? bytes->size() : 0);
}

std::string Extensions::ToString(const Bytes* bytes, std::size_t offset, std::size_t count) {
    if (!bytes)
        return "null bytes";
    // Subtracts instead of adding offset and count, whose sum could wrap around. The offset is
    // tested first, so the difference can't wrap either: with 10 bytes, offset 8 and count 3
    // throw, as 3 > 2.
    if (offset > bytes->size() || count > bytes->size() - offset)
        throw std::out_of_range("the range lies beyond the bytes");
    return std::string(AsText(*bytes).substr(offset, count));
}

bool Extensions::StartsWith(ByteSpan haystack, ByteSpan needle, std::size_t haystackOffset) {
    // The offset is tested first because `substr` throws beyond the end. An offset right at the
    // end matches just an empty needle.
    return haystackOffset <= haystack.size() && AsText(haystack).substr(haystackOffset).starts_with(AsText(needle));
}

bool Extensions::EndsWith(ByteSpan haystack, ByteSpan needle) {
    return AsText(haystack).ends_with(AsText(needle));
}

std::vector<Bytes> Extensions::Split(ByteSpan bytes, ByteSpan separator, std::size_t offset, std::size_t count,
                                     bool removeOnlyZero) {
    std::vector<Bytes> chunks;
    // An empty separator would be found at the same place forever, so it gives no chunks.
    for (std::size_t start = offset; !separator.empty();) {
        const std::size_t end = AsText(bytes).find(AsText(separator), start);
        // The count limits where a separator begins. For "a,b,c" with offset 0 and count 3, the
        // comma at 1 yields "a" and the one at 3 ends the search.
        if (end == std::string_view::npos || end - offset >= count)
            break;
        // An empty chunk counts as all zeros, so `removeOnlyZero` drops it too.
        if (!removeOnlyZero || !ContainsOnly(bytes, 0, start, end - start))
            chunks.push_back(Copy(bytes.subspan(start, end - start)));
        start = end + separator.size();
    }
    return chunks;
}

std::vector<std::string> Extensions::Split(std::string_view text, int chunkSize) {
    // In UTF-8 the bytes after a character's first have the form 10xxxxxx; a cut before one would
    // break the character.
    const auto continuesCharacter = [&](std::size_t at) { return at < text.size() && (text[at] & 0xC0) == 0x80; };
    std::vector<std::string> pieces;
    int characters = 0;
    for (std::size_t start = 0, end = 1; end <= text.size(); ++end) {
        // Counts a character once `end` lies behind its last byte. "abcde" in twos gives "ab" and
        // "cd". A size of 0 or less never equals the count and gives no pieces.
        if (continuesCharacter(end) || ++characters != chunkSize)
            continue;
        pieces.emplace_back(text.substr(start, end - start));
        start = end;
        characters = 0;
    }
    return pieces;
}

void Extensions::DestroyChildren(SceneObject& object) {
    for (const Ref<SceneObject>& child : object.Children())
        child->Destroy();
}
