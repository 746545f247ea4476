#pragma once

#include "engine/base/Bytes.h"

#include <bit>
#include <cstring>
#include <map>
#include <stdexcept>
#include <string>

/// As much of the binary serialisation format NRBF as collision trees are stored in: classes with typed members,
/// arrays of numbers and arrays of those. It only ever yields data: no name in a stream makes anything be created.
namespace Nrbf {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they are stored");

struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

enum class Primitive : std::uint8_t { Boolean = 1, Int32 = 8, Single = 11, UInt16 = 14 };

template<class T>
constexpr Primitive PrimitiveOf() {
    if constexpr (std::same_as<T, bool>)
        return Primitive::Boolean;
    else if constexpr (std::same_as<T, std::int32_t>)
        return Primitive::Int32;
    else if constexpr (std::same_as<T, float>)
        return Primitive::Single;
    else if constexpr (std::same_as<T, std::uint16_t>)
        return Primitive::UInt16;
    else
        static_assert(false, "not a number that is stored here");
}

/// An object, a member or an item.
struct Value {
    enum class Kind { Null, Reference, Number, Array, Jagged, Class };

    Kind kind = Kind::Null;
    /// Of a number, of the numbers in an array, or of those in the arrays of a jagged one.
    Primitive primitive{};
    Bytes numbers;
    std::int32_t referencedId = 0;
    std::string className;
    std::vector<std::string> memberNames;
    /// The members of a class, or the arrays of a jagged one.
    std::vector<Value> items;

    template<class T>
    static Value Array(const std::vector<T>& values) {
        Value array{.kind = Kind::Array, .primitive = PrimitiveOf<T>(), .numbers = Bytes(values.size() * sizeof(T))};
        for (std::size_t index = 0; const T value : values)
            std::memcpy(&array.numbers[sizeof(T) * index++], &value, sizeof(T));
        return array;
    }

    template<class T>
    static Value Number(T value) {
        Value number = Array<T>({value});
        number.kind = Kind::Number;
        return number;
    }

    static Value Jagged(Primitive primitive, std::vector<Value> arrays);
    static Value Class(std::string_view name, std::vector<std::pair<std::string, Value>> members);
};

/// Classes within `root` are embedded as value types; arrays follow it, by reference.
Bytes Write(const Value& root, std::string_view libraryName);

/// Looks at a value that was read, through references. Each call throws an `Error` if the value is something else.
class View {
public:
    using Objects = std::map<std::int32_t, Value>;

    View(const Value& value, const Objects& objects);

    bool IsNull() const { return value->kind == Value::Kind::Null; }
    View OfClass(std::string_view name) const;
    View operator[](std::string_view member) const;
    std::vector<View> Items() const;

    template<class T>
    T Number() const {
        return Decode<T>(Value::Kind::Number).front();
    }

    template<class T>
    std::vector<T> Array() const {
        return Decode<T>(Value::Kind::Array);
    }

private:
    template<class T>
    std::vector<T> Decode(Value::Kind kind) const {
        if (value->kind != kind || value->primitive != PrimitiveOf<T>())
            throw Error("a member is of another type");
        if constexpr (std::same_as<T, bool>) {
            return {value->numbers.begin(), value->numbers.end()};
        } else {
            std::vector<T> decoded(value->numbers.size() / sizeof(T));
            for (std::size_t index = 0; index < decoded.size(); ++index)
                std::memcpy(&decoded[index], &value->numbers[sizeof(T) * index], sizeof(T));
            return decoded;
        }
    }

    const Value* value;
    const Objects* objects;
};

/// The objects of one whole stream.
class Reader {
public:
    /// Throws an `Error` for a stream that is broken or holds other records.
    explicit Reader(std::span<const std::uint8_t> bytes);

    View Root() const { return {root, objects}; }

private:
    View::Objects objects;
    Value root;
};

} // namespace Nrbf
