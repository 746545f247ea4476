#include "engine/documents/Texts.h"
#include "progression/events/EventManager.h"
#include "support/Display.h"
#include "support/HubTest.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr double hour = 3600, day = 24 * hour;

/// The tests begin on a Wednesday at noon. A league event runs that weekend, and a party the next.
class Weekends : public HubTest {
protected:
    void GoTo(double seconds) {
        EnterMenu([](Account& player) {
            player.SkillRating = 640;
            player.Balance("coins") = 1000;
        });
        PassTime(seconds);
        Backend::Instance()->Login();
        ASSERT_TRUE(RunUntil([] { return !Backend::Instance()->IsLoggingIn && !Backend::Instance()->IsRequesting; }));
        Open("SINGLE_RACE");
        Open("MULTIPLAYER");
        PopupManager::Instance()->ClosePopup(true);
    }

    void MeetChallenge() {
        ChangePlayer([](Account& player) {
            QuestData::QuestSlot& quest = player.QuestData.Quests.at(2).at(0);
            quest.Progress = quest.TargetProgress;
        });
        Refresh();
    }
};

TEST_F(Weekends, EveryChestOfAPartyIsClaimedByPressesAndThenHomesMarkIsGone) {
    GoTo(9 * day);
    for (int chest = 0; chest < 3; ++chest) {
        SCOPED_TRACE(chest);
        EXPECT_FALSE(Shown("Party/Reward"));
        MeetChallenge();
        ASSERT_TRUE(Shown("Party/Reward"));
        EXPECT_EQ(Tap(Shown("Modes/Party")), "PARTY");
        Tap(Shown("Task/Claim"));
        Collect("PARTY");
        EXPECT_EQ(StoredPlayer().PartyProgress->CurrentChallenge, chest + 1);
        EXPECT_FALSE(Shown("Task/Claim"));
        Open("MULTIPLAYER");
    }
    EXPECT_FALSE(Shown("Party/Reward"));
}

TEST_F(Weekends, APartyWithoutLivesSellsNewOnesAndItsEndLeadsHome) {
    GoTo(9 * day);
    ChangePlayer([](Account& player) { player.PartyProgress->LivesLeft = 0; });
    Refresh();
    Tap(Shown("Modes/Party"));
    EXPECT_FALSE(Shown("Party/Race"));
    const int coins = StoredPlayer().Balance("coins");
    Tap(Shown("BuyLives"));
    ASSERT_TRUE(RunUntil([] { return bool(Shown("Party/Race")); }));
    EXPECT_EQ(StoredPlayer().PartyProgress->LivesLeft, 3);
    EXPECT_EQ(StoredPlayer().Balance("coins"), coins - 150);

    PassTime(3 * day);
    EXPECT_TRUE(RunUntil([] { return Settle() == "MULTIPLAYER"; }, 70));
    EXPECT_FALSE(Shown("Modes/Party/Button"));
}

TEST_F(Weekends, PartiesLeaveHomeWhileTheyAreSwitchedOff) {
    GoTo(9 * day);
    ASSERT_TRUE(Shown("Modes/Party/Button"));
    ChangeGameData([](Json& data) { data.Find("PartySettings")->Set("PartyMainMenuButtonEnabled", false); });
    Shared::Instance()->UpdateShared(true, true);
    EXPECT_TRUE(RunUntilReally([] { return !Shown("Modes/Party"); }));
}

TEST_F(Weekends, APartyIsAnnouncedTwoDaysBefore) {
    GoTo(8 * day);
    EXPECT_EQ(Tap(Shown("Modes/Party")), "MULTIPLAYER");
    EXPECT_THAT(TextOf("ToolTip"), testing::StartsWith("Mirror sprint starts in 12h"));
    Texts::SetLanguage("ru");
    EXPECT_TRUE(Display::Shows("Зеркальный спринт"));
}

TEST_F(Weekends, ALeagueEventShowsUntilItEnds) {
    GoTo(2 * day);
    EXPECT_EQ(EventManager::CurrentEvent(), "FastChest");
    EXPECT_THAT(TextOf("Event/Time"), testing::StartsWith("59h 59m"));
    Tap(Shown("Event/Plate"));
    EXPECT_TRUE(TextOf("ToolTip").ends_with("Chests unlock in half the time."));
    PassTime(3 * day);
    EXPECT_TRUE(RunUntil([] { return !Shown("Event/Plate"); }));
    EXPECT_EQ(EventManager::CurrentEvent(), "");
}

} // namespace
