#include "support/KartTest.h"

#include "backend/player/BackendPart.h"
#include "engine/assets/Assets.h"
#include "engine/physics/Body.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/data/PartDef.h"
#include "kart/physics/KartSlipstreamController.h"
#include "kart/physics/PartHelper.h"
#include "race/ai/AIDef.h"
#include "race/core/LapCheck.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

using testing::ElementsAre;

class PartEffectTest : public KartTest {
protected:
    /// Gives the game's part with this keyword these values at every level, and puts it on the player's kart.
    static void Equip(std::string_view keyword, const std::vector<float>& values) {
        const auto& parts = PartHelper::Instance()->PartDefinitions();
        const auto part = std::ranges::find_if(parts, [&](const auto& each) { return each->name.ends_with(keyword); });
        ASSERT_NE(part, parts.end()) << keyword;
        (*part)->Values.assign(values.size(), {});
        for (std::size_t index = 0; index < values.size(); ++index)
            (*part)->Values[index].DefaultValue = (*part)->Values[index].MaxValue = values[index];
        PartHelper::Instance()->ActivatePart({.Name = (*part)->name, .Count = 1});
    }

    static const PartEffects& Effects() { return PartHelper::Effects(); }
};

TEST_F(PartEffectTest, APartsKeywordPicksItsSlotsUntilTheNextRace) {
    Equip("QUICKER_HIT_RECOVERY", {0.7f, 0.4f});
    Equip("HACKING_LEGENDARY", {0.2f, 1.5f});
    EXPECT_EQ(Effects().StunSetSpeedOnHit, 0.7f);
    EXPECT_EQ(Effects().StunLength, 0.4f);
    EXPECT_EQ(Effects().StunRecoverySpeed, 1) << "a missing value is 1";
    EXPECT_EQ(Effects().EnergyOnEnemyHit, 0.2f);
    EXPECT_EQ(Effects().BoostOnEnemyHit, 1.5f);

    PartHelper::Instance()->Reset();
    EXPECT_FALSE(Effects().StunSetSpeedOnHit);
    EXPECT_EQ(Effects().StunLength, 0.8f);
}

TEST_F(PartEffectTest, StatsComeFromTheKartItsUpgradesAndForRivalsTheDistanceToThePlayer) {
    const Ref<KartStatsDef> stats = Assets::Make<KartStatsDef>();
    stats->DefaultValues.MaxSpeed = 30;
    stats->MaxValues.MaxSpeed = 40;
    const Ref<KartUpgradeDef> upgrades = Assets::Make<KartUpgradeDef>();
    upgrades->GetUpgrade(KartUpgradeType::SPEED) = {KartUpgradeType::SPEED, 0.5f, 1.08f};
    const TestKart own = AddOwnKart(), rival = AddRival({9, 0, 0});
    for (const TestKart& kart : {own, rival}) {
        kart.settings->KartStatsDef = stats;
        kart.settings->KartUpgradeDef = upgrades;
    }
    Frames();
    EXPECT_FLOAT_EQ(own.settings->maxSpeed, 37.8f);
    EXPECT_EQ(rival.settings->maxSpeed, topSpeed);

    AIDef driver;
    driver.kartUpgrades = 1;
    driver.targetDistanceA = 0;
    driver.targetDistanceB = 40;
    for (const auto& [behindPlayer, speed] : {std::pair(20.0f, 40.0f), {500, 48}, {-30, 32}}) {
        rival.settings->SetAIRubberband(driver, 0.5f, behindPlayer);
        EXPECT_FLOAT_EQ(rival.settings->maxSpeed, speed);
    }
}

TEST_F(PartEffectTest, FollowingAKartGivesABoostEachPeriodAndRunsDownAfterwards) {
    Equip("SLIPSTREAM_BOOST", {0.3f, 1, 1, 0.99f});
    AddPlain();
    const TestKart kart = AddOwnKart({5, 0, 0}), ahead = AddRival({0, 0, 8});
    std::vector<float> times, ends;
    std::vector<BoostType> boosts;
    Record(KartSlipstreamController::OnPlayerSlipStream, times);
    Record(KartSlipstreamController::OnPlayerSlipStreamEnded, ends);
    Record(kart.boosts->OnBoostStart, boosts);
    kart.Launch(topSpeed);
    ahead.Launch(topSpeed);
    const auto keepPlace = [&](Vec3 offset, float seconds) {
        kart.physics->rb->SetPose(ahead.Position() + offset, {});
        Seconds(seconds);
    };

    keepPlace({5, 0, -8}, 1);
    keepPlace({0, 0, -16}, 1);
    keepPlace({0, 0, 8}, 1);
    EXPECT_THAT(times, testing::IsEmpty());

    keepPlace({0.5f, 0, -8}, 2.5f);
    EXPECT_NEAR(times.back(), 2.5, 0.001);
    EXPECT_THAT(boosts, ElementsAre(BoostType::LAND, BoostType::LAND));
    keepPlace({5, 0, -8}, 0.5f);
    EXPECT_EQ(ends.size(), 0);
    Seconds(1);
    EXPECT_EQ(ends.size(), 1);

    ahead.object->Destroy();
    Frames(2);
    EXPECT_THAT(kart.object->Get<KartSlipstreamController>()->OtherControllers, testing::IsEmpty());
}

