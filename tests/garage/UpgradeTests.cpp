#include "engine/base/Random.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/transport/Net.h"
#include "garage/GarageTest.h"
#include "garage/karts/GarageKartController.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "garage/parts/UpgradePopupHelper.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/data/PartDef.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "race/ai/Autopilot.h"
#include "support/GameTest.h"
#include "support/LossyLine.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"
#include "ui/keys/KeyPointer.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <latch>
#include <thread>
#include <utility>

namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

constexpr int startingCoins = 5000;

void GiveFourParts(Account& player) {
    player.Balance("coins") = startingCoins;
    player.Balance("powerpoints") = 100;
    player.Parts.clear();
    for (const char* part : {"PART_ENGINE", "PART_GEARBOX", "PART_STEERING", "PART_TURBO"})
        GivePart(player, part, 20);
}

/// As in "PART_ENGINE 3", with the copies that have gone into it.
std::vector<std::string> PartsInKartRecord(const User& user) {
    std::vector<std::string> parts;
    for (const Json& part : user.UserData["KART"]["PARTS"].Items())
        parts.push_back(fmt::format("{} {}", part["Name"].AsText(), part.Get("UsedCount", 0)));
    return parts;
}

bool Mentions(std::string_view words) {
    return std::ranges::any_of(Display::Words(), [&](const std::string& text) { return text.contains(words); });
}

int FirstPriceOfEngine() {
    return Shared::GetPartUpgradeCost("PART_ENGINE", 0)->coins;
}

float SpeedFactorOf(const SceneObject& raceKart) {
    return raceKart.InChildren<KartDef>()->kartUpgrades->GetUpgrade(KartUpgradeType::SPEED).partModifier;
}

float SpeedFactorOfUpgradedEngine() {
    const BackendPart engine{.Name = "PART_ENGINE", .UsedCount = 1};
    return engine.partDef()->StatModifiers.at(0).GetValue(engine.GetLevelScalar());
}

class Upgrades : public InGarage<> {
protected:
    void OpenParts(const PlayerChange& shape = {}) {
        LogIn([&](Account& player) {
            GiveFourParts(player);
            if (shape)
                shape(player);
        });
        UpgradeMenuController::OnPartUpgraded.Add(this, [this](std::string, int coins, int) { paid.push_back(coins); });
        Enter();
        Tap("PartsTab");
    }

    void ExpectEngineUpgrades(int count) {
        const Account stored = StoredPlayer();
        EXPECT_EQ(stored.GetPart("PART_ENGINE")->GetCurrentLevel(), count);
        EXPECT_EQ(stored.GetBalance("coins"), startingCoins - count * FirstPriceOfEngine());
    }

    std::vector<int> paid;
};

TEST_F(Upgrades, APartIsEquippedAndUpgradedAndTheKartsRecordFollows) {
    OpenParts();
    TapEach({"PART_ENGINE", "Equip"});
    EXPECT_EQ(OpenPopup(), "");
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 0"));

    Tap("Slot1");
    EXPECT_TRUE(Display::Shows("0.5%") && Display::Shows("+0.5%"));
    Tap("Upgrade");
    EXPECT_EQ(OpenPopup(), "");
    ExpectEngineUpgrades(1);
    EXPECT_THAT(paid, ElementsAre(FirstPriceOfEngine()));
    EXPECT_TRUE(Display::Shows("19/2"));
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 1"));

    TapEach({"PART_ENGINE", "Unequip"});
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), IsEmpty());
}

TEST_F(Upgrades, EachLevelOfAPartThatRaisesAStatRaisesItsNumber) {
    OpenParts();
    const KartManager& karts = *KartManager::Instance();
    for (BackendPart& part : User::Me()->Parts) {
        User::Me()->SelectPartsForKart("KART_KART", std::vector{part});
        const KartUpgradeType stat = part.partDef()->StatModifiers.at(0).UpgradeType;
        const auto shown = [&] {
            return karts.GetKartStatDisplayValue(stat, *karts.GetKartDef("KART_KART")->kartStats,
                                                 User::Me()->GetUpgradeTWithParts("KART_KART", stat, -1));
        };
        for (int level = 0; level < part.GetMaxLevel(); ++level) {
            const int before = shown();
            part.UsedCount += Shared::GetPartUpgradeCost(part.Name, level)->parts;
            EXPECT_GT(shown(), before) << part.Name << " " << level;
        }
    }
}

