#include "backend/client/ScoreQueue.h"
#include "engine/documents/Settings.h"
#include "localserver/store/Transaction.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/PlayerTest.h"
#include "support/Rivals.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

constexpr const char *city = "City_Speedway", *moon = "Moon_Base";

class Highscores : public PlayerTest {
protected:
    /// Whether it arrived.
    static bool Post(const std::string& track, float seconds, const std::string& ghost = "{}",
                     const std::string& kart = "KART_KART") {
        std::optional<bool> arrived;
        Backend::Instance()->PostHighscore(track, kart, seconds, ghost, [&](const HttpRequest& request) {
            if (!request.IsResendPending)
                arrived = request.IsSuccess();
        });
        EXPECT_TRUE(RunUntilReally([&] { return arrived.has_value(); }));
        return arrived.value_or(false);
    }

    static std::vector<std::string> NamesAt(const std::string& path) { return NamesIn(*Ask("/highscore/" + path)); }

    static std::vector<std::string> NamesIn(const HttpRequest& reply) {
        std::vector<std::string> names;
        for (const Json& entry : (*reply.ResponseJsonObject())["scores"].Items())
            names.push_back((entry["User"].IsObject() ? entry["User"] : entry)["Username"].AsText());
        return names;
    }

    /// Keeps the name of each track whose score the server takes.
    void WatchPosts() {
        listener = Backend::OnResponse.Add([this](HttpRequest& request) {
            if (request.Path() == "/highscore/post" && request.IsSuccess())
                posted.push_back(Json::ParseOrThrow(std::string(request.RequestBody->begin(),
                                                                request.RequestBody->end()))["Leaderboard"]
                                     .AsText());
        });
    }
    ~Highscores() override { Backend::OnResponse.Remove(listener); }

    std::vector<std::string> posted;
    Listener listener;
};

TEST_F(Highscores, KeepThePlayersBestWithItsGhost) {
    LogIn();
    server->Run([](ServerWorld& world) { AddRival(world, "Ada", 10, 60, city); });
    ASSERT_TRUE(Post(city, 70, "slow") && Post(city, 61.25f, R"({"Metadata": "лучший"})") && Post(city, 65, "later"));
    ASSERT_TRUE(Post(city, 80, "other kart", "KART_BUGGY"));

    const std::shared_ptr<HighscoreItem> best = HighscoreItem::OwnBest(city);
    EXPECT_EQ(best->Score, 61.25f);
    EXPECT_EQ(best->Position, 2);
    best->GetMetadata([](bool fetched) { EXPECT_TRUE(fetched); });
    ASSERT_TRUE(RunUntilReally([&] { return best->HasMetadata(); }));
    EXPECT_EQ((*best->MetadataJson())["Metadata"].AsText(), "лучший");
    EXPECT_THAT(NamesAt("list?leaderboard=City_Speedway&start=0&count=9"), ElementsAre("Ada", "Player"));
    EXPECT_THAT(NamesAt("list?leaderboard=City_Speedway&filter=KART_BUGGY&start=0&count=9"), ElementsAre("Player"));
}

TEST_F(Highscores, AreListedByPageAndCountryWithoutTheBannedAndTheDeleted) {
    LogIn([](Account& player) { player.SkillRating = 250; });
    server->Run([](ServerWorld& world) {
        AddRival(world, "Ada", 400, 50, city);
        AddRival(world, "Bo", 300, 55, city, "FI");
        AddRival(world, "Cy", 0, 60, city);
        AddRival(world, "Di", 100, 70, city, "FI");
        const int banned = AddRival(world, "Cheat", 900, 2, city), gone = AddRival(world, "Gone", 900, 3, city);
        world.Transact([&](Transaction& change) {
            change.Player(banned).hidden.isBanned = true;
            change.Player(gone).isDeleted = true;
        });
    });
    ASSERT_TRUE(Post(city, 60));

    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"list?leaderboard=City_Speedway&start=0&count=100", {"Ada", "Bo", "Cy", "Player", "Di"}},
        {"list?leaderboard=City_Speedway&start=1&count=2", {"Bo", "Cy"}},
        {"list?leaderboard=City_Speedway&start=99&count=2", {}},
        {"list?leaderboard=City_Speedway&start=0&count=9&country=FI", {"Bo", "Di"}},
        {"list?leaderboard=Moon_Base&start=0&count=9", {}},
        {"list/me?leaderboard=City_Speedway&start=0&count=3", {"Cy", "Player", "Di"}},
        {"rank/list?start=0&count=9", {"Ada", "Bo", "Player", "Di"}},
        {"rank/list/me?start=0&count=2", {"Bo", "Player"}}};
    for (const auto& [path, names] : cases)
        EXPECT_EQ(NamesAt(path), names) << path;

    std::vector<std::vector<std::string>> around;
    const HttpCallback keep = [&](const HttpRequest& reply) { around.push_back(NamesIn(reply)); };
    Backend::Instance()->ListHighscoresAtMe(city, "KART_KART", "", 0, 3, keep);
    ASSERT_TRUE(RunUntilReally([&] { return around.size() == 1; }));
    Backend::Instance()->ListRanksAtMe("", 0, 2, keep);
    ASSERT_TRUE(RunUntilReally([&] { return around.size() == 2; }));
    EXPECT_THAT(around, ElementsAre(ElementsAre("Cy", "Player", "Di"), ElementsAre("Bo", "Player")));
}

