#include "support/KartTest.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/physics/PartHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/ui/StartBoostController.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/pickups/CoinController.h"

#include <algorithm>

namespace {

/// The first kart with the game's own parts, at full speed on a plain, in the situations that the parts are made for.
/// Each trial gives a figure of which more is better.
class EveryPart : public KartTest {
public:
    float MetresInTwoSeconds() { return MetresIn(2); }

    float MetresFromAStandstill() {
        kart.Launch(0);
        return MetresIn(1.5f);
    }

    float DegreesTurned() {
        Hold(Key::Right, 0.3f);
        return Angle(kart.physics->transformForward, Vec3::forward);
    }

    float MetresWithNitro() {
        Use("BOOST");
        return MetresIn(4);
    }

    float MetresWithAFullBattery() {
        kart.battery->ReceiveCharge(kart.battery->maxCharge);
        return MetresIn(3);
    }

    float MetresAtTheBack() {
        kart.object->Get<LapCheck>()->UpdatePosition(5);
        return MetresIn(3);
    }

    float MetresOfTheLastSeconds() {
        // The plain has no checkpoints, and a kart that has passed none doesn't get beyond half a lap.
        kart.object->Get<LapCheck>()->TargetCheckpoint = 2;
        EXPECT_TRUE(RunUntil([] { return PartHelper::Instance()->PlayerSplineUnitsLeft() < 170; }, 30));
        return MetresIn(4);
    }

    float MetresInASlipstream() {
        AddRival(kart.Position() + Vec3::forward * 12).Launch(topSpeed);
        return MetresIn(1.8f);
    }

    float MetresInAJump() {
        kart.physics->velocity.y = 15;
        return MetresIn(0.6f);
    }

    float SecondsInTheAir() {
        kart.physics->velocity.y = 25;
        Frames(5);
        return SecondsUntil([&] { return kart.physics->IsGrounded(); });
    }

    float SecondsOfTheStartBoost() {
        const StartBoostController start;
        return start.Judge(start.dangerPoint).seconds;
    }

    float ChargeFromACoin() {
        AddCoin(0);
        Seconds(0.5f);
        return kart.battery->GetChargePercent();
    }

    float MetresAfterACoin() {
        AddCoin(0);
        return MetresIn(2);
    }

    float CoinsOfARowAcrossTheRoad() {
        for (int step = 0; step < 40; ++step)
            AddCoin(0.1f * static_cast<float>(step));
        Seconds(0.5f);
        return static_cast<float>(kart.battery->GetCollectedCoinAmount());
    }

    float ChargeFromADrift() {
        Hold(Key::Right, 3);
        return kart.battery->GetChargePercent();
    }

    float HasteOfTheFirstSparks() { return 1 / DriftUntilSparks(firstSparks); }

    float VioletBoostsOfLateReleases() {
        for (const float delay : {0.8f, 1.0f, 1.4f}) {
            DriftUntilSparks(violetSparks);
            EndDriftAfter(delay);
            Seconds(4);
        }
        return static_cast<float>(std::ranges::count(kart.boosts->GetDriftBoosts(), BoostType::DRIFT_RED,
                                                     &KartBoostController::BoostDef::boostType));
    }

    float SecondsOfTheVioletBoost() {
        DriftUntilSparks(violetSparks);
        EndDriftAfter(0.1f);
        SecondsUntil([&] { return kart.boosts->IsBoosting(); });
        return SecondsUntil([&] { return !kart.boosts->IsBoosting(); });
    }

    float MetresAfterBeingHit() {
        Damage(kart).ReceiveDamageThisClient(0, "NONE");
        return MetresIn(2);
    }

    float HitsThatABatteryPaysFor() {
        float paid = 0;
        for (float share = 1; share > 0; share -= 0.1f) {
            kart.battery->RemoveCharge(kart.battery->maxCharge);
            kart.battery->ReceiveCharge(share * kart.battery->maxCharge);
            Damage(kart).ReceiveDamageThisClient(0, "NONE");
            paid += Damage(kart).IsTakingDamage() ? 0 : 1;
            Seconds(1.6f);
        }
        return paid;
    }

