#include "backend/data/Shared.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/custom/CustomRaceMenuController.h"
#include "matchmaking/screen/MatchmakingDisplayController.h"
#include "net/game/GameHelper.h"
#include "presentation/emotes/EmoteController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/results/ResultsController.h"
#include "social/profile/PlayerNameController.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/LossyLine.h"
#include "support/OnlineRaceTest.h"
#include "support/ScriptedConnection.h"
#include "support/SteppedConnection.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

/// The screen that has come to rest; empty in a race and during a change.
std::string ScreenAtRest() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    return menu && !menu->IsChanging() && !LevelManager::Instance()->IsLoading() ? menu->CurrentMenuState() : "";
}

void Tap(std::string_view name) {
    Finger().Tap(Scenes::Find(name));
}

void Type(const Ref<SceneObject>& field, const std::string& text) {
    field->InChildren<TextInput>()->SetText(text);
}

bool IsInLobby() {
    return ScreenAtRest() == "CUSTOM_RACE_LOBBY" && Scenes::Find("Ready");
}

class RoomScreens : public OnlineRaceTest {
protected:
    void AwaitScreen(const std::string& id) {
        Await([&] { return ScreenAtRest() == id; });
    }

    void Enter(Players players, double delay = 0) {
        GoOnline(players, delay);
        AwaitOnEachDevice([] { return ScreenAtRest() == "MULTIPLAYER"; });
    }

    void OpenSettingsOfANewRoom() {
        Tap("CustomRace");
        AwaitScreen("CUSTOM_RACE");
        Tap("Create");
        AwaitScreen("CUSTOM_RACE_SETTINGS");
    }

    /// One lap of the test track, with three seats.
    void Host(const std::string& password) {
        OpenSettingsOfANewRoom();
        LevelManager::Instance()->SelectLevel("Test_Loop");
        Type(Scenes::Find("RoomName"), "Our <b>room");
        Type(Scenes::Find("Password"), password);
        Scenes::Find("Players")->InChildren<Slider>()->SetValue(3);
        Scenes::Find("Laps")->InChildren<Slider>()->SetValue(1);
        Tap("Confirm");
        Await(IsInLobby);
    }

    void PressTheRoomOnTheOtherDevice() {
        other.Run([] { MenuStateController::OpenMenu("CUSTOM_RACE"); });
        AwaitOther([] { return ScreenAtRest() == "CUSTOM_RACE" && Display::Shows("Our broom"); });
        other.Run([] { Tap("RoomRow"); });
        Step(25);
    }

    /// The race is about to begin, and neither device loads its track yet.
    void HaveBothSayReady() {
        constexpr int framesToTheServer = 10;
        Enter(Players::Two, 0.2);
        Host("");
        PressTheRoomOnTheOtherDevice();
        AwaitOnEachDevice([] { return IsInLobby() && Display::Shows("2/3"); });
        Step(25);
        OnEachDevice([] { Tap("Ready"); });
        Step(framesToTheServer + 2);
        ASSERT_FALSE(LevelManager::Instance()->IsLoading());
    }

    void AnswerOnTheOtherDevice(const std::string& password) {
        other.Run(
            [](const Json& typed) {
                Type(PopupManager::Instance()->CurrentOpenPopup()->object, typed.AsText());
                Display::Press(Key::Enter);
            },
            password);
        Step(25);
    }

    template<class Condition>
    void AwaitOther(Condition holds) {
        Await([&] { return other.Run(holds).AsBool(); });
    }
};

TEST_F(RoomScreens, TheRaceButtonLeadsThroughTheLineUpToALeagueRaceAndHomeWithTrophies) {
    Enter(Players::One);
    const int trophies = User::Me()->SkillRating;
    Tap("LeagueRace");
    AwaitScreen("MATCHMAKING");
    Await([] { return Scenes::FindAll<PlayerNameController>().size() == 6; });
    EXPECT_EQ(ScreenAtRest(), "MATCHMAKING");
    Await([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 6; });
    RaceController::Instance()->LapCount = 1;
    Await([] { return RaceController::Instance()->raceState == RaceState::FINISHED; }, 90);
    LevelManager::Instance()->LoadMenu();
    AwaitScreen("MULTIPLAYER");
    Await([&] { return User::Me()->SkillRating != trophies; });
}

