#pragma once

#include "engine/base/Bytes.h"
#include "engine/base/Random.h"

#include <fmt/core.h>

#include <algorithm>
#include <optional>
#include <queue>
#include <string>

class SceneObject;

/// Small helpers for bytes, texts and collections that several subsystems share.
namespace Extensions {

using ByteSpan = std::span<const std::uint8_t>;

/// "null bytes" for a missing array. A range beyond the end throws.
std::string ToString(const Bytes* bytes);
std::string ToString(const Bytes* bytes, std::size_t offset, std::size_t count);
using ::ToBytes;

bool StartsWith(ByteSpan haystack, ByteSpan needle, std::size_t haystackOffset = 0);
bool EndsWith(ByteSpan haystack, ByteSpan needle);

/// The chunks before each separator that begins in the range; what follows the last one is left out.
std::vector<Bytes> Split(ByteSpan bytes, ByteSpan separator, std::size_t offset, std::size_t count,
                         bool removeOnlyZero);
/// Whole pieces of so many characters; the rest is left out.
std::vector<std::string> Split(std::string_view text, int chunkSize);

void DestroyChildren(SceneObject& object);

/// Each element's own `Clone()`.
template<class Sequence>
auto Clone(const Sequence& sequence) {
    std::vector<decltype(sequence.begin()->Clone())> clones;
    for (const auto& element : sequence)
        clones.push_back(element.Clone());
    return clones;
}

template<class Sequence>
auto Copy(const Sequence& sequence) {
    return std::vector(sequence.begin(), sequence.end());
}

template<class List, class T>
bool ContainsOnly(const List& list, const T& item, std::size_t offset = 0, std::size_t count = 0) {
    return std::ranges::all_of(std::span(list).subspan(offset, count), [&](const auto& each) { return each == item; });
}

/// "a=1, b=2, "
template<class Map>
std::string Dump(const Map& dictionary) {
    std::string text;
    for (const auto& [key, value] : dictionary)
        text += fmt::format("{}={}, ", key, value);
    return text;
}

template<class Sequence>
std::string Join(const Sequence& sequence, std::string_view separator = ",") {
    std::string text;
    std::string_view before;
    for (const auto& element : sequence)
        text += fmt::format("{}{}", std::exchange(before, separator), element);
    return text;
}

template<class T>
std::optional<T> TryDequeue(std::queue<T>& queue) {
    if (queue.empty())
        return {};
    std::optional<T> head = std::move(queue.front());
    queue.pop();
    return head;
}

} // namespace Extensions

namespace ListExtension {

template<class List>
void Shuffle(List& list) {
    Random::rules.Shuffle(list);
}

} // namespace ListExtension
