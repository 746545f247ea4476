/*
 * Writes values as MessagePack and reads them back. Packer visits a value recursively and puts a
 * marker byte in front of each content, with numbers and sizes in big-endian order; Unpacker does
 * the reverse, taking bytes off the front of a view that shrinks as it reads. Errors travel as
 * std::runtime_error from any depth up to Unpack, which logs them and gives nothing.
 */
#include "engine/documents/Packed.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <array>
#include <bit>
#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace {

// AddMarked and Number reverse the bytes unconditionally, which gives big-endian order only on a
// little-endian machine.
static_assert(std::endian::native == std::endian::little);

// Next calls itself for nested values, so this bounds the stack that received data can use. The
// outermost value has depth 0; 64 is still read, 65 throws.
constexpr int deepestNesting = 64;

// Entries without a number follow the one before, and MarkerOf and Next rely on that order. The
// short forms carry a size in their low bits: a text of 5 bytes has the marker 0xA5. Bytes below
// shortMap are small numbers themselves, and those from shortNegative up are -32 to -1.
enum Marker : uint8_t {
    shortMap = 0x80,
    shortList = 0x90,
    shortText = 0xA0,
    nil = 0xC0,
    no = 0xC2,
    yes,
    bytes8,
    bytes16,
    bytes32,
    float32 = 0xCA,
    float64,
    unsigned8,
    unsigned16,
    unsigned32,
    unsigned64,
    signed8,
    signed16,
    signed32,
    signed64,
    text8 = 0xD9,
    text16,
    text32,
    list16,
    list32,
    map16,
    map32,
    shortNegative,
};

template<class T>
constexpr Marker MarkerOf() {
    if (std::is_floating_point_v<T>)
        return sizeof(T) == sizeof(float) ? float32 : float64;
    // Steps on by the power of two in the size: int32_t has 4 bytes, so 2 steps from signed8 to
    // signed32.
    return Marker((std::is_signed_v<T> ? signed8 : unsigned8) + std::countr_zero(sizeof(T)));
}

class Packer {
public:
    Bytes data;

    void Add(const PackedValue& value) {
        std::visit([this](const auto& content) { AddContent(content); }, value);
    }

private:
    void AddContent(std::monostate) { data.push_back(nil); }
    void AddContent(bool flag) { data.push_back(flag ? yes : no); }

    // The overloads that aren't templates win for their own types, so only the numbers get here.
    // The int32_t 5 goes out as D2 00 00 00 05, although MessagePack has a form of one byte for
    // it.
    template<class Number>
    void AddContent(Number number) {
        AddMarked(MarkerOf<Number>(), number);
    }

    void AddContent(const std::string& text) {
        // Five bits of the marker hold the size, so 31 is the longest; "hi" becomes A2 68 69.
        if (text.size() < 32)
            data.push_back(uint8_t(shortText | text.size()));
        else if (text.size() <= UINT8_MAX)
            AddMarked(text8, uint8_t(text.size()));
        else
            AddLongSize(text16, text32, text.size());
        data.insert(data.end(), text.begin(), text.end());
    }

    // Unlike texts, bytes have no form with the size inside the marker.
    void AddContent(const Bytes& bytes) {
        if (bytes.size() <= UINT8_MAX)
            AddMarked(bytes8, uint8_t(bytes.size()));
        else
            AddLongSize(bytes16, bytes32, bytes.size());
        data.insert(data.end(), bytes.begin(), bytes.end());
    }

    void AddContent(const PackedList& list) {
        // Only four bits are left for the size here, as in maps.
        if (list.size() < 16)
            data.push_back(uint8_t(shortList | list.size()));
        else
            AddLongSize(list16, list32, list.size());
        for (const PackedValue& item : list)
            Add(item);
    }

    void AddContent(const PackedMap& map) {
        if (map.size() < 16)
            data.push_back(uint8_t(shortMap | map.size()));
        else
            AddLongSize(map16, map32, map.size());
        for (const PackedMember& member : map) {
            Add(member.key);
            Add(member.value);
        }
    }

    // There is no wider form, so the size must fit 32 bits.
    void AddLongSize(Marker narrow, Marker wide, size_t size) {
        if (size <= UINT16_MAX)
            AddMarked(narrow, uint16_t(size));
        else
            AddMarked(wide, uint32_t(size));
    }

    template<class Number>
    void AddMarked(Marker marker, Number number) {
        // The uint16_t 300 lies in memory as 2C 01 and is written backwards as CD 01 2C. The cast
        // to bytes makes floats work the same way.
        const auto bytes = std::bit_cast<std::array<uint8_t, sizeof number>>(number);
        data.push_back(marker);
        data.insert(data.end(), bytes.rbegin(), bytes.rend());
    }
};