TEST_F(RoomScreens, AGestureInTheLineUpIsSeenByTheRivals) {
    Enter(Players::Two);
    OnEachDevice([] { Tap("LeagueRace"); });
    AwaitOnEachDevice([] { return Scenes::FindAll<PlayerNameController>().size() == 6; });
    Tap("Dance");
    Step(5);
    const auto spotOfDancer = [] { return Scenes::FindFirst<EmoteController>()->object->Parent()->Parent()->name; };
    EXPECT_EQ(spotOfDancer(), "Spot1");
    ASSERT_TRUE(other.Run([] { return Display::Shows("Let’s dance!"); }).AsBool());
    EXPECT_NE(other.Run(spotOfDancer).AsText(), "Spot1");
}

TEST_F(RoomScreens, ARoomThatIsSlowToMakeItsGridIsLeftForAnother) {
    Enter(Players::One);
    // The server shows its line-up for longer than this.
    float& waitTime = Shared::sharedData().Settings.Matchmaking.WaitTime;
    const float usual = std::exchange(waitTime, 1);
    Tap("LeagueRace");
    Await([&] { return log.contains("Room setup taking too long, reconnect"); });
    waitTime = usual;
    Await([] { return Scenes::FindAll<PlayerNameController>().size() == 1; });
    Await([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 6; });
}

TEST_F(RoomScreens, ARoomThatFallsSilentIsLeftForAnother) {
    Enter(Players::One);
    const Listener silence = MatchmakingHelper::OnJoinedMatchmaking.Add(&ScriptedConnection::Install);
    Tap("LeagueRace");
    Await([] { return GameHelper::Instance()->IsConnected(); });
    MatchmakingHelper::OnJoinedMatchmaking.Remove(silence);
    SteppedConnection::Install(0);
    Await([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 6; });
}

TEST_F(RoomScreens, ASearchThatNobodyAnswersEndsAtHomeAndGivesALentKartBack) {
    Enter(Players::One);
    KartManager& karts = *KartManager::Instance();
    const std::string own = karts.GetSelectedKart()->kartID;
    ScriptedConnection::Install();
    Tap("LeagueRace");
    Await([] { return MatchmakingHelper::Instance()->IsConnected(); });
    // As for a party that has a kart of its own.
    karts.LendKart("KART_SPORT");
    Await([] { return PopupManager::Instance()->IsPopupActive(); }, 50);
    AwaitScreen("MULTIPLAYER");
    EXPECT_EQ(karts.GetSelectedKart()->kartID, own);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

TEST_F(RoomScreens, ASearchAfterTheServersRestartTellsThatItIsGoneAndFindsItTheNextTime) {
    Enter(Players::One);
    StopServer();
    roomPorts = {};
    StartServer();
    Tap("LeagueRace");
    Await([] { return PopupManager::Instance()->IsPopupActive(); });
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Can’t look for a race: the server isn’t")));
    AwaitScreen("MULTIPLAYER");
    Display::Press(Key::Enter);
    Step(25);
    Tap("LeagueRace");
    Await([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 6; });
}

TEST_F(RoomScreens, GoingBackEndsTheSearch) {
    Enter(Players::One);
    int cancels = 0;
    MatchmakingDisplayController::OnCancelMatchmaking.Add(this, [&] { ++cancels; });
    Tap("LeagueRace");
    AwaitScreen("MATCHMAKING");
    Display::Press(Key::Escape);
    Step(300);
    EXPECT_EQ(ScreenAtRest(), "MULTIPLAYER");
    EXPECT_FALSE(GameHelper::Instance()->IsConnected());
    EXPECT_EQ(cancels, 1);
}

TEST_F(RoomScreens, TwoPlayersMeetBehindAPasswordAndRaceTwice) {
    Enter(Players::Two);
    Host("sesame");
    PressTheRoomOnTheOtherDevice();
    AnswerOnTheOtherDevice("barley");
    EXPECT_THAT(other.TakeErrors(), testing::ElementsAre(testing::HasSubstr("That is not the room’s password.")));
    other.Run([] { PopupManager::Instance()->ClosePopup(true); });
    PressTheRoomOnTheOtherDevice();
    AnswerOnTheOtherDevice("sesame");

    for (int race = 1; race <= 2; ++race) {
        AwaitOnEachDevice(
            [] { return IsInLobby() && Display::Shows("2/3") && CustomRaceChatHelper::Instance()->IsConnected(); });
        Step(25);
        OnEachDevice([] { Tap("Ready"); });
        AwaitOnEachDevice(
            [] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 3; });
        EXPECT_EQ(GameManager::gameMode, GameMode::CUSTOM);
        AwaitOnEachDevice([] { return RaceController::Instance()->raceState == RaceState::FINISHED; }, 90);
        const auto results = [] { return GameHelper::Instance()->GetRoom()->Results(); };
        EXPECT_EQ(results().Items().size(), 3);
        EXPECT_EQ(results(), other.Run(results));
        OnEachDevice([] { LevelManager::Instance()->LoadMenu(); });
    }
    EXPECT_THAT(log, testing::Not(testing::HasSubstr("sesame")));
}

