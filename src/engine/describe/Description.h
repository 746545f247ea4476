#pragma once

// Include this where a `Describe` is written or a record is read:
//
//     void ItemBox::Describe(Description<ItemBox>& d) {
//         d.Base<Collectable>();                                // only if the base describes something
//         d.Field("respawnTime", &ItemBox::respawnTime);
//         d.Method("SwitchActive", &ItemBox::SwitchActive);
//     }

#include "engine/assets/Content.h"
#include "engine/describe/Codec.h"

#include <bit>

namespace Describing {

template<class V>
inline constexpr ValueInfo valueInfo{
    &typeid(V),
    [](void* value, const Json& json, Reading& reading) { Codec<V>::Read(*static_cast<V*>(value), json, reading); },
    [](const void* value, Mark marks) { return Codec<V>::Write(*static_cast<const V*>(value), marks); },
    [](void* to, const void* from, const LinkMap& links) {
        Codec<V>::Copy(*static_cast<V*>(to), *static_cast<const V*>(from), links);
    },
    []([[maybe_unused]] const void* value) {
        if constexpr (requires(const V& link) { link.Identity(); })
            return !*static_cast<const V*>(value);
        return false;
    }};

template<class T, class V>
void* Reach(void* owner, std::ptrdiff_t member) {
    return std::addressof(static_cast<T*>(owner)->*std::bit_cast<V T::*>(member));
}

} // namespace Describing

template<class T>
template<class V, class Owner>
void Description<T>::Field(std::string_view name, V Owner::* member, Mark marks) {
    V T::* const own = member;
    type.fields.push_back(
        {name, marks, &Describing::valueInfo<V>, &Describing::Reach<T, V>, std::bit_cast<std::ptrdiff_t>(own)});
}

template<class T>
template<class Result, class Owner, class... Argument>
void Description<T>::Method(std::string_view name, Result (Owner::*method)(Argument...)) {
    static_assert(sizeof...(Argument) <= 1, "content can pass one argument at most");
    MethodInfo& info = type.methods.emplace_back();
    info.name = name;
    ((info.argument = &Describing::valueInfo<std::remove_cvref_t<Argument>>), ...);
    ((info.makeArgument = []() -> std::shared_ptr<void> { return std::make_shared<std::remove_cvref_t<Argument>>(); }),
     ...);
    info.call = [method](Linked& target, [[maybe_unused]] const void* argument) {
        (static_cast<T&>(target).*method)(*static_cast<const std::remove_cvref_t<Argument>*>(argument)...);
    };
}

/// Reads over what `value` holds: members that `json` lacks stay. Throws a `JsonError` that names the field.
template<class T>
void ReadInto(T& value, const Json& json) {
    Reading reading;
    Codec<T>::Read(value, json, reading);
}

/// Reads a record, or any value that can be a field. Throws a `JsonError` that names the field.
template<class T>
T Read(const Json& json) {
    T value{};
    ReadInto(value, json);
    return value;
}

/// Reads a record from a file of the content. A fault is logged with file and field, and costs only that field.
template<class T>
T ReadContent(const std::string& path) {
    T value{};
    Reading reading(path);
    try {
        Codec<T>::Read(value, Content::ReadJson(path), reading);
    } catch (const std::runtime_error& error) {
        reading.Fault(error.what());
    }
    return value;
}

template<class T>
Json Write(const T& value, Mark marks = Mark::None) {
    return Codec<T>::Write(value, marks);
}
