/*
 * Makes a fixed set of obstacles at the start and releases them one after another along a spline.
 * Each hangs below a carrier that has the follower, so its own scale, height and spin stay apart
 * from the path. OnFrame times the releases, while StartNextObject can also be called from
 * outside; both advance the shared spawnIndex. Delays come from a generator seeded with the room's
 * start time.
 */
#include "kart/track/objects/MovingObjectSpawner.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"
#include "kart/track/objects/TrackHazard.h"
#include "net/game/GameHelper.h"
#include "net/room/Room.h"
#include "race/ai/AIObstacle.h"
#include "race/core/RaceController.h"

void MovingObject::Describe(Description<MovingObject>& d) {
    d.Field("TargetObject", &MovingObject::TargetObject);
    d.Field("RotateX", &MovingObject::RotateX);
    d.Field("RotateY", &MovingObject::RotateY);
    d.Field("RotateZ", &MovingObject::RotateZ);
}

void MovingObject::OnFrame() {
    if (TargetObject)
        TargetObject->transform->Turn({RotateX, RotateY, RotateZ});
}

void MovingObjectSpawner::Describe(Description<MovingObjectSpawner>& d) {
    d.Field("helperObject", &MovingObjectSpawner::helperObject);
    d.Field("sampler", &MovingObjectSpawner::sampler);
    d.Field("movingObject", &MovingObjectSpawner::movingObject);
    d.Field("simultaneousObjects", &MovingObjectSpawner::simultaneousObjects);
    d.Field("isHazard", &MovingObjectSpawner::isHazard);
    d.Field("speed", &MovingObjectSpawner::speed);
    d.Field("splineFollowMode", &MovingObjectSpawner::splineFollowMode);
    d.Field("autoReset", &MovingObjectSpawner::autoReset);
    d.Field("autoRestart", &MovingObjectSpawner::autoRestart);
    d.Field("spawnMode", &MovingObjectSpawner::spawnMode);
    d.Field("startEnabled", &MovingObjectSpawner::startEnabled);
    d.Field("minStartDelay", &MovingObjectSpawner::minStartDelay);
    d.Field("maxStartDelay", &MovingObjectSpawner::maxStartDelay);
    d.Field("scaleObject", &MovingObjectSpawner::scaleObject);
    d.Field("scaleMultiplier", &MovingObjectSpawner::scaleMultiplier);
    d.Field("verticalOffset", &MovingObjectSpawner::verticalOffset);
    d.Field("rotateAlongSpline", &MovingObjectSpawner::rotateAlongSpline);
    d.Field("autoRotateObject", &MovingObjectSpawner::autoRotateObject);
    d.Field("rotateX", &MovingObjectSpawner::rotateX);
    d.Field("rotateY", &MovingObjectSpawner::rotateY);
    d.Field("rotateZ", &MovingObjectSpawner::rotateZ);
    d.Method("EnableSpawns", &MovingObjectSpawner::EnableSpawns);
    d.Method("DisableSpawns", &MovingObjectSpawner::DisableSpawns);
    d.Method("StartNextObject", &MovingObjectSpawner::StartNextObject);
    d.Method("StartObjectByIndex", &MovingObjectSpawner::StartObjectByIndex);
    d.Method("ResetObjectByIndex", &MovingObjectSpawner::ResetObjectByIndex);
    d.Method("ResetLastObject", &MovingObjectSpawner::ResetLastObject);
}

// Clients that read the same start time get the same series, provided that they make the same
// draws in the same order. A room without the entry gives seed 0.
Random MovingObjectSpawner::RoomRandomizer() {
    const double startTime = GameHelper::Instance()->GetRoom()->DataNumber("startTime", 0);
    return Random(static_cast<std::uint64_t>(std::llround(startTime)));
}

void MovingObjectSpawner::OnStart() {
    randomizer = RoomRandomizer();
    for (int i = 0; i < simultaneousObjects; ++i)
        movingObjects.push_back(CreateCarrier());
    // A Manual spawner isn't hooked to the race start; it waits for calls to StartNextObject or
    // EnableSpawns.
    if (spawnMode != SpawnMode::Manual && startEnabled)
        RaceController::OnRaceStart.Add(this, &MovingObjectSpawner::EnableSpawns);
}

