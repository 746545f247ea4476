/*
 * Drives one kart over flat ground and checks what the player would see of it: smoke, sparks,
 * flames, tyres, shadow, driver and paint. The KartLooks tests write to the kart's settings or
 * call its effect controllers, let frames pass and then read the scene objects. Frame counts stand
 * for time, at fifty frames a second. The RaceLooks tests load a whole race for what depends on a
 * grid or a track, and DrawnTrack compares two rendered pictures.
 */
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/input/InputFeed.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/Picture.h"
#include "engine/render/Render.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TrailRenderer.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/physics/KartInputController.h"
#include "net/room/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/DriftParticleHelper.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/TireVisualController.h"
#include "race/core/RaceController.h"
#include "race/ui/StartBoostController.h"
#include "support/Allocations.h"
#include "support/GameTest.h"
#include "support/ProvingGround.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"

#include <set>

using testing::ElementsAre;

namespace {

/// The player's kart with its model and driver on a wide plain, watched from behind, steered by the test.
class KartLooks : public GameTest {
protected:
    // The input controller is switched off so that steering and acceleration come from the test
    // alone. The driver is spawned once the model has been attached and given its skin. The race
    // start is raised last, after five frames in which the new objects can settle.
    KartLooks() {
        ProvingGround::AddGround({}, {4000, 4000});
        kart.object->Get<KartInputController>()->SetEnabled(false);
        model->AttachToParent();
        model->UseSkin({});
        kart.object->Get<KartCharacterController>()->SpawnCharacter(CharacterBuilder::Instance()->GetDefaultCharacter(),
                                                                    true, true, 0);
        camera->Add<Camera>();
        camera->transform->SetLocalPosition({0, 1.5f, -6});
        Frames(5);
        RaceController::OnRaceStart.Raise();
    }

    // Launches the kart at 37 with full steering and gives it three seconds to begin drifting.
    // ASSERT_TRUE returns from the function it stands in, so this helper has to return void.
    void StartDrift() {
        kart.Launch(37);
        kart.settings->SteerInput = 1;
        ASSERT_TRUE(RunUntil([&] { return kart.drift->IsDrifting(); }, 3));
    }

    // Joins the names of the flames that are switched on, in the fixed order blue, yellow, violet.
    // Blue and violet together give "BlueBoostVioletBoost" and no flame gives an empty string, so
    // one comparison also shows that no other flame burns.
    std::string Flames() const {
        std::string burning;
        for (const Ref<SceneObject>& flames : {model->blueBoost, model->yellowBoost, model->violetBoost})
            burning += flames->ActiveSelf() ? flames->name : "";
        return burning;
    }

    // A raised nose is a negative turn about x, hence the minus sign. DeltaAngle takes the short
    // way round, so an angle of 342.5 counts as -17.5 and comes out as 17.5.
    float NoseUp() const { return -DeltaAngle(0, model->visualRoot->LocalEuler().x); }
    // Index 0 is a tyre that turns with the steering and index 2 is one that does not; the tyre
    // test relies on both.
    const Transform& Tyre(int index) const { return *model->tireVisuals[index]->tireModel; }