TEST_F(RoomScreens, AFriendLeavesALobbyOfTheirOwnForTheRoomThatTheyAreInvitedTo) {
    Enter(Players::Two);
    Tap("Friends");
    Step(25);
    Type(Scenes::Find("Add"), other.Run([] { return User::Me()->Id; }).Text());
    Tap("Ask");
    Await([] { return bool(Scenes::Find("AskedRow")); });
    other.Run([] { Tap("Friends"); });
    Step(25);
    other.Run([] { Tap("RequestsTab"); });
    AwaitOther([] { return bool(Scenes::Find("RequestRow")); });
    other.Run([] { Tap("Accept"); });
    AwaitOnEachDevice([] { return bool(Scenes::Find("FriendRow")) || bool(Scenes::Find("RequestsTab")); });
    Await([] { return bool(Scenes::Find("FriendRow")); });
    OnEachDevice([] { Display::Press(Key::Escape); });
    Step(25);

    Host("sesame");
    other.Run([] { MenuStateController::OpenMenu("CUSTOM_RACE_LOBBY"); });
    AwaitOther([] { return IsInLobby() && Display::Shows("1/6"); });
    Tap("InviteFriends");
    Await([] { return bool(Scenes::Find("Invite")); });
    Step(25);
    Tap("Invite");
    const double invitedAt = Time::RealNow();
    AwaitOther([] { return bool(Scenes::Find("Invitation")); });
    other.Run([] { Tap("Join"); });
    AwaitOnEachDevice([] { return Display::Shows("2/3") && CustomRaceChatHelper::Instance()->IsConnected(); });
    EXPECT_LT(Time::RealNow() - invitedAt, 25);
    EXPECT_FALSE(Scenes::Find("Invite"));

    other.Run([] { Tap("LobbyRow"); });
    AwaitOther([] { return PopupManager::Instance()->IsPopupActiveWithName("Profile"); });
    Step(25);
    OnEachDevice([] { Display::Press(Key::Escape); });
    Step(25);
    OnEachDevice([] { Tap("Ready"); });
    AwaitOnEachDevice([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 3; });
}

TEST_F(RoomScreens, TheHostSendsAPlayerOffAndIsAskedBeforeLeaving) {
    Enter(Players::Two);
    Host("");
    PressTheRoomOnTheOtherDevice();
    Await([] { return Display::Shows("2/3"); });
    Step();
    Tap("Kick");
    Step(25);
    Display::Press(Key::Enter);
    Await([] { return Display::Shows("1/3"); });
    AwaitOther([] { return !CustomRaceHelper::IsCustomRace; });
    EXPECT_EQ(other.Run([] { return MenuStateController::Instance()->CurrentMenuState(); }), Json("MULTIPLAYER"))
        << "not by way of the list";
    AwaitOther([] { return ScreenAtRest() == "MULTIPLAYER"; });
    EXPECT_THAT(other.TakeErrors(), testing::Contains("KICKED"));

    Step(25);
    Display::Press(Key::Escape);
    Step(25);
    EXPECT_TRUE(CustomRaceHelper::IsCustomRace);
    Display::Press(Key::Enter);
    AwaitScreen("CUSTOM_RACE");
    EXPECT_FALSE(CustomRaceHelper::IsCustomRace || GameHelper::Instance()->IsConnected());
    // The first list that comes doesn't name the room any more.
    Await([] { return Display::Shows(Texts::Of("CUSTOMRACE_UI_NO_ROOMS")); }, 3);
}

TEST_F(RoomScreens, WhoTakesReadyBackAsTheRaceBeginsStillComesToTheTrack) {
    HaveBothSayReady();
    other.Run([] { Tap("Ready"); });
    AwaitOnEachDevice([] { return RaceController::Instance() && RaceController::Instance()->HasStarted(); });
}

TEST_F(RoomScreens, AHostWhoChangesTheTrackAsTheRaceBeginsComesToTheTrackOfTheOthers) {
    HaveBothSayReady();
    GameHelper::Instance()->UpdateRoomData("selected_level", "City_Speedway");
    AwaitOnEachDevice([] { return RaceController::Instance() && RaceController::Instance()->HasStarted(); });
    const auto track = [] { return LevelManager::Instance()->GetCurrentLevel()->trackID; };
    EXPECT_EQ(track(), "Test_Loop");
    EXPECT_EQ(other.Run(track), Json("Test_Loop"));
}

