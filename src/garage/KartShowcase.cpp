/*
 * Runs the stage behind the menu. Open places or moves the camera for a screen, switches the stage
 * on and has the selected kart built if its looks have changed; Close switches the stage off after
 * a delay. Meanwhile OnFrame turns the turntable by the resting heading, a slow sway and whatever
 * Turn has added.
 */
#include "garage/KartShowcase.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/characters/CharacterDef.h"

#include <cmath>

using enum Tessaly::EasingType;

namespace {

/// As long as the change of a screen.
constexpr float viewChangeTime = 0.36f;

/// A text that differs whenever the player's kart or driver looks different.
std::string OwnLooks() {
    const Json& data = User::Me()->UserData;
    return KartManager::Instance()->GetSelectedKart()->kartID + data["KART"].Text() + data["CHARACTER"].Text();
}

} // namespace

void KartShowcase::Describe(Description<KartShowcase>& d) {
    d.Field("stage", &KartShowcase::stage);
    d.Field("turntable", &KartShowcase::turntable);
    d.Field("camera", &KartShowcase::camera);
    d.Field("views", &KartShowcase::views);
    d.Field("restHeading", &KartShowcase::restHeading);
    d.Method("Turn", &KartShowcase::Turn);
}

void KartShowcase::OnFrame() {
    constexpr float swayDegrees = 9, swayRate = 0.5f, holdTime = 2, returnRate = 2;
    // Two seconds after the last drag the added heading fades. The exponential makes the fade
    // independent of the frame rate: after one further second, 90 degrees have shrunk to about 12.
    if (Time::Now() - draggedAt > holdTime)
        draggedHeading *= std::exp(-returnRate * Time::Delta());
    const auto sway = static_cast<float>(std::sin(Time::Now() * swayRate)) * swayDegrees;
    turntable->transform->SetLocalEuler({0, restHeading + sway + draggedHeading, 0});
}

void KartShowcase::Turn(Vec2 drag) {
    constexpr float degreesAPixel = 0.5f;
    // A drag of 100 pixels to the right turns by -50 degrees. The remainder keeps the heading
    // within half a turn either way, so 190 becomes -170 and the fade takes the shorter way back.
    draggedHeading = std::remainder(draggedHeading - drag.x * degreesAPixel, 360.f);
    draggedAt = Time::Now();
}

void KartShowcase::Open(const std::string& menuState) {
    // An entry for "" has to exist, as at() throws for a screen that isn't listed without it.
    const Vec3 view = views.at(views.contains(menuState) ? menuState : "");
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    // The delayed Disable from Close waits on this same handler, and would switch off a stage that
    // was reopened in the meantime.
    actions.ClearActions();
    // The camera glides only when the stage is already seen; otherwise it starts in place.
    if (stage->ActiveSelf())
        actions.MoveTo(camera, view, viewChangeTime, SINE_OUT);
    else
        camera->transform->SetLocalPosition(view);
    stage->SetActive(true);
    ShowSelectedKart();
}

void KartShowcase::Close() {
    // Only when the background has covered it.
    Get<Tessaly::ActionHandler>()->Delay(viewChangeTime)->Disable(stage);
}

void KartShowcase::ShowSelectedKart() {
    const std::string looks = OwnLooks();
    // Stores the new looks and compares the old ones in one step, so an unchanged kart is neither
    // rebuilt nor dropped again.
    if (std::exchange(shownLooks, looks) == looks)
        return;
    if (shown)
        shown->Destroy();
    KartManager& karts = *KartManager::Instance();
    shown = karts.GetVisualKartInstance(karts.SelectedKartIndex());
    shown->SetParent(turntable, Keep::Local);

    const std::shared_ptr<User> me = User::Me();
    KartDef& kart = *shown->InChildren<KartDef>();
    kart.UseSkin(PlayerDataHelper::LoadKartSkin(me->UserData.Find("KART")));
    kart.SeatDriver(PlayerDataHelper::LoadCharacter(me->UserData.Find("CHARACTER")));
    // The kart falls from 0.7 above the turntable to its origin, in the turntable's own space.
    turntable->Get<Tessaly::ActionHandler>()->MoveTo(shown, Vec3::up * 0.7f, Vec3::zero, 0.45f, BOUNCE_OUT);
}
