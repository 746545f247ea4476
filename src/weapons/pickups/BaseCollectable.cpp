/*
 * Hides a collected object and later puts it back under the parent and at the local pose recorded
 * in OnStart. Subclasses can replace Collect and still use Respawn to come home.
 */
#include "weapons/pickups/BaseCollectable.h"

#include "core/InvokeHelper.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

void BaseCollectable::Describe(Description<BaseCollectable>& d) {
    d.Field("modelRoot", &BaseCollectable::modelRoot, Mark::Required);
    d.Field("shadow", &BaseCollectable::shadow);
}

void BaseCollectable::OnStart() {
    homeParent = object->Parent();
    homePosition = transform->LocalPosition();
    homeRotation = transform->LocalRotation();
    homeScale = modelRoot->LocalScale();
}

void BaseCollectable::Collect(const Ref<SceneObject>&) {
    constexpr float respawnDelay = 3;
    object->SetActive(false);
    InvokeHelper::Invoke(
        [self = Ref(this)] {
            // The object may be destroyed during the three seconds.
            if (self)
                self->Respawn();
        },
        respawnDelay);
}

void BaseCollectable::Respawn() {
    // The parent comes first, since the recorded position and rotation are relative to it.
    object->SetParent(homeParent, Keep::Local);
    transform->SetLocalPosition(homePosition);
    transform->SetLocalRotation(homeRotation);
    object->SetActive(true);
    if (!actionHandler)
        return;
    using enum Tessaly::EasingType;
    constexpr float beat = 0.1f;
    const Vec3 stretched = Scale(homeScale, {0.4f, 1.5f, 0.4f});
    const Vec3 squashed = Scale(homeScale, {1.5f, 0.4f, 1.5f});
    // Three beats, 0.3 seconds in all: tall and thin, flat and wide, then homeScale, which also
    // restores a model that was shrunk.
    actionHandler->ScaleTo(modelRoot->object, stretched, beat, SINE_OUT)
        ->ScaleTo(modelRoot->object, stretched, squashed, beat, SINE_IN_OUT)
        ->ScaleTo(modelRoot->object, squashed, homeScale, beat, SINE_IN);
}

void BaseCollectable::ShowShadow(bool show) {
    if (shadow)
        shadow->SetActive(show);
}
