/*
 * Checks how boosts, pads, hits, battery charge and coins change a kart's speed and state. The
 * tests call the controllers directly or place colliders in the kart's way, let simulated time
 * run, and then read the speed, the charge or the recorded events. Where the gap to the leader
 * matters, the static LapCheck::firstProgress is set relative to the kart's own progress before
 * the charge is received.
 */
#include "support/KartTest.h"

#include "engine/assets/Assets.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "kart/physics/BoostPadSwitcher.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"

#include "weapons/core/DamageController.h"

namespace {

using testing::ElementsAre;

class BoostTest : public KartTest {};

TEST_F(BoostTest, BoostsAddUpScaleWithNitroAndFadeSlowly) {
    const TestKart kart = RacingKart();
    std::vector<BoostType> started, ended;
    Record(kart.boosts->OnBoostStart, started);
    Record(kart.boosts->OnBoostEnd, ended);
    kart.settings->nitroStrength = 2;
    kart.boosts->StartItemBoost(BoostType::START_3, 2);
    kart.boosts->StartBoost({.boostType = BoostType::LAND, .id = "named", .boostTime = 9, .speedFactor = 1.05f});
    // A boost takes effect only as time runs, so nothing is in force directly after the two calls.
    EXPECT_EQ(kart.boosts->GetHighestBoost(), BoostEffect::NO_EFFECT);

    Seconds(1);
    EXPECT_THAT(started, ElementsAre(BoostType::LAND, BoostType::START_3));
    EXPECT_EQ(kart.boosts->GetHighestBoost(), BoostEffect::LARGE);
    // With a nitro strength of 2, the 5 percent of LAND counts as 10. START_3 supplies the other
    // 30, and the shares are added to give 1.4.
    EXPECT_NEAR(kart.settings->GetMaxSpeed(), topSpeed * 1.4f, 0.01);
    // Ends LAND by its id, long before its nine seconds are up. START_3 was given two seconds and
    // one has passed, so boosting must stop within the 1.1 allowed.
    kart.boosts->EndBoost("named");
    ASSERT_TRUE(RunUntil([&] { return !kart.boosts->IsBoosting(); }, 1.1));
    EXPECT_THAT(ended, ElementsAre(BoostType::LAND, BoostType::START_3));

    const float before = kart.settings->GetMaxSpeed();
    Seconds(0.4f);
    // The raised top speed outlasts the boosts and sinks gradually, here by a tenth of topSpeed in
    // 0.4 seconds.
    EXPECT_NEAR(before - kart.settings->GetMaxSpeed(), topSpeed * 0.1f, 0.01);
    EXPECT_EQ(kart.boosts->GetStartBoostType(), BoostType::START_3);
}

TEST_F(BoostTest, OnlyTheBetterDriftBoostsLetAKartEscape) {
    const TestKart kart = RacingKart();
    for (const auto& [type, escapes] : {std::pair{BoostType::DRIFT_BLUE, false},
                                        {BoostType::DRIFT_YELLOW, true},
                                        {BoostType::DRIFT_RED, true},
                                        {BoostType::ITEM, false}}) {
        // Without this, the red boost of the previous round could still grant the escape when ITEM
        // is checked.
        kart.boosts->ClearBoosts();
        kart.boosts->StartItemBoost(type, 1);
        EXPECT_EQ(kart.boosts->HasBoostEscape(), escapes);
    }
}

TEST_F(BoostTest, ABoostGetsASlowKartGoingMuchFaster) {
    AddPlain();
    const TestKart kart = AddOwnKart();
    kart.Launch(0);
    kart.boosts->StartItemBoost(BoostType::START_1, 1);
    Seconds(0.3f);
    // The product is 16.5, the speed to exceed after 0.3 seconds from a standstill.
    EXPECT_GT(kart.Speed(), 2.2 * 25 * 0.3);
}

TEST_F(BoostTest, APadBoostsAgainAndAgainWhileTheKartIsOnIt) {
    const TestKart kart = RacingKart();
    int boosts = 0;
    Count(KartBoostController::OnPlayerPadBoost, boosts);
    AddBox("boosts", kart.Position() + Vec3{0, 0, 5}, {4, 2, 1}, true);
    AddBox("boosts", kart.Position() + Vec3{0, 0, 9}, {4, 2, 1}, true);
    Seconds(0.5f);
    EXPECT_EQ(boosts, 2) << "one for each short pad, however close they lie";

    boosts = 0;
    // Laid around the place the kart has reached by now and long enough to keep it on the pad for
    // the whole second. Seven boosts in that time mean that the pad repeats at intervals, not with
    // each frame.
    AddBox("boosts", kart.Position(), {4, 2, 200}, true);
    Seconds(1);
    EXPECT_EQ(boosts, 7);
    EXPECT_GT(kart.Speed(), topSpeed * 1.15f);
}

TEST_F(BoostTest, HopsAddUpToALandingBoostButNotOnGrass) {
    for (const auto& [surface, boosts] : {std::pair("Asphalt", 1), {"Grass", 0}}) {
        const Ref<BoxCollider> ground = AddGround({}, {900, 900}, surface);
        const TestKart kart = AddRival({});
        kart.Launch(topSpeed);
        // The first hop earns nothing on either surface. The second brings the total far enough
        // for one landing boost on asphalt, while grass still gives none.
        for (const int expected : {0, boosts}) {
            kart.physics->velocity.y = 13;
            Seconds(1);
            EXPECT_EQ(kart.boosts->GetLandingBoostsCount(), expected) << surface;
        }
        EXPECT_EQ(kart.boosts->landingBoostTimer, 0);
        // Ground and kart both go before the next round, which would otherwise lay its surface
        // over the old one at the same place.
        ground->object->Destroy();
        kart.object->Destroy();
        Frames();
    }
}

TEST_F(BoostTest, AHitTakesBoostsChargeAndSpeedButNotTwiceInARow) {
    const TestKart kart = RacingKart();
    const Ref<DamageController> damage = kart.object->Get<DamageController>();
    std::vector<BoostType> ended;
    Record(kart.boosts->OnBoostEnd, ended);
    kart.boosts->StartItemBoost(BoostType::START_1, 5);
    kart.boosts->StartItemBoost(BoostType::ITEM, 5);
    kart.battery->ReceiveCharge(5);

    damage->ReceiveDamageThisClient(7, "NONE");
    // Arrives while the first hit is still in effect and must change nothing. One halving of 37.89
    // leaves 18.945, whereas a second would leave about 9.5.
    damage->ReceiveDamageThisClient(7, "NONE");
    EXPECT_THAT(ended, ElementsAre(BoostType::ITEM, BoostType::START_1));
    EXPECT_FLOAT_EQ(kart.battery->GetChargePercent(), 0.15f);
    EXPECT_NEAR(kart.Speed(), 37.89 / 2, 0.01);
    Seconds(0.4f);
    EXPECT_LT(kart.Speed(), 8);
    // Together with the 0.4 seconds before, this makes 0.84 seconds after the hit, by which time
    // the damage state must be over.
    Seconds(0.44f);
    EXPECT_FALSE(damage->takingDamage);
}

TEST_F(BoostTest, TheBatteryRaisesTopSpeedAndLastsLongerBehindTheLeader) {
    AddPlain();
    const TestKart kart = AddOwnKart();
    Frames(5);
    const Ref<LapCheck> laps = kart.object->Get<LapCheck>();
    const struct {
        GameType type;
        float metresBehind, lifetime;
    } cases[] = {{GameType::TIME_TRIAL, 0, 60},
                 {GameType::SINGLE_PLAYER, 0, 20},
                 {GameType::SINGLE_PLAYER, 500, 30},
                 {GameType::SINGLE_PLAYER, 1500, 60}};
    for (const auto& each : cases) {
        GameManager::gameType = each.type;
        // Progress is counted in laps, so the metres are divided by the spline length before they
        // are added.
        LapCheck::firstProgress = laps->GetRaceProgress() + each.metresBehind / laps->splineLength;
        // More than the battery can hold, so each case starts from a full charge whatever the last
        // one left.
        kart.battery->ReceiveCharge(99);
        Seconds(6);
        // The lifetime is the number of seconds a full battery lasts. With 20, six seconds leave 1
        // - 0.3 = 0.7 and a top speed of 1.07 times topSpeed; with 60, they leave 0.9 and 1.09.
        const float charge = 1 - 6 / each.lifetime;
        EXPECT_NEAR(kart.battery->GetChargePercent(), charge, 0.001) << each.metresBehind;
        EXPECT_NEAR(kart.settings->GetMaxSpeed(), topSpeed * (1 + 0.1f * charge), 0.01);
    }
}

TEST_F(BoostTest, ACoinCountsOnceAndIsWorthMoreBehindTheLeader) {
    AddPlain();
    const TestKart kart = AddOwnKart();
    Frames(5);
    const auto addCoin = [] {
        const Ref<SceneObject> coin = SceneObject::Create(Assets::Load<SceneObject>("Race/PickUps/Coin"));
        return coin->InChildren<Collider>();
    };
    const Ref<LapCheck> laps = kart.object->Get<LapCheck>();
    // One unit of charge is a tenth of the battery, so a coin taken 0.6 laps behind the leader
    // fills it to 0.3.
    for (const auto& [lapsBehind, charge] : {std::pair(0.0f, 1), {0.25f, 2}, {0.6f, 3}}) {
        LapCheck::firstProgress = laps->GetRaceProgress() + lapsBehind;
        kart.battery->RemoveCharge(99);
        const Ref<Collider> coin = addCoin();
        // Switching the collider on twice makes the kart meet the same coin twice. The second
        // meeting must add nothing, which the total of three coins over three rounds confirms.
        for (const bool on : {true, false, true, false}) {
            coin->SetEnabled(on);
            Frames();
        }
        EXPECT_NEAR(kart.battery->GetChargePercent() * 10, charge, 0.05);
        coin->object->Destroy();
    }
    EXPECT_EQ(kart.battery->GetCollectedCoinAmount(), 3);
}

TEST_F(BoostTest, OfTwoAlternatingPadsOneIsLiveAndTheLightsFlicker) {
    const Ref<SceneObject> pair = CreateFromJson(R"({"name": "Pads",
        "components": [{"type": "BoostPadSwitcher", "boostPadA": "A", "boostPadB": "B", "lightsRoot": "Lamp",
                        "activateB": ["Arrow"]}],
        "children": [{"name": "A", "components": [{"type": "BoxCollider"}, {"type": "MeshRenderer"}]},
                     {"name": "B", "components": [{"type": "BoxCollider"}, {"type": "MeshRenderer"}]},
                     {"name": "Arrow"}, {"name": "Lamp", "components": [{"type": "SpriteRenderer"}]}]})");
    const Ref<BoostPadSwitcher> switcher = pair->Get<BoostPadSwitcher>();
    // A reference to the renderer's own colour, so the checks below see it change as the light
    // flickers.
    const Color& light = pair->InChildren<SpriteRenderer>()->color;
    switcher->SwitchActive(true);
    EXPECT_TRUE(pair->Find("A")->Get<Collider>()->Enabled());
    EXPECT_FALSE(pair->Find("B")->Get<Collider>()->Enabled());
    EXPECT_FALSE(pair->Find("Arrow")->ActiveSelf());

    switcher->SwitchFlickering(true);
    Frames(5);
    EXPECT_NEAR(light.a, 0.5, 0.01);
    EXPECT_TRUE(RunUntil([&] { return light.a == 1; }, 0.2));
    // Runs the flicker on from full brightness, so that switching it off has to restore an alpha
    // of 1 if the light has dimmed again.
    Frames(2);
    switcher->SwitchFlickering(false);
    EXPECT_EQ(light.a, 1);
}

} // namespace
