#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"

/// The base of every manager: `T` has one reachable instance, which survives scene loads unless it says otherwise.
/// Managers set themselves up in `OnAwake`.
template<class T>
class SingletonBehaviour : public Component {
public:
    /// May be empty. The scenes are searched only once in all; after that a manager is known by registering.
    static const Ref<T>& Instance() {
        if (!instance && slowSearch) {
            slowSearch = false;
            instance = Scenes::FindFirst<T>();
        }
        return instance;
    }

    virtual bool DontDestroy() const { return true; }
    virtual void OnAwake() {}

    /// Final, so that no manager can lose its registration by setting itself up here.
    void OnCreate() final {
        if (instance && instance != this) {
            Log::Info("Another instance found for singletons. Destroying new one...");
            SetEnabled(false);
            Destroy();
            return;
        }
        instance = static_cast<T*>(this);
        if (DontDestroy())
            object->SurviveLoads();
        OnAwake();
    }

private:
    static inline Ref<T> instance;
    static inline bool slowSearch = true;
};
