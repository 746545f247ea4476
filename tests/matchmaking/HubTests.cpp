#include "backend/data/Shared.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "engine/device/Screen.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/render/SpriteRenderer.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "services/ads/AdManager.h"
#include "services/platform/LocalSignIn.h"
#include "services/platform/Services.h"
#include "social/profile/DriverName.h"
#include "startup/Startup.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/TutorialQueue.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {

class Hub : public HubTest {
protected:
    Hub() {
        ChangeGameData([](Json& data) {
            data.Set("Leagues", Json::ParseOrThrow(R"([{"FriendlyName": "Rookie", "ID": "ROOKIE", "StartRank": 0},
                {"FriendlyName": "Bronze I", "ID": "BRONZE_I", "StartRank": 400},
                {"FriendlyName": "Bronze II", "ID": "BRONZE_II", "StartRank": 601}])"));
            data.Set("Levels", Json::ParseOrThrow(R"([{"LevelName": "City_Speedway", "MinRank": 0}])"));
            data.Set("LeagueRewards", Json::ParseOrThrow(R"([{"Sprite": "timetrial", "TrophyCount": 420},
                {"ItemID": "leagueChest0", "Sprite": "kart", "TrophyCount": 550}])"));
        });
    }

    void Begin(int trophies) {
        EnterMenu([=](Account& player) { player.SkillRating = trophies; });
    }

    /// Leaves the home screen and comes back, with `meanwhile` done to the player on the server.
    void ComeBack(const PlayerChange& meanwhile = [](Account&) {}) {
        Open("SINGLE_RACE");
        ChangePlayer(meanwhile);
        Refresh();
        Open("MULTIPLAYER");
    }

    void ComeBackWith(int trophies) {
        ComeBack([=](Account& player) { player.SkillRating = trophies; });
    }

    /// Each count that the header shows in the next seconds.
    static std::vector<int> CountsShown() {
        std::vector<int> counts;
        for (int frame = 0; frame < 200; ++frame, Frames())
            if (const int shown = std::stoi(TextOf("Profile/Count")); counts.empty() || counts.back() != shown)
                counts.push_back(shown);
        return counts;
    }
};

TEST_F(Hub, FliesInOnlyTrophiesAboveTheMostThatItHasShown) {
    Begin(500);
    ComeBackWith(480);
    EXPECT_THAT(CountsShown(), ElementsAre(480));
    ComeBackWith(501);
    EXPECT_THAT(CountsShown(), ElementsAre(500, 501));
    ComeBackWith(508);
    const std::vector<int> counts = CountsShown();
    // Two trophies may land in one frame.
    EXPECT_THAT(counts, testing::IsSubsetOf({501, 503, 505, 508}));
    EXPECT_EQ(counts.back(), 508);
}

TEST_F(Hub, OwesTheTrophiesToAPlayerWhoLeavesEarlyAndFliesInThoseThatComeLate) {
    Begin(500);
    ComeBackWith(501);
    ComeBack();
    EXPECT_THAT(CountsShown(), ElementsAre(500, 501));

    ChangePlayer([](Account& player) { player.SkillRating = 502; });
    Refresh();
    EXPECT_THAT(CountsShown(), ElementsAre(501, 502));

    ComeBackWith(503);
    ASSERT_TRUE(RunUntil([] { return ProfileItem::oldSkillRating == 503; }));
    ChangePlayer([](Account& player) { player.SkillRating = 504; });
    Refresh();
    EXPECT_TRUE(RunUntil([] { return TextOf("Profile/Count") == "504"; })) << "came during the flight";
}

