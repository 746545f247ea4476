#include "presentation/karts/SeeThrough.h"

#include "engine/describe/Description.h"
#include "engine/program/Program.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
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
}

void SeeThrough::OnStart() {
    const std::shared_ptr<Player> player = GameHelper::Instance() ? GameHelper::Instance()->GetPlayer() : nullptr;
    const Ref<SceneObject> own = player ? player->Kart() : nullptr;
    if (!Program::IsDrawn() || !own || own == object)
        return SetEnabled(false);
    ownKart = MyInterpolateController::DrawnPlace(*own);
    place = MyInterpolateController::DrawnPlace(*object);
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

float SeeThrough::ShareInTheWay() const {
    const Ref<CameraFollowController>& camera = CameraFollowController::Instance();
    if (!camera || !ownKart || camera->CurrentMode() != CameraFollowController::CameraMode::FOLLOW)
        return 0;
    const Vec3 eye = camera->cam->transform->Position();
    const Vec3 toOwn = ownKart->Position() - eye, toThis = place->Position() - eye;
    const Vec3 view = Normalise(toOwn);
    const float depth = Dot(toThis, view);
    const float aside = Length(toThis - view * depth);
    return InverseLerp(nearer, whollyNearer, Length(toOwn) - depth) * InverseLerp(beside, whollyBefore, aside);
}

void SeeThrough::SetDensity(float value) {
    density = value;
    for (const Ref<Renderer>& part : parts)
        if (part)
            part->density = value;
}