TEST_F(Upgrades, AFourthPartTakesTheChosenSlotOrNone) {
    OpenParts();
    for (const char* part : {"PART_ENGINE", "PART_GEARBOX", "PART_STEERING"}) {
        Finger().Press(Piece(part)).Hold(40).Lift();
        Settle();
    }
    TapEach({"PART_TURBO", "Equip"});
    ASSERT_EQ(OpenPopup(), "PartSelectorPopup");
    Tap("Close");
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 0", "PART_GEARBOX 0", "PART_STEERING 0"));

    TapEach({"PART_TURBO", "Equip", "Choice2"});
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 0", "PART_TURBO 0", "PART_STEERING 0"));

    Tap("Remove");
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_TURBO 0", "PART_STEERING 0"));
    TapEach({"PaintTab", "Slot3"});
    EXPECT_TRUE(UpgradeMenuController::Instance()->IsShown());
}

TEST_F(Upgrades, WhatCantBePaidIsNotAskedFor) {
    OpenParts([](Account& player) {
        player.Balance("coins") = 1;
        player.Parts.at(1).Count = 0;
        player.Parts.at(2).UsedCount = 9999;
    });
    TapEach({"PART_ENGINE", "Upgrade"});
    EXPECT_EQ(OpenPopup(), "MissingCurrencyPopup");
    for (const auto& [part, words] : {std::pair("PART_GEARBOX", "more in chests"), {"PART_STEERING", "MAX"}}) {
        TapEach({"Close", part, "Upgrade"});
        EXPECT_EQ(OpenPopup(), "UpgradePopup");
        EXPECT_TRUE(Mentions(words));
    }
    EXPECT_THAT(log, Not(HasSubstr("/economy/upgrade")));
}

TEST_F(Upgrades, ARefusalEndsTheWaitAndShowsWhatThePlayerReallyHas) {
    OpenParts();
    Tap("PART_ENGINE");
    ChangePlayer([](Account& player) { player.Parts.at(0).Count = 0; });
    Tap("Upgrade");
    ASSERT_TRUE(RunUntilReally([] { return OpenPopup() == "TextPopup"; }));
    Settle();
    Tap("Ok");
    EXPECT_EQ(OpenPopup(), "");
    EXPECT_TRUE(RunUntilReally([] { return Display::Shows("0/1"); }));
    ExpectEngineUpgrades(0);
    EXPECT_THAT(paid, IsEmpty());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr(Texts::Of("ERRORPOPUP_UPGRADE_FAILED"))));
}

TEST_F(Upgrades, PressingAgainWhileTheReplyIsLatePaysOnce) {
    OpenParts();
    Tap("PART_ENGINE");
    Net::patience = {};
    std::latch isBusy(1), mayAnswer(1);
    const std::jthread keepsServerBusy([&] {
        server->Run([&](ServerWorld&) {
            isBusy.count_down();
            mayAnswer.wait();
        });
    });
    isBusy.wait();
    const Ref<SceneObject> button = Piece("Upgrade");
    Finger().Tap(button).Tap(button);
    EXPECT_EQ(OpenPopup(), "LoadingPopup");
    Display::Press(Key::Escape);
    Settle();
    if (OpenPopup().empty())
        TapEach({"PART_ENGINE", "Upgrade"});
    mayAnswer.count_down();

    ASSERT_TRUE(RunUntilReally([&] { return !paid.empty() && !Backend::Instance()->IsSaving(); }));
    EXPECT_NE(OpenPopup(), "LoadingPopup");
    ExpectEngineUpgrades(1);
    EXPECT_THAT(paid, ElementsAre(FirstPriceOfEngine()));
}

