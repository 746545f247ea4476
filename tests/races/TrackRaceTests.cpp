#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "kart/track/objects/DestroyableItemsManager.h"
#include "presentation/karts/TireMaterialController.h"
#include "presentation/lighting/Occlusion.h"
#include "presentation/lighting/Skybox.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/core/TrackMirroringController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <algorithm>
#include <set>

namespace {

/// What a track is there for, and must therefore happen on it.
struct Promise {
    std::string track;
    std::vector<SurfaceDef::SurfaceID> surfaces{};
    bool lowGravity = false, movingGround = false, burstingCrates = false;
    bool ownLight = true;
};

/// What happened to any kart in some races.
struct Sightings {
    std::set<SurfaceDef::SurfaceID> surfaces;
    bool lowGravity = false, movingGround = false;
    /// Below the road's middle. A missed jump ends in a reset before it is this deep.
    float deepest = 0;

    void Observe(const LapCheck& kart) {
        lowGravity |= kart.Get<KartPhysicsSettings>()->EnvironmentGravityMultiplier < 1;
        deepest = std::max(deepest, kart.result.GetPosition().y - kart.transform->Position().y);
        for (const Ref<WheelController>& wheel : kart.Get<KartPhysicsController>()->wheels) {
            if (wheel->IsGrounded())
                surfaces.insert(wheel->wheelData.GetSurfaceDef()->surfaceID);
            movingGround |= wheel->wheelData.isDynamic;
        }
    }
};

class TrackRaces : public GameTest, public testing::WithParamInterface<Promise> {
protected:
    static constexpr int laps = 2;

    /// True if the lead changed.
    bool Race(int seed, bool mirrored) {
        Random::rules = Random(seed);
        TestRace::Load({.trackID = GetParam().track, .laps = laps, .bots = 7});
        TrackMirroringController::Instance()->mirrored = mirrored;
        crates = Scenes::FindAll<ObjectIDController>();
        TestRace::Start();
        const std::vector<Ref<LapCheck>> karts = TestRace::Karts();
        std::set<const LapCheck*> leaders;
        const auto allHaveFinished = [&] {
            for (const Ref<LapCheck>& kart : karts)
                seen.Observe(*kart);
            if (LapCheck::firstProgress > 0.25f && LapCheck::firstProgress < laps)
                leaders.insert(GameManager::sortedKarts.front().Get());
            return std::ranges::all_of(karts, [](const auto& kart) { return kart->GetCompletedLaps() >= laps; });
        };
        EXPECT_TRUE(RunUntil(allHaveFinished, 180)) << "seed " << seed;
        for (const Ref<LapCheck>& kart : karts)
            EXPECT_LE(kart->Get<KartResetController>()->ResetCount(), 2) << "seed " << seed;
        return leaders.size() > 1;
    }

    const Autopilot autopilot;
    Sightings seen;
    std::vector<Ref<ObjectIDController>> crates;
};

TEST_P(TrackRaces, AreFinishedByEverybodyAndUseWhatTheTrackHas) {
    constexpr int races = 3;
    int changesOfLead = 0;
    for (int seed = 0; seed < races; ++seed)
        changesOfLead += Race(seed, seed % 2 == 1);

    EXPECT_GT(changesOfLead, 0);
    EXPECT_LT(seen.deepest, 30);
    EXPECT_THAT(seen.surfaces, testing::IsSupersetOf(GetParam().surfaces));
    EXPECT_EQ(seen.lowGravity, GetParam().lowGravity);
    EXPECT_EQ(seen.movingGround, GetParam().movingGround);
    EXPECT_EQ(std::ranges::any_of(crates, [](const auto& crate) { return !crate; }), GetParam().burstingCrates);
}

TEST_P(TrackRaces, HaveTheirOwnSkyAndLendTheirLightToKartsUntilTheyEnd) {
    TestRace::Load({.trackID = GetParam().track, .laps = 1, .bots = 0});
    TestRace::Start();
    EXPECT_EQ(Atmosphere::Current().sky->path.contains(GetParam().track), GetParam().ownLight);
    const Ref<Material> tyre = TireMaterialController::Instance()->GetTireMaterial(true);
    EXPECT_EQ(bool(tyre->Get<Ref<Texture>>("_AmbientTexBack")), GetParam().ownLight);

    LevelManager::Instance()->LoadMenu();
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    Frames(2);
    EXPECT_FALSE(tyre && tyre->Get<Ref<Texture>>("_AmbientTexBack")) << "the menu's karts stand in the track's light";
}

using enum SurfaceDef::SurfaceID;
INSTANTIATE_TEST_SUITE_P(
    Shipped, TrackRaces,
    testing::Values(Promise{.track = "City_Speedway", .ownLight = false},
                    Promise{.track = "Sunset_Canyon", .surfaces = {WATER, OIL, GRAVEL}, .burstingCrates = true},
                    Promise{.track = "Aurora_Peak", .surfaces = {ICE}, .lowGravity = true},
                    Promise{"Moon_Base", {PLASTIC}, true, true, true}),
    [](const auto& promise) { return promise.param.track; });

using FastestKart = GameTest;

TEST_F(FastestKart, FliesOverNoCheckpoint) {
    // Twice what the longest stretch takes, and less than coming round again.
    constexpr double secondsToNextCheckpoint = 15;
    const Autopilot autopilot("RivalSkills/Ace", Autopilot::Upgrades::OfPlayer);
    User& me = *User::Me();
    me.Cars.at(0).Level = 10;
    me.Parts = {{"PART_ENGINE", 0, 9999}, {"PART_AIR_BOOST", 0, 9999}, {"PART_INCREASED_AIR_TIME", 0, 9999}};
    me.SelectPartsForKart("KART_KART", me.Parts);
    for (const char* track : {"City_Speedway", "Sunset_Canyon", "Aurora_Peak", "Moon_Base"})
        for (int seed = 0; seed < 3; ++seed) {
            Random::rules = Random(seed);
            TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = track});
            TestRace::Start();
            while (TestRace::State() == RaceState::RACE) {
                const int next = TestRace::OwnKart()->TargetCheckpoint;
                const auto hasPassed = [&] { return TestRace::OwnKart()->TargetCheckpoint != next; };
                ASSERT_TRUE(RunUntil(hasPassed, secondsToNextCheckpoint)) << track << ", checkpoint " << next;
            }
        }
}

