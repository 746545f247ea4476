/*
 * Frees an effect from its parent, stops its particles if it has any, and destroys it after a
 * delay.
 */
#include "weapons/core/DetachAndDestroy.h"

#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

void DetachAndDestroy::Describe(Description<DetachAndDestroy>& d) {
    d.Field("DestroyTimeout", &DetachAndDestroy::DestroyTimeout);
}

void DetachAndDestroy::Detach() {
    // Comes first, so that the end of the former parent doesn't take the effect along.
    object->SetParent(nullptr);
    if (const Ref<Particles> particles = Get<Particles>())
        particles->Stop();
    object->DestroyAfter(DestroyTimeout);
}
