/*
 * Animates and dresses a kart that stands on show, and fills the display that reveals a single
 * kart. Enabling notes the height at which the body rests, and the late frames then place it
 * around that height on a sine wave that shrinks towards zero. Trails and decals are changed on
 * the standing kart, under the roots that its `KartDef` names. `KartDisplay` works apart from
 * this: it builds a kart of its own and clears it away when disabled.
 */
#include "garage/karts/GarageKartController.h"

#include "core/Extensions.h"
#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "garage/scene/GarageDecoration.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartTrail.h"
#include "presentation/decals/DecalManager.h"

namespace {

/// Radians a second, and the share of the bounce that is left after a sixtieth of a second.
constexpr float bounceSpeed = 10, bounceDecay = 0.8f;

} // namespace

// The body must stand at rest here, because `OnLateFrame` sets its height from this value instead
// of adding to the last one, which keeps the bounce from drifting.
void GarageKartController::OnEnable() {
    startY = Get<KartDef>()->visualRoot->LocalPosition().y;
}

void GarageKartController::OnLateFrame() {
    // The timer runs downwards from 0, so the body dips first: after 0.1 s it is at -1, and
    // sin(-1) puts the body 0.84 of the current amplitude below its rest.
    fakeSuspensionTimer -= Time::Delta() * bounceSpeed;
    Transform& body = *Get<KartDef>()->visualRoot;
    body.SetLocalPosition(body.LocalPosition().WithY(startY + std::sin(fakeSuspensionTimer) * amplitude));
    // The power makes the decay independent of the frame rate: one frame of 1/30 s leaves 0.8² =
    // 0.64 of the bounce, as do two frames of 1/60 s.
    amplitude *= std::pow(bounceDecay, 60 * Time::Delta());
}

void GarageKartController::SetTrail(const Ref<SceneObject>& trail) {
    // The old trail goes before the template is looked at, so that an empty one still takes it
    // off.
    if (currentTrail)
        currentTrail->Destroy();
    if (!trail)
        return;
    const Ref<SceneObject> trailRoot = Get<KartDef>()->trailRoot->object;
    currentTrail = SceneObject::Create(trail, trailRoot);
    currentTrail->SetLayer(trailRoot->GetLayer(), true);
    // Lifted in world space, along the world's up, whichever way the kart is turned. The template
    // must carry a `KartTrail` to tell the height.
    Transform& placed = *currentTrail->transform;
    placed.SetPosition(placed.Position() + Vec3::up * currentTrail->Get<KartTrail>()->garageYOffset);
}

void GarageKartController::SetDecals() const {
    const KartDef& kart = *Get<KartDef>();
    DecalManager& decals = *DecalManager::Instance();
    decals.BuildDecalsToDecalRoot(decals.GetDecalDefsWithKartID(kart.kartID), *kart.decalRoot->object,
                                  KartDef::KartDecals(), "garage", kart.kartModel);
}

void KartDisplay::Describe(Description<KartDisplay>& d) {
    d.Field("kartRoot", &KartDisplay::kartRoot, Mark::Required);
}

void KartDisplay::SpawnKart(std::string_view kartID) const {
    // Cleared first, so that a second call replaces the kart instead of adding one.
    Extensions::DestroyChildren(*kartRoot);
    const KartManager& karts = *KartManager::Instance();
    const Ref<SceneObject> model = karts.GetVisualKartInstance(karts.GetKart(kartID));
    KartDef& kart = *model->Get<KartDef>();
    // Place 0 is the first paint, whatever the player has stored for this kart.
    kart.UseSkin(kart.GetSkinID(0));
    model->SetParent(kartRoot, Keep::Local);
    model->SetLayer(kartRoot->GetLayer(), true);
    FakeGarageLight::RemoveFrom(*model);
}

void KartDisplay::OnDisable() {
    if (kartRoot)
        Extensions::DestroyChildren(*kartRoot);
}