void MovingObjectSpawner::OnFrame() {
    // While the next carrier can't start, the timer stands still, so the delay runs just when a
    // release is possible.
    if (!doSpawn || movingObjects.empty() || !CanStartObjectAtIndex(spawnIndex))
        return;
    // Drawn once for each release; a draw in every frame would use up numbers at the frame rate
    // and set clients apart.
    if (!threshold)
        threshold = NextDelay();
    timer += Time::Delta();
    if (timer < *threshold)
        return;
    StartNextObject();
    timer = 0;
    threshold.reset();
    // An index of 0 means that the round is complete: with 3 objects, releases 0, 1 and 2 bring it
    // back. Another round follows if autoRestart is on and the followers run in Once mode.
    if (spawnIndex == 0)
        doSpawn = autoRestart && splineFollowMode == MySplineFollower::FollowMode::Once;
}

void MovingObjectSpawner::StartNextObject() {
    // The check for an empty list also keeps the modulo below from dividing by 0.
    if (movingObjects.empty() || !CanStartObjectAtIndex(spawnIndex))
        return;
    StartObjectByIndex(spawnIndex);
    spawnIndex = (spawnIndex + 1) % simultaneousObjects;
}

void MovingObjectSpawner::ResetLastObject() {
    // spawnIndex names the next object, so the last is the one before it: with 3 objects, 2 gives
    // 1 and 0 wraps round to 2.
    ResetObjectByIndex((spawnIndex == 0 ? simultaneousObjects : spawnIndex) - 1);
}

Ref<MySplineFollower> MovingObjectSpawner::CreateCarrier() const {
    const Ref<SceneObject> carrier = SceneObject::Create(helperObject, object);
    const Ref<MySplineFollower> follower = carrier->Get<MySplineFollower>();
    follower->splineSampler = sampler;
    follower->speed = speed;
    follower->rotate = rotateAlongSpline;
    follower->currentFollowMode = splineFollowMode;
    follower->autoReset = autoReset;

    const Ref<SceneObject> obstacle = SceneObject::Create(movingObject, carrier);
    if (autoRotateObject) {
        MovingObject& spinner = *carrier->Get<MovingObject>();
        spinner.TargetObject = obstacle;
        spinner.RotateX = rotateX;
        spinner.RotateY = rotateY;
        spinner.RotateZ = rotateZ;
        spinner.SetEnabled(true);
    }
    Transform& place = *obstacle->transform;
    if (scaleObject)
        place.SetLocalScale(Vec3::one * scaleMultiplier);
    // Raised by scaleMultiplier, which MakeHazard takes as the obstacle's radius: an offset of 0.5
    // and a multiplier of 2 give a height of 2.5.
    place.SetLocalPosition(place.LocalPosition().WithY(verticalOffset + scaleMultiplier));
    // Comes after the placing, because the marker takes over the obstacle's world position.
    if (isHazard)
        MakeHazard(*obstacle);
    return follower;
}

void MovingObjectSpawner::MakeHazard(SceneObject& obstacle) const {
    // The obstacle must bring a Collider of its own, since none is added here.
    obstacle.Get<Collider>()->trigger = true;
    obstacle.Add<TrackHazard>()->HazardId = TrackHazard::rolling;
    const Ref<SceneObject> marker = SceneObject::CreateEmpty("Obstacle");
    marker->transform->SetPosition(obstacle.transform->Position());
    marker->SetParent(&obstacle, Keep::World);
    marker->Add<SphereCollider>();
    marker->Add<AIObstacle>()->SetRadius(scaleMultiplier);
}

float MovingObjectSpawner::NextDelay() {
    if (spawnMode != SpawnMode::VariedDelay)
        return minStartDelay;
    // Drawn in whole milliseconds: delays of 1.5 and 3 seconds give bounds of 1500 and 3000, and a
    // draw of 2250 becomes 2.25.
    return static_cast<float>(randomizer.Int(FloorToInt(minStartDelay * 1000), FloorToInt(maxStartDelay * 1000))) /
           1000;
}
