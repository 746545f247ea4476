#include "weapons/WeaponTest.h"

#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/PartHelper.h"
#include "kart/physics/SurfaceData.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "support/Hearing.h"
#include "support/TestRace.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/objects/ExplosiveBoostController.h"
#include "weapons/objects/RocketController.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Weapons : public WeaponTest {};

TEST_F(Weapons, TheCatalogueIsInTheOrderThatTheDrawKnows) {
    std::vector<std::string> ids;
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons) {
        ids.push_back(weapon->weaponID);
        EXPECT_TRUE(weapon->weaponIcon && (weapon->phase2Icon || !weapon->isMultiPhase)) << weapon->weaponID;
    }
    EXPECT_THAT(ids, testing::ElementsAreArray(WeaponIds::all));
}

TEST_F(Weapons, ASlotKeepsItsWeaponUntilAllUsesAreSpentAndNotWhileStunned) {
    std::vector<int> usesShown;
    Slot(own).OnWeaponChanged.Add(this, [&](Ref<WeaponDef>, int, int uses) { usesShown.push_back(uses); });
    const std::int64_t first = Use(own, "MINEX3")->ItemId();
    Slot(own).ReceiveItem("ROCKET");
    own.object->Get<DamageController>()->ReceiveDamageThisClient(7, "NONE");
    Slot(own).TryUseWeapon();
    Seconds(1);
    for (int press = 0; press < 3; ++press)
        Slot(own).TryUseWeapon();
    EXPECT_THAT(usesShown, ElementsAre(3, 2, 1, 0));
    EXPECT_EQ(Items().size(), 3u);
    EXPECT_EQ(Items().back()->ItemId(), first + 2);
}

TEST_F(Weapons, ARocketTakesTheNearestKartAheadAndGivesItTimeToReact) {
    Rival({0, 0, -15});
    const TestKart near = Rival({6, 0, 120});
    const TestKart far = Rival({0, 0, 150});
    near.Launch(topSpeed);
    far.Launch(topSpeed);
    const Ref<RocketController> rocket = Use(own, "ROCKETX3").As<RocketController>();
    ASSERT_TRUE(RunUntil([&] { return rocket->GetTarget() != nullptr; }));
    const double lockedAt = Time::Now();
    const float warning = rocket->minExplodeTime;
    ASSERT_TRUE(RunUntil([&] { return !rocket; }));
    EXPECT_NEAR(Time::Now() - lockedAt, warning + 0.05, 0.07);
    EXPECT_THAT(hits, ElementsAre(BlowOn(near, "ROCKET")));
}

TEST_F(Weapons, ARocketEndsWithoutAVictimOrWhenItsVictimGoes) {
    const Ref<BaseSpawnable> lonely = Use(own, "ROCKET");
    EXPECT_TRUE(RunUntil([&] { return !lonely; }));

    const TestKart rival = Rival({0, 0, 60});
    const Ref<RocketController> rocket = Use(own, "ROCKET").As<RocketController>();
    ASSERT_TRUE(RunUntil([&] { return rocket->GetTarget() != nullptr; }));
    rival.object->Destroy();
    Frames(2);
    EXPECT_FALSE(rocket);
    EXPECT_THAT(hits, IsEmpty());
}

TEST_F(Weapons, TheBigRocketPassesThePackAndTakesAllAroundTheLeader) {
    Rival({0, 0, 50}, 2);
    const TestKart second = Rival({5, 0, 135}, 1);
    const TestKart leader = Rival({0, 0, 150}, 0);
    Use(leader, "MINE");
    Use(own, "BIG_ROCKET");
    ASSERT_TRUE(RunUntil([] { return Items().empty(); }));
    EXPECT_THAT(hits, ElementsAre(BlowOn(second, "BIG_ROCKET"), BlowOn(leader, "BIG_ROCKET")));
}

