#pragma once

#include "engine/scene/Component.h"

#include <vector>

/// Shows the boards of one billboard service or of the other, as the game data says.
class TrackAdToggler : public Component {
public:
    static void Describe(Description<TrackAdToggler>& d);
    void OnStart() override;

    std::vector<Ref<SceneObject>> altBillboardAds;
    std::vector<Ref<SceneObject>> billboardAds;
    /// They lie behind those, and are seen where nothing was received.
    std::vector<Ref<SceneObject>> placeholderAds;
    /// May be missing.
    Ref<SceneObject> billboardColliders;
};
