#pragma once

#include "engine/scene/SceneObject.h"

/// A component that remembers the components it has looked up on its object, also those that it didn't find.
class ExtendedBehaviour : public Component {
public:
    template<class T>
    Ref<T> GetComponentCached() {
        for (const auto& [type, component] : componentCache)
            if (type == &typeid(T))
                return static_cast<T*>(component.Get());
        Ref<T> found = Get<T>();
        componentCache.emplace_back(&typeid(T), found);
        return found;
    }

private:
    std::vector<std::pair<const std::type_info*, Ref<Component>>> componentCache;
};
