#include "race/core/RaceRehearsal.h"

#include "engine/assets/Assets.h"
#include "engine/interface/Graphic.h"
#include "engine/program/Program.h"
#include "engine/render/Render.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "presentation/karts/SeeThrough.h"
#include "race/ui/UIController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/pickups/FlyingCollectable.h"

#include <malloc.h>

namespace {

/// What only the results' scene shows.
constexpr const char* partsOfPodium[] = {"Models/Stages/Podium.glb", "Race/Results/Spot"};

template<class Fading>
void RehearseFading(const SceneObject& top) {
    for (const Ref<Fading>& each : top.AllInChildren<Fading>(Inactive::Include))
        each->RehearseFading();
}

void RehearseOpenScenes() {
    for (const SceneObject* top : Scenes::Tops()) {
        Render::Rehearse(*top);
        RehearseFading<SeeThrough>(*top);
        RehearseFading<FlyingCollectable>(*top);
    }
}

/// Most of what the race's display shows appears while one drives.
void KeepPicturesOfDisplay() {
    if (!UIController::Instance())
        return;
    for (const Ref<Graphic>& graphic : UIController::Instance()->object->AllInChildren<Graphic>(Inactive::Include))
        if (const Ref<Texture> texture = graphic->GetTexture())
            texture->GpuName();
}

void RehearseWeapons() {
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons)
        if (weapon && weapon->itemPrefab)
            Render::Rehearse(*weapon->itemPrefab);
}

} // namespace

void RaceRehearsal::Begin() {
    if (!Program::IsDrawn())
        return;
    // The drivers come twice: from the next frame on the light of the track's tunnels and lamps falls on them, which
    // doesn't reach the podium.
    for (const char* part : partsOfPodium)
        if (const Ref<SceneObject> object = Assets::Load<SceneObject>(part))
            Render::Rehearse(*object);
    RehearseOpenScenes();
    Program::Post([] {
        RehearseOpenScenes();
        RehearseWeapons();
        Program::Post([] {
            // What belongs to the menus isn't among it.
            KeepPicturesOfDisplay();
            Texture::ReleaseUndrawn(2);
            // Some are still bound, and freed once the next frame has bound others.
            Program::Post([] { Program::Post([] { malloc_trim(0); }); });
        });
    });
}
