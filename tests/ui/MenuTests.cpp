#include "backend/player/User.h"
#include "engine/animation/Animator.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Slider.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "presentation/characters/CharacterRef.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/menus/LevelSelectController.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/TabController.h"
#include "ui/menu/TopBarController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "weapons/core/WeaponManager.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class MainMenu : public GameTest {
protected:
    static MenuStateController& Menu() { return *MenuStateController::Instance(); }
    static PopupManager& Dialogs() { return *PopupManager::Instance(); }

    static void Enter() {
        OpenScene("mainmenu");
        Settle();
    }

    /// Gives the screen that the menu comes to rest on.
    static std::string Settle() {
        Frames();
        EXPECT_TRUE(RunUntil([] { return MenuStateController::Instance() && !Menu().IsChanging(); }));
        return Menu().CurrentMenuState();
    }

    static std::string Open(const std::string& id) {
        MenuStateController::OpenMenu(id);
        return Settle();
    }

    static std::string BackFromPopup() {
        Display::Answer(Key::Escape);
        return Settle();
    }

    static std::string Back() {
        Display::Press(Key::Escape);
        return Settle();
    }

    static std::string Tap(std::string_view name) {
        Finger().Tap(Scenes::Find(name));
        return Settle();
    }

    void AddScreen(const std::string& id, std::string_view fields, std::string_view children = "") {
        constexpr auto pattern =
            R"({{"name": "{0}", "rect": {{}}, "components": [{{"type": "MenuStateItem", "ID": "{0}", {1}}}], "children": [{2}]}})";
        WriteContent("MenuStates/" + id + ".json", fmt::format(pattern, id, fields, children));
    }
};

TEST_F(MainMenu, ASingleRaceIsSetUpRacedAndReturnedFrom) {
    Enter();
    ASSERT_EQ(Tap("SingleRace"), "SINGLE_RACE");
    ASSERT_EQ(Tap("Track"), "LEVEL_SELECT");
    const std::vector<Ref<LevelButton>> choices = Scenes::FindAll<LevelButton>();
    Finger().Tap(choices.at(1)->object);
    ASSERT_EQ(Settle(), "SINGLE_RACE");
    for (const char* row : {"Laps", "Bots"})
        Finger().Press(Scenes::Find(row)->InChildren<Slider>()->object).MoveBy({-300, 0}).Lift();
    Finger().Tap(Scenes::Find("ItemMode")->Find("More"));

    const std::string chosenTrack = choices.at(1)->Track()->trackID;
    Display::Press(Key::Enter);
    TestRace::AwaitGrid();
    EXPECT_EQ(Scenes::ActiveName(), chosenTrack);
    EXPECT_EQ(TestRace::Karts().size(), 2);
    EXPECT_EQ(RaceController::Instance()->LapCount, 1);
    EXPECT_EQ(GameHelper::Instance()->GetRoom()->RoomData["Weapons"],
              GetJsonDef(WeaponManager::Instance()->GetItemDrops(1)));

    LevelManager::Instance()->LoadMenu();
    EXPECT_EQ(Settle(), "SINGLE_RACE");
    EXPECT_EQ(Back(), "MULTIPLAYER");
}

TEST_F(MainMenu, TheSingleRaceKeepsItsChoicesAndFollowsTheLanguage) {
    Enter();
    Open("SINGLE_RACE");
    Finger().Tap(Scenes::Find("Difficulty")->Find("More"));
    Back();
    Texts::SetLanguage("ru");
    Open("SINGLE_RACE");
    EXPECT_TRUE(Display::Shows(Texts::Of("SETTINGS_LAP_COUNT")));
    EXPECT_TRUE(Display::Shows(Texts::Of("DIFFICULTY_MEDIUM")));
    EXPECT_EQ(SinglePlayerMenuController::settings->lapCount, 3);
}

TEST_F(MainMenu, TheDriverStillSitsAfterAScreenThatHidTheKart) {
    Enter();
    const auto pose = [] {
        return std::string(Scenes::FindAll<CharacterRef>().at(0)->InChildren<Animator>()->Current().name);
    };
    const std::string seated = pose();
    Open("LEVEL_SELECT");
    Frames(10);
    Open("HOME");
    EXPECT_EQ(pose(), seated);
}

TEST_F(MainMenu, AScreenAskedForInARaceLoadsTheMenuOnce) {
    MenuStateController::OpenMenu("START_SINGLE_RACE");
    TestRace::AwaitGrid();
    MenuStateController::OpenMenu("HOME");
    MenuStateController::OpenMenu("LEVEL_SELECT");
    EXPECT_EQ(Settle(), "LEVEL_SELECT");
    EXPECT_EQ(Back(), "MULTIPLAYER");
}

