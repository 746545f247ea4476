#pragma once

#include "engine/scene/Component.h"

class ProjectedShadow;

/// On a mesh that is to take the shadow of a projector which its scene hands over, such as the floor under a kart.
class ShadowTarget : public Component {
public:
    /// `projectorTransform` carries the `ProjectedShadow`.
    void Initialize(const Ref<Transform>& projectorTransform);

private:
    Ref<ProjectedShadow> projector;
};
