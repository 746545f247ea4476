/*
 * Sorts out a track's pick-ups in OnCreate and steps the rest in each late frame. What belongs to
 * another game type is destroyed and unsuitable boxes are switched off before the list is
 * gathered. Everything on the list gets the action handler of this object, and later the same
 * frame time and eye position.
 */
#include "weapons/pickups/SceneItemManager.h"

#include "core/actions/ActionHandler.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "kart/physics/SurfaceData.h"
#include "race/core/GameManager.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/ItemBoxController.h"

namespace {

template<class T>
void DestroyAllUnless(GameType type) {
    if (GameManager::gameType != type)
        for (const Ref<T>& each : Scenes::FindAll<T>())
            each->object->Destroy();
}

/// Against the clock, luck has no part: only boxes whose weapon is fixed stay.
bool BelongsInRace(const ItemBoxController& box) {
    const GameType type = GameManager::gameType;
    const bool isAgainstClock = type == GameType::TIME_TRIAL || type == GameType::GHOST;
    // Against the clock, a box with an empty overrideItemID gives true != true and goes. In an
    // ordinary race it gives true != false and stays, while a box with a fixed weapon goes. A
    // challenge keeps neither.
    return !IsChallenge(type) && box.overrideItemID.empty() != isAgainstClock;
}

} // namespace

void SceneItemManager::OnCreate() {
    DestroyAllUnless<ClockItemController>(GameType::CHALLENGE);
    DestroyAllUnless<DriftChallengeSurface>(GameType::DRIFT_CHALLENGE);
    for (const Ref<ItemBoxController>& box : Scenes::FindAll<ItemBoxController>())
        box->object->SetActive(BelongsInRace(*box));
    pickUps = Scenes::FindAll<FlyingCollectable>();
    for (const Ref<FlyingCollectable>& pickUp : pickUps)
        pickUp->SetActionHandler(Get<Tessaly::ActionHandler>());
}

void SceneItemManager::OnLateFrame() {
    const float deltaTime = Time::Delta();
    const Ref<Camera> camera = Camera::Main();
    // Without a camera, distances are measured from the world's origin.
    const Vec3 eye = camera ? camera->transform->Position() : Vec3::zero;
    // The list is gathered only once, so an entry may have become null since and is passed over.
    for (const Ref<FlyingCollectable>& pickUp : pickUps)
        if (pickUp)
            pickUp->ManualUpdate(deltaTime, eye);
}