TEST_F(Weapons, ABombGoesOffAtAKartAtAWallOrAtTheSecondPress) {
    const TestKart beside = Rival({5, 0, 60});
    const auto blast = [&](const Function<void()>& meanwhile) {
        hits.clear();
        const Ref<BaseSpawnable> bomb = Use(own, "BOMB");
        meanwhile();
        EXPECT_TRUE(RunUntil([&] { return !bomb; }, 4));
        EXPECT_FALSE(Slot(own).HasWeapon());
        Seconds(2);
        return hits;
    };
    EXPECT_THAT(blast([] {}), IsEmpty());
    EXPECT_THAT(blast([&] { Slot(own).TryUseWeapon(); }), IsEmpty()) << "it spares its owner at first";
    EXPECT_THAT(blast([&] {
                    RunUntil([] { return Items().at(0)->transform->Position().z > 58; });
                    Slot(own).TryUseWeapon();
                }),
                ElementsAre(BlowOn(beside, "BOMB")));
    AddBox("wall", {0, 0, 63}, {50, 10, 1});
    EXPECT_THAT(blast([] {}), ElementsAre(BlowOn(beside, "BOMB")));
    const TestKart inTheWay = Rival({0.5f, 0, 30});
    EXPECT_THAT(blast([] {}), ElementsAre(BlowOn(inTheWay, "BOMB")));
}

TEST_F(Weapons, APartWidensOnlyThePlayersOwnBomb) {
    PartHelper::Instance()->BombRadius = 1.5f;
    const TestKart rival = Rival({10, 0, 0});
    for (const TestKart& thrower : {rival, own}) {
        Use(thrower, "BOMB");
        Slot(thrower).TryUseWeapon();
    }
    EXPECT_THAT(hits, ElementsAre(BlowOn(rival, "BOMB")));
}

TEST_F(Weapons, ABombThatWasClearedAwayIsGivenBackOnceAndNotForEver) {
    Use(own, "BOMB")->Remove();
    Slot(own).TryUseWeapon();
    Slot(own).TryUseWeapon();
    ASSERT_EQ(Items().size(), 1u);
    ASSERT_TRUE(RunUntil([] { return Items().empty(); }));
    EXPECT_FALSE(Slot(own).HasWeapon());
}