    float ChargeFromHittingARival() {
        HitARival();
        return kart.battery->GetChargePercent();
    }

    float MetresAfterHittingARival() {
        HitARival();
        kart.battery->RemoveCharge(kart.battery->maxCharge);
        return MetresIn(2);
    }

    float RivalsThatABombReaches() {
        kart.settings->AccelerationInput = 0;
        kart.Launch(0);
        std::vector<TestKart> rivals;
        for (int index = 0; index < 12; ++index) {
            const auto step = static_cast<float>(index);
            rivals.push_back(
                AddRival(kart.Position() + AngleAxis(30 * step, Vec3::up) * Vec3::forward * (7 + step / 2)));
        }
        Frames(2);
        Use("BOMB");
        kart.object->Get<WeaponController>()->TryUseWeapon();
        return static_cast<float>(
            std::ranges::count_if(rivals, [](const TestKart& rival) { return Damage(rival).IsTakingDamage(); }));
    }

protected:
    using Trial = float (EveryPart::*)();

    EveryPart() {
        AddPlain();
        SetTrack({{0, 0, -50}, {0, 0, 250}, {0, 0, 550}}, false);
        RaceController::Instance()->LapCount = 1;
    }

    float Try(Trial trial, const std::vector<BackendPart>& parts) {
        ClearThePlain();
        kart = AddOwnKart();
        Fit(parts);
        Frames();
        kart.Launch(topSpeed);
        Seconds(0.5f);
        return (this->*trial)();
    }

private:
    static constexpr int firstSparks = 0, violetSparks = 1;

    static DamageController& Damage(const TestKart& of) { return *of.object->Get<DamageController>(); }

    static float SecondsUntil(const Function<bool()>& condition) {
        const double begin = Time::Now();
        EXPECT_TRUE(RunUntil(condition));
        return static_cast<float>(Time::Now() - begin);
    }

    static void ClearThePlain() {
        Input::FeedKey(Key::Right, false);
        for (const Ref<KartPhysicsController>& each : Scenes::FindAll<KartPhysicsController>())
            each->object->Destroy();
        for (const Ref<CoinController>& each : Scenes::FindAll<CoinController>(Inactive::Include))
            each->object->Destroy();
        Frames();
        std::erase_if(GameHelper::Instance()->GetRoom()->Clients, [](const auto& member) { return !member->IsMe; });
        GameHelper::Instance()->GetPlayer()->PlayerItems.clear();
        BaseSpawnable::Reset();
        LapCheck::firstProgress = 0;
    }

    void Fit(const std::vector<BackendPart>& parts) const {
        KartManager& karts = *KartManager::Instance();
        const KartDef& model = *karts.GetKart(0);
        User::Me()->Parts = parts;
        User::Me()->SelectPartsForKart(model.kartID, parts);
        karts.SelectKart(0);
        kart.settings->KartStatsDef = model.kartStats;
        kart.settings->KartUpgradeDef = KartUpgradeDef::Create(model.kartID, *User::Me());
        PartHelper::Instance()->Reset();
        for (const BackendPart& part : parts)
            PartHelper::Instance()->ActivatePart(part);
    }

    float MetresIn(float seconds) const {
        const float begin = kart.Position().z;
        Seconds(seconds);
        return kart.Position().z - begin;
    }

    float DriftUntilSparks(int stage) const {
        Input::FeedKey(Key::Right, true);
        return SecondsUntil([&] { return kart.drift->IsDrifting() && kart.boosts->CurrentSparkStage() == stage; });
    }

    void EndDriftAfter(float seconds) const {
        Hold(Key::Right, seconds);
        kart.drift->ManualEndDrift();
        kart.Launch(topSpeed);
    }

    void Use(std::string_view weapon) const {
        kart.object->Get<WeaponController>()->ReceiveItem(weapon);
        kart.object->Get<WeaponController>()->TryUseWeapon();
    }

