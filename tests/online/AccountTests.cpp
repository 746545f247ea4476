#include "backend/client/Authorization.h"
#include "backend/client/ServerAccounts.h"
#include "backend/data/Currency.h"
#include "backend/player/PlayerDataHelper.h"
#include "engine/base/Files.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "kart/data/KartManager.h"
#include "localserver/store/ServerWorld.h"
#include "net/game/SyncedTimeHelper.h"
#include "race/ai/Autopilot.h"
#include "support/LossyLine.h"
#include "support/PlayerTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"

namespace {

using namespace testing;

/// The game, logged in to the local server for the first time.
class FirstLogin : public PlayerTest {
protected:
    void SetUp() override { LogIn(); }

    static bool Save() {
        std::optional<bool> isSaved;
        PlayerDataHelper::SaveMyUserData([&](bool success) { isSaved = success; });
        return RunUntilReally([&] { return isSaved.has_value(); }) && *isSaved;
    }

    /// As the server has it.
    static std::shared_ptr<User> Profile() {
        std::shared_ptr<User> profile;
        User::Me()->FetchUserData([&](std::shared_ptr<User> fetched) { profile = std::move(fetched); });
        EXPECT_TRUE(RunUntilReally([&] { return profile != nullptr; }));
        return profile;
    }

    static std::string ContentOf(const std::string& file) { return std::string(AsText(Files::Read(file).value())); }

    const std::string serverFolder = ScratchFolder() + "/server";
};

} // namespace

TEST_F(FirstLogin, OutlivesGameAndServer) {
    const User first = *User::Me();
    EXPECT_EQ(first.Id, 100001);
    EXPECT_TRUE(Shared::Instance()->IsSharedUpdated);
    Backend::Instance()->UpdateUsername("Зоя");
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->Username == "Зоя"; }));
    User::Me()->ChangeUserData("Note", "kept");
    ASSERT_TRUE(Save());
    EXPECT_FALSE(User::Me()->HasUserDataChanged);

    StartServer();
    server->Clock().Advance(3600);
    StartGame(port);
    EXPECT_FALSE(Backend::HasLoggedIn());
    ASSERT_TRUE(AwaitLogin());
    EXPECT_EQ(User::Me()->Id, first.Id);
    EXPECT_NE(User::Me()->Token, first.Token);
    EXPECT_EQ(User::Me()->Username, "Зоя");
    EXPECT_EQ(User::Me()->UserData["Note"].Text(), R"("kept")");
    EXPECT_NEAR((User::Me()->LastLogin - first.Created).TotalSeconds(), 3600, 30);
    EXPECT_NEAR((SyncedTimeHelper::GetSyncedUtcTime() - Time::UtcNow()).TotalSeconds(), 3600, 30);
}

TEST_F(FirstLogin, KeepsTheKartThatWasChosenButNeverRaced) {
    OpenScene("mainmenu");
    Frames(25);
    KartManager::Instance()->SelectKart(2);
    MenuStateController::OpenMenu("SINGLE_RACE");
    Frames(25);
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsSaving(); }));

    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    EXPECT_EQ(KartManager::Instance()->SelectedKartIndex(), 2);
}

TEST_F(FirstLogin, TheSameCallMadeAgainWithinASecondIsNoResend) {
    for (const char* name : {"B", "A", "B", "A", "B"}) {
        Ask("/user/update", fmt::format(R"({{"Username":"Driver {}"}})", name));
        EXPECT_EQ(Profile()->Username, fmt::format("Driver {}", name));
    }
}

