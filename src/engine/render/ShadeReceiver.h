#pragma once

#include "engine/render/MeshRenderer.h"

/// Takes the sun from the renderers below its object where the light map of the ground under it shows a shadow.
/// It is for things that move, and does nothing in an unseen run.
class ShadeReceiver : public Component {
public:
    /// The share of the sun that is left in a shadow, so that shapes stay round.
    float leastSun = 0;
    /// The seconds from sun to shade. A thin shadow that flits past then doesn't make it flash.
    float fadeSeconds = 0.15f;

    static void Describe(Description<ShadeReceiver>& d);

    void OnStart() override;
    void OnLateFrame() override;

private:
    /// Empty where no light-mapped ground is near.
    std::optional<Color> LightOnGround() const;

    /// The light-mapped meshes that were there when it started.
    std::vector<Ref<MeshRenderer>> grounds;
    float sunShare = 1;
};
