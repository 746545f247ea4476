#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/assets/Assets.h"

#include <map>

/// Loads assets by their address, a path below the content, and keeps each until somebody releases it. A load that
/// fails gives nothing and an error in the log, and is not tried again before a release.
class AssetManager : public SingletonBehaviour<AssetManager> {
public:
    /// The file is `address` + `append`, but the asset is kept under `address` alone. What lies in the on-demand pack
    /// is refused while that is missing.
    template<class T>
    static Ref<T> LoadByAddress(std::string_view address, std::string_view append = {}) {
        return IsWithinReach(address) ? Load(Assets::KindOf<T>(), address, append).template As<T>() : nullptr;
    }

    template<class T>
    static RoutineOf<Ref<T>> LoadByAddressAsync(std::string address, std::string append = {}) {
        co_await NextFrame();
        co_return Load(Assets::KindOf<T>(), address, append).template As<T>();
    }

    /// For callers that try several addresses.
    static bool Exists(std::string_view address, std::string_view append = {});
    /// Frees the asset for all its users: their handles read as empty afterwards.
    static void ReleaseAsset(std::string_view address);
    static void ReleaseAll();

    /// Downloads the content that is labelled to be there in advance.
    Routine CacheDependenciesRoutine();
    bool IsInitialized() const { return isInitialized; }

private:
    struct Handle {
        std::string path;
        /// Empty if the load has failed.
        Ref<Linked> asset;
    };

    static bool IsWithinReach(std::string_view address);
    static Ref<Linked> Load(const Assets::Kind& kind, std::string_view address, std::string_view append);

    std::map<std::string, Handle, std::less<>> assetMap;
    bool isInitialized = false;
};
