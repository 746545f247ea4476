/*
 * Holds a table of labelled functions that look up objects or components by name or type and turn
 * them off. They work on what the scene search returns at the moment of the press and remember
 * nothing of it. Most pass a fixed false, so pressing again does not undo them. Hide and
 * Deactivate switch off whole objects, while Disable stops single components.
 */
#include "developer/GamePerformanceDebug.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/WheelController.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "presentation/karts/WheelEffects2.h"
#include "presentation/sound/KartSoundController.h"
#include "race/ai/KartAIController.h"
#include "social/profile/PlayerNameController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

void Hide(std::string_view name) {
    // A scene without an object of that name is left as it is.
    if (const Ref<SceneObject> found = Scenes::Find(name))
        found->SetActive(false);
}

template<class... T>
void Disable() {
    // The lambda is generic because each T gives a list of another type; the fold below runs it
    // for the types in the order they are written.
    const auto disableAll = [](const auto& found) {
        for (const auto& each : found)
            each->SetEnabled(false);
    };
    (disableAll(Scenes::FindAll<T>()), ...);
}

template<class T>
void Deactivate() {
    // This takes the whole object along, with the other components on it, where Disable would
    // leave them running.
    for (const Ref<T>& each : Scenes::FindAll<T>())
        each->object->SetActive(false);
}

void ToggleAI() {
    for (const Ref<KartAIController>& driver : Scenes::FindAll<KartAIController>())
        driver->ActivateAI(false, -1);
}

void ToggleRaycast() {
    for (const Ref<WheelController>& wheel : Scenes::FindAll<WheelController>())
        wheel->ToggleRaycast();
}

/// All that a kart does beside driving.
void ToggleVisualControllers() {
    // The name and the sound lose their objects. The rest lose just the component, so the objects
    // they sit on stay active and the kart can go on driving.
    Deactivate<PlayerNameController>();
    Deactivate<KartSoundController>();
    Disable<KartVisualController, KartEffectsController, KartCharacterController, KartMaterialController, WheelEffects2,
            KartBatteryController, KartResetController, DamageController, WeaponController, MultiplayerCar>();
}

void ToggleProps() {
    Hide("Props");
    Hide("Scenery");
}

void ToggleShadows() {
    Disable<CarShadowController, SimpleKartShadowController>();
}

void ToggleColliders() {
    for (const Ref<Collider>& collider : Scenes::FindAll<Collider>())
        if (!collider->Get<MeshCollider>())
            collider->SetEnabled(false);
    KartCollisionManager::ToggleCollision();
}

void ToggleCharacters() {
    for (const Ref<KartCharacterController>& driver : Scenes::FindAll<KartCharacterController>()) {
        driver->SetEnabled(false);
        // The character's root is an object apart from the controller, so disabling the controller
        // would not hide it. It may be unset.
        if (driver->characterRoot)
            driver->characterRoot->object->SetActive(false);
    }
}

// The order here is the order of the buttons, from the bottom up. An entry must be a plain
// function or a lambda without captures, since press is a function pointer.
constexpr GamePerformanceDebug::Switch switches[] = {
    {"display", [] { Hide("Hud"); }}, {"computer drivers", ToggleAI},
    {"wheels' rays", ToggleRaycast},  {"karts but for driving", ToggleVisualControllers},
    {"scenery", ToggleProps},         {"shadows", ToggleShadows},
    {"colliders", ToggleColliders},   {"characters", ToggleCharacters}};

} // namespace

std::span<const GamePerformanceDebug::Switch> GamePerformanceDebug::Switches() {
    // The array is static, so the span stays valid as long as the program runs.
    return switches;
}