TEST_F(MainMenu, OfTheRequestsDuringAChangeOnlyTheLastCounts) {
    for (const char* id : {"A", "B", "C"})
        AddScreen(id, R"("parentID": "HOME")");
    Enter();
    std::vector<std::string> heard;
    MenuStateController::OnBeforeMenuStateChanged.Add(
        this, [&](const std::string& to, const std::string& from) { heard.push_back(from + ">" + to); });
    MenuStateController::OnMenuStateClosed.Add(this, [&](const std::string& id) { heard.push_back("-" + id); });
    MenuStateController::OnMenuStateChanged.Add(this, [&](const std::string& id) { heard.push_back("+" + id); });

    MenuStateController::OpenMenu("A");
    MenuStateController::OpenMenu("B");
    Frames(15);
    EXPECT_EQ(Open("C"), "C");
    EXPECT_THAT(heard, ElementsAre("MULTIPLAYER>A", "-MULTIPLAYER", "+A", "A>C", "-A", "+C"));
    EXPECT_FALSE(Menu().IsMenuStateOpen("A"));
}

TEST_F(MainMenu, BackFindsItsWayFromEverywhere) {
    AddScreen("FIXED", R"("parentID": "SINGLE_RACE")");
    AddScreen("MULTI", R"("parentID": "HOME", "isMultiLink": true)");
    AddScreen("OTHER", R"("parentID": "HOME", "isMultiLink": true)");
    AddScreen("PASSING", R"("parentID": "HOME", "canBeReturnedTo": false)");
    AddScreen("LOCKED", R"("parentID": "HOME", "DisableBackButton": true)");
    const struct {
        std::vector<std::string> wayIn, wayBack;
    } walks[] = {
        {{"FIXED"}, {"SINGLE_RACE", "MULTIPLAYER"}},
        {{"FIXED", "MULTI", "OTHER"}, {"MULTI", "FIXED", "SINGLE_RACE"}},
        {{"MULTI", "OTHER", "MULTI"}, {"MULTIPLAYER"}},
        {{"FIXED", "PASSING", "MULTI"}, {"FIXED"}},
        {{"FIXED", "MULTI", "HOME", "MULTI"}, {"MULTIPLAYER"}},
        {{"LOCKED"}, {"LOCKED"}},
    };
    Enter();
    for (const auto& walk : walks) {
        SCOPED_TRACE(testing::PrintToString(walk.wayIn));
        for (const std::string& id : walk.wayIn)
            Open(id);
        for (const std::string& id : walk.wayBack)
            EXPECT_EQ(Back(), id);
        Open("HOME");
    }
}

TEST_F(MainMenu, BackClosesAPopupFirstButNeverAForcedOne) {
    Enter();
    Open("SINGLE_RACE");
    Dialogs().TextPopup("With a close button", "Note");
    EXPECT_EQ(BackFromPopup(), "SINGLE_RACE");
    EXPECT_FALSE(Dialogs().IsPopupActive());
    Dialogs().WaitingPopup("Without one", "Note");
    EXPECT_EQ(BackFromPopup(), "SINGLE_RACE");
    EXPECT_FALSE(Dialogs().IsPopupActive());
    Dialogs().TextPopup("Forced", "Note")->ForcedPopup(false, true);
    EXPECT_EQ(BackFromPopup(), "SINGLE_RACE");
    EXPECT_TRUE(Dialogs().IsPopupActive());
}

TEST_F(MainMenu, AsksBeforeItQuitsWithBothAnswersWhateverWasShownBefore) {
    Enter();
    Dialogs().TextPopup("Message", "")->EnableCloseButton(false).SetOkButtonText("Thanks");
    Display::Answer(Key::Enter);
    Back();
    EXPECT_TRUE(Dialogs().CurrentOpenPopup()->closeButton->ActiveSelf());
    EXPECT_FALSE(Display::Shows("Thanks"));
    Back();
    EXPECT_FALSE(Dialogs().IsPopupActive());
    EXPECT_FALSE(Program::IsEndRequested());

    Back();
    Display::Press(Key::Enter);
    EXPECT_TRUE(Program::IsEndRequested());
    EXPECT_EQ(Menu().CurrentMenuState(), "MULTIPLAYER");
}

TEST_F(MainMenu, AScreenThatIsRefusedLeavesTheMenuAsItWas) {
    AddScreen("ONLINE", R"("parentID": "HOME", "requireBackendLogin": true)");
    MenuStateController::nextStart = "MISSING";
    Enter();
    EXPECT_EQ(Open("SINGLE_RACE"), "SINGLE_RACE");
    EXPECT_EQ(Open("MISSING"), "SINGLE_RACE");
    EXPECT_EQ(Open("ONLINE"), "SINGLE_RACE");
    EXPECT_TRUE(Dialogs().IsPopupActiveWithHeaderAndContent("Error", "online"));
    EXPECT_FALSE(Menu().IsMenuStateOpen("ONLINE"));
    EXPECT_EQ(Open("CLAN_MENU"), "MULTIPLAYER");
    EXPECT_THAT(TakeErrors(), testing::Contains("Menustate not found! MISSING"));
}

