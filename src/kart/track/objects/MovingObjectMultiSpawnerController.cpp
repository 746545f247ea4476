/*
 * Adds up frame time while spawning is on and, once triggerDelay has passed, tells one chosen
 * spawner to start its next object. The random modes draw from a generator seeded by the room, so
 * clients with the same seed choose alike as long as they have made the same number of draws.
 */
#include "kart/track/objects/MovingObjectMultiSpawnerController.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/track/objects/MovingObjectSpawner.h"
#include "race/core/RaceController.h"

void MovingObjectMultiSpawnerController::Describe(Description<MovingObjectMultiSpawnerController>& d) {
    using Self = MovingObjectMultiSpawnerController;
    d.Field("spawners", &Self::spawners);
    d.Field("EnableOnRaceStart", &Self::EnableOnRaceStart);
    d.Field("triggerDelay", &Self::triggerDelay);
    d.Field("triggerMode", &Self::triggerMode);
    d.Method("EnableSpawns", &Self::EnableSpawns);
    d.Method("DisableSpawns", &Self::DisableSpawns);
}

void MovingObjectMultiSpawnerController::OnStart() {
    randomizer = MovingObjectSpawner::RoomRandomizer();
    if (EnableOnRaceStart)
        RaceController::OnRaceStart.Add(this, &MovingObjectMultiSpawnerController::EnableSpawns);
}

void MovingObjectMultiSpawnerController::OnFrame() {
    if (!spawning || spawners.empty())
        return;
    timer += Time::Delta();
    if (timer < triggerDelay)
        return;
    timer = 0;
    // If that spawner's next object can't start yet, StartNextObject does nothing and the turn is
    // spent.
    spawners[ChooseSpawner()]->StartNextObject();
}

int MovingObjectMultiSpawnerController::ChooseSpawner() {
    const int total = static_cast<int>(spawners.size());
    // Returns the old index and stores the next: three spawners give 0, 1, 2, 0.
    if (triggerMode == TriggerMode::Sequential)
        return std::exchange(nextSpawnerIndex, (nextSpawnerIndex + 1) % total);
    // A single spawner has no other to alternate with.
    const bool mustDiffer = triggerMode == TriggerMode::SemiRandom && total > 1;
    // The index starts at 0, so the first SemiRandom choice among several is never spawner 0.
    const int last = nextSpawnerIndex;
    do
        nextSpawnerIndex = randomizer.Int(0, total);
    while (mustDiffer && nextSpawnerIndex == last);
    return nextSpawnerIndex;
}