TEST_F(Upgrades, AnUpgradeWhoseRepliesAreAllLostIsPaidOnceAndReachesTheRaceOfAPlayerWhoLeft) {
    OpenParts();
    TapEach({"PART_ENGINE", "Equip", "PART_ENGINE"});
    LossyLine line;
    line.repliesToLose = 1000;
    Tap("Upgrade");
    ASSERT_TRUE(RunUntilReally([] { return OpenPopup() == "TextPopup"; }));
    Settle();
    Tap("Ok");
    EXPECT_EQ(OpenPopup(), "");
    Display::Press(Key::Escape);
    Settle();
    ASSERT_NE(MenuStateController::Instance()->CurrentMenuState(), "GARAGE");
    ASSERT_EQ(User::Me()->GetPart("PART_ENGINE")->UsedCount, 0);

    line.repliesToLose = 0;
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->GetPart("PART_ENGINE")->UsedCount > 0; }));
    ExpectEngineUpgrades(1);
    TestRace::Load(TestRace::Short(0));
    EXPECT_FLOAT_EQ(SpeedFactorOf(*TestRace::OwnKart()->object), SpeedFactorOfUpgradedEngine());
    TakeErrors();
}

TEST_F(Upgrades, AKartFromTheRoadIsPresentedEvenIfAnotherReplyComesFirst) {
    LogIn();
    ChangePlayer([trophies = Shared::GetKartUnlockReward("KART_DIRT").TrophyCount](Account& player) {
        player.SkillRating = trophies;
    });
    OpenScene("mainmenu");
    Settle();
    ASSERT_TRUE(Ask("/economy/chest/onetime/leagueChest0/KART_KART/trophyroad")->IsSuccess());
    Refresh();
    PopupManager::Instance()->ClosePopup(true);
    MenuStateController::OpenMenu("GARAGE");
    Frames(100);
    ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "KART_UNLOCKED");
    EXPECT_TRUE(Display::Shows(KartManager::Instance()->GetKartDef("KART_DIRT")->GetLocalizedName()));
    Refresh();
    Tap("Continue");
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "GARAGE");
}

TEST_F(Upgrades, ALevelWonByExperienceIsToldOnceNoOtherPopupIsOpen) {
    OpenParts([](Account& player) { player.Kart("KART_KART").XP = 49; });
    TapEach({"PART_ENGINE", "Upgrade", "PART_TURBO"});
    Frames(250);
    ASSERT_EQ(OpenPopup(), "UpgradePopup");
    Tap("Close");
    ASSERT_EQ(OpenPopup(), "KartLevelPopup");
    EXPECT_TRUE(Display::Shows("49/50") && Mentions("+"));
    Frames(200);
    EXPECT_TRUE(Display::Shows("2/120"));
    EXPECT_FALSE(Mentions("+"));
    EXPECT_EQ(StoredPlayer().UserData["KART"]["LEVEL"], Json(2));
}

TEST_F(Upgrades, AKartsLevelIsBoughtWhileThePlayerCanPay) {
    int coins = 0, points = 0;
    OpenParts([](Account& player) { player.Balance("powerpoints") = 25; });
    ASSERT_TRUE(User::Me()->GetBackendCar("KART_KART")->CanLevelUp(coins, points));
    Tap("LevelUp");
    const Ref<SceneObject> confirm = Piece("Confirm");
    Finger().Tap(confirm).Tap(confirm);
    Settle();
    const Account stored = StoredPlayer();
    EXPECT_EQ(stored.GetUpgradeLevel("KART_KART"), 2);
    EXPECT_EQ(stored.UserData["KART"]["LEVEL"], Json(2));
    EXPECT_EQ(stored.GetBalance("coins"), startingCoins - coins);
    EXPECT_EQ(stored.GetBalance("powerpoints"), 25 - points);
    Tap("LevelUp");
    EXPECT_EQ(OpenPopup(), "");
}

