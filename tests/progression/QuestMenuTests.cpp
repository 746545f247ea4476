#include "backend/data/Shared.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "services/ads/AdManager.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

class QuestMenu : public HubTest {
protected:
    static QuestData::QuestSlot Quest(const char* id, int progress, int target) {
        QuestData::QuestSlot slot;
        slot.QuestId = id;
        slot.Progress = progress;
        slot.TargetProgress = target;
        return slot;
    }

    /// Presses what opens a chest in the popup, and goes on until that is empty.
    void OpenChestOf(const char* button) {
        EmptyChestOf(button);
        Settle();
        Frames(30);
    }

    void EmptyChestOf(const char* button) {
        PressInPopup(button);
        ASSERT_TRUE(AwaitScreen(ChestOpenMenuController::menuState));
        const Ref<ChestOpenMenuController> chest = ChestOpenMenuController::Instance();
        ASSERT_TRUE(RunUntil([&] {
            chest->ShowNextCard();
            if (Shown("Summary/Claim"))
                chest->OnClaimButton();
            return !chest->IsActiveAndEnabled();
        }));
    }
};

TEST_F(QuestMenu, TheBadgeShowsAsLongAsTwoPressesLeadToAReward) {
    EnterMenu([](Account& player) {
        player.QuestData.Quests = {{Quest("X_LAPS", 4, 9), Quest("BEAT_X", 10, 10), Quest("X_WINS", 0, 2)}, {}, {}};
    });
    Frames(100);
    for (const char* reward : {"Claim", "Claimable"}) {
        ASSERT_TRUE(Shown("Goals/Quests/Unclaimed")) << reward;
        if (OpenPopupName().empty())
            Tap(Shown("Goals/Quests"));
        ASSERT_EQ(OpenPopupName(), "QuestPopup");
        OpenChestOf(reward);
        EXPECT_TRUE(RunUntil([] { return OpenPopupName() == "QuestPopup"; }));
        EXPECT_FALSE(Shown(reward));
    }
    Frames(100);
    EXPECT_FALSE(Shown("Goals/Quests/Unclaimed"));
    EXPECT_EQ(StoredPlayer().QuestCounter, 1);

    // The new ones come by themselves.
    PassTime(Shared::sharedData().Quests.DailyWaitTimeSeconds + 1);
    ASSERT_TRUE(RunUntil([] { return User::Me()->QuestData.GetDailyQuests()[1].QuestId != "BEAT_X"; }));
    Frames(100);
    EXPECT_TRUE(Shown("Claimable"));
    EXPECT_TRUE(Shown("Goals/Quests/Unclaimed"));
}

TEST_F(QuestMenu, IsPointedOutBeforeTheNextRewardWhenThePlayerComesHome) {
    EnterMenu([](Account& player) { player.QuestData.Quests = {{Quest("BEAT_X", 10, 10)}, {}, {}}; });
    Open("SINGLE_RACE");
    Open("MULTIPLAYER");
    const auto swells = [](const char* name) {
        return RunUntil([=] { return Shown(name) && Shown(name)->transform->LocalScale().x > 1.2f; }, 2);
    };
    EXPECT_TRUE(swells("Goals/Quests/Unclaimed"));
    EXPECT_TRUE(swells("Marker/Picture"));
}

TEST_F(QuestMenu, ComesBackOnceTheHomeScreenHasHadItsSay) {
    EnterMenu([](Account& player) { player.QuestData.Quests = {{Quest("BEAT_X", 10, 10)}, {}, {}}; });
    ChangePlayer([](Account& player) { player.AdminMessage = "Hello"; });
    Tap(Shown("Goals/Quests"));
    OpenChestOf("Claim");
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    PressInPopup("Ok");
    EXPECT_TRUE(RunUntil([] { return OpenPopupName() == "QuestPopup"; }));
}

TEST_F(QuestMenu, DoesNotComeBackAfterAnotherChestWhenItsOwnHasFailed) {
    EnterMenu([](Account& player) {
        player.QuestData.Quests = {{Quest("BEAT_X", 10, 10)}, {}, {}};
        GiveChest(player, "raceChestSmall", ChestState::OPENING);
    });
    Tap(Shown("Goals/Quests"));
    {
        LossyLine line;
        line.requestsToLose = 100;
        PressInPopup("Claim");
        ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    }
    TakeErrors();
    PopupManager::Instance()->ClosePopup();
    ASSERT_TRUE(AwaitScreen("MULTIPLAYER"));
    EmptyChestOf("ChestSlot0");
    Settle();
    Frames(150);
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(QuestMenu, DoesNotComeBackToWhoHasGoneOnAtOnce) {
    EnterMenu([](Account& player) { player.QuestData.Quests = {{Quest("BEAT_X", 10, 10)}, {}, {}}; });
    Tap(Shown("Goals/Quests"));
    EmptyChestOf("Claim");
    EXPECT_EQ(Open("SINGLE_RACE"), "SINGLE_RACE");
    Frames(150);
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(QuestMenu, ATokenAndAnAdvertisementBringAnotherQuest) {
    EnterMenu([](Account& player) {
        player.Balance("questRerollToken") = 1;
        player.QuestData.Quests = {{Quest("X_LAPS", 4, 9), Quest("BEAT_X", 10, 10), Quest("X_WINS", 2, 2)}, {}, {}};
    });
    ASSERT_TRUE(RunUntil([] { return AdManager::Instance()->IsRewardedAdAvailable(); }, 15));
    Tap(Shown("Goals/Quests"));
    PressInPopup("Reroll");
    ASSERT_TRUE(TopLayer::IsOpen());
    ASSERT_TRUE(RunUntil([] { return User::Me()->GetBalance("questRerollToken") == 0; }, 15));
    EXPECT_NE(User::Me()->QuestData.GetDailyQuests()[0].QuestId, "X_LAPS");
    EXPECT_EQ(OpenPopupName(), "QuestPopup");
}

} // namespace