class TrackLight : public GameTest {
protected:
    static std::set<std::string> LitMaterials() {
        std::set<std::string> names;
        for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>(Inactive::Include))
            for (const Ref<Material>& material : renderer->shared)
                if (material && material->Get<Ref<Texture>>("_AmbientTexBack"))
                    names.insert(renderer->object->name + ": " + material->name);
        return names;
    }
};

// A copy of a lit material has the light too, and drivers and decals outlast a race.
TEST_F(TrackLight, ReachesNeitherTheMenuNorTheNextTrack) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "Moon_Base", .laps = 1, .bots = 2});
    TestRace::Start();
    EXPECT_THAT(LitMaterials(), testing::Not(testing::IsEmpty()));
    TestRace::Finish();
    TestRace::ShowResults();

    LevelManager::Instance()->LoadMenu();
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    Frames(10);
    EXPECT_THAT(LitMaterials(), testing::IsEmpty());
    TestRace::Load();
    EXPECT_THAT(LitMaterials(), testing::IsEmpty());
}

class Tunnels : public GameTest, public testing::WithParamInterface<const char*> {
protected:
    void Begin(int laps) {
        TestRace::Load({.trackID = GetParam(), .laps = laps, .bots = 0});
        TestRace::Start();
        sky = Scenes::FindFirst<SkyboxHandler>()->object;
        far = Camera::Main()->far;
    }

    static bool IsAnythingHidden() {
        return !std::ranges::all_of(SceneReferences::Instance()->occlusionSegments->allRenderers,
                                    [](const Ref<Renderer>& renderer) { return renderer->Enabled(); });
    }
    bool IsAllInSight() const { return !IsAnythingHidden() && sky->ActiveSelf() && Camera::Main()->far == far; }

    const Autopilot autopilot;
    Ref<SceneObject> sky;
    float far = 0;
};

TEST_P(Tunnels, HideTheWorldInEachLapWhileThePlayerIsDeepInside) {
    constexpr int laps = 6;
    Begin(laps);
    for (int lap = 0; lap < laps; ++lap) {
        EXPECT_TRUE(IsAllInSight());
        ASSERT_TRUE(RunUntil(&IsAnythingHidden, 60));
        ASSERT_EQ(TestRace::OwnKart()->GetCompletedLaps(), lap) << "it was driven through in full sight";
        EXPECT_FALSE(sky->ActiveSelf());
        EXPECT_LT(Camera::Main()->far, far);
        ASSERT_TRUE(RunUntil([&] { return IsAllInSight(); }, 10));
    }
}

// A kart drives on after the finish, and may be put away anywhere.
TEST_P(Tunnels, HideNothingFromThePodium) {
    Begin(1);
    TestRace::Finish();
    ASSERT_TRUE(RunUntil(&IsAnythingHidden, 60));
    TestRace::ShowResults();
    EXPECT_TRUE(IsAllInSight());
}

INSTANTIATE_TEST_SUITE_P(Shipped, Tunnels, testing::Values("Sunset_Canyon", "Aurora_Peak"),
                         [](const auto& track) { return track.param; });

} // namespace
