#include "backend/client/Authorization.h"
#include "economy/deals/DailyDealManager.h"
#include "engine/device/Device.h"
#include "engine/input/InputFeed.h"
#include "localserver/store/Transaction.h"
#include "net/servers/Hosts.h"
#include "progression/pass/ZestPassManager.h"
#include "services/notifications/LocalNotificationSender.h"
#include "services/platform/LocalInternetProbe.h"
#include "services/platform/LocalNotifications.h"
#include "services/platform/Services.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "startup/guards/GameReloadHandler.h"
#include "startup/guards/IntegrityCheck.h"
#include "startup/guards/MaintenanceManager.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/StartTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class Guards : public StartTest {
protected:
    void ScheduleMaintenance(double secondsFromNow) {
        ChangeSetting("Maintenance",
                      Json::Object({{"ScheduledMaintenance", true},
                                    {"MaintenanceStartTime", Time::UtcNow().AddSeconds(secondsFromNow).Iso()},
                                    {"MaintenanceNotifyMinutesBeforeStart", 15},
                                    {"MaintenanceLengthMinutes", 60}}));
    }

    static void TypeNameToDelete(const std::string& name) {
        AccountDeleteHelper::StartAccountDeletion();
        Press("Ok");
        Input::FeedText(name);
        Press("Ok");
    }
};

TEST_F(Guards, AMissingServerIsNamedAndOneThatComesLateLetsThePlayerIn) {
    PlayOnce();
    Ask("/user/update", R"({"Username":"Pat"})");
    const int id = User::Me()->Id;
    StopServer();
    for (const bool hasInternet : {false, true}) {
        StartGame(port);
        Services::internetProbe = std::make_shared<LocalInternetProbe>(hasInternet);
        OpenScene("startup");
        const double begin = Time::Now();
        ASSERT_TRUE(AwaitHeader(hasInternet ? "LOGIN_ERROR" : "CONNECTION_ERROR"));
        EXPECT_NEAR(Time::Now() - begin, 20, 1);
        EXPECT_THAT(PopupText(), HasSubstr(fmt::format("Error code: {}\nPlayer ID {}", hasInternet ? 5 : 3, id)));
    }

    // No press is needed.
    StartServer();
    ASSERT_TRUE(AwaitHome());
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
    EXPECT_THAT(TakeErrors(), Not(IsEmpty()));
    EXPECT_EQ(User::Me()->Id, id);
    EXPECT_EQ(User::Me()->Username, "Pat");
}

TEST_F(Guards, AServerThatIsAwayForAMomentOnlyDelaysTheStart) {
    PlayOnce();
    Hosts::BackendPort = port;
    LossyLine line;
    StartGame(Hosts::BackendPort);
    line.requestsToLose = 1000;
    OpenScene("startup");
    Frames(250);
    line.requestsToLose = 0;
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, 5));
    TakeErrors();
}

TEST_F(Guards, WhatTheServerWasAwayForAtTheLoginIsAskedForAgain) {
    PlayOnce();
    Hosts::BackendPort = port;
    LossyLine line;
    StartGame(Hosts::BackendPort);
    Backend::OnResponse.Add(this, [&](const HttpRequest& reply) {
        if (reply.Path() == "/user/login" && !Backend::HasLoggedIn())
            line.requestsToLose = 1000;
    });
    ASSERT_TRUE(AwaitLogin());
    OpenScene("mainmenu");
    Frames(250);
    const auto isAllThere = [] {
        return ZestPassManager::Instance()->ZestPassEnabled() && !DailyDealManager::Instance()->DailyPropIDs().empty();
    };
    EXPECT_FALSE(isAllThere());
    line.requestsToLose = 0;
    EXPECT_TRUE(RunUntil(isAllThere));
    TakeErrors();
}