TEST_F(Highscores, FillNoDiskWithTheirGhosts) {
    LogIn();
    EXPECT_TRUE(Post(city, 60, std::string(30'000, 'x')));
    EXPECT_FALSE(Post(city, 50, std::string(60'000, 'x')));
    EXPECT_EQ(HighscoreItem::OwnBest(city)->Score, 60);

    server->Run([](ServerWorld& world) { world.newGhosts = HourlyLimit(1); });
    EXPECT_TRUE(Post(moon, 60));
    EXPECT_FALSE(Post(moon, 60, "{}", "KART_BUGGY"));
    EXPECT_TRUE(Post(moon, 50)) << "it takes the other's place";
    // A clock that was ahead holds up nothing.
    for (const int hours : {1, -1}) {
        PassTime(hours * 3600);
        EXPECT_TRUE(Post(city, 60, "{}", hours > 0 ? "KART_BUGGY" : "KART_ROCKET"));
    }
    TakeErrors();
}

TEST_F(Highscores, WaitWhileTheServerIsAwayAndArriveOnceInOrder) {
    LogIn();
    StopServer();
    EXPECT_FALSE(Post(city, 61) || Post("Refused", 0) || Post(moon, 62));
    StartServer();
    StartGame(port);
    WatchPosts();
    ASSERT_TRUE(AwaitLogin());
    // As a second login would.
    Backend::Instance()->PostCachedScores();

    ASSERT_TRUE(RunUntilReally([] { return !ScoreQueue::First(); }));
    EXPECT_THAT(posted, ElementsAre(city, moon));
    EXPECT_EQ(StoredPlayer().Highscores.size(), 2u);
    TakeErrors();
}

TEST_F(Highscores, TakeABrokenQueueForAnEmptyOne) {
    for (const char* stored : {"{}", "[1, ", "7"}) {
        Settings::Set("highscoreCache", stored);
        EXPECT_FALSE(ScoreQueue::First()) << stored;
    }
    TakeErrors();
}

TEST_F(Highscores, AreReadFromTheCacheForHalfAMinuteUnlessTheReadFailed) {
    LogIn();
    const auto read = [] {
        std::shared_ptr<HttpRequest> reply;
        Backend::Instance()->ListRanks("", 0, 100, [&](HttpRequest& request) {
            if (!request.IsResendPending)
                reply = request.shared_from_this();
        });
        EXPECT_TRUE(RunUntilReally([&] { return bool(reply); }));
        return reply;
    };
    const auto wait = [](double seconds) { Time::SetUtcNow(Time::UtcNow() + TimeSpan::FromSeconds(seconds)); };

    StopServer();
    EXPECT_TRUE(read()->IsError());
    StartServer();
    const std::shared_ptr<HttpRequest> first = read();
    EXPECT_TRUE(first->IsSuccess());
    wait(10);
    EXPECT_EQ(read(), first);
    wait(21);
    EXPECT_NE(read(), first);
    TakeErrors();
}

TEST_F(Highscores, CachedItemRenewsItselfWhenStaleAndSurvivesAFailedUpdate) {
    int updates = 0;
    CachedItem<int> item([&] { return ++updates < 3 ? updates : throw std::runtime_error("No more"); });
    for (const auto [age, value] : {std::pair{0, 1}, {120, 1}, {121, 2}, {121, 2}}) {
        Time::SetUtcNow(item.LastUpdate + TimeSpan::FromSeconds(age));
        EXPECT_EQ(item.Item(), value) << age;
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("No more")));
}

} // namespace
