#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class InterpolateData;

/// Draws its object between the last two fixed steps of `target`, so that it moves smoothly at any frame rate.
class MyInterpolateController : public Component {
public:
    static void Describe(Description<MyInterpolateController>& d);

    /// The model of `body`, which glides between the steps; the body itself if it has none.
    static Ref<Transform> DrawnPlace(const SceneObject& body);

    void OnStart() override;
    void OnLateFrame() override;

    /// Where it is in this frame; without data, where its object stands.
    Vec3 GetPosition() const;
    Quat GetRotation() const;
    const Ref<InterpolateData>& GetData() const { return data; }
    const Ref<Transform>& GetMultiplayerTransform() const { return transform; }

    /// Carries the `InterpolateData`; the parent unless it is set.
    Ref<Transform> target;
    bool interpolate = true;

private:
    Ref<InterpolateData> data;
};