TEST_F(RoomScreens, AGuestIsToldThatTheHostHasQuit) {
    Enter(Players::One);
    Host("");
    StopServer();
    Await([] { return PopupManager::Instance()->IsPopupActive(); });
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("The room is closed: its host has left the game.")));
    EXPECT_FALSE(CustomRaceHelper::IsCustomRace);
}

TEST_F(RoomScreens, AGuestWhoseHostQuitsDuringTheRaceIsToldInTheList) {
    Enter(Players::One);
    Host("");
    Tap("Ready");
    Await([] { return RaceController::Instance() && RaceController::Instance()->HasStarted(); });
    StopServer();
    AwaitScreen("CUSTOM_RACE");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("The connection was lost.")));
    Await([] { return Display::Shows(Texts::Of("CONNECTION_ERROR_DESC")); });
    TakeErrors();
}

TEST_F(RoomScreens, GoingOnFromTheGarageMakesAPlayerReady) {
    Enter(Players::Two);
    Host("");
    PressTheRoomOnTheOtherDevice();
    Await([] { return Display::Shows("2/3"); });
    Tap("Garage");
    AwaitScreen("GARAGE");
    MenuStateController::OpenMenu("GARAGE_FORWARD");
    Await(IsInLobby);
    EXPECT_FALSE(CustomRaceHelper::IsAllReady());
    other.Run([] { Tap("Ready"); });
    Await([] { return CustomRaceHelper::IsAllReady(); });
    AwaitOnEachDevice([] { return GameManager::Instance() && GameManager::Instance()->MultiplayerCars().size() == 3; });
}

TEST_F(RoomScreens, LeavingTheSettingsUndoesThemAndTheChoiceOfTheTrack) {
    Enter(Players::One);
    Host("");
    Tap("Settings");
    AwaitScreen("CUSTOM_RACE_SETTINGS");
    Scenes::Find("Laps")->InChildren<Slider>()->SetValue(5);
    Tap("Change");
    AwaitScreen("LEVEL_SELECT");
    LevelManager::Instance()->SelectLevel("City_Speedway");
    Display::Press(Key::Escape);
    AwaitScreen("CUSTOM_RACE_SETTINGS");
    EXPECT_TRUE(Display::Shows("5"));

    Display::Press(Key::Escape);
    Await(IsInLobby);
    EXPECT_EQ(LevelManager::Instance()->SelectedLevelId(), "Test_Loop");
    EXPECT_EQ(GameHelper::Instance()->GetRoom()->RoomData["lap_count"], Json(1));
}

TEST_F(RoomScreens, WhoLosesTheRoomAndTheListOfRoomsComesHome) {
    Enter(Players::One);
    for (const char* screen : {"CUSTOM_RACE_LOBBY", "GARAGE", "CUSTOM_RACE_SETTINGS"}) {
        MenuStateController::OpenMenu("CUSTOM_RACE_LOBBY");
        Await(IsInLobby);
        if (screen != ScreenAtRest())
            MenuStateController::OpenMenu(screen);
        AwaitScreen(screen);
        LossyLine line;
        line.requestsToLose = 1000;
        Ask("/onlinecheck");
        GameHelper::Instance()->netClient.DebugDropConnection();
        Step(50);
        EXPECT_EQ(ScreenAtRest(), "MULTIPLAYER") << screen;
        PopupManager::Instance()->ClosePopup(true);
        line.requestsToLose = 0;
        Ask("/onlinecheck");
        Step(50);
    }
    TakeErrors();
}

TEST_F(RoomScreens, AHostWhoChangesTheRulesWhileTheServerIsAwayKeepsTheRoom) {
    Enter(Players::One);
    Host("");
    const std::string room = GameHelper::Instance()->GetRoom()->Name;
    Tap("Settings");
    AwaitScreen("CUSTOM_RACE_SETTINGS");
    LossyLine line;
    line.requestsToLose = 1000;
    Tap("Confirm");
    Step(150);
    EXPECT_TRUE(IsInLobby());
    EXPECT_EQ(GameHelper::Instance()->GetRoom()->Name, room);
    TakeErrors();
}