TEST_F(Guards, ALoginThatOnlyTheServerKnowsOfEndsNoGame) {
    GoHome();
    LossyLine line;
    line.repliesToLose = 1000;
    GameReloadHandler::Instance()->ReloadGame();
    Frames(250);
    line.repliesToLose = 0;
    ASSERT_TRUE(AwaitHome());
    Frames(250);
    EXPECT_FALSE(IntegrityCheck::Instance()->HasVerdict());
    TakeErrors();
}

TEST_F(Guards, AGuestWhoFindsNobodyIsAskedForTheCommand) {
    StopServer();
    Authorization::givenSalt = "a friend's";
    Launch();
    EXPECT_TRUE(AwaitHeader("CONNECTION_ERROR"));
    EXPECT_THAT(PopupText(), HasSubstr(Texts::Of("CONNECTION_ERROR_FRIEND_DESC")));
    TakeErrors();
    Authorization::givenSalt.clear();
}

TEST_F(Guards, AnAccountFollowsAFriendToANewAddressOnlyWhenThePlayerSaysSo) {
    // All of these are this machine, but none of them says so.
    host = "0.0.0.0";
    PlayOnce();
    const int id = User::Me()->Id;
    host = "0";
    Launch();
    ASSERT_TRUE(AwaitPopup("MovedServerPopup"));
    EXPECT_FALSE(Backend::HasLoggedIn() || Backend::Instance()->IsLoggingIn);
    Press("Same");
    ASSERT_TRUE(AwaitHome());
    EXPECT_EQ(User::Me()->Id, id);

    host = "0.0";
    Launch();
    ASSERT_TRUE(AwaitPopup("MovedServerPopup"));
    Press("Other");
    ASSERT_TRUE(AwaitLogin());
    EXPECT_NE(User::Me()->Id, id);
    host = "0";
    Launch();
    ASSERT_TRUE(AwaitHome());
    EXPECT_EQ(User::Me()->Id, id);
}

TEST_F(Guards, ARefusedLoginIsShownWithItsReasonAndTriedAgain) {
    PlayOnce();
    const auto rename = [&](const char* sql) { server->Run([&](ServerWorld& world) { world.database.Run(sql); }); };
    rename("ALTER TABLE players RENAME TO lost");
    Launch();
    ASSERT_TRUE(AwaitHeader("LOGIN_ERROR"));
    EXPECT_THAT(PopupText(), HasSubstr("Error code: 4\n500 Server error"));
    TakeErrors();

    rename("ALTER TABLE lost RENAME TO players");
    Press("Ok");
    EXPECT_TRUE(AwaitHome());
}

TEST_F(Guards, AFullDiskIsToldOnceInTheMenuAndAtTheStart) {
    GoHome();
    server->Run([](ServerWorld& world) { world.database.Run("PRAGMA max_page_count = 1"); });
    const auto fillUp = [] {
        for (int i = 0; i < 100; ++i)
            if (Ask("/user/update", fmt::format(R"({{"Username":"Driver {}"}})", i))->ResponseCode == 507)
                return true;
        return false;
    };
    ASSERT_TRUE(fillUp());
    ASSERT_TRUE(AwaitHeader("ERRORPOPUP_TITLE_DISK_FULL"));
    Press("Ok");
    ASSERT_TRUE(fillUp());
    Frames(50);
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());

    // There is no room for a new account, either.
    Backend::SaveUserGuid("");
    Launch();
    EXPECT_TRUE(AwaitHeader("ERRORPOPUP_TITLE_DISK_FULL"));
    TakeErrors();
}

TEST_F(Guards, AMaintenanceThatEndsWithARestartNeedsNoSecondPress) {
    GoHome();
    ChangeSetting("ForceMaintenance", true);
    Hosts::BackendPort = port;
    LossyLine line;
    StartGame(Hosts::BackendPort);
    OpenScene("startup");
    ASSERT_TRUE(AwaitHeader("MAINTENANCE_ERROR"));
    PassSeconds(31);
    line.requestsToLose = 1000;
    Press("Ok");
    Frames(250);
    ChangeSetting("ForceMaintenance", false);
    line.requestsToLose = 0;
    EXPECT_TRUE(AwaitHome());
    TakeErrors();
}