TEST_F(Weapons, SoapTripsOneKartAndItsOwnerOnlyLater) {
    Use(own, "MINE");
    Seconds(1.5f);
    EXPECT_THAT(hits, IsEmpty());
    Put(own, {0, 0, 20});
    Put(own, {});
    EXPECT_THAT(hits, ElementsAre(BlowOn(own, "MINE")));

    Seconds(1);
    Use(own, "MINEX3");
    Put(own, {0, 0, 20});
    AddRival({-1.2f, 0, 0});
    AddRival({1.2f, 0, 0});
    Frames(5);
    EXPECT_EQ(hits.size(), 2u);
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(Weapons, DynamiteWaitsForItsOwnersPressItsTimeOrThePlayersTouch) {
    Use(own, "TNT");
    Put(own, {0, 0, 30});
    const TestKart rival = Rival({});
    EXPECT_THAT(hits, IsEmpty()) << "bots drive through it";
    const Ref<BaseSpawnable> dynamite = Slot(own).GetSpawnedItem();
    EXPECT_EQ(dynamite->GetPhase(), 0);
    Slot(own).TryUseWeapon();
    EXPECT_EQ(dynamite->GetPhase(), 1);
    EXPECT_THAT(std::exchange(hits, {}), ElementsAre(BlowOn(rival, "TNT")));

    Use(own, "TNT");
    Seconds(10.1f);
    EXPECT_THAT(std::exchange(hits, {}), ElementsAre(BlowOn(own, "TNT")));
    EXPECT_FALSE(Slot(own).HasWeapon());

    Seconds(2);
    Use(rival, "TNT");
    Put(rival, {0, 0, 50});
    Put(own, {});
    EXPECT_THAT(hits, ElementsAre(BlowOn(own, "TNT")));
    EXPECT_FALSE(Slot(rival).HasWeapon());
}

TEST_F(Weapons, TheCoilHitsWhoIsNearAndClearsTwiceAsFar) {
    const TestKart left = Rival({-11, 0, 0}), right = Rival({11, 0, 0});
    Use(Rival({0, 0, 23}), "MINE");
    const Ref<BaseSpawnable> beyond = Use(Rival({0, 0, -25}), "MINE");
    std::vector<std::string> multiHits, cleared;
    Record(WeaponManager::OnMultiHit, multiHits);
    WeaponManager::OnItemCleared.Add(this, [&](std::string, const auto& weapons) { cleared = weapons; });
    Use(own, "HORN");
    EXPECT_THAT(hits, ElementsAre(BlowOn(left, "HORN"), BlowOn(right, "HORN")));
    EXPECT_THAT(multiHits, ElementsAre("HORN"));
    EXPECT_THAT(cleared, ElementsAre("MINE"));
    EXPECT_THAT(Items(), ElementsAre(beyond));
}

TEST_F(Weapons, TheEmpReachesEverybodyButItsOwnerAndGhosts) {
    const TestKart far = Rival({0, 0, 900});
    Rival({5, 0, 0}).object->Get<DamageController>()->GetPlayer()->IsGhost = true;
    Use(own, "EMP");
    EXPECT_THAT(hits, ElementsAre(BlowOn(far, "EMP")));
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(Weapons, TheChiliRamsEachKartOnceShieldsItsOwnAndLastsLongerBehind) {
    const TestKart rival = Rival({2.2f, 0, 0});
    for (const auto& [position, seconds] : {std::pair(0, 3.5), {11, 10.0}}) {
        hits.clear();
        own.object->Get<LapCheck>()->UpdatePosition(position);
        const double start = Time::Now();
        const Ref<BaseSpawnable> chili = Use(own, "OVERCHARGE");
        Use(rival, "HORN");
        EXPECT_TRUE(own.object->Get<KartPhysicsHelper>()->ignoreCollision);
        ASSERT_TRUE(RunUntil([&] { return !chili; }, 11));
        EXPECT_NEAR(Time::Now() - start, seconds, 0.05);
        EXPECT_THAT(hits, ElementsAre(BlowOn(rival, "OVERCHARGE")));
        EXPECT_FALSE(own.boosts->GetBoost("chili") || own.object->Get<KartPhysicsHelper>()->ignoreCollision);
    }
}

TEST_F(Weapons, NitroAndTheBatteryHelpTheirOwnerAndPartsAddToThem) {
    PartHelper::Instance()->NitroWeaponLength = 2;
    PartHelper::Instance()->BatteryAmount = 2;
    const TestKart rival = Rival({10, 0, 0});
    for (const TestKart& kart : {own, rival}) {
        Use(kart, "COIN");
        Use(kart, "BOOST");
    }
    EXPECT_GT(rival.battery->GetChargePercent(), 0);
    EXPECT_FLOAT_EQ(own.battery->GetChargePercent(), 2 * rival.battery->GetChargePercent());
    Seconds(2);
    EXPECT_TRUE(own.boosts->IsBoosting());
    EXPECT_FALSE(rival.boosts->IsBoosting());
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(Weapons, TheTurboGoesOnWhileItsWindowsAreHit) {
    std::vector<BoostType> boosts;
    Record(own.boosts->OnBoostStart, boosts);
    const struct {
        int windowsHit;
        bool thenPresses;
    } cases[] = {{3, false}, {1, true}, {0, false}};
    for (const auto& [windowsHit, thenPresses] : cases) {
        boosts.clear();
        const Ref<ExplosiveBoostController> turbo = Use(own, "EXP_BOOST").As<ExplosiveBoostController>();
        for (int window = 0; window < windowsHit; ++window) {
            ASSERT_TRUE(RunUntil([&] { return turbo->IsInWindow(); }));
            Slot(own).TryUseWeapon();
        }
        if (thenPresses)
            Slot(own).TryUseWeapon();
        EXPECT_EQ(Slot(own).HasWeapon(), windowsHit == 0);
        Seconds(2);
        EXPECT_EQ(std::ssize(boosts), 1 + windowsHit);
        EXPECT_FALSE(turbo || Slot(own).HasWeapon());
    }
}

TEST_F(Weapons, EachSoundsDifferent) {
    Audio::Listen();
    for (const Ref<AudioSource>& engine : own.object->AllInChildren<AudioSource>(Inactive::Include))
        engine->SetEnabled(false);
    std::map<int, std::string_view> byLoudness;
    for (const std::string_view weapon : WeaponIds::all) {
        Slot(own).ReceiveItem(weapon);
        Seconds(2.5f);
        Slot(own).TryUseWeapon();
        const int loudness = RoundToInt(ListenFor(25).Both() * 10'000);
        EXPECT_GT(loudness, 100) << weapon;
        EXPECT_EQ(byLoudness.emplace(loudness, weapon).first->second, weapon);
        WeaponManager::Instance()->ClearAllItems(false);
        Slot(own).ClearItem();
    }
}

class MovingGround : public GameTest {};

TEST_F(MovingGround, CarriesSoapAlong) {
    TestRace::Load({.trackID = "Moon_Base", .bots = 0});
    const Ref<Transform> axle = Scenes::Find("Turntable1")->Get<SurfaceData>()->dynamicRoot;
    const Ref<WeaponController> slot = TestRace::OwnKart()->Get<WeaponController>();
    const Vec3 dropped = axle->Position() + Vec3::right * 8;
    TestRace::Start();
    slot->ReceiveItem("MINE");
    slot->TryUseWeapon();
    const Ref<Transform> soap = slot->GetSpawnedItem()->transform;
    soap->SetPosition(dropped + Vec3::up);
    Frames(100);
    EXPECT_GT(Distance(soap->Position(), dropped), 5);
    EXPECT_NEAR(Distance(soap->Position(), axle->Position()), 8, 0.1);
}

class Rockets : public GameTest, public testing::WithParamInterface<const char*> {};

TEST_P(Rockets, FollowAShortcutBackToTheRoadAndThatRoundTheLap) {
    TestRace::Load({.trackID = GetParam(), .bots = 0});
    const SceneReferences& scene = *SceneReferences::Instance();
    const Ref<ShortcutDef> shortcut = scene.shortcuts.empty() ? nullptr : scene.shortcuts.front();
    const SplineSampler& first = shortcut ? *shortcut->sampler : *scene.defaultSplineSampler;
    for (const char* name : {"ROCKET", "BIG_ROCKET"}) {
        const Ref<SceneObject> prefab = WeaponManager::Instance()->GetWeaponWithID(name)->itemPrefab;
        const Ref<Transform> rocket = SceneObject::CreateEmpty("Rocket")->transform;
        const MySplineResult start = first.Evaluate(0.3f);
        rocket->SetPose(start.GetPosition() + Vec3::up, start.GetRotation());
        RocketFlight flight(prefab->Get<RocketController>()->flight, rocket, shortcut);

        float flown = 0, farthestOff = 0;
        for (int step = 0; step < 25 * 50; ++step) {
            const Vec3 from = rocket->Position();
            flight.FollowTrackSpline(Time::FixedStep());
            const auto offFrom = [&](const SplineSampler& road) {
                return Distance(road.Project(from).GetPosition(), from);
            };
            farthestOff = std::max(farthestOff, std::min(offFrom(*scene.defaultSplineSampler), offFrom(first)));
            flown += Distance(from, rocket->Position());
        }
        EXPECT_GT(flown, 1.2f * scene.defaultSplineSampler->SplineLength()) << name;
        EXPECT_LT(farthestOff, 0.6f * prefab->Get<RocketController>()->maxTargetRadius) << name;
    }
}

INSTANTIATE_TEST_SUITE_P(Shipped, Rockets,
                         testing::Values("City_Speedway", "Sunset_Canyon", "Aurora_Peak", "Moon_Base"));

} // namespace
