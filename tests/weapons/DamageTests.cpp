#include "support/KartTest.h"

#include "engine/audio/Audio.h"
#include "engine/scene/Scenes.h"
#include "kart/data/KartDef.h"
#include "presentation/karts/KartVisibilityController.h"
#include "support/Hearing.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/EMPDamageController.h"

namespace {

constexpr std::uint32_t stranger = 7;

class DamageTest : public KartTest {};

TEST_F(DamageTest, ThePlayerHearsEveryHitOnHisKartAndNoneOnARival) {
    Audio::Listen();
    AddPlain();
    const TestKart own = AddOwnKart();
    const TestKart rival = AddRival({10, 0, 0});
    Seconds(1);
    const float idle = ListenFor(10).Both();

    rival.object->Get<DamageController>()->ReceiveDamageThisClient(stranger, "NONE");
    EXPECT_LT(ListenFor(10).Both(), 1.5 * idle + 0.001);
    for (int hit = 0; hit < 2; ++hit) {
        own.object->Get<DamageController>()->ReceiveDamageThisClient(stranger, "NONE");
        EXPECT_GT(ListenFor(10).Both(), 2 * idle + 0.01);
        Seconds(1);
    }
}

TEST_F(DamageTest, AnEmpGetsPastTheGapBetweenHitsAndSlowsTheKartForSomeSeconds) {
    const TestKart kart = RacingKart();
    const Ref<DamageController> damage = kart.object->Get<DamageController>();
    damage->ReceiveDamageThisClient(stranger, "NONE");
    Seconds(1);
    damage->ReceiveDamageThisClient(stranger, "EMP");
    EXPECT_FALSE(damage->takingDamage);

    // The built-in game data gives the leader six seconds, from 0.9 down to 0.26.
    Seconds(3);
    EXPECT_NEAR(kart.Speed(), topSpeed * 0.58 + 1, 0.5);
    Seconds(3.1f);
    EXPECT_FALSE(kart.object->Get<EMPDamageController>());
    Seconds(1.5f);
    EXPECT_GT(kart.Speed(), topSpeed);
}

class DamageInARaceTest : public GameTest {};

TEST_F(DamageInARaceTest, AKartWhoseDriverHasLeftTakesLateHits) {
    TestRace::Load(TestRace::Short(1));
    const Ref<LapCheck> left = TestRace::Karts()[1];
    left->object->SetActive(false);
    for (const char* weapon : {"EMP", "MINE", "AXE", "ROCKET"}) {
        left->Get<DamageController>()->DamageTimer = 10;
        left->Get<DamageController>()->ReceiveDamageThisClient(stranger, weapon);
    }
}

TEST_F(DamageInARaceTest, EachKindOfHitHasItsEffectAndThrowsTheKartItsOwnWay) {
    TestRace::Load(TestRace::Short(1));
    const Ref<LapCheck> kart = TestRace::OwnKart();
    const std::uint32_t rivalID = TestRace::Karts()[1]->Get<DamageController>()->GetPlayerID();
    kart->InChildren<KartVisibilityController>()->OnVisible();
    const Ref<Transform> model = kart->InChildren<KartDef>()->visualRoot;
    const struct {
        const char *weapon, *effect;
        bool flips;
    } cases[] = {{"NONE", "Explosion", true},
                 {"MINE", "SoapExplosion", false},
                 {"AXE", "HazardHit", false},
                 {"HORN", "LightningRod", false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.weapon);
        kart->Get<DamageController>()->ReceiveDamageThisClient(rivalID, each.weapon);
        const Ref<SceneObject> effect = Scenes::Find(each.effect);
        EXPECT_TRUE(effect && Distance(effect->transform->Position(), kart->transform->Position()) < 20);

        float lowestUp = 1, lowestForward = 1;
        for (int frame = 0; frame < 80; ++frame) {
            Frames();
            lowestUp = std::min(lowestUp, Dot(model->Up(), kart->transform->Up()));
            lowestForward = std::min(lowestForward, Dot(model->Forward(), kart->transform->Forward()));
        }
        EXPECT_LT(lowestForward, -0.5);
        EXPECT_EQ(lowestUp < 0, each.flips);
    }
}

} // namespace