TEST_F(RoomScreens, ANewRoomThatLetsNobodyInIsGivenUpWhenTheServerIsAway) {
    Enter(Players::One, 5);
    OpenSettingsOfANewRoom();
    LossyLine line;
    line.requestsToLose = 1000;
    Tap("Confirm");
    AwaitScreen("MULTIPLAYER");
    EXPECT_FALSE(CustomRaceHelper::IsCustomRace);
    TakeErrors();
}

TEST_F(RoomScreens, WhoGoesBackWhileTheLobbyConnectsIsInNoRoom) {
    Enter(Players::One, 1);
    LossyLine line;
    for (const bool isListAway : {false, true}) {
        MenuStateController::OpenMenu("CUSTOM_RACE");
        AwaitScreen("CUSTOM_RACE");
        MenuStateController::OpenMenu("CUSTOM_RACE_LOBBY");
        AwaitScreen("CUSTOM_RACE_LOBBY");
        line.requestsToLose = isListAway ? 1000 : 0;
        Ask("/onlinecheck");
        ASSERT_FALSE(GameHelper::Instance()->IsConnected());
        Display::Press(Key::Escape);
        AwaitScreen(isListAway ? "MULTIPLAYER" : "CUSTOM_RACE");
        Step(300);
        EXPECT_FALSE(CustomRaceHelper::IsCustomRace || GameHelper::Instance()->IsConnected());
    }
    TakeErrors();
}

TEST_F(RoomScreens, TheLobbysChatComesBackAfterEachLossAndSaysEverythingOnce) {
    constexpr int framesToTheServer = 5;
    Enter(Players::Two, 0.1);
    Host("");
    PressTheRoomOnTheOtherDevice();
    const auto isInChat = [] {
        const ChatHelper<CustomRaceChatHelper>& chat = *CustomRaceChatHelper::Instance();
        return chat.IsConnected() && chat.netClient.Room->HasJoinedRoom;
    };
    AwaitOnEachDevice(isInChat);
    const auto write = [](const std::string& line) {
        Type(Scenes::Find("Writing"), line);
        Tap("Send");
    };
    const auto heard = [] {
        std::string lines;
        for (const Message& message : CustomRaceChatHelper::Instance()->messages)
            if (const std::string text = (*message.Json())["Content"].AsText(); text.starts_with("line"))
                lines += text + "; ";
        return lines;
    };
    for (const bool hasArrived : {false, true}) {
        write("line on its way");
        Step(hasArrived ? 2 * framesToTheServer : 1);
        CustomRaceChatHelper::Instance()->netClient.DebugDropConnection();
        write("line written meanwhile");
        Await(isInChat);
        Step(100);
        EXPECT_EQ(heard(), "line on its way; line written meanwhile; ");
    }
    EXPECT_EQ(other.Run(heard),
              Json("line on its way; line written meanwhile; line on its way; line written meanwhile; "));
}

TEST_F(RoomScreens, ALossWhileTheFriendsTrackLoadsLeadsToTheListOfRooms) {
    Enter(Players::One);
    Host("");
    Tap("Ready");
    Await([] { return LevelManager::Instance()->IsLoading(); });
    GameHelper::Instance()->netClient.DebugDropConnection();
    Step(50);
    AwaitScreen("CUSTOM_RACE");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("The connection was lost.")));
}

TEST_F(RoomScreens, AnInvitationThatIsAnsweredLateTakesNobodyFromTheRaceThatBegins) {
    Enter(Players::Two);
    other.Run([] { MenuStateController::OpenMenu("CUSTOM_RACE_LOBBY"); });
    AwaitOther([] { return IsInLobby(); });
    Host("");
    const std::string room = GameHelper::Instance()->GetRoom()->Name;
    LossyLine line;
    line.requestsToLose = 1;
    CustomRaceHelper::Join(other.Run([] { return GameHelper::Instance()->GetRoom()->Name; }).AsText());
    Step(20);
    CustomRaceHelper::SetReady(true);
    Await([] { return RaceController::Instance() && RaceController::Instance()->HasStarted(); });
    EXPECT_EQ(GameHelper::Instance()->GetRoom()->Name, room);
    TakeErrors();
}

TEST_F(RoomScreens, ARoomWhoseServerDoesNotAnswerLeadsBackToTheList) {
    Enter(Players::One);
    const int closedPort = LoopbackListener().Port();
    RoomListEntry{.Name = "gone", .server = {.Host = "127.0.0.1", .GamePort = closedPort}}.OpenLobby();
    Await([] { return PopupManager::Instance()->IsPopupActive(); });
    AwaitScreen("CUSTOM_RACE");
    EXPECT_FALSE(CustomRaceHelper::IsCustomRace);
    TakeErrors();
}

} // namespace
