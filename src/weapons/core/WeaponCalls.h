#pragma once

#include "engine/documents/Packed.h"

#include <cmath>
#include <concepts>

/// The remote calls about weapons: their names, and the packing and checking of their arguments.
namespace WeaponCalls {

inline constexpr const char* remoteSpawn = "RemoteSpawn";
inline constexpr const char* damage = "ReceiveDamageRemote";
inline constexpr const char* clearItems = "ReceiveClearItems";
inline constexpr const char* itemDestroyed = "ItemDestroyed";
inline constexpr const char* setTarget = "SetTarget";

/// To the race's other devices, if there are any.
void Send(const char* call, PackedList arguments);
void LogDropped(const char* call);

template<class T>
PackedList ListOf(const std::vector<T>& values) {
    return {values.begin(), values.end()};
}

template<class T>
bool ReadOne(const PackedValue& argument, T& value) {
    const T* sent = argument.As<T>();
    if (sent)
        value = *sent;
    if constexpr (std::floating_point<T>)
        return sent && std::isfinite(value);
    return sent;
}

template<class T>
bool ReadOne(const PackedValue& argument, std::vector<T>& values) {
    const PackedList* sent = argument.As<PackedList>();
    if (!sent)
        return false;
    for (const PackedValue& item : *sent)
        if (!ReadOne(item, values.emplace_back()))
            return false;
    return true;
}

/// Whether the arguments have just the types of `values`, which then hold them, and all numbers are finite.
template<class... T>
bool Fits(const PackedList& arguments, T&... values) {
    std::size_t next = 0;
    return arguments.size() == sizeof...(T) && (ReadOne(arguments[next++], values) && ...);
}

/// The same, with a line in the log if they don't fit.
template<class... T>
bool Read(const char* call, const PackedList& arguments, T&... values) {
    const bool fits = Fits(arguments, values...);
    if (!fits)
        LogDropped(call);
    return fits;
}

} // namespace WeaponCalls