    // Members are built in the order in which they stand here. The model and the camera hang on
    // kart.object, and the last two references are looked up on it, so the kart has to come before
    // them. The constructor's body runs after the last of them.
    ProvingGround ground;
    ParticleManager& shared =
        *SceneObject::Create(Assets::Load<SceneObject>("Race/RaceParticles"))->Get<ParticleManager>();
    TestKart kart = ProvingGround::AddOwnKart();
    Ref<KartDef> model = CreateFrom(KartManager::Instance()->GetKart(0), kart.object);
    Ref<SceneObject> camera = SceneObject::CreateEmpty("Camera", kart.object);
    KartVisualController& visuals = *kart.object->Get<KartVisualController>();
    KartEffectsController& effects = *kart.object->Get<KartEffectsController>();
};

// Follows one drift from its first sparks to the flame at its end, and on until nothing of it is
// left. The later steps build on the earlier ones, so their order matters.
TEST_F(KartLooks, ADriftSmokesLeavesMarksSparksByStageAndEndsInAFlame) {
    StartDrift();
    std::vector<std::string> sparks;
    // Notes the name of each stage once, when its particles first appear, so the list holds the
    // order of the stages as well as their names. The result of RunUntil is not needed: if a stage
    // is missing after eight seconds, the comparison below names those that did come.
    RunUntil(
        [&] {
            for (const DriftParticleHelper::DriftParticlePair& stage : model->driftParticles->leftParticles)
                if (const std::string& name = stage.Constant->object->name;
                    stage.Constant->Count() > 0 && !std::ranges::count(sparks, name))
                    sparks.push_back(name);
            return sparks.size() == 3;
        },
        8);

    EXPECT_THAT(sparks, ElementsAre("Blue", "Violet", "Yellow"));
    EXPECT_GT(shared.SmokeParticles()->Count(), 50);
    EXPECT_EQ(Scenes::FindAll<TrailRenderer>().size(), 2u);
    EXPECT_GT(DeltaAngle(0, model->visualRoot->LocalEuler().y), 5) << "leans into the bend";

    // Ending the drift turns its last stage into a boost. Twenty frames, or 0.4 seconds, are
    // enough for the nose to rise to 17.5 degrees while the flame still burns.
    kart.settings->SteerInput = 0;
    kart.drift->ManualEndDrift();
    Frames(20);
    EXPECT_EQ(Flames(), "YellowBoost");
    EXPECT_NEAR(NoseUp(), 17.5f, 0.5f);
    EXPECT_EQ(model->InChildren<Animator>()->Current().name, "character_boost");

    // Without acceleration and with its physics reset, the kart gives no cause for new smoke or
    // marks. The 560 frames, a little over eleven seconds, outlast the boost, the smoke and the
    // two trails, so the counts must come back to zero.
    kart.settings->AccelerationInput = 0;
    kart.physics->Reset();
    Frames(560);
    EXPECT_EQ(Flames(), "");
    EXPECT_NEAR(NoseUp(), 0, 0.1f);
    EXPECT_EQ(shared.SmokeParticles()->Count(), 0);
    EXPECT_EQ(Scenes::FindAll<TrailRenderer>().size(), 0u);
}

// Compares each particle system under the manager with the one that belongs to the surface, so it
// fails on missing dust as well as on dust of the wrong kind. Dust of the surface before must have
// faded within the 45 frames too. Asphalt has an empty reference, which equals none of the
// systems, so there no dust may show.
TEST_F(KartLooks, EachSurfaceRaisesItsOwnDust) {
    const std::pair<const char*, Ref<Particles>> cases[] = {{"Grass", shared.GrassParticles()},
                                                            {"Sand", shared.SandParticles()},
                                                            {"Water", shared.WaterParticles()},
                                                            {"Asphalt", {}}};
    float height = 0;
    for (const auto& [surface, expected] : cases) {
        // Each new ground lies 0.02 above the last one, at 0.02, 0.04, 0.06 and 0.08, so the kart
        // drives on the newest although the older ones are still there.
        ProvingGround::AddGround({0, height += 0.02f, 0}, {4000, 4000}, surface);
        kart.Launch(20);
        Frames(45);
        for (const Ref<Particles>& dust : shared.AllInChildren<Particles>())
            EXPECT_EQ(dust->Count() > 0, dust == expected) << dust->object->name << " on " << surface;
    }
}

// Calls the effect controller directly, without real boosts. When PAD ends, the flames of
// DRIFT_BLUE and START_3 must stay: blue and violet.
TEST_F(KartLooks, AFlameBurnsWhileAnyBoostOfItsStrengthRuns) {
    effects.OnBoostStart(BoostType::PAD);
    effects.OnBoostStart(BoostType::DRIFT_BLUE);
    effects.OnBoostStart(BoostType::START_3);
    effects.OnBoostEnd(BoostType::PAD);
    EXPECT_EQ(Flames(), "BlueBoostVioletBoost");

    // With START_3 over, only blue is left. An ITEM boost that starts after DisableGhost adds
    // neither a flame nor a wheelie, even after 15 frames, while the blue flame that was lit
    // before goes on burning.
    effects.OnBoostEnd(BoostType::START_3);
    effects.DisableGhost();
    effects.OnBoostStart(BoostType::ITEM);
    Frames(15);
    EXPECT_EQ(Flames(), "BlueBoost");
    EXPECT_EQ(visuals.WheelieAngle(), 0);

    // Strengths given to SetBoosting replace each other and are not counted. LARGE twice and then
    // MEDIUM leave the yellow flame alone, and a single NO_EFFECT puts it out.
    effects.EnableGhost();
    effects.OnBoostEnd(BoostType::DRIFT_BLUE);
    for (const BoostEffect received : {BoostEffect::LARGE, BoostEffect::LARGE, BoostEffect::MEDIUM})
        effects.SetBoosting(received);
    EXPECT_EQ(Flames(), "YellowBoost");
    effects.SetBoosting(BoostEffect::NO_EFFECT);
    EXPECT_EQ(Flames(), "");
}

// No frame runs between StartItemBoost and ClearBoosts, so the first boost is dropped before it
// has shown anything. If its end were still taken off the number of running boosts, that number
// would be -1, the second boost would bring it to 0 and its flame would stay dark.
TEST_F(KartLooks, ABoostThatIsClearedBeforeItBeganDoesNotCostTheNextItsFlame) {
    kart.Launch(20);
    kart.boosts->StartItemBoost(BoostType::ITEM, 1);
    kart.boosts->ClearBoosts();

    kart.boosts->StartItemBoost(BoostType::ITEM, 1);
    Frames(2);
    EXPECT_EQ(Flames(), "YellowBoost");
}

// Watches the flare below the last stage on the right side. The second wait looks for a frame
// without particles and has to run out after four seconds; finding such a frame is the failure.
TEST_F(KartLooks, TheFlareOfADriftStageBurnsWithoutAGap) {
    const Ref<Particles> flare =
        model->driftParticles->rightParticles.back().Constant->object->Find("Flare")->Get<Particles>();
    StartDrift();
    ASSERT_TRUE(RunUntil([&] { return flare->Count() > 0; }));
    EXPECT_FALSE(RunUntil([&] { return flare->Count() == 0; }, 4));
}

// The road lies at height 0, so a tyre that rests on it has its centre one radius up. Steering of
// -0.5 turns tyre 0 by -22.5 degrees and leaves tyre 2 straight.
TEST_F(KartLooks, TyresRestOnTheRoadSteerAndBlurAtSpeed) {
    // Looks the material up anew at each call, because the renderer is given another one at speed.
    const auto material = [&] { return Tyre(2).Get<MeshRenderer>()->shared[0]->name; };
    kart.settings->SteerInput = -0.5f;
    Frames(40);
    EXPECT_NEAR(Tyre(0).Position().y, model->tireVisuals[0]->tireRadius, 0.005f);
    EXPECT_NEAR(SignedAngle(Vec3::right, Tyre(0).Right(), Vec3::up), -22.5f, 0.5f);
    EXPECT_NEAR(SignedAngle(Vec3::right, Tyre(2).Right(), Vec3::up), 0, 0.5f);
    EXPECT_EQ(material(), "KartTyre");
    // The kart's position is brought to the height of the measured point first, so the distance is
    // purely sideways and lengthwise. The height is checked on its own.
    const Vec3 middle = kart.object->InChildren<KartVisualController>()->GetTirePosition();
    EXPECT_LT(Distance(middle, kart.Position().WithY(middle.y)), 0.3f);
    EXPECT_NEAR(middle.y, model->tireVisuals[0]->tireRadius, 0.1f);

    kart.settings->SteerInput = 0;
    kart.Launch(30);
    Frames(2);
    EXPECT_EQ(material(), "KartTyreFast");
}

// Throws a standing kart straight up. Without gravity, 20 frames at 20 units a second would lift
// it by 8; being above 3 is enough to know that the next checks happen in the air.
TEST_F(KartLooks, InAJumpTyresHangTheShadowStaysBelowAndTheLandingRaisesDust) {
    const Ref<SpriteRenderer> shadow = model->InChildren<SpriteRenderer>();
    kart.Launch(0);
    kart.settings->AccelerationInput = 0;
    kart.physics->velocity = Vec3::up * 20;
    Frames(20);
    ASSERT_GT(kart.Position().y, 3);
    // In the air a tyre hangs at the end of its travel, which is its radius less maxDistance. The
    // shadow stays just above the road instead of rising with the kart, and grows paler.
    EXPECT_NEAR(Tyre(3).LocalPosition().y, model->tireVisuals[3]->tireRadius - model->tireVisuals[3]->maxDistance,
                0.005f);
    EXPECT_NEAR(shadow->transform->Position().y, 0.03f, 0.02f);
    EXPECT_LT(shadow->color.a, 0.7f);

    // Three frames after touching down there is dust and the model is more than five percent
    // wider. Thirty frames later its scale must be exactly one again and the shadow back at full
    // strength.
    ASSERT_TRUE(RunUntil([&] { return kart.physics->grounded; }));
    Frames(3);
    EXPECT_GT(effects.landingParticles->Count(), 0);
    EXPECT_GT(model->visualRoot->LocalScale().x, 1.05f);
    Frames(30);
    EXPECT_EQ(model->visualRoot->LocalScale(), Vec3::one);
    EXPECT_NEAR(shadow->color.a, 1, 0.02f);
}

TEST_F(KartLooks, AHitLiftsTheModelAndPutsItBackUnlessNobodySeesIt) {
    // Lets 35 frames pass, returns the greatest height of the model and checks that it is back in
    // its place and upright. An animation must therefore be over within 0.7 seconds, and the next
    // one starts from rest.
    const auto highestPoint = [&] {
        float highest = 0;
        for (int frame = 0; frame < 35; ++frame) {
            Frames();
            highest = std::max(highest, model->visualRoot->LocalPosition().y);
        }
        EXPECT_EQ(model->visualRoot->LocalPosition(), Vec3::zero);
        EXPECT_LT(Angle(model->visualRoot->LocalRotation(), Quat::identity), 0.1f);
        return highest;
    };
    visuals.FlipAnimation();
    EXPECT_NEAR(highestPoint(), 2.7f, 0.02f);
    visuals.SpinAnimation();
    EXPECT_NEAR(highestPoint(), 0.5f, 0.02f);
    visuals.WobbleAnimation(-1);
    EXPECT_NEAR(highestPoint(), 0.8f, 0.02f);

    // The flip is asked for while the camera looks away, and the camera turns back before another
    // frame runs. A height of 0 shows that it was decided at the moment of the call, and that the
    // flip does not start late once the kart is in view.
    camera->transform->SetLocalEuler({0, 180, 0});
    Frames(2);
    visuals.FlipAnimation();
    camera->transform->SetLocalEuler({});
    EXPECT_EQ(highestPoint(), 0);
}

// A short wish must not cut a longer one. After 0.6 and then 0.1 seconds are asked for, the trail
// still plays at frame 25, which is 0.5 seconds, and has stopped by frame 35, which is 0.7.
TEST_F(KartLooks, TheDamageTrailLastsForTheLongestWishOrUntilItIsCleared) {
    const Particles& trail = *effects.damageTrailParticles;
    effects.PlayDamageTrail(0.6f);
    effects.PlayDamageTrail(0.1f);
    Frames(25);
    EXPECT_TRUE(trail.IsPlaying());
    Frames(10);
    EXPECT_FALSE(trail.IsPlaying());

    // While the constant trail is on, the end of a timed wish must not stop it: 0.1 seconds are
    // long over after 30 frames. Only switching it off ends the trail.
    effects.SetConstantDamageParticles(true);
    effects.PlayDamageTrail(0.1f);
    Frames(30);
    EXPECT_TRUE(trail.IsPlaying());
    effects.SetConstantDamageParticles(false);
    Frames(15);
    EXPECT_FALSE(trail.IsPlaying());
}

// The outfit is a material that other drivers may wear too, so the tint has to go onto another
// one. The driver and the kart turn red while the outfit stays white, and the reset gives the
// driver the outfit back.
TEST_F(KartLooks, ATintSparesOthersWhoWearTheSameOutfit) {
    const Ref<Renderer> driver = model->object->Find("CombinedInstance")->Get<Renderer>();
    const Ref<Material> outfit = driver->shared[0];
    KartMaterialController& materials = *kart.object->Get<KartMaterialController>();

    materials.ChangeColor(Color::red);
    EXPECT_EQ(driver->shared[0]->Get<Color>("_Color"), Color::red);
    EXPECT_EQ(model->kartModel->shared[0]->Get<Color>("_Color"), Color::red);
    EXPECT_EQ(outfit->Get<Color>("_Color"), Color::white);
    materials.ResetMaterials();
    EXPECT_EQ(driver->shared[0], outfit);
}

// The first 400 frames let the drift reach a state in which nothing has to grow any more. The last
// check matters, since a drift that had ended would make the zero worthless.
TEST_F(KartLooks, ASteadyDriftAllocatesNothing) {
    StartDrift();
    Frames(400);
    EXPECT_EQ(AllocationsDuring([] { Frames(100); }), 0);
    EXPECT_TRUE(kart.drift->IsDrifting());
}

// The cheer is still running after two seconds and has given way to steering by 3.2 seconds.
// Switching the model off and on must lead to the steering state as well.
TEST_F(KartLooks, TheDriverGoesBackToSteeringAfterCheeringOrBeingHidden) {
    const auto state = [&] { return model->InChildren<Animator>()->Current().name; };
    kart.object->Get<KartCharacterController>()->PlayCustomAnimation("RaceWin");
    Frames(100);
    EXPECT_EQ(state(), "RaceWin");
    Frames(60);
    EXPECT_EQ(state(), "character_steer");

    model->object->SetActive(false);
    Frames(2);
    model->object->SetActive(true);
    Frames(3);
    EXPECT_EQ(state(), "character_steer");
}

TEST_F(KartLooks, AFullGridHasEightDifferentDriversWhoCanCheerAndSulk) {
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    // The set drops repeated names, so eight entries after the default driver and seven draws mean
    // that none came twice.
    std::set<std::string> names{builder.defaultCharacter->name};
    for (int rival = 0; rival < 7; ++rival) {
        const Ref<CharacterDef> character = builder.GetRandomLeagueCharacter();
        const Ref<Animator> animator = builder.Build(character, camera)->InChildren<Animator>();
        names.insert(character->name);
        EXPECT_TRUE(animator->HasState("character_victory_7") && animator->HasState("character_lose_2"));
    }
    EXPECT_EQ(names.size(), 8u);
}

using RaceLooks = GameTest;

TEST_F(RaceLooks, OnTheGridTheExhaustsAndTheTrembleShowTheStartBoost) {
    TestRace::Load();
    const Ref<KartDef> own = TestRace::OwnKart()->InChildren<KartDef>();
    // Joins the names of the playing systems under the second exhaust. A result of just "Small"
    // thus also shows that the other strengths are silent.
    const auto exhaust = [&] {
        std::string playing;
        for (const Ref<Particles>& particles : own->ExhaustParents[1]->AllInChildren<Particles>())
            playing += particles->IsPlaying() ? particles->object->name : "";
        return playing;
    };
    const StartBoostController& limits = *Scenes::FindAll<StartBoostController>(Inactive::Include).at(0);
    // The charges are read from the controller, so the test holds when its limits are tuned. Each
    // is raised exactly at its limit, which must already count. The step to 0 between the large
    // boost and the danger point shows that the exhaust can fall back to idling.
    const std::pair<float, const char*> cases[] = {{limits.smallBoostStart, "Small"},
                                                   {limits.mediumBoostStart, "Medium"},
                                                   {limits.largeBoostStart, "Large"},
                                                   {0.0f, "Idle"},
                                                   {limits.dangerPoint, "Danger"}};
    // No frame runs between the event and the check, so the exhaust has to change within the call.
    for (const auto& [charge, expected] : cases) {
        StartBoostController::OnStartBoostUpdate.Raise(charge, true);
        EXPECT_EQ(exhaust(), expected);
    }
    Frames(3);
    EXPECT_NE(own->modelRoot->LocalPosition(), Vec3::zero);

    // The key is held down before the race starts. Once it runs, the exhaust is quiet and the
    // trembling model is back at exactly zero.
    Input::FeedKey(Key::Space, true);
    TestRace::Start();
    Frames(3);
    EXPECT_EQ(exhaust(), "");
    EXPECT_EQ(own->modelRoot->LocalPosition(), Vec3::zero);

    TestRace::OwnKart()->Get<DamageController>()->ReceiveDamageThisClient(TestRace::Karts().at(1)->GetPlayer()->ID,
                                                                          "EMP");
    EXPECT_EQ(exhaust(), "Danger") << "after a start that was charged too far";
}

// Makes sure first that some renderer wears this very material, because moving it would otherwise
// show nowhere. In 25 frames the offset falls by 0.8, which is 1.6 a second; the difference is
// taken because the offset need not begin at zero.
TEST_F(RaceLooks, TheArrowsOfTheTracksBoostPadsRun) {
    TestRace::Load();
    const Ref<Material> arrows = ParticleManager::Instance()->boostPadMaterial;
    EXPECT_TRUE(std::ranges::any_of(Scenes::FindAll<MeshRenderer>(), [&](const Ref<MeshRenderer>& renderer) {
        return std::ranges::count(renderer->shared, arrows) > 0;
    }));
    const float before = arrows->Get<float>("_Offset");
    Frames(25);
    EXPECT_NEAR(arrows->Get<float>("_Offset") - before, -0.8f, 0.001f);
}

// Counts the different textures on the grid by identity. Six races are loaded because a single
// grid could be free of repeats by chance.
TEST_F(RaceLooks, RivalsAvoidPaintThatIsOnTheGridAlready) {
    for (int race = 0; race < 6; ++race) {
        TestRace::Load(TestRace::Short(3));
        std::set<Linked*> paints;
        for (const Ref<LapCheck>& kart : TestRace::Karts())
            paints.insert(kart->InChildren<KartDef>()->kartModel->shared[0]->Get<Ref<Texture>>("_MainTex").Identity());
        EXPECT_EQ(paints.size(), 4u);
    }
}

class DrawnTrack : public GameTest {
protected:
    // In fewer pixels a shadow would also show through what lies closely over it.
    DrawnTrack() : GameTest(Drawn(640, 360)) {}
};

TEST_F(DrawnTrack, TheOwnKartsShadowFallsOnWhatLiesOnTheRoad) {
    TestRace::Load({.trackID = "Moon_Base", .laps = 1, .bots = 0});
    TestRace::Start();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    // The pose is set again before each of the ten frames, so the kart cannot roll or fall away
    // from the spot.
    for (int frame = 0; frame < 10; ++frame, Frames())
        kart->Get<Body>()->SetPose({113, 0.3f, -166}, Quat::FromEuler(0, -80, 0)); // on the turntable

    // Renders at once without letting a frame pass, so the two pictures differ by the shadow that
    // is switched off between them and not by movement.
    const auto draw = [] {
        Camera::Main()->Render();
        return Render::LastPicture();
    };
    const Picture shaded = draw();
    kart->InChildren<CarShadowController>()->object->SetActive(false);
    const Picture plain = draw();
    int darker = 0;
    // Counts pixels whose blue is more than 40 lower with the shadow: 59 against 100 counts, 60
    // does not. The 500 asked for below are about 0.2 percent of the picture.
    for (std::size_t i = 0; i < plain.pixels.size(); ++i)
        darker += shaded.pixels[i].b + 40 < plain.pixels[i].b;
    EXPECT_GT(darker, 500);
}

} // namespace