TEST_F(PartEffectTest, CleanDrivingEarnsSpeedThatAWallTakesAway) {
    Equip("CLEAN_DRIVING_BONUS", {0.05f, 1});
    const TestKart kart = RacingKart(), rival = AddRival({50, 0, 0});
    Seconds(5);
    EXPECT_NEAR(kart.physics->GetMaxSpeed(), topSpeed * 1.05f, 0.01);
    EXPECT_NEAR(rival.physics->GetMaxSpeed(), topSpeed, 0.01);

    AddBox("wall", kart.Position() + Vec3{0, 0, 5}, {9, 9, 1});
    ASSERT_TRUE(RunUntil([&] { return kart.physics->IsColliding(); }));
    EXPECT_NEAR(kart.physics->GetMaxSpeed(), topSpeed, 0.01);
}

TEST_F(PartEffectTest, TrailingEarnsSpeedForUpToFivePlaces) {
    Equip("LOSER_SPEED_BOOST", {0.01f});
    const TestKart kart = RacingKart();
    const auto bonusIn = [&](int place) {
        kart.object->Get<LapCheck>()->UpdatePosition(place);
        Seconds(9);
        return Effects().SpeedBonusFactor() - 1;
    };
    const float third = bonusIn(3);
    EXPECT_GT(third, 0);
    EXPECT_NEAR(bonusIn(8), third * 5 / 3, 1e-4);
    EXPECT_NEAR(bonusIn(0), 0, 1e-4);
}

TEST_F(PartEffectTest, AnEmptySlotHelpsUntilAWeaponIsHeld) {
    Equip("BOOST_WHEN_NO_WEAPON", {1.1f, 1, 1, 1});
    const TestKart kart = RacingKart();
    const Ref<WeaponController> slot = kart.object->Get<WeaponController>();
    slot->ReceiveItem("MINE");
    Frames();
    EXPECT_FLOAT_EQ(kart.settings->GetMaxSpeed(), topSpeed);
    slot->TryUseWeapon();
    Frames();
    EXPECT_FLOAT_EQ(kart.settings->GetMaxSpeed(), topSpeed * 1.1f);
}

TEST_F(PartEffectTest, AirPartsLetTheKartGlideAndBoostUntilItLands) {
    Equip("AIR_BOOST", {1.2f, 1.2f});
    Equip("INCREASED_AIR_TIME", {0.5f});
    const TestKart kart = RacingKart();
    std::vector<bool> gliding;
    Record(kart.physics->OnGlideStateChanged, gliding);
    kart.physics->velocity.y = 15;
    Seconds(0.8f);
    EXPECT_FALSE(kart.physics->IsGrounded());
    EXPECT_TRUE(kart.boosts->GetBoost("airboost"));
    Seconds(0.5f);
    EXPECT_FALSE(kart.boosts->GetBoost("airboost"));
    EXPECT_THAT(gliding, ElementsAre(true, false));
}

TEST_F(PartEffectTest, CoinsAndHitsBoostOnlyThePlayerWhoEarnedThem) {
    Equip("COIN_COLLECT_BOOST", {1, 1.1f, 1.1f});
    Equip("HACKING_LEGENDARY", {0.2f, 1});
    const TestKart kart = RacingKart(), rival = AddRival({50, 0, 0});
    Frames();
    KartBatteryController::OnCoinCollected.Raise(rival.physics->multiplayerCar);
    Frames(2);
    EXPECT_FALSE(kart.boosts->IsBoosting() || rival.boosts->IsBoosting());
    KartBatteryController::OnCoinCollected.Raise(kart.physics->multiplayerCar);
    Frames(2);
    EXPECT_TRUE(kart.boosts->IsBoosting());

    const std::uint32_t ownID = kart.object->Get<DamageController>()->GetPlayerID();
    rival.object->Get<DamageController>()->ReceiveDamageThisClient(ownID, "NONE");
    EXPECT_TRUE(kart.boosts->GetBoost("ENEMY_HIT"));
    EXPECT_FLOAT_EQ(kart.battery->GetChargePercent(), 0.2f);
}

TEST_F(PartEffectTest, TheHomeStretchBoostComesOnce) {
    const TestKart kart = RacingKart();
    std::vector<BoostType> boosts;
    Record(kart.boosts->OnBoostStart, boosts);
    Equip("HOME_STRETCH", {PartHelper::Instance()->PlayerSplineUnitsLeft() - 50, 0.5f});
    Seconds(1);
    EXPECT_THAT(boosts, testing::IsEmpty());
    Seconds(2);
    EXPECT_THAT(boosts, ElementsAre(BoostType::ITEM));
}

TEST_F(PartEffectTest, ChargeFromDriftingCanPayForAHit) {
    Equip("DRIFT_CHARGES_BATTERY", {10});
    Equip("LOSE_ENERGY_NO_STUN", {0.3f});
    const TestKart kart = RacingKart();
    Hold(Key::Left, 2);
    const Ref<DamageController> damage = kart.object->Get<DamageController>();
    damage->ReceiveDamageThisClient(7, "NONE");
    EXPECT_FALSE(damage->takingDamage);
    EXPECT_NEAR(kart.battery->GetChargePercent(), 1 - 0.35 - 0.3, 0.01);
    damage->ReceiveDamageThisClient(7, "NONE");
    EXPECT_TRUE(damage->takingDamage);
}

} // namespace