TEST_F(Hub, AsksAGuestForAName) {
    EnterMenu();
    ChangePlayer([](Account& player) { player.hidden.isNameless = true; });
    Backend::Instance()->Login();
    ASSERT_TRUE(RunUntil([] { return DriverName::isWanted; }));
    ComeBack();
    ASSERT_EQ(OpenPopupName(), "InputPopup");
    Frames(15);
    const Ref<TextInput>& field = PopupManager::Instance()->CurrentOpenPopup()->input;
    EXPECT_EQ(field->GetText(), "");
    field->SetText("Pat");
    StopServer();
    Tap(Shown("InputPopup/Ok"));
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    TakeErrors();
    StartServer();
    PressInPopup("TextPopup/Ok");
    ComeBack();
    ASSERT_EQ(OpenPopupName(), "InputPopup");
    field->SetText("Pat");
    PressInPopup("InputPopup/Ok");
    ASSERT_TRUE(RunUntil([] { return TextOf("Profile/Name") == "Pat"; }));
    EXPECT_EQ(StoredPlayer().Username, "Pat");
    ComeBack();
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(Hub, ANewLeagueWaitsForItsTrophiesAndALessonForTheLeague) {
    Begin(390);
    Settings::Remove("tutorial_trophy_road_shown");
    ComeBackWith(430);
    Tap(Shown("People/Settings"));
    Frames(300);
    EXPECT_TRUE(LeagueManager::Instance()->HasNewLeague) << "it came behind the popup";
    PopupManager::Instance()->ClosePopup();
    ASSERT_TRUE(RunUntil([] { return !LeagueManager::Instance()->HasNewLeague; }));
    EXPECT_EQ(TextOf("Profile/Count"), "430");
    EXPECT_FALSE(MenuTutorialController::Instance()->IsTutorial());
    EXPECT_EQ(Settle(), "LEAGUE_UP");
    Open("MULTIPLAYER");
    EXPECT_TRUE(MenuTutorialController::IsRunning("TROPHY_ROAD"));
}

TEST_F(Hub, AddsALessonToOneThatLeadsElsewhereAndLosesNeither) {
    Begin(500);
    MenuTutorialController::QueueTutorial("ENGINETUTORIAL");
    MenuTutorialController::Instance()->CheckTutorials();
    ASSERT_TRUE(MenuTutorialController::IsRunning("ENGINETUTORIAL"));
    Settings::Remove("tutorial_trophy_road_shown");
    ComeBack();
    EXPECT_THAT(TutorialQueue::Entries(), testing::IsSupersetOf({"ENGINETUTORIAL", "TROPHY_ROAD"}));
}

TEST_F(Hub, ShowsALeagueThatIsReachedAgainWhileItLiesOpen) {
    Begin(605);
    ComeBackWith(590);
    ChangePlayer([](Account& player) { player.SkillRating = 603; });
    Refresh();
    EXPECT_TRUE(AwaitScreen("LEAGUE_UP"));
}

TEST_F(Hub, LetsTheTrophiesLandBeforeAMessageHidesThemOrALessonDarkensThem) {
    Begin(500);
    ComeBack([](Account& player) {
        player.SkillRating = 510;
        player.AdminMessage = "Drive safely";
    });
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    EXPECT_EQ(TextOf("Profile/Count"), "510");
    PopupManager::Instance()->ClosePopup(true);

    Settings::Remove("tutorial_trophy_road_shown");
    ComeBackWith(530);
    ASSERT_TRUE(RunUntil([] { return MenuTutorialController::IsRunning("TROPHY_ROAD"); }));
    EXPECT_EQ(TextOf("Profile/Count"), "530");
}

TEST_F(Hub, LeavesTheCalendarToTheNextVisitIfItHasTurnedUpBehindAMessage) {
    Begin(500);
    PassTime(24 * 3600);
    ComeBack([](Account& player) {
        player.SkillRating = 510;
        player.AdminMessage = "Drive safely";
    });
    DailyLoginRewardManager::Instance()->GetDailyLoginRewardChestsAndStatuses();
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    PopupManager::Instance()->ClosePopup(true);
    Frames(50);
    EXPECT_EQ(OpenPopupName(), "");
    ComeBack();
    EXPECT_TRUE(RunUntil([] { return OpenPopupName() == "DailyRewardPopup"; }));
}

TEST_F(Hub, KeepsAGiftThatWaitsForWhoGoesOnAtOnce) {
    Begin(500);
    Open("SINGLE_RACE");
    CurrencyAnimationController& counters = *CurrencyAnimationController::Instance();
    counters.CacheCurrencyCount();
    ChangePlayer([](Account& player) { player.Balance("coins") += 5; });
    Refresh();
    counters.SetNewCurrencies();
    LoginRewardHelper::SetReceivedLoginReward(Shared::sharedData().LoginRewards.at(0).Id);
    MenuStateController::OpenMenu("MULTIPLAYER");
    Frames(12);
    EXPECT_EQ(Open("TIME_TRIAL"), "TIME_TRIAL");
    counters.ExecuteAnimations();
    Frames(150);
    EXPECT_EQ(OpenPopupName(), "");
    Open("MULTIPLAYER");
    EXPECT_TRUE(RunUntil([] { return OpenPopupName() == "LoginRewardPopup"; }));
}

TEST_F(Hub, ShowsTheWayToTheNextRewardAndOnlyOffersWhatCanBeClaimed) {
    Begin(485);
    EXPECT_EQ(TextOf("Road/Goal"), "485/550");
    EXPECT_FLOAT_EQ(Shown("Road/Fill")->Get<Image>()->Fill(), 0.5f);
    EXPECT_EQ(Shown("Marker")->Get<ProfileAreaReward>()->RewardRank, 550);
    EXPECT_FLOAT_EQ(Shown("Marker")->Get<RectTransform>()->AnchorMin().x, 0.75f);
    EXPECT_FALSE(Shown("Road/Claim") || Shown("Gift"));

    ComeBackWith(560);
    EXPECT_FALSE(Shown("Road/Claim") || Shown("Gift")) << "before the trophies have landed";
    CountsShown();
    EXPECT_TRUE(Shown("Road/Claim") && Shown("Gift"));
    EXPECT_FALSE(Shown("Marker") || Shown("Profile/Badge"));

    ComeBack([](Account& player) { player.ClaimedChests = {"leagueChest0"}; });
    EXPECT_FALSE(Shown("Road/Claim") || Shown("Gift") || Shown("Marker"));
    EXPECT_TRUE(Shown("Profile/Badge"));
}

TEST_F(Hub, LeadsToAWaitingRewardThatThePlayerHasLeftFarBehind) {
    Begin(900);
    for (const char* button : {"Road", "Gift"}) {
        ASSERT_EQ(Tap(Shown(button)), "ARENA_VIEW");
        EXPECT_TRUE(RunUntil([] {
            const Ref<SceneObject> card = Shown("leagueChest0/Card");
            return card && Finger::On(card).x > 0.25f * float(Screen::Width());
        })) << button;
        Open("MULTIPLAYER");
    }
}

TEST_F(Hub, BringsUpOneThingAVisitAndEachOnce) {
    Begin(500);
    std::vector<std::string> seen;
    PopupManager::OnPopupOpened.Add(this, [&](const std::string&) {
        seen.push_back(PopupManager::Instance()->CurrentOpenPopup()->content->GetText());
    });
    MenuTutorialController::OnMenuTutorialOpened.Add(this, [&](const std::string& id) { seen.push_back(id); });
    for (const char* lesson : {"tutorial_adventure_shown", "tutorial_trophy_road_shown"})
        Settings::Remove(lesson);
    Settings::Set("ShowDisconnectPopup", 1);
    ChangePlayer([](Account& player) { player.AdminMessage = "Drive safely"; });

    for (std::size_t visit = 1; visit <= 5; ++visit) {
        ComeBack();
        EXPECT_LE(seen.size(), visit);
        PopupManager::Instance()->ClosePopup(true);
        MenuTutorialController::Instance()->OnCloseButton();
    }
    EXPECT_THAT(seen, ElementsAre("Drive safely", HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED")),
                                  "MODE_ADVENTURE", "TROPHY_ROAD"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"))));
}

TEST_F(Hub, DuringTheFirstCupCountsItsRacesAndTeachesItsChests) {
    entry = Game::Entry::FromTheStart;
    const struct {
        std::string chest;
        ChestState state;
        std::string lesson;
    } cases[] = {{"ftueLeagueChest1", ChestState::CLOSED, "FTUE_CHEST_1"},
                 {"ftueLeagueChest2", ChestState::CLOSED, "FTUE_CHEST_2"},
                 {"ftueLeagueChest2", ChestState::OPENING, "FTUE_CHEST_GENERIC"},
                 {"ftueLeagueChest4", ChestState::OPENING, "RACE_BUTTON_NOTEXT"}};
    LogIn([](Account& player) {
        player.SkillRating = 10;
        player.Career = {{.CupId = 4, .TrackId = 0, .RewardBits = 7}};
        player.ClaimedChests = {"ftueLeagueChest1"};
    });
    for (const auto& [chest, state, lesson] : cases) {
        ChangePlayer([&](Account& player) {
            player.Chests.clear();
            GiveChest(player, chest, state);
        });
        Refresh();
        ASSERT_TRUE(OpenScene("mainmenu"));
        EXPECT_TRUE(RunUntil([&] { return MenuTutorialController::IsRunning(lesson); })) << lesson;
    }
    EXPECT_EQ(TextOf("LeagueRace/Mode"), "First cup 2/4");
    EXPECT_TRUE(Shown("Learner"));
    EXPECT_FALSE(Shown("Profile/Badge") || Shown("TimeTrial"));
}

TEST_F(Hub, LetsTheTrophiesOfTheFirstCupLandBeforeItsNextLesson) {
    entry = Game::Entry::FromTheStart;
    LogIn([](Account& player) {
        player.SkillRating = 10;
        player.Career = {{.CupId = 4, .TrackId = 0, .RewardBits = 7}};
        player.ClaimedChests = {"ftueLeagueChest1"};
    });
    ASSERT_TRUE(OpenScene("mainmenu"));
    ChangePlayer([](Account& player) {
        player.SkillRating = 20;
        GiveChest(player, "ftueLeagueChest2", ChestState::CLOSED);
    });
    Refresh();
    ASSERT_TRUE(OpenScene("mainmenu"));
    ASSERT_TRUE(RunUntil([] { return Display::Shows(Texts::Of("TUTORIAL_CHEST_SECOND")); }));
    EXPECT_EQ(TextOf("Profile/Count"), "20");
}

TEST_F(Hub, TeachesTheFirstCupsLastChestThoughItComesLate) {
    Begin(60);
    Settle();
    PopupManager::Instance()->ClosePopup(true);
    ChangePlayer([](Account& player) { GiveChest(player, "ftueLeagueChest4", ChestState::CLOSED); });
    Refresh();
    EXPECT_TRUE(RunUntil([] { return Display::Shows(Texts::Of("TUTORIAL_CHEST_LAST")); }));
}

TEST_F(Hub, OwesAChestsLessonToWhoClosesTheGameBeforeItsCards) {
    entry = Game::Entry::FromTheStart;
    LogIn([](Account& player) {
        player.SkillRating = 10;
        player.Career = {{.CupId = 4, .TrackId = 0, .RewardBits = 7}};
        player.ClaimedChests = {"ftueLeagueChest1"};
    });
    for (const auto& [chest, lesson] : {std::pair<std::string, std::string>{"ftueLeagueChest1", "ENGINETUTORIAL"},
                                        {"ftueLeagueChest2", "CUSTOMIZATIONTUTORIAL"}}) {
        ChangePlayer([&](Account& player) { GiveChest(player, chest, ChestState::OPENING); });
        Refresh();
        Settings::Remove("tutorial_queue");
        ASSERT_TRUE(OpenScene("mainmenu"));
        ASSERT_TRUE(RunUntil([] { return MenuTutorialController::IsRunning("FTUE_CHEST_GENERIC"); }));
        Frames(40);
        Tap(Shown("ChestSlot0"));
        ASSERT_TRUE(RunUntil([] { return User::Me()->Chests.empty(); }));

        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
        ASSERT_TRUE(OpenScene("mainmenu"));
        EXPECT_TRUE(RunUntil([&] { return MenuTutorialController::IsRunning(lesson); })) << lesson;
    }
}

TEST_F(Hub, LetsTheDriverGlowWhileAnEventRuns) {
    for (const bool isEnabled : {true, false}) {
        ChangeGameData([=](Json& data) {
            Json events = Json::ParseOrThrow(
                R"({"Events": [{"Id": "Summer", "StartDate": "2001-01-01", "EndDate": "2999-01-01"}]})");
            events.Set("SpecialEventsEnabled", isEnabled);
            data.Set("SpecialEvents", events);
        });
        Begin(500);
        EXPECT_EQ(Scenes::Find("Glow")->Get<SpriteRenderer>()->color.a, isEnabled ? 1 : 0);
    }
}

TEST_F(Hub, OnlySaysThatTeamsAreSwitchedOff) {
    const auto switchOff = [this](const char* feature) {
        ChangeGameData([=](Json& data) { data.Find("Clans")->Set(feature, false); });
        Begin(500);
    };
    switchOff("CreatingClansEnabled");
    ASSERT_EQ(Tap(Shown("Teams")), "CLAN_MENU_SEARCH");
    Tap(Shown("Create"));
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("UI_TEMPORARILY_DISABLED"));

    switchOff("ClansEnabled");
    EXPECT_EQ(Tap(Shown("Teams")), "MULTIPLAYER");
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("UI_TEMPORARILY_DISABLED"));
}

TEST_F(Hub, SuggestsThePlatformsSignInOnceWhereThereIsOne) {
    Begin(500);
    EXPECT_EQ(OpenPopupName(), "");
    WriteContent("sign-in.json", R"({"id": "ada"})");
    Services::signIn = std::make_shared<LocalSignIn>(ScratchFolder() + "/content/sign-in.json");
    ComeBack();
    ASSERT_EQ(OpenPopupName(), "SocialLoginSuggestionPopup");
    PressInPopup("Ok");
    EXPECT_TRUE(RunUntil(Startup::HasUsedSocialLogin));

    Startup::SetHasUsedSocialLogin(false);
    ComeBack();
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(Hub, LeavesTimeToReadWhatItSaysToWhoPressesOn) {
    Begin(500);
    Open("GARAGE");
    ChangePlayer([](Account& player) { player.AdminMessage = "Drive safely"; });
    Refresh();
    Display::Press(Key::Escape);
    Display::Press(Key::Enter);
    Settle();
    EXPECT_EQ(OpenPopupName(), "TextPopup");
}

TEST_F(Hub, BeginsNoRaceBehindWhatThePlayerHasOpenedMeanwhile) {
    EnterMenu([](Account& player) { player.Balance("shopVideoChestToken") = 1; });
    ASSERT_TRUE(RunUntil([] { return AdManager::Instance()->IsRewardedAdAvailable(); }, 15));
    for (const char* button : {"People/Settings", "FreeChest/Tile"}) {
        LossyLine line;
        line.requestsToLose = 1;
        Tap(Shown("LeagueRace"));
        Tap(Shown(button));
        ASSERT_TRUE(OpenPopupName() == "Settings" || TopLayer::IsOpen());
        ASSERT_TRUE(RunUntil([] {
            const Ref<SceneObject> race = Shown("LeagueRace");
            return !race || race->Get<Control>()->IsInteractable();
        }));
        EXPECT_EQ(Settle(), "MULTIPLAYER") << button;
        PopupManager::Instance()->ClosePopup(true);
        TakeErrors();
    }
}

TEST_F(Hub, BeginsNoRaceOfAnEarlierVisit) {
    EnterMenu();
    LossyLine line;
    line.requestsToLose = 2;
    Tap(Shown("LeagueRace"));
    Open("GARAGE");
    Open("MULTIPLAYER");
    ASSERT_TRUE(RunUntil([&] { return line.requestsToLose == 0; }));
    Frames(100);
    EXPECT_EQ(Settle(), "MULTIPLAYER");
    TakeErrors();
}

} // namespace