TEST_F(MainMenu, ALinkThroughTheGarageGoesOnFromThere) {
    constexpr auto link = R"({{"name": "{}", "use": "Ui/Button", "clicked": "MenuLink.ActivateLink",
                              "components": [{{"type": "MenuLink", {}}}]}})";
    AddScreen("A", R"("parentID": "HOME")",
              fmt::format(link, "Detour", R"("menuState": "SINGLE_RACE", "goThroughGarage": true)"));
    AddScreen("GARAGE", R"("parentID": "HOME")", fmt::format(link, "Onward", R"("menuState": "GARAGE_FORWARD")"));
    Enter();
    Open("A");
    EXPECT_EQ(Tap("Detour"), "GARAGE");
    EXPECT_EQ(Tap("Onward"), "SINGLE_RACE");
    EXPECT_EQ(Tap("Back"), "MULTIPLAYER");
    EXPECT_EQ(Tap("Garage"), "GARAGE") << "its tab has appeared with it";
    EXPECT_FALSE(Menu().HasGarageForward());
}

TEST_F(MainMenu, ATooltipGoesWithItsTimeTheNextOneTheScreenOrItsPopup) {
    Enter();
    const Function<void()> endings[] = {
        [] { Frames(150); },
        [] { ToolTipManager::Instance()->OpenToolTip("Another"); },
        [] { Finger().Tap(Scenes::Find("ToolTip")); },
        [] { Open("SINGLE_RACE"); },
    };
    for (const Function<void()>& end : endings) {
        ToolTipManager::Instance()->OpenToolTip("Hint");
        Frames(15);
        ASSERT_TRUE(Display::Shows("Hint"));
        end();
        Frames(15);
        EXPECT_FALSE(Display::Shows("Hint"));
    }
    Dialogs().TextPopup("Words", "Note");
    ToolTipManager::Instance()->OpenToolTip("Hint");
    Frames(15);
    Dialogs().ClosePopup(true);
    Dialogs().TextPopup("Words", "Note");
    Frames(2);
    EXPECT_FALSE(Display::Shows("Hint"));
}

TEST_F(MainMenu, HomeShowsTheLeagueAndTellsOfALostConnectionOnce) {
    User::Me()->SkillRating = 350;
    User::Me()->ClaimedChests = {"leagueChest0", "roadChest150", "roadChest200", "roadChest250", "leagueChest1"};
    Settings::Set("ShowDisconnectPopup", 1);
    Enter();
    EXPECT_THAT(Display::Words(), testing::IsSupersetOf({"Bronze II", "II", "350/400", "Connection failed"}));
    EXPECT_EQ(TakeErrors().size(), 1);
    Back();
    Open("SINGLE_RACE");
    Back();
    EXPECT_FALSE(Dialogs().IsPopupActive());
}

TEST_F(MainMenu, TellsHowLongAScreenHasBeenOpenAndWhichTabsItHas) {
    Enter();
    Open("CHARACTER_MENU");
    EXPECT_THAT(TabController::Instance()->TabCategories(),
                ElementsAre("SKIN", "HEADWEAR", "ACCESSORY", "UPPER_BODY", "LOWER_BODY"));
    const float before = Menu().MenuTime();
    Time::SetUtcNow(Time::UtcNow().AddSeconds(90));
    EXPECT_NEAR(Menu().MenuTime() - before, 90, 0.01f);
    Open("HOME");
    EXPECT_LT(Menu().MenuTime(), 10);
}

TEST_F(MainMenu, WhatAScreenPutsIntoTheTopBarGoesToItsFreeMiddle) {
    Enter();
    TopBarController& bar = *TopBarController::Instance();
    const Vec3 left = bar.object->Find("MiddleBegins")->transform->Position();
    const Vec3 right = bar.object->Find("MiddleEnds")->transform->Position();
    const Ref<Transform> placed = SceneObject::CreateEmpty("Placed")->transform;
    placed->SetPosition({5, 6, 7});
    bar.SetTransformToTopBarHeight(*placed);
    EXPECT_EQ(placed->Position(), (Vec3{5, left.y, 7}));
    bar.SetTransformToTopBarMiddle(placed);
    Frames();
    EXPECT_EQ(placed->Position(), (Vec3{(left.x + right.x) / 2, left.y, 7}));
}

} // namespace
