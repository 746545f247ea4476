/*
 * Checks the calendar of daily gifts and the greeting after a long absence, by moving the clock
 * and visiting the menu again. The popups come up by themselves on such a visit, so the tests wait
 * for them instead of opening them. What was really given is read from the player stored on the
 * server.
 */
#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/rewards/DailyLoginRewardPopupController.h"
#include "engine/documents/Texts.h"
#include "services/ads/AdManager.h"
#include "support/HubTest.h"

#include <cstdlib>
#include <ctime>

namespace {

using testing::ElementsAre;

constexpr double hour = 3600, day = 24 * hour;

/// By the clock of some place, where the tests begin at noon of Greenwich.
class LoginRewards : public HubTest {
protected:
    // The zone belongs to the whole process, so without this it would carry over to the tests that
    // follow.
    ~LoginRewards() override { SetTimeZone("UTC"); }

    static void SetTimeZone(const char* zone) {
        setenv("TZ", zone, 1);
        // Makes the C library take up the changed variable.
        tzset();
    }

    void Begin() {
        LogIn([](Account& player) { player.SkillRating = 60; });
        // A static that outlives the menu, so it is put back before the first visit.
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        VisitMenu();
    }

    /// As after a race.
    static void VisitMenu() {
        ASSERT_TRUE(OpenScene("mainmenu"));
        Settle();
    }

    // Has its own short limit, because several tests expect the calendar to stay closed and would
    // otherwise wait in vain for long.
    static bool DoesCalendarOpen() {
        return RunUntil([] { return OpenPopupName() == "DailyRewardPopup"; }, 2);
    }

    // Adds an entry for each state that is active, so a list of exactly seven also shows that no
    // card is in two states at once.
    static std::vector<std::string> Cards() {
        std::vector<std::string> states;
        for (const auto& card : Shown("Days")->AllInChildren<DailyRewardCardController>())
            for (const char* state : {"Today", "Claimed", "Missed", "Later"})
                if (card->object->Find(state)->ActiveSelf())
                    states.emplace_back(state);
        return states;
    }
};

TEST_F(LoginRewards, TheCalendarOpensOnceADayAndPaysThatDaysChest) {
    // Midnight is at 8:00 in Greenwich, and so twenty hours after the test's noon.
    SetTimeZone("PST8");
    Begin();
    ASSERT_TRUE(DoesCalendarOpen());
    EXPECT_THAT(Cards(), ElementsAre("Today", "Later", "Later", "Later", "Later", "Later", "Later"));
    EXPECT_EQ(TextOf("Day/Time"), "Take it within\n19h 59m");
    PressInPopup("Answers/Claim");
    Collect();
    EXPECT_EQ(StoredPlayer().hidden.loginDaysClaimed, 1);
    // The test begins at 4:00 local time, so this is 23:00 of the same day and nothing new is due.
    PassTime(19 * hour);
    VisitMenu();
    EXPECT_FALSE(DoesCalendarOpen());

    // Leads from 23:00 to 1:00 on the third day. The second day passes without a visit and so
    // counts as missed.
    PassTime(2 * hour + day);
    VisitMenu();
    ASSERT_TRUE(DoesCalendarOpen());
    EXPECT_THAT(Cards(), ElementsAre("Claimed", "Missed", "Today", "Later", "Later", "Later", "Later"));
    PressInPopup("Answers/Claim");
    Collect();
    // Each day has its own bit, the first day the lowest. Days one and three give 0b101, and the
    // missed second day later fills the gap to 0b111.
    EXPECT_EQ(StoredPlayer().hidden.loginDaysClaimed, 0b101);

    // For the missed day an advertisement has to be watched.
    ASSERT_TRUE(DoesCalendarOpen());
    ASSERT_TRUE(RunUntil([] { return AdManager::Instance()->IsRewardedAdAvailable(); }, 40));
    PressInPopup("Missed/Watch");
    Collect();
    EXPECT_EQ(StoredPlayer().hidden.loginDaysClaimed, 0b111);

    PassTime(7 * day);
    VisitMenu();
    ASSERT_TRUE(DoesCalendarOpen());
    // This is the tenth day since the start. Weeks counted on from the first day would make it the
    // third card, so the new calendar has to begin with the day of the visit.
    EXPECT_EQ(Cards().front(), "Today");
}

// After the failed claim, coming back to the menu must not bring the calendar up while the server
// is away. Once the server runs again, it has to open without another visit.
TEST_F(LoginRewards, AGiftThatCouldntBeFetchedIsOfferedAgainOnceTheServerIsBack) {
    Begin();
    ASSERT_TRUE(DoesCalendarOpen());
    StopServer();
    PressInPopup("Answers/Claim");
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    PressInPopup("TextPopup/Ok");
    Open("GARAGE");
    Open("MULTIPLAYER");
    EXPECT_FALSE(DoesCalendarOpen());
    StartServer();
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "DailyRewardPopup"; }, 15));
    PressInPopup("Answers/Claim");
    Collect();
    EXPECT_EQ(StoredPlayer().hidden.loginDaysClaimed, 1);
    TakeErrors();
}

TEST_F(LoginRewards, TheCalendarWaitsForTheLoginOfAGameThatBeginsInTheMenu) {
    Begin();
    PassTime(day);
    // Unlike in the test below, the login isn't awaited, so the menu opens before the player is
    // known and the calendar has to come up afterwards.
    StartGame(port);
    VisitMenu();
    EXPECT_TRUE(DoesCalendarOpen());
}

TEST_F(LoginRewards, AWeekAwayIsWelcomedOnceWithWhatTheServerHasGiven) {
    Begin();
    const int coins = StoredPlayer().Balance("coins");
    PassTime(8 * day);
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    VisitMenu();
    EXPECT_EQ(OpenPopupName(), "LoginRewardPopup");
    EXPECT_EQ(TextOf("LoginRewardPopup/Heading"), Texts::Of("LOGIN_REWARD_WELCOME_BACK"));
    // The gift is already in the stored balance before the popup is answered, so the popup only
    // tells of it.
    EXPECT_GT(StoredPlayer().Balance("coins"), coins);
    PressInPopup("LoginRewardPopup/Ok");
    VisitMenu();
    EXPECT_NE(OpenPopupName(), "LoginRewardPopup");
}

} // namespace
