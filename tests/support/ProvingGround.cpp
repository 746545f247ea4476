/*
 * Builds the least that a race kart needs to drive: one object with the race's components, a
 * straight track, and colliders as a test asks for them. The constructor has to run first, because
 * it sets up the scene references and clears the room. AddOwnKart and AddRival share Spawn, which
 * ties a kart to a player of the room and collects its components in a TestKart.
 */
#include "support/ProvingGround.h"

#include "core/FrameDistributor.h"
#include "engine/assets/Assets.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/SurfaceData.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "race/core/RaceController.h"
#include "race/core/SceneReferences.h"
#include "race/core/TrackMirroringController.h"

namespace {

TestKart Spawn(const std::shared_ptr<Player>& player, Vec3 position, float heading) {
    const Ref<SceneObject> kart =
        SceneObject::Create(Assets::Load<SceneObject>("Karts/RaceKart"), position, AngleAxis(heading, Vec3::up));
    kart->Get<MultiplayerCar>()->Init(player);
    player->RegisterItem(Player::kartItem, kart, true, false, {}, {}, 0);
    // Full throttle for either sort of kart; what differs between them is set by the callers.
    kart->Get<KartPhysicsSettings>()->AccelerationInput = 1;
    // These fill the fields of TestKart by position, so their order must stay that of the struct.
    return {kart,
            kart->Get<KartPhysicsController>(),
            kart->Get<KartPhysicsSettings>(),
            kart->Get<DriftController>(),
            kart->Get<KartBoostController>(),
            kart->Get<KartBatteryController>()};
}

} // namespace

void TestKart::Launch(float speed) const {
    physics->StartEngine();
    // Velocity follows the way the kart faces, so a kart with another heading is launched along
    // that heading.
    physics->velocity = physics->transformForward * speed;
    physics->UpdateVelocity();
}

ProvingGround::ProvingGround() {
    const Ref<SceneObject> race = SceneObject::CreateEmpty("Race");
    race->Add<FrameDistributor>();
    race->Add<TrackMirroringController>()->SetEnabled(false);
    race->Add<KartCollisionManager>();
    race->Add<RaceController>()->raceState = RaceState::RACE;

    references = race->Add<SceneReferences>();
    references->defaultSurface = Assets::Load<SurfaceDef>("Surfaces/Default");
    // The race object stands in for a spline here; the shape of the track comes from the points
    // given to the sampler.
    references->defaultSpline = race;
    references->defaultSplineSampler = race->Add<SplineSampler>();
    // Begins 50 behind the origin, so a kart at the default position already has track at its
    // back.
    SetTrack({{0, 0, -50}, {0, 0, 1000}, {0, 0, 2000}}, false);

    // Leaves the player alone in the room, so a test has just the rivals that it adds.
    std::erase_if(GameHelper::Instance()->GetRoom()->Clients, [](const auto& member) { return !member->IsMe; });
}

void ProvingGround::SetTrack(std::vector<Vec3> centreLine, bool loops) const {
    SplineSampler& track = *references->defaultSplineSampler;
    track.points = std::move(centreLine);
    track.loops = loops;
    // Has to follow the points and the loop flag, since the samples are worked out from them.
    track.CalculateSamples();
}

Ref<BoxCollider> ProvingGround::AddBox(std::string_view layer, Vec3 centre, Vec3 size, bool trigger) {
    const Ref<SceneObject> object = SceneObject::CreateEmpty("Box");
    object->SetLayer(Layer::Named(layer));
    object->transform->SetPosition(centre);
    const Ref<BoxCollider> box = object->Add<BoxCollider>();
    box->SetSize(size);
    box->trigger = trigger;
    return box;
}

Ref<BoxCollider> ProvingGround::AddGround(Vec3 centre, Vec2 size, std::string_view surface) {
    const Ref<BoxCollider> slab = AddBox("ground", centre, {size.x, 2, size.y});
    // The box is 2 high and its collider is moved down by 1: with the centre at height 0, it
    // reaches from -2 up to 0.
    slab->SetCenter(Vec3::down);
    slab->object->Add<SurfaceData>()->surfaceDef = Assets::Load<SurfaceDef>("Surfaces/" + std::string(surface));
    return slab;
}

TestKart ProvingGround::AddOwnKart(Vec3 position, float heading) {
    const TestKart kart = Spawn(GameHelper::Instance()->GetPlayer(), position, heading);
    kart.object->Get<KartInputController>()->steerIgnoreTime = -1;
    return kart;
}

TestKart ProvingGround::AddRival(Vec3 position, float heading) {
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    // Numbered by the size of the room: with only the player there, the first rival gets 1001 and
    // the next 1002. Ids stay distinct as long as nobody is taken out of the room in between.
    const auto rival = std::make_shared<Player>(static_cast<std::uint32_t>(1000 + room->Clients.size()));
    rival->IsBot = true;
    rival->Room = room;
    room->Clients.push_back(rival);
    const TestKart kart = Spawn(rival, position, heading);
    // Without this, the controller could write over the steering that a test sets.
    kart.object->Get<KartInputController>()->SetEnabled(false);
    return kart;
}