TEST_F(Upgrades, ALockedKartSaysHowItIsWonAndOnlyALastBlueprintIsSold) {
    OpenParts([](Account& player) { player.Kart("KART_ROCKET").BlueprintCount = 7; });
    TapEach({"KartsTab", "KART_HOTROD"});
    EXPECT_TRUE(Mentions(fmt::format("Reach {} trophies", Shared::GetKartUnlockReward("KART_HOTROD").TrophyCount)));
    EXPECT_FALSE(Piece("Unlock")->ActiveInHierarchy() || Piece("LevelUp")->ActiveInHierarchy());
    for (const char* wayToParts : {"PartsTab", "Slot1"}) {
        Tap(wayToParts);
        EXPECT_FALSE(UpgradeMenuController::Instance()->IsShown());
    }
    EXPECT_TRUE(Display::Shows(fmt::format("7/{}", Shared::GetBlueprintCount("KART_ROCKET"))));

    ChangePlayer([](Account& player) { player.Kart("KART_ROCKET").BlueprintCount = 8; });
    Refresh();
    EXPECT_TRUE(Display::Shows(fmt::format("8/{}", Shared::GetBlueprintCount("KART_ROCKET"))));
}

TEST_F(Upgrades, TheLastBlueprintOffersItselfOnceAndItsKartIsPresentedAndSelected) {
    std::vector<std::string> revealed;
    KartUnlockMenuController::OnKartUnlocked.Add(this, [&](std::string kart) { revealed.push_back(kart); });
    LogIn();
    ChangePlayer([needed = Shared::GetBlueprintCount("KART_FORMULA")](Account& player) {
        player.Kart("KART_FORMULA").BlueprintCount = needed - 1;
        player.Balance("diamonds") = 0;
    });
    Refresh();
    Enter();
    ASSERT_EQ(OpenPopup(), "PurchasePopup");
    Tap("Buy");
    ASSERT_EQ(OpenPopup(), "MissingCurrencyPopup");
    Tap("Close");
    ASSERT_EQ(OpenPopup(), "PurchasePopup");

    ChangePlayer([](Account& player) { player.Balance("diamonds") = 1000; });
    Refresh();
    Enter();
    ASSERT_EQ(OpenPopup(), "");
    Piece("Karts")->Get<ScrollView>()->SetPosition({0, 0});
    TapEach({"KART_FORMULA", "Unlock"});
    Tap("Buy");
    ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "KART_UNLOCKED");
    EXPECT_EQ(GarageController::Instance()->kartDisplay->InChildren<KartDef>()->kartID, "KART_FORMULA");

    Tap("Continue");
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "GARAGE");
    EXPECT_THAT(revealed, ElementsAre("KART_FORMULA"));
    EXPECT_EQ(KartManager::Instance()->GetSelectedKart()->kartID, "KART_FORMULA");
    EXPECT_TRUE(StoredPlayer().IsUnlocked("KART_FORMULA"));
}

TEST_F(Upgrades, AKartBoughtByWhoDidntWaitIsPresentedOnTheirWay) {
    LogIn([](Account& player) { player.Balance("diamonds") = 1000; });
    ChangePlayer([](Account& player) {
        player.Kart("KART_FORMULA").BlueprintCount = Shared::GetBlueprintCount("KART_FORMULA") - 1;
    });
    Refresh();
    Enter();
    ASSERT_EQ(OpenPopup(), "PurchasePopup");
    LossyLine line;
    line.repliesToLose = Backend::maxResends;
    Finger().Tap(Piece("Buy"));
    ASSERT_EQ(OpenPopup(), "LoadingPopup");
    Display::Press(Key::Escape);
    MenuStateController::OpenMenu("MULTIPLAYER");
    ASSERT_TRUE(RunUntil([] { return User::Me()->IsUnlocked("KART_FORMULA"); }));
    Settle();
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "MULTIPLAYER");
    MenuStateController::OpenMenu("SINGLE_RACE");
    Frames(100);
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "KART_UNLOCKED");
    TakeErrors();
}

