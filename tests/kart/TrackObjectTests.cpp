#include "engine/time/Time.h"
#include "kart/track/objects/DestroyableItemsManager.h"
#include "kart/track/objects/DynamicProp.h"
#include "kart/track/objects/MovingObjectSpawner.h"
#include "kart/track/objects/TrackHazard.h"
#include "net/game/GameHelper.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"

using testing::DoubleNear;
using testing::ElementsAre;

namespace {

struct TrackObjects : GameTest {
    /// Its obstacles are a second on their way.
    static std::string Spawner(std::string_view name, std::string_view fields) {
        return fmt::format(R"({{"name": "{}", "components": [
            {{"type": "SplineSampler", "points": [[0, 90, 0], [0, 90, 5], [0, 90, 10]]}},
            {{"type": "MovingObjectSpawner", "helperObject": "@TrackKit/ObstacleCarrier", "sampler": ".", "speed": 10,
              "movingObject": "@TrackKit/BeachBall", "autoReset": true, {}}}]}})",
                           name, fields);
    }

    /// When, and as which of all carriers below `root`, obstacles set off after the start of the race.
    static std::vector<std::pair<double, int>> Releases(const Ref<SceneObject>& root, double seconds) {
        Frames(2);
        const std::vector<Ref<MySplineFollower>> carriers = root->AllInChildren<MySplineFollower>();
        std::vector<bool> wasMoving(carriers.size());
        std::vector<std::pair<double, int>> releases;
        RaceController::OnRaceStart.Raise();
        for (int frame = 1; frame * 0.02 < seconds; ++frame) {
            Frames();
            for (int i = 0; i < std::ssize(carriers); ++i) {
                if (!carriers[i]->IsStopped() && !wasMoving[i])
                    releases.emplace_back(frame * 0.02, i);
                wasMoving[i] = !carriers[i]->IsStopped();
            }
        }
        root->DestroyNow();
        return releases;
    }

    static auto At(double time, int carrier) { return testing::Pair(DoubleNear(time, 0.09), carrier); }

    /// Puts it in the way of the player's kart, which drives straight on.
    Ref<SceneObject> DriveInto(std::string_view json) {
        TestRace::Load(TestRace::Short(0));
        TestRace::Start();
        const Ref<SceneObject> thing = CreateFromJson(json);
        thing->transform->SetPosition(TestRace::OwnKart()->transform->ToWorld({0, 0.7f, 8}));
        return thing;
    }
};

} // namespace

TEST_F(TrackObjects, ASpawnerGoesThroughItsObstaclesOnceUnlessItRestarts) {
    const std::string two = R"("simultaneousObjects": 2, "minStartDelay": 2)";
    EXPECT_THAT(Releases(CreateFromJson(Spawner("S", two)), 9), ElementsAre(At(2, 0), At(4, 1)));
    EXPECT_THAT(Releases(CreateFromJson(Spawner("S", two + R"(, "autoRestart": true)")), 7),
                ElementsAre(At(2, 0), At(4, 1), At(6, 0)));
}

TEST_F(TrackObjects, VariedDelaysAreTheSameForTheSameStartTime) {
    const auto releasesFor = [&](double startTime) {
        GameHelper::Instance()->GetRoom()->RoomData.Set("startTime", startTime);
        return Releases(CreateFromJson(Spawner("S", R"("spawnMode": "VariedDelay")")), 16);
    };
    const auto first = releasesFor(100);
    ASSERT_EQ(first.size(), 3);
    EXPECT_EQ(releasesFor(100), first);
    EXPECT_NE(releasesFor(101), first);
}