TEST_F(Guards, ForcedMaintenanceKeepsThePlayerOutOnlyWhileItLasts) {
    GoHome();
    ChangeSetting("ForceMaintenance", true);
    ChangeSetting("CustomMaintenanceText", "Back at six");
    OpenScene("mainmenu");
    ASSERT_TRUE(AwaitHeader("MAINTENANCE_ERROR"));

    Launch();
    ASSERT_TRUE(AwaitHeader("MAINTENANCE_ERROR"));
    EXPECT_THAT(PopupText(), HasSubstr("Back at six"));
    EXPECT_FALSE(Backend::HasLoggedIn());
    ChangeSetting("ForceMaintenance", false);
    PassSeconds(31);
    Press("Ok");
    EXPECT_TRUE(AwaitHome());
}

TEST_F(Guards, AScheduledMaintenanceWarnsClosesTheRacesAndCountsDownToItsEnd) {
    GoHome();
    ScheduleMaintenance(600);
    LossyLine line;
    line.requestsToLose = 1000;
    OpenScene("mainmenu");
    Frames(250);
    line.requestsToLose = 0;
    ASSERT_TRUE(AwaitPopup("IncomingMaintenancePopup"));
    EXPECT_TRUE(MaintenanceManager::Instance()->CanEnterRaces());
    PassSeconds(300);
    EXPECT_FALSE(MaintenanceManager::Instance()->CanEnterRaces());
    Frames(101);
    EXPECT_TRUE(LevelManager::Instance()->IsMainMenu());

    PassSeconds(300);
    ASSERT_TRUE(AwaitPopup("TextPopup"));
    EXPECT_THAT(PopupText(), HasSubstr(" 00:59:"));
    PassSeconds(3600);
    EXPECT_TRUE(AwaitHome());
    TakeErrors();
}

TEST_F(Guards, ANewerServerSuggestsAnUpdateOnceOrRequiresIt) {
    GoHome();
    server->Run([](ServerWorld& world) { world.version = Device::AppVersion() + "9"; });
    for (const bool isFirst : {true, false}) {
        bool isAnswered = false;
        Backend::Instance()->Login([&](HttpRequest&) { isAnswered = true; });
        ASSERT_TRUE(RunUntilReally([&] { return isAnswered; }));
        ASSERT_EQ(bool(Popup()), isFirst);
        PopupManager::Instance()->ClosePopup(true);
    }

    server->Run([](ServerWorld& world) { world.version = "99.0.0"; });
    Launch();
    ASSERT_TRUE(AwaitHeader("POPUP_UPDATE_NEW_REQUIRED"));
    PopupManager::Instance()->OpenPopup("IncomingMaintenancePopup");
    ASSERT_TRUE(AwaitHeader("POPUP_UPDATE_NEW_REQUIRED"));
    EXPECT_THAT(PopupText(), HasSubstr(Texts::Of("STORE_GOOGLE")));
    Press("Ok");
    EXPECT_TRUE(Program::IsEndRequested());
}

TEST_F(Guards, AnOlderServerIsLeftWithAWordForItsHost) {
    PlayOnce();
    // Those from before 0.2.0 don't tell their version.
    for (const char* version : {"", "0.1.7"}) {
        server->Run([&](ServerWorld& world) { world.version = version; });
        Launch();
        ASSERT_TRUE(AwaitHeader("POPUP_UPDATE_NEW_REQUIRED"));
        EXPECT_EQ(PopupText(), Texts::Of("POPUP_UPDATE_HOST_CONTENT"));
        Press("Ok");
        EXPECT_TRUE(Program::IsEndRequested());
    }
}