TEST_F(Upgrades, TheTutorialsLeaveOneButtonAtATimeAndThenAllAgain) {
    LogIn(GiveFourParts);
    Enter();
    MenuTutorialController::QueueTutorial("ENGINETUTORIAL");
    MenuTutorialController::Instance()->CheckTutorials();
    Settle();
    TapEach({"PartsTab", "PART_ENGINE", "Equip", "Close"});
    ASSERT_EQ(OpenPopup(), "UpgradePopup");
    TapEach({"Upgrade", "PART_ENGINE", "Upgrade", "Close"});
    ASSERT_EQ(OpenPopup(), "UpgradePopup");
    Tap("Equip");
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 1"));

    MenuTutorialController::Instance()->OnCloseButton();
    Settle();
    TapEach({"PART_GEARBOX", "Close", "PART_GEARBOX", "Upgrade"});
    EXPECT_EQ(StoredPlayer().GetPart("PART_GEARBOX")->UsedCount, 1);
}

TEST_F(Upgrades, ALessonLeftWithoutThePressOnItsButtonIsGivenAgain) {
    LogIn(GiveFourParts);
    MenuTutorialController::QueueTutorial("ENGINETUTORIAL");
    for (const char* button : {"Upgrade", "Equip"}) {
        Enter();
        TapEach({"PartsTab", "PART_ENGINE"});
        // The game is closed and started again.
        LogIn();
        Enter();
        TapEach({"PartsTab", "PART_ENGINE"});
        PopupManager::Instance()->TextPopup("News", "Hello");
        Settle();
        TapEach({"Ok", "PART_ENGINE", button});
    }
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 1"));
    EXPECT_TRUE(MenuTutorialController::IsRunning("TRY_ENGINE"));
}

TEST_F(Upgrades, TheirLessonIsGivenAgainWhenTheServerWasAway) {
    LogIn(GiveFourParts);
    Enter();
    MenuTutorialController::QueueTutorial("ENGINETUTORIAL");
    MenuTutorialController::Instance()->CheckTutorials();
    Settle();
    TapEach({"PartsTab", "PART_ENGINE"});
    {
        LossyLine line;
        line.requestsToLose = 1000;
        Tap("Upgrade");
        ASSERT_TRUE(RunUntil([] { return OpenPopup() == "TextPopup"; }));
    }
    TakeErrors();
    Settle();
    Tap("Ok");
    EXPECT_TRUE(MenuTutorialController::IsRunning("ENGINETUTORIAL"));
    TapEach({"PART_ENGINE", "Upgrade"});
    EXPECT_TRUE(MenuTutorialController::IsRunning("EQUIPTUTORIAL"));
}

TEST_F(Upgrades, EnterAloneLeadsThroughTheTutorials) {
    LogIn(GiveFourParts);
    Enter();
    Display::Press(Key::Right);
    MenuTutorialController::QueueTutorial("ENGINETUTORIAL");
    MenuTutorialController::Instance()->CheckTutorials();
    Settle();
    for (const char* framed : {"PartsTab", "PART_ENGINE", "Upgrade", "PART_ENGINE", "Equip"}) {
        ASSERT_TRUE(KeyPointer::Instance()->Chosen()) << framed;
        EXPECT_EQ(KeyPointer::Instance()->Chosen()->object->name, framed);
        Display::Press(Key::Enter);
        Settle();
    }
    EXPECT_THAT(PartsInKartRecord(StoredPlayer()), ElementsAre("PART_ENGINE 1"));
}

float MeanLapTime() {
    constexpr int laps = 4;
    const Autopilot autopilot("RivalSkills/Steady", Autopilot::Upgrades::OfPlayer);
    float sum = 0;
    for (int seed = 0; seed < laps; ++seed) {
        Random::rules = Random(seed);
        TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = "Test_Loop"});
        TestRace::Start();
        EXPECT_TRUE(TestEngine::RunUntil([] { return TestRace::OwnKart()->GetCompletedLaps() > 0; }, 120));
        sum += TestRace::OwnKart()->GetLaps().at(0).GetLapTime();
    }
    return sum / laps;
}