TEST_F(TrackObjects, SeveralSpawnersTakeTurnsAndASingleOneDoesNotHang) {
    const auto releasesOf = [&](std::string_view mode, std::string_view spawners) {
        const std::string manual = R"("spawnMode": "Manual", "simultaneousObjects": 1)";
        return Releases(CreateFromJson(fmt::format(R"({{"children": [{}, {}], "components": [
            {{"type": "MovingObjectMultiSpawnerController", "triggerDelay": 2, "triggerMode": "{}", "spawners": {}}}]}})",
                                                   Spawner("A", manual), Spawner("B", manual), mode, spawners)),
                        7);
    };
    EXPECT_THAT(releasesOf("Sequential", R"(["A", "B"])"), ElementsAre(At(2, 0), At(4, 1), At(6, 0)));
    EXPECT_THAT(releasesOf("SemiRandom", R"(["A", "B"])"), ElementsAre(At(2, 1), At(4, 0), At(6, 1)));
    EXPECT_THAT(releasesOf("SemiRandom", R"(["A"])"), ElementsAre(At(2, 0), At(4, 0), At(6, 0)));
}

TEST_F(TrackObjects, AHazardStunsTheKartThatDrivesIntoIt) {
    DriveInto(R"({"layer": "triggers", "components": [{"type": "SphereCollider", "trigger": true},
                                                      {"type": "TrackHazard"}]})");
    EXPECT_TRUE(RunUntil([] { return TestRace::OwnKart()->Get<DamageController>()->IsTakingDamage(); }, 3));
}

TEST_F(TrackObjects, WhatRollsDownTheTrackIsNobodysWeapon) {
    std::vector<std::string> weapons;
    DamageController::OnTakeDamage.Add(
        this, [&](std::uint32_t, std::uint32_t, const std::string& weapon) { weapons.push_back(weapon); });
    DriveInto(Spawner("S", R"("isHazard": true, "startEnabled": false)"));
    Frames();
    const Ref<TrackHazard> ball = Scenes::FindFirst<TrackHazard>();
    ball->transform->SetPosition(TestRace::OwnKart()->transform->ToWorld({0, 0.7f, 8}));
    Frames(100);
    EXPECT_THAT(weapons, ElementsAre("MINECART"));
}

TEST_F(TrackObjects, APropIsKnockedAwayAndCountedOnce) {
    std::vector<DynamicPropType> hits;
    DynamicProp::OnHit.Add(this, [&](DynamicPropType type) { hits.push_back(type); });
    const Ref<SceneObject> ball = DriveInto(R"({"layer": "props", "components": [
        {"type": "Body"}, {"type": "SphereCollider"}, {"type": "AudioSource", "clip": "Sounds/Ball.ogg"},
        {"type": "DynamicProp", "dynamicPropType": "Beachball", "bumpForce": 500, "shadow": "Shadow"}],
        "children": [{"name": "Shadow"},
                     {"layer": "triggers", "components": [{"type": "SphereCollider", "radius": 1.2, "trigger": true}]}]})");
    const Vec3 restingPlace = ball->transform->Position();
    Frames(120);
    EXPECT_GT(Distance(ball->transform->Position(), restingPlace), 5);
    EXPECT_THAT(hits, ElementsAre(DynamicPropType::Beachball));
    EXPECT_FALSE(ball->Child(0)->ActiveSelf()) << "a shadow that stays behind, or flies along";
}

TEST_F(TrackObjects, OnlyAWellFormedCallDestroysAnObject) {
    const Ref<SceneObject> wall = CreateFromJson(R"({"components": [{"type": "DestroyableItemsManager"}], "children": [
        {"components": [{"type": "ObjectIDController", "objectID": 1}]},
        {"components": [{"type": "ObjectIDController", "objectID": 2}]}]})");
    const auto receive = [](PackedList arguments) {
        GameHelper::Instance()->rpcHelper.Parse(RPCHelper::CreateRPC("DestroyItem", std::move(arguments)));
    };
    receive({});
    receive({std::string("1")});
    receive({std::int16_t{3}});
    EXPECT_EQ(wall->ChildCount(), 2);
    receive({std::int16_t{1}});
    DestroyableItemsManager::instance->DestroyItemLocal(1);
    EXPECT_EQ(wall->ChildCount(), 1);
    DestroyableItemsManager::instance->DestroyItemLocal(2);
    EXPECT_EQ(wall->ChildCount(), 0);
}