TEST_F(Guards, ABanCannotBeLeftAndOutlastsTheSplash) {
    GoHome();
    ChangePlayer([](Account& player) { player.hidden.isBanned = true; });
    Backend::Instance()->RefreshUser();
    ASSERT_TRUE(AwaitHeader("POPUP_TITLE_BANNED"));

    Launch();
    ASSERT_TRUE(AwaitHeader("POPUP_TITLE_BANNED"));
    Frames(25 * 50);
    Display::Press(Key::Escape);
    Display::Press(Key::Enter);
    EXPECT_THAT(PopupText(), HasSubstr(fmt::format("ID: {}", User::Me()->Id)));
    EXPECT_FALSE(Offers("Ok") || Offers("Close"));
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("Banned")));
}

TEST_F(Guards, ARefusedTokenLeadsToAFreshLoginOfTheSamePlayer) {
    GoHome();
    const User before = *User::Me();
    server->Run([&](ServerWorld& world) { world.players.BeginSession(before.Id); });
    // The request's own error popup comes last, and must not take the only way on.
    Backend::Instance()->RefreshUser(Backend::WithPopup({}));
    ASSERT_TRUE(AwaitHeader("ERRORPOPUP_TITLE_UNAUTHORIZED"));
    TakeErrors();

    Press("Ok");
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsStartup(); }));
    ASSERT_TRUE(AwaitHome());
    EXPECT_EQ(User::Me()->Id, before.Id);
    Refresh();
    EXPECT_FALSE(PopupManager::Instance()->TextPopup("Free", "Again")->ForceKeepOpen);
}

TEST_F(Guards, FiveMinutesInTheBackgroundReloadTheGame) {
    GoHome();
    int reloads = 0, departures = 0;
    GameReloadHandler::OnGameBackgrounded.Add(this, [&] { ++departures; });
    GameReloadHandler::OnGameReloaded.Add(this, [&] { ++reloads; });
    for (const auto [minutes, expected] : {std::pair{4.9, 0}, std::pair{5.0, 1}}) {
        GameReloadHandler::Instance()->OnPause(true);
        PassSeconds(minutes * 60);
        GameReloadHandler::Instance()->OnPause(false);
        EXPECT_EQ(reloads, expected);
    }
    EXPECT_EQ(departures, 2);
    Frames();
    EXPECT_TRUE(LevelManager::Instance()->IsStartup());
    EXPECT_TRUE(AwaitHome());
}

TEST_F(Guards, OnlyTheExactNameDeletesTheAccountAndNoNewOneIsMade) {
    GoHome();
    const int id = User::Me()->Id;
    const auto existing = [&] {
        std::vector<int> ids;
        server->Run([&](ServerWorld& world) {
            for (const int each : {id, id + 1})
                if (world.players.Load(each))
                    ids.push_back(each);
        });
        return ids;
    };
    TypeNameToDelete(Texts::Upper(User::Me()->Username));
    Frames(10);
    EXPECT_TRUE(Display::Shows(Texts::Of("UI_DELETE_WRONG_NAME")));
    EXPECT_THAT(existing(), ElementsAre(id));

    LossyLine line;
    line.repliesToLose = 1;
    TypeNameToDelete(User::Me()->Username);
    ASSERT_TRUE(AwaitHeader("UI_DELETE_SUCCESS"));
    Press("Ok");
    Press("Ok");
    EXPECT_TRUE(Program::IsEndRequested());
    LocalNotificationSender::Instance()->OnPause(true);
    EXPECT_THAT(std::static_pointer_cast<LocalNotifications>(Services::notifications)->Scheduled(), IsEmpty());

    Launch();
    ASSERT_TRUE(RunUntilReally([] { return Shared::Instance()->IsSharedUpdated; }));
    ASSERT_TRUE(AwaitHeader("UI_DELETE_SUCCESS"));
    EXPECT_FALSE(Backend::Instance()->IsLoggingIn);
    EXPECT_THAT(existing(), IsEmpty());
    TakeErrors();
}

} // namespace
