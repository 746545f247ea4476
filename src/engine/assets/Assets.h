#pragma once

#include "engine/assets/Asset.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/Routine.h"

#include <string_view>
#include <vector>

/// Loads what lies under content/: assets, and templates as `SceneObject`. Loading twice gives the same thing.
namespace Assets {

/// How one class is loaded. Callers use the templates below.
struct Kind {
    Ref<Linked> (*import)(const std::string& path);
    TypeInfo& (*type)();
    bool (*fits)(Linked& candidate);
};

template<class T>
Kind KindOf() {
    Kind kind{nullptr, &TypeOf<T>, [](Linked& candidate) { return dynamic_cast<T*>(&candidate) != nullptr; }};
    if constexpr (requires { &T::Import; })
        kind.import = [](const std::string& path) -> Ref<Linked> { return T::Import(path); };
    return kind;
}

Ref<Linked> Load(const Kind& kind, std::string_view path);
/// Throws what `Load` would log.
Ref<Linked> LoadOrThrow(const Kind& kind, std::string_view path);
std::vector<Ref<Linked>> LoadAll(const Kind& kind, std::string_view folder);
/// A field's asset, by path or inline.
Ref<Linked> ReadLink(const Kind& kind, const Json& json, Reading& reading);
Ref<Asset> Make(const TypeInfo& type, std::string name);
Ref<Asset> CopyDescribed(const Asset& original);

/// Empty, with one line in the log, if it is missing or broken.
template<class T>
Ref<T> Load(std::string_view path) {
    return Load(KindOf<T>(), path).template As<T>();
}

/// Those files of `folder` that are a `T`: by name, or first as the list of names in its "Order.json" says.
template<class T>
std::vector<Ref<T>> LoadAll(std::string_view folder) {
    std::vector<Ref<T>> assets;
    for (const Ref<Linked>& asset : LoadAll(KindOf<T>(), folder))
        assets.push_back(asset.As<T>());
    return assets;
}

/// A fresh asset that goes with its last handle.
template<class T>
Ref<T> Make(std::string name = {}) {
    return Make(TypeOf<T>(), std::move(name)).template As<T>();
}

/// A copy that can be changed without touching others. It goes with its last handle.
template<class T>
Ref<T> Copy(const Ref<T>& original) {
    if constexpr (std::is_copy_constructible_v<T>) {
        if (const T& source = *original; typeid(source) == typeid(T)) {
            Ref<T> copy = MakeLinked<T>(source);
            copy->Asset::path.clear();
            return copy;
        }
    }
    return CopyDescribed(*original).template As<T>();
}

/// Afterwards every handle to what was loaded from `path` reads as empty.
void Release(std::string_view path);
void ReleaseAll();
/// Lets go of all that nobody has a handle to.
void UnloadUnused();
int LoadedCount();

} // namespace Assets
