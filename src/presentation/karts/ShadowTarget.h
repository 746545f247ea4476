#pragma once

#include "engine/scene/Component.h"

/// On the mesh of something that lies on the road and is driven over, such as a turntable: the shadows of karts, which
/// would else lie hidden under it, fall on it too.
class ShadowTarget : public Component {
public:
    /// `projectorTransform` carries the `ProjectedShadow`. There may be several: a ghost throws one of its own.
    void Initialize(const Ref<Transform>& projectorTransform);
};
