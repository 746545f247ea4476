#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"

#include <vector>

class Material;
class SceneObject;

/// The see-through materials of one ghost's kart and driver.
class GhostLook {
public:
    static constexpr Color tint{0.5f, 1, 1, 0.5f};
    /// However near it is, a ghost that has shown itself stays this opaque.
    static constexpr float faintest = 0.15f;

    /// Turns all that is solid about the kart into glass; flames, sparks and the shadow stay as they are.
    static GhostLook PutOn(const SceneObject& kart);

    void SetOpacity(float opacity) const;

private:
    std::vector<Ref<Material>> materials;
};
