#pragma once

#include "engine/base/Function.h"
#include "engine/base/Ref.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Json;
class LinkMap;
class Reading;

/// How a field is written, and whether content must fill it. Marks combine with `|`.
enum class Mark : unsigned {
    None = 0,
    /// An unset value (an empty optional or pointer) is left out, or written as "", in place of null.
    OmitUnset = 1,
    EmptyTextIfUnset = 2,
    /// Enums are written by name in place of by number. Both are read.
    ByName = 4,
    /// The value stands as JSON text inside a text. The plain form is read, too.
    AsJsonText = 8,
    NeverWritten = 16,
    /// A link without which the component can't work.
    Required = 32,
};

constexpr Mark operator|(Mark a, Mark b) {
    return static_cast<Mark>(static_cast<unsigned>(a) | static_cast<unsigned>(b));
}

constexpr bool HasMark(Mark marks, Mark mark) {
    return (static_cast<unsigned>(marks) & static_cast<unsigned>(mark)) != 0;
}

/// What can be done with a value whose type is not known.
struct ValueInfo {
    const std::type_info* type;
    void (*read)(void* value, const Json& json, Reading& reading);
    Json (*write)(const void* value, Mark marks);
    void (*copy)(void* to, const void* from, const LinkMap& links);
    bool (*isEmptyLink)(const void* value);
};

struct FieldInfo {
    std::string_view name;
    Mark marks;
    const ValueInfo* value;
    void* (*reach)(void* owner, std::ptrdiff_t member);
    std::ptrdiff_t member;

    void* In(const void* owner) const { return reach(const_cast<void*>(owner), member); }
};

/// A method that content can call by name.
struct MethodInfo {
    std::string_view name;
    /// Both are empty for a method without an argument.
    const ValueInfo* argument = nullptr;
    std::shared_ptr<void> (*makeArgument)() = nullptr;
    Function<void(Linked& target, const void* argument)> call;
};

/// The passes in which components take turns by their type's order number, lowest first, then by age.
enum class Pass { Create, Start, Fixed, Frame, Late };

/// What a class has told in its `Describe`, and what the compiler knows of it.
struct TypeInfo {
    std::string name;
    const TypeInfo* base = nullptr;
    void* (*toBase)(void* self) = nullptr;
    std::vector<FieldInfo> fields;
    std::vector<MethodInfo> methods;
    /// Empty unless it is a component or an asset that can be made.
    Linked* (*create)() = nullptr;
    /// One bit for each `Callback` that a component overrides.
    std::uint32_t callbacks = 0;
    std::array<int, 5> orders{};

    TypeInfo& Order(Pass pass, int order) {
        orders[static_cast<std::size_t>(pass)] = order;
        return *this;
    }
    int OrderIn(Pass pass) const { return orders[static_cast<std::size_t>(pass)]; }
    bool HasField(std::string_view fieldName) const;
    const MethodInfo* FindMethod(std::string_view methodName) const;

    // `self` points at a whole object of this type. A base's fields come first.
    void ReadFields(void* self, const Json& json, Reading& reading) const;
    /// False if there is no such field.
    bool ReadField(void* self, std::string_view fieldName, const Json& json, Reading& reading) const;
    Json WriteFields(const void* self) const;
    /// The names of the required links that are empty.
    std::vector<std::string_view> MissingLinks(const void* self) const;
    void CopyFields(void* to, const void* from, const LinkMap& links) const;
};

/// The name of a class as the code spells it.
std::string NameOfType(const std::type_info& type);

/// Defined in "engine/describe/Description.h".
template<class T>
class Description;

/// Defined in "engine/describe/TypeOf.h".
template<class T>
TypeInfo& TypeOf();
