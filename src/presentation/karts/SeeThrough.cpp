#include "presentation/karts/SeeThrough.h"

#include "engine/describe/Description.h"
#include "engine/program/Program.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"
#include "net/room/Player.h"
#include "race/camera/CameraFollowController.h"

namespace {

// In metres: how much nearer to the camera than the own kart a thing begins to be in the way, until it wholly is, and
// how far beside the line between them it no longer is.
constexpr float nearer = 0.6f;
constexpr float whollyNearer = 1.8f;
constexpr float beside = 2.2f;
constexpr float whollyBefore = 1.2f;

} // namespace

void SeeThrough::Describe(Description<SeeThrough>& d) {
    d.Field("leastDensity", &SeeThrough::leastDensity);
    d.Field("changePerSecond", &SeeThrough::changePerSecond);
    d.Field("widerThanKart", &SeeThrough::widerThanKart);
}

void SeeThrough::OnStart() {
    if (!Program::IsDrawn())
        return SetEnabled(false);
    // A hit throws a kart's model into the air, and leaves its body on the road.
    const Ref<KartDef> kart = InChildren<KartDef>();
    place = kart ? kart->visualRoot : transform;
    parts = object->AllInChildren<Renderer>(Inactive::Include);
}

void SeeThrough::RehearseFading() const {
    Render::Rehearse(*object, leastDensity);
}

void SeeThrough::OnLateFrame() {
    const float wanted = Lerp(1.0f, leastDensity, ShareInTheWay());
    if (wanted != density)
        SetDensity(MoveTowards(density, wanted, changePerSecond * Time::Delta()));
}

/// What rolls over the road is there before the karts are.
bool SeeThrough::FindOwnKart() {
    if (ownKart)
        return true;
    const std::shared_ptr<Player> player = GameHelper::Instance()->GetPlayer();
    const Ref<SceneObject> own = player ? player->Kart() : nullptr;
    if (own == object)
        SetEnabled(false);
    else if (own)
        ownKart = MyInterpolateController::DrawnPlace(*own);
    return static_cast<bool>(ownKart);
}

float SeeThrough::ShareInTheWay() {
    const Ref<CameraFollowController>& camera = CameraFollowController::Instance();
    if (!camera || !FindOwnKart() || camera->CurrentMode() != CameraFollowController::CameraMode::FOLLOW)
        return 0;
    const Vec3 eye = camera->cam->transform->Position();
    const Vec3 toOwn = ownKart->Position() - eye, toThis = place->Position() - eye;
    const Vec3 view = Normalise(toOwn);
    const float depth = Dot(toThis, view);
    const float aside = Length(toThis - view * depth) - widerThanKart;
    return InverseLerp(nearer, whollyNearer, Length(toOwn) - depth) * InverseLerp(beside, whollyBefore, aside);
}

void SeeThrough::SetDensity(float value) {
    density = value;
    for (const Ref<Renderer>& part : parts)
        if (part)
            part->density = value;
}