/// Reads what a peer sent: nothing is reserved on the word of a size field.
class Unpacker {
public:
    // Only looks at the data, which must outlive the Unpacker.
    explicit Unpacker(std::span<const uint8_t> data) : rest(data) {}

    PackedValue Next(int depth) {
        if (depth > deepestNesting)
            throw std::runtime_error("it is nested too deeply");
        const uint8_t marker = Number<uint8_t>();
        // The tests go up through the marker ranges, each relying on the ones before it: 0x92
        // passes the first two and is a list of 2. Numbers held in the marker come out as uint8_t
        // here and as int8_t below, whatever type the sender had.
        if (marker < shortMap)
            return marker;
        if (marker < shortList)
            return Map(marker - shortMap, depth);
        if (marker < shortText)
            return List(marker - shortList, depth);
        if (marker < nil)
            return Sequence<std::string>(marker - shortText);
        if (marker >= shortNegative)
            return int8_t(marker);
        return After(marker, depth);
    }

private:
    PackedValue After(uint8_t marker, int depth) {
        // clang-format off
        switch (marker) {
        case nil: return {};
        case no: return false;
        case yes: return true;
        case float32: return Number<float>();
        case float64: return Number<double>();
        case unsigned8: return Number<uint8_t>();
        case unsigned16: return Number<uint16_t>();
        case unsigned32: return Number<uint32_t>();
        case unsigned64: return Number<uint64_t>();
        case signed8: return Number<int8_t>();
        case signed16: return Number<int16_t>();
        case signed32: return Number<int32_t>();
        case signed64: return Number<int64_t>();
        case bytes8: return Sequence<Bytes>(Number<uint8_t>());
        case bytes16: return Sequence<Bytes>(Number<uint16_t>());
        case bytes32: return Sequence<Bytes>(Number<uint32_t>());
        case text8: return Sequence<std::string>(Number<uint8_t>());
        case text16: return Sequence<std::string>(Number<uint16_t>());
        case text32: return Sequence<std::string>(Number<uint32_t>());
        case list16: return List(Number<uint16_t>(), depth);
        case list32: return List(Number<uint32_t>(), depth);
        case map16: return Map(Number<uint16_t>(), depth);
        case map32: return Map(Number<uint32_t>(), depth);
        // MessagePack's extension types end here as well.
        default: throw std::runtime_error(fmt::format("0x{:02X} is no known kind of value", marker));
        }
        // clang-format on
    }

    std::span<const uint8_t> Take(size_t size) {
        // Must come before the cut, since a span may not be cut beyond its end. The exchange then
        // stores the shortened rest and hands out the front of the old one.
        if (size > rest.size())
            throw std::runtime_error("it ends too early");
        return std::exchange(rest, rest.subspan(size)).first(size);
    }

    template<class T>
    T Number() {
        std::array<uint8_t, sizeof(T)> bytes;
        std::ranges::reverse_copy(Take(sizeof(T)), bytes.begin());
        return std::bit_cast<T>(bytes);
    }

    template<class T>
    T Sequence(size_t size) {
        // Take compares the size with what is left before memory is claimed for the copy.
        const std::span<const uint8_t> bytes = Take(size);
        return T(bytes.begin(), bytes.end());
    }

    PackedList List(size_t size, int depth) {
        PackedList list;
        // Each item takes at least one byte, so a size of four billion in a short message fails
        // when the bytes run out.
        while (list.size() < size)
            list.push_back(Next(depth + 1));
        return list;
    }

    PackedMap Map(size_t size, int depth) {
        PackedMap map;
        while (map.size() < size) {
            PackedValue key = Next(depth + 1);
            // Pairs are kept as they come: a key may be of any kind, and one that comes twice
            // stays twice.
            map.push_back({std::move(key), Next(depth + 1)});
        }
        return map;
    }

    std::span<const uint8_t> rest;
};

} // namespace

Bytes Pack(const PackedValue& value) {
    Packer packer;
    packer.Add(value);
    return std::move(packer.data);
}

std::optional<PackedValue> Unpack(std::span<const uint8_t> data) {
    try {
        // Bytes after the first value are ignored. Empty data fails on the first marker and gives
        // nothing.
        return Unpacker(data).Next(0);
    } catch (const std::runtime_error& error) {
        Log::Error(fmt::format("A packed value can't be read: {}", error.what()));
        return std::nullopt;
    }
}