    void AddCoin(float metresAside) const {
        SceneObject::Create(Assets::Load<SceneObject>("Race/PickUps/Coin"), kart.Position() + Vec3{metresAside, 0, 8},
                            {});
    }

    void HitARival() const {
        const TestKart rival = AddRival({50, 0, 0});
        Frames();
        Damage(rival).ReceiveDamageThisClient(Damage(kart).GetPlayerID(), "NONE");
    }

    TestKart kart;
};

TEST_F(EveryPart, HelpsAsSoonAsItIsFoundAndMoreAtItsHighestLevel) {
    using T = EveryPart;
    const std::pair<std::string, Trial> trials[] = {{"PART_AIR_BOOST", &T::MetresInAJump},
                                                    {"PART_BATTERY_AMOUNT", &T::ChargeFromACoin},
                                                    {"PART_BATTERY_SPEED", &T::MetresWithAFullBattery},
                                                    {"PART_BLUE_BOOST_GENERATION", &T::HasteOfTheFirstSparks},
                                                    {"PART_BOMB_RADIUS", &T::RivalsThatABombReaches},
                                                    {"PART_BOOST_WHEN_NO_WEAPON", &T::MetresInTwoSeconds},
                                                    {"PART_BOOST_WHEN_NO_WEAPON", &T::DegreesTurned},
                                                    {"PART_CLEAN_DRIVING_BONUS", &T::MetresInTwoSeconds},
                                                    {"PART_COIN_COLLECT_BOOST", &T::MetresAfterACoin},
                                                    {"PART_COIN_COLLECT_RANGE", &T::CoinsOfARowAcrossTheRoad},
                                                    {"PART_DRIFT_CHARGES_BATTERY", &T::ChargeFromADrift},
                                                    {"PART_ENERGY_ON_HIT_ENEMY", &T::ChargeFromHittingARival},
                                                    {"PART_ENGINE", &T::MetresInTwoSeconds},
                                                    {"PART_GEARBOX", &T::MetresFromAStandstill},
                                                    {"PART_HACKING_LEGENDARY", &T::ChargeFromHittingARival},
                                                    {"PART_HACKING_LEGENDARY", &T::MetresAfterHittingARival},
                                                    {"PART_HOME_STRETCH", &T::MetresOfTheLastSeconds},
                                                    {"PART_INCREASED_AIR_TIME", &T::SecondsInTheAir},
                                                    {"PART_LONGER_NITRO", &T::MetresWithNitro},
                                                    {"PART_LOSER_SPEED_BOOST", &T::MetresAtTheBack},
                                                    {"PART_LOSE_ENERGY_NO_STUN", &T::HitsThatABatteryPaysFor},
                                                    {"PART_PURPLE_BOOST_LENGTH", &T::SecondsOfTheVioletBoost},
                                                    {"PART_PURPLE_BOOST_WINDOW", &T::VioletBoostsOfLateReleases},
                                                    {"PART_QUICKER_HIT_RECOVERY", &T::MetresAfterBeingHit},
                                                    {"PART_SLIPSTREAM_BOOST", &T::MetresInASlipstream},
                                                    {"PART_START_BOOST_LENGTH", &T::SecondsOfTheStartBoost},
                                                    {"PART_STEERING", &T::DegreesTurned},
                                                    {"PART_TURBO", &T::MetresWithNitro}};
    for (const std::string& part : Shared::GetPartList())
        EXPECT_THAT(trials, testing::Contains(testing::Key(part)));

    // Two runs of a trial give the very same figure.
    constexpr float noticeably = 1.001f;
    for (const auto& [part, trial] : trials) {
        const float without = Try(trial, {});
        const float found = Try(trial, {{.Name = part}});
        const float best = Try(trial, {{.Name = part, .UsedCount = 9999}});
        EXPECT_GT(found, without * noticeably) << part;
        EXPECT_GT(best, found * noticeably) << part;
    }
}

} // namespace
