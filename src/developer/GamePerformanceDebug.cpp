#include "developer/GamePerformanceDebug.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/WheelController.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "race/ai/KartAIController.h"
#include "social/profile/PlayerNameController.h"

namespace {

void Hide(std::string_view name) {
    if (const Ref<SceneObject> found = Scenes::Find(name))
        found->SetActive(false);
}

template<class... T>
void Disable() {
    const auto disableAll = [](const auto& found) {
        for (const auto& each : found)
            each->SetEnabled(false);
    };
    (disableAll(Scenes::FindAll<T>()), ...);
}

void ToggleAI() {
    for (const Ref<KartAIController>& driver : Scenes::FindAll<KartAIController>())
        driver->ActivateAI(false, -1);
}

void ToggleRaycast() {
    for (const Ref<WheelController>& wheel : Scenes::FindAll<WheelController>())
        wheel->ToggleRaycast();
}

void ToggleVisualControllers() {
    for (const Ref<PlayerNameController>& name : Scenes::FindAll<PlayerNameController>())
        name->object->SetActive(false);
    Disable<KartVisualController, KartEffectsController, KartCharacterController, KartMaterialController>();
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
        if (driver->characterRoot)
            driver->characterRoot->object->SetActive(false);
    }
}

constexpr GamePerformanceDebug::Switch switches[] = {
    {"display", [] { Hide("Hud"); }}, {"computer drivers", ToggleAI},
    {"wheels' rays", ToggleRaycast},  {"karts' looks", ToggleVisualControllers},
    {"scenery", ToggleProps},         {"shadows", ToggleShadows},
    {"colliders", ToggleColliders},   {"characters", ToggleCharacters}};

} // namespace

std::span<const GamePerformanceDebug::Switch> GamePerformanceDebug::Switches() {
    return switches;
}