TEST_F(Upgrades, AnEngineWithThreeUpgradesAndKartLevelsEachShortenTheNextLap) {
    // Drifts and pick-ups would move a lap by a second. Without them only the line differs, by the seed.
    WriteContent("RivalSkills/Steady.json",
                 R"({"type": "AIDef", "difficulty": 1, "driftDifficulty": 0, "driftBoostDifficulty": 0,
        "shortcutDifficulty": 0, "maxSpeedUpMultiplier": 1, "maxSlowDownMultiplier": 1, "nostartBoostChance": 1,
        "startBoost1Chance": 0, "startBoost2Chance": 0, "startBoost3Chance": 0, "startBoostExplosionChance": 0,
        "boostPadChance": 0, "itemBoxChance": 0, "coinChance": 0})");
    OpenParts();
    float lapTime = MeanLapTime();
    const auto secondsGainedBy = [&](std::initializer_list<const char*> presses) {
        Enter();
        TapEach(presses);
        const float before = std::exchange(lapTime, MeanLapTime());
        return before - lapTime;
    };
    // About 0.4 s each.
    EXPECT_GT(secondsGainedBy(
                  {"PartsTab", "PART_ENGINE", "Equip", "Slot1", "Upgrade", "Slot1", "Upgrade", "Slot1", "Upgrade"}),
              0.2f);
    EXPECT_GT(secondsGainedBy({"LevelUp", "Confirm", "LevelUp", "Confirm"}), 0.1f);
}

using UpgradesOnline = InGarage<OnlineRaceTest>;

TEST_F(UpgradesOnline, TheOtherPlayerBuildsTheKartWithItsUpgradedPart) {
    GoOnline(Players::Two);
    ChangePlayer(GiveFourParts);
    Refresh();
    Enter();
    TapEach({"PartsTab", "PART_ENGINE", "Equip", "PART_ENGINE", "Upgrade"});
    Leave();
    EnterLeagueRace();
    const auto speedFactorOfPlayer = [](const Json& id) {
        for (const std::shared_ptr<Player>& player : GameHelper::Instance()->GetRoom()->Clients)
            if (!player->IsBot && Json(player->User->Id) == id)
                return SpeedFactorOf(*player->Kart());
        return 0.0f;
    };
    EXPECT_FLOAT_EQ(other.Run(speedFactorOfPlayer, User::Me()->Id).As<float>(), SpeedFactorOfUpgradedEngine());
}

using PartsInRace = GameTest;

TEST_F(PartsInRace, EveryPartChangesTheKartAndItsLevelsChangeItFurther) {
    const auto kartWith = [](const std::vector<BackendPart>& parts) {
        User::Me()->Parts = parts;
        User::Me()->SelectPartsForKart("KART_KART", parts);
        KartManager::Instance()->SelectKart("KART_KART");
        TestRace::Load(TestRace::Short(0));
        const KartPhysicsSettings& kart = *TestRace::OwnKart()->Get<KartPhysicsSettings>();
        return std::tuple(kart.Parts(), kart.maxSpeed, kart.GetRawAcceleration(), kart.GetTurnSpeed(),
                          kart.nitroStrength);
    };
    const auto plain = kartWith({});
    ASSERT_TRUE(kartWith({}) == plain);
    for (const std::string& name : Shared::GetPartList()) {
        const auto found = kartWith({{.Name = name}});
        EXPECT_FALSE(found == plain) << name;
        EXPECT_FALSE(kartWith({{.Name = name, .UsedCount = 1}}) == found) << name;
    }
}

TEST(UpgradePopup, WritesTwoSignificantDigits) {
    for (const auto& [value, text] : {std::pair(0.153, "0.15"),
                                      {12.345, "12"},
                                      {5, "5"},
                                      {0.0456, "0.046"},
                                      {0, "0.0"},
                                      {-0.5, "-0.5"},
                                      {12.5, "12"},
                                      {37.5, "38"},
                                      {99.9, "100"},
                                      {154, "150"}})
        EXPECT_EQ(UpgradePopupHelper::RoundToSignificantDigits(value, 2), text);
}

} // namespace
