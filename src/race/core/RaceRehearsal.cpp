#include "race/core/RaceRehearsal.h"

#include "engine/assets/Assets.h"
#include "engine/interface/Graphic.h"
#include "engine/program/Program.h"
#include "engine/render/Material.h"
#include "engine/render/Render.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "presentation/effects/Fading.h"
#include "presentation/karts/TireMaterialController.h"
#include "presentation/lighting/LightData.h"
#include "race/ui/UIController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"

#include <malloc.h>

namespace {

/// What only the results' scene shows.
constexpr const char* partsOfPodium[] = {"Models/Stages/Podium.glb", "Race/Results/Spot"};

/// Draws what is to be rehearsed, a part in each frame, so that the window goes on answering.
Routine DrawAhead() {
    // In a run with a fixed step no window waits, and each run is to take the same frames.
    const double longestTurn = Program::Options().step ? infinity : 0.1;
    while (!Render::GoOnRehearsing(longestTurn))
        co_await NextFrame();
}

/// It has to be kept until it is drawn.
[[nodiscard]] std::vector<Ref<SceneObject>> RehearsePodium() {
    std::vector<Ref<SceneObject>> parts;
    for (const char* part : partsOfPodium)
        if (const Ref<SceneObject> object = parts.emplace_back(Assets::Load<SceneObject>(part)))
            Render::Rehearse(*object);
    return parts;
}

void RehearseOpenScenes() {
    for (const SceneObject* top : Scenes::Tops()) {
        Render::Rehearse(*top);
        for (const Ref<Fading>& each : top->AllInChildren<Fading>(Inactive::Include))
            each->RehearseFading();
    }
}

void RehearseWeapons() {
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons)
        if (weapon && weapon->itemPrefab)
            Render::Rehearse(*weapon->itemPrefab);
}

/// Most of what the race's display shows appears while one drives.
void KeepPicturesOfDisplay() {
    if (!UIController::Instance())
        return;
    for (const Ref<Graphic>& graphic : UIController::Instance()->object->AllInChildren<Graphic>(Inactive::Include))
        if (const Ref<Texture> texture = graphic->GetTexture())
            texture->GpuName();
}

/// No tyre has turned that fast yet, and all do a moment after the start.
void KeepPictureOfFastTyres() {
    if (const Ref<TireMaterialController>& tyres = TireMaterialController::Instance())
        if (const Ref<Texture> texture = tyres->fastTireMaterial->Get<Ref<Texture>>("_MainTex"))
            texture->GpuName();
}

/// What belongs to the menus hasn't been drawn since the race's first frame.
Routine MakeRoom(int firstFrame) {
    co_await NextFrame();
    Texture::ReleaseUndrawn(Time::Frame() - firstFrame);
    // Some are still bound, and freed once the next frame has bound others.
    co_await NextFrame();
    co_await NextFrame();
    malloc_trim(0);
}

} // namespace

Routine RaceRehearsal::Run() {
    const int firstFrame = Time::Frame();
    // The podium shows the drivers without the light of tunnels and lamps.
    if (Program::IsDrawn()) {
        const std::vector<Ref<SceneObject>> podium = RehearsePodium();
        RehearseOpenScenes();
        co_await DrawAhead();
    }
    if (const Ref<LightDataController>& lighting = LightDataController::Instance())
        lighting->SetShaderProperties();
    if (!Program::IsDrawn())
        co_return;
    RehearseOpenScenes();
    RehearseWeapons();
    co_await DrawAhead();
    KeepPicturesOfDisplay();
    KeepPictureOfFastTyres();
    Program::Start(MakeRoom(firstFrame));
}
