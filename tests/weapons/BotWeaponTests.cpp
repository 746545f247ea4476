#include "weapons/WeaponTest.h"

#include "engine/assets/Assets.h"
#include "engine/time/Time.h"
#include "kart/data/KartStatsDef.h"
#include "race/ai/KartAIController.h"
#include "weapons/ai/WeaponAIController.h"

namespace {

/// The best of drivers, standing still far from the player.
class BotWeapons : public WeaponTest {
protected:
    BotWeapons() : bot(Rival({0, 0, 300})) {
        bot.settings->KartStatsDef = Assets::Load<KartStatsDef>("Karts/Stats/Kart");
        const Ref<AIDef> skills = AIDef::CreateDefault();
        skills->itemDifficulty = 1;
        bot.object->Get<KartAIController>()->SetAIDef(skills);
        bot.object->Get<KartAIController>()->ActivateAI(true);
        Count(WeaponController::OnWeaponUsed, presses);
    }

    /// Infinity if it doesn't press within 20 seconds.
    double SecondsToPress() {
        const double start = Time::Now();
        return RunUntil([&, before = presses] { return presses > before; }, 20) ? Time::Now() - start : infinity;
    }

    static auto Between(double least, double most) { return testing::AllOf(testing::Ge(least), testing::Le(most)); }

    TestKart bot;
    int presses = 0;
};

TEST_F(BotWeapons, PlainWeaponsGoOffAfterAWaitForEachUse) {
    for (const char* weapon : {"ROCKETX3", "BOOSTX3", "COIN", "EMP", "OVERCHARGE"}) {
        Slot(bot).ReceiveItem(weapon);
        while (Slot(bot).HasWeapon())
            ASSERT_THAT(SecondsToPress(), Between(2, 8.05)) << weapon;
    }
    EXPECT_EQ(presses, 9);
}

TEST_F(BotWeapons, ABombIsKeptUntilAKartIsInItsWayAndSetOffThere) {
    Rival({15, 0, 340});
    Slot(bot).ReceiveItem("BOMB");
    EXPECT_EQ(SecondsToPress(), infinity);
    const TestKart ahead = AddRival({0, 0, 350});
    EXPECT_LT(SecondsToPress(), 0.35);
    EXPECT_NEAR(SecondsToPress(), 50.0 / 80, 0.05);
    EXPECT_THAT(hits, testing::ElementsAre(BlowOn(ahead, "BOMB")));
}

TEST_F(BotWeapons, TheCoilWaitsForCompanyButNotForEver) {
    Slot(bot).ReceiveItem("HORN");
    EXPECT_THAT(SecondsToPress(), Between(9, 16.3));
    Rival({5, 0, 300});
    Rival({-5, 0, 300});
    Slot(bot).ReceiveItem("HORN");
    EXPECT_THAT(SecondsToPress(), Between(2, 8.05));
}

TEST_F(BotWeapons, TrapsAreKeptForABendAndDynamiteIsSetOffWhenAKartComesOrSoonAfter) {
    Slot(bot).ReceiveItem("TNT");
    EXPECT_EQ(SecondsToPress(), infinity);
    Slot(bot).TryUseWeapon();
    EXPECT_NEAR(SecondsToPress(), 4, 0.07);

    Seconds(1);
    Rival({6, 0, 300});
    Use(bot, "TNT");
    EXPECT_NEAR(SecondsToPress(), 1, 0.05);
}

TEST_F(BotWeapons, ABoostIsFiredInTheShortcutThatNeedsIt) {
    Slot(bot).ReceiveItem("BOOST");
    bot.object->Get<WeaponAIController>()->SetUseBoostAtShortcut();
    EXPECT_THAT(SecondsToPress(), Between(0.7, 0.93));
}

} // namespace
