#pragma once

#include "engine/describe/TypeInfo.h"

#include <type_traits>

/// What a class's `Describe` fills. "engine/describe/Description.h" has the calls to do it with.
template<class T>
class Description {
public:
    explicit Description(TypeInfo& type) : type(type) {}

    /// The fields and methods of `B` belong to this class, too.
    template<class B>
    void Base() {
        type.base = &TypeOf<B>();
        type.toBase = [](void* self) -> void* { return static_cast<B*>(static_cast<T*>(self)); };
    }

    template<class V, class Owner>
    void Field(std::string_view name, V Owner::* member, Mark marks = Mark::None);

    /// With no argument or one.
    template<class Result, class Owner, class... Argument>
    void Method(std::string_view name, Result (Owner::*method)(Argument...));

private:
    TypeInfo& type;
};

namespace Describing {

template<class Owner>
Owner* OwnerOf(void (*describe)(Description<Owner>&));

template<class T>
TypeInfo Build() {
    TypeInfo type;
    type.name = NameOfType(typeid(T));
    if constexpr (requires { &T::Describe; }) {
        // A class without a `Describe` of its own has just what its base describes.
        using Owner = std::remove_pointer_t<decltype(OwnerOf(&T::Describe))>;
        Description<T> description(type);
        if constexpr (std::same_as<Owner, T>)
            T::Describe(description);
        else
            description.template Base<Owner>();
    }
    if constexpr (std::derived_from<T, Linked> && std::is_default_constructible_v<T>)
        type.create = []() -> Linked* { return new T(); };
    if constexpr (requires { T::template CallbacksOf<T>(); })
        type.callbacks = T::template CallbacksOf<T>();
    return type;
}

} // namespace Describing

template<class T>
TypeInfo& TypeOf() {
    static TypeInfo type = Describing::Build<T>();
    return type;
}