TEST_F(FirstLogin, KeepsItsSecrets) {
    const User first = *User::Me();
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    const std::string seenByOthers(Ask("/user/profile/100001")->Response());
    EXPECT_THAT(seenByOthers, HasSubstr(R"("Id":100001)"));

    const std::string database = ContentOf(serverFolder + "/players.sqlite");
    for (const std::string& secret : {first.UserGuid, first.Token, User::Me()->Token, Authorization::ReadSalt()})
        EXPECT_FALSE((log + seenByOthers + database).contains(secret)) << secret;
    EXPECT_FALSE(ContentOf(ScratchFolder() + "/player/settings.json").contains(User::Me()->Token));
    using std::filesystem::perms;
    EXPECT_EQ(status(Authorization::SaltFile()).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(FirstLogin, IsRefusedWithAWrongSignature) {
    std::vector<std::string> refusals;
    Backend::OnUnauthorized.Add(this, [&](std::string code) { refusals.push_back(code); });
    Files::Write(Authorization::SaltFile(), std::string(Authorization::saltLength, 'x'));

    const auto request = Ask("/user/update", R"({"Username":"Forger"})");
    EXPECT_EQ(request->ResponseCode, 401);
    EXPECT_EQ(request->RetryCount, 0);
    EXPECT_THAT(refusals, ElementsAre("100 / update"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Wrong secret")));
    EXPECT_EQ(Profile()->Username, "Player");
}

TEST_F(FirstLogin, LeavesNoAccountBehindWithAWrongSignature) {
    std::vector<std::string> refusals;
    Backend::OnUnauthorized.Add(this, [&](std::string code) { refusals.push_back(code); });
    Files::Write(Authorization::SaltFile(), std::string(Authorization::saltLength, 'x'));
    User::Me()->Token.clear();
    Backend::SaveUserGuid("");

    Backend::Instance()->Login();
    EXPECT_TRUE(RunUntilReally([&] { return !refusals.empty(); }));
    EXPECT_THAT(refusals, ElementsAre("100 / login"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Wrong secret")));
    server->Run(
        [](ServerWorld& world) { EXPECT_THAT(world.database.Run("SELECT count(*) FROM players"), ElementsAre("1")); });
}

TEST_F(FirstLogin, GoesOnWhileTheServerIsAwayAndComesBackWithIt) {
    const int id = User::Me()->Id;
    Ask("/user/update", R"({"Username":"Pat"})");
    Json stored = Json::ParseOrThrow(Settings::Text("shared"));
    stored.Find("Settings")->Set("FinishTimeLimit", 77);
    Settings::Set("shared", stored.Text());
    StopServer();

    StartGame(port);
    ASSERT_TRUE(RunUntilReally([this] { return log.contains("Could not load shared after multiple attempts"); }));
    TakeErrors();
    EXPECT_FALSE(Backend::HasLoggedIn());
    EXPECT_EQ(User::Me()->Username, "Pat");
    EXPECT_EQ(Shared::sharedData().Settings.FinishTimeLimit, 77);

    StartServer();
    ASSERT_TRUE(AwaitLogin());
    EXPECT_EQ(User::Me()->Id, id);
    EXPECT_THAT(TakeErrors(), Each(HasSubstr("/servers")));
    EXPECT_NE(Shared::sharedData().Settings.FinishTimeLimit, 77);
}

TEST_F(FirstLogin, SavesLaterWhatItCouldNotSaveWhileTheServerWasAway) {
    StopServer();
    User::Me()->ChangeUserData("Note", 1);
    int failures = 0;
    PlayerDataHelper::SaveMyUserData([&](bool success) { failures += !success; });
    ASSERT_TRUE(RunUntilReally([&] { return failures == 4; }));
    EXPECT_EQ(TakeErrors().size(), 4u);

    StartServer();
    EXPECT_TRUE(Save());
    EXPECT_EQ(Profile()->UserData["Note"].Text(), "1");
}

TEST_F(FirstLogin, SavesByItselfOnceTheServerIsBack) {
    OpenScene("mainmenu");
    Frames(25);
    {
        LossyLine line;
        line.requestsToLose = 1000;
        User::Me()->ChangeUserData("Note", 1);
        PlayerDataHelper::SaveMyUserData();
        Frames(250);
    }
    ASSERT_TRUE(RunUntil([] { return !User::Me()->HasUserDataChanged; }));
    EXPECT_EQ(Profile()->UserData["Note"], Json(1));
    TakeErrors();
}

TEST_F(FirstLogin, LosesNothingToBrokenStoredCopies) {
    Ask("/user/update", R"({"Username":"Pat"})");
    Settings::Set("user", Settings::Text("user").substr(0, 200));
    Settings::Set("shared", R"({"Cars":"none"})");

    StartGame(port);
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_EQ(User::Me()->Id, 0);
    EXPECT_EQ(Shared::GetCarList().size(), 8u);
    ASSERT_TRUE(AwaitLogin());
    EXPECT_EQ(User::Me()->Username, "Pat");
    StartGame(port);
    EXPECT_EQ(User::Me()->Username, "Pat");
}

TEST_F(FirstLogin, LosesNoChangeThatIsMadeDuringASave) {
    User::Me()->ChangeUserData("Note", "first");
    bool isAnswered = false;
    PlayerDataHelper::SaveMyUserData([&](bool) { isAnswered = true; });
    User::Me()->ChangeUserData("Note", "second");
    ASSERT_TRUE(RunUntilReally([&] { return isAnswered; }));
    EXPECT_EQ(Profile()->UserData["Note"].AsText(), "first");
    EXPECT_EQ(User::Me()->UserData["Note"].AsText(), "second");

    ASSERT_TRUE(Save());
    EXPECT_EQ(Profile()->UserData["Note"].AsText(), "second");
    EXPECT_FALSE(User::Me()->HasUserDataChanged);
}

TEST_F(FirstLogin, LosesNoChangeToAnotherReplyThatComesDuringASave) {
    StopServer();
    User::Me()->ChangeUserData("Note", "first");
    std::optional<bool> isSaved;
    PlayerDataHelper::SaveMyUserData([&](bool success) { isSaved = success; });
    ASSERT_TRUE(RunUntilReally([&] { return isSaved.has_value(); }));
    EXPECT_EQ(TakeErrors().size(), 1u);

    // While the save waits for its next attempt, a reply brings the server's older data.
    Time::scale = 0;
    StartServer();
    User::Me()->ChangeUserData("Note", "second");
    Ask("/user/update", R"({"Username":"Pat"})");
    EXPECT_EQ(User::Me()->Username, "Pat");
    EXPECT_EQ(User::Me()->UserData["Note"].Text(), R"("second")");

    // That attempt must not come after a newer save and undo it.
    bool isNewerSaved = false;
    PlayerDataHelper::SaveMyUserData([&](bool success) { isNewerSaved = success; });
    Ask("/onlinecheck");
    Time::scale = 1;
    ASSERT_TRUE(RunUntilReally([&] { return *isSaved && isNewerSaved; }));
    EXPECT_EQ(Profile()->UserData["Note"].Text(), R"("second")");
    EXPECT_FALSE(User::Me()->HasUserDataChanged);
}

TEST_F(FirstLogin, SavesAValueAgainThatItHadSavedInTheSameSecond) {
    const DateTime now = Time::UtcNow();
    for (const char* note : {"first", "second", "first"}) {
        Time::SetUtcNow(now);
        User::Me()->ChangeUserData("Note", note);
        ASSERT_TRUE(Save());
    }
    EXPECT_EQ(User::Me()->UserData["Note"].AsText(), "first");
    Time::SetUtcNow(now.AddSeconds(5));
    ASSERT_TRUE(Save());
    EXPECT_EQ(Profile()->UserData["Note"].AsText(), "first");
}

TEST_F(FirstLogin, SavesWhenThePlayerLeavesTheGarage) {
    const auto isPosted = [&](int note, const std::function<void()>& savePoint) {
        User::Me()->ChangeUserData("Note", note);
        savePoint();
        const bool isUnderWay = Backend::Instance()->IsRequesting;
        EXPECT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
        return isUnderWay && !User::Me()->HasUserDataChanged;
    };
    EXPECT_FALSE(isPosted(1, [] { MenuStateController::OnBackButton.Raise("SHOP"); }));
    EXPECT_TRUE(isPosted(2, [] { MenuStateController::OnBackButton.Raise("GARAGE"); }));
    EXPECT_TRUE(isPosted(3, [] { MenuStateController::OnGarageForward.Raise(); }));
}

TEST_F(FirstLogin, CountsARaceOnceTowardsItsKartsNextLevel) {
    const Autopilot autopilot;
    TestRace::Load();
    TestRace::Start();
    TestRace::Finish();
    const auto stat = [](PlayerCarStatType type) {
        return User::Me()->GetBackendCar("KART_KART")->Stats.GetStat(type);
    };

    // The choice of the kart goes first, the race at the next save point.
    ASSERT_TRUE(Save());
    PlayerDataHelper::SaveMyUserData();
    Time::SetUtcNow(Time::UtcNow().AddSeconds(5));
    PlayerDataHelper::SaveMyUserData();
    ASSERT_TRUE(RunUntilReally([&] { return stat(PlayerCarStatType::DRIVE_METERS) > 100; }));
    ASSERT_TRUE(Save());
    Ask("/user/resetmessage");
    EXPECT_EQ(stat(PlayerCarStatType::FINISH_RACE_ANY), 1);
}

TEST_F(FirstLogin, ARaceBeforeTheWindowClosesCountsOnceWhateverBecomesOfItsSave) {
    struct Loss {
        int requests = 0, replies = 0;
    };
    int races = 0, notes = 0;
    for (const Loss loss : {Loss{}, Loss{.requests = 99}, Loss{.replies = 99}}) {
        std::optional<Autopilot> autopilot(std::in_place);
        TestRace::Load();
        TestRace::Start();
        TestRace::Finish();
        ++races;
        // They go first: without them the race itself is sent.
        if (loss.replies == 0)
            User::Me()->ChangeUserData("Notes", ++notes);
        {
            LossyLine line;
            line.requestsToLose = loss.requests;
            line.repliesToLose = loss.replies;
            Game::Leave();
        }
        autopilot.reset();
        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsSaving(); }));
        ASSERT_TRUE(Save());
        Refresh();
        EXPECT_EQ(User::Me()->GetBackendCar("KART_KART")->Stats.GetStat(PlayerCarStatType::FINISH_RACE_ANY), races);
        EXPECT_EQ(Profile()->UserData["Notes"], Json(notes));
    }
    TakeErrors();
}

TEST_F(FirstLogin, AVisitToAnotherServerLosesNothing) {
    const auto visit = [&](int serverPort) {
        StartGame(serverPort);
        KartManager::Instance()->SelectedKartIndex();
        EXPECT_TRUE(AwaitLogin());
        return User::Me()->UserGuid;
    };
    const std::string homeGuid = User::Me()->UserGuid;
    Settings::Set("KART_BUGGYTRAIL", "mine");
    KartManager::Instance()->SelectKart(2);
    ASSERT_TRUE(Save());

    std::optional<LocalServer> friends(LocalServerOptions{ScratchFolder() + "/friend"});
    const std::string guestGuid = visit(friends->Port());
    EXPECT_NE(guestGuid, homeGuid);
    EXPECT_FALSE(Settings::Has("KART_BUGGYTRAIL"));
    EXPECT_EQ(KartManager::Instance()->SelectedKartIndex(), 0);

    EXPECT_EQ(visit(port), homeGuid);
    EXPECT_EQ(Settings::Text("KART_BUGGYTRAIL"), "mine");
    EXPECT_EQ(KartManager::Instance()->SelectedKartIndex(), 2);
    friends.emplace(LocalServerOptions{ScratchFolder() + "/friend"});
    EXPECT_EQ(visit(friends->Port()), guestGuid);
}

TEST_F(FirstLogin, NoOtherServerIsShownTheGuid) {
    const std::string guid = User::Me()->UserGuid;
    const ScriptedHttpServer stranger([](const std::string&) { return ScriptedHttpServer::Reply(200, "{}"); });
    StartGame(stranger.Port());
    bool isAnswered = false;
    Backend::Instance()->Login([&](HttpRequest&) { isAnswered = true; });
    ASSERT_TRUE(RunUntilReally([&] { return isAnswered; }));
    EXPECT_THAT(stranger.Requests(), AllOf(Contains(HasSubstr("/user/login")), Each(Not(HasSubstr(guid)))));
    TakeErrors();

    // Nor one on another machine that claims to be the home server.
    std::string homeId;
    server->Run([&](ServerWorld& world) { homeId = world.id; });
    ServerAccounts::Select("192.0.2.1", homeId);
    EXPECT_NE(Backend::Instance()->UserGuid(), guid);
    ServerAccounts::Select("127.0.0.1", homeId);
    EXPECT_EQ(Backend::Instance()->UserGuid(), guid);

    // Nor one that claims to be a friend's, whose secret it doesn't know.
    ServerAccounts::Select("192.0.2.1", "friend");
    Backend::SaveUserGuid("at the friend's");
    for (const auto& [secret, known] : {std::pair("the friend's", true),
                                        {"a stranger's", false},
                                        {"the friend's", true},
                                        {"", false},
                                        {"the friend's", true}}) {
        Authorization::givenSalt = secret;
        ServerAccounts::Select("192.0.2.1", "friend");
        EXPECT_EQ(Backend::Instance()->UserGuid() == "at the friend's", known) << secret;
    }
    EXPECT_EQ(ServerAccounts::CurrentId(), "friend");

    // Nor one that knows it, since it was invited as well, before the player has said that it is the friend's.
    const auto at = [](const char* address) {
        ServerAccounts::Select(address, "friend");
        return Backend::Instance()->UserGuid() == "at the friend's";
    };
    EXPECT_FALSE(at("192.0.2.2"));
    EXPECT_TRUE(ServerAccounts::IsUnsure());
    ServerAccounts::TellWhetherSame(false);
    EXPECT_TRUE(!at("192.0.2.2") && !ServerAccounts::IsUnsure());
    EXPECT_TRUE(at("192.0.2.1") && !ServerAccounts::IsUnsure());
    EXPECT_TRUE(!at("192.0.2.3") && ServerAccounts::TellWhetherSame(true));
    EXPECT_TRUE(at("192.0.2.3") && !ServerAccounts::IsUnsure());
    ServerAccounts::Select("127.0.0.1", homeId);
    EXPECT_EQ(Backend::Instance()->UserGuid(), guid) << "at home it doesn't matter";
    Settings::Set("ACCOUNT_SERVER", "here:" + homeId + ":digest");
    ServerAccounts::Select("127.0.0.1", homeId);
    EXPECT_EQ(Backend::Instance()->UserGuid(), guid) << "nor if 0.1.0 has stored it there";
    Settings::Set("ACCOUNT_SERVER", "here:" + homeId + ":digest");
    ServerAccounts::Select("127.0.0.1", "another");
    ServerAccounts::Select("127.0.0.1", homeId);
    EXPECT_EQ(Backend::Instance()->UserGuid(), guid) << "and put it aside";
}

using EconomyCalls = PlayerTest;

TEST_F(EconomyCalls, ForVideosCostATokenForEachHalvingAndAnUpgradeItsCoins) {
    int chest = 0;
    LogIn();
    ChangePlayer([&](Account& player) {
        player.Balance(Currency::coins) = 5000;
        player.Balance(Currency::chestTickets) = 4;
        player.Career = {{4, 0, 1}};
        player.ClaimedChests.clear();
        player.Chests.clear();
        chest = GiveChest(player, "raceChestSmall", ChestState::OPENING, 4 * 3600);
        GivePart(player, "PART_ENGINE", 20);
    });
    Backend& backend = *Backend::Instance();
    std::shared_ptr<HttpRequest> reply;
    const auto succeeds = [&](auto call, auto... arguments) {
        reply.reset();
        (backend.*call)(arguments..., [&](HttpRequest& request) {
            if (!request.IsResendPending)
                reply = request.shared_from_this();
        });
        EXPECT_TRUE(RunUntilReally([&] { return bool(reply); }));
        return reply->IsSuccess();
    };
    EXPECT_FALSE(succeeds(&Backend::EarlyChestOpenVideo, chest));
    EXPECT_EQ(StoredPlayer().GetBalance(Currency::chestTickets), 4);
    ChangePlayer([](Account& player) { player.Balance(Currency::chestTickets) = 6; });
    EXPECT_TRUE(succeeds(&Backend::EarlyChestOpenVideo, chest));
    EXPECT_EQ(User::Me()->GetBalance(Currency::chestTickets), 1);
    EXPECT_THAT(User::Me()->Chests, IsEmpty());

    const int coins = User::Me()->GetBalance(Currency::coins);
    EXPECT_TRUE(succeeds(&Backend::UpgradePartVideo, std::string("PART_ENGINE")));
    EXPECT_GT(User::Me()->GetPart("PART_ENGINE")->UsedCount, 0);
    EXPECT_LT(User::Me()->GetBalance(Currency::coins), coins);
    EXPECT_TRUE(succeeds(&Backend::GetCurrency, std::string(Currency::coins)));
    EXPECT_EQ((*reply->ResponseJsonObject())["Amount"], Json(User::Me()->GetBalance(Currency::coins)));

    void (Backend::* const giveNext)(HttpCallback) = &Backend::GiveNextFtueChest;
    EXPECT_TRUE(succeeds(giveNext));
    EXPECT_EQ(User::Me()->Chests.at(0).Name, "ftueLeagueChest1");
    EXPECT_FALSE(succeeds(giveNext));
    TakeErrors();
}
