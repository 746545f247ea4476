#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/LocalServer.h"
#include "localserver/rooms/GameRooms.h"
#include "localserver/routes/Routes.h"
#include "localserver/store/DiskWriter.h"
#include "localserver/store/Migrations.h"
#include "localserver/web/HttpSession.h"
#include "localserver/web/WebService.h"
#include "support/FakeConnection.h"
#include "support/OnlineTest.h"

namespace {

class WebServiceRules : public OnlineTest {
protected:
    User Login(const std::string& guid, int id = 0) {
        const Json body = Json::Object({{"Id", id}, {"UserGuid", guid}});
        return RecordIn(service->Answer({"POST", "/user/login", "", body.Text()}));
    }

    static WebRequest Signed(const User& sender, const std::string& path, const std::string& body,
                             int64_t timestamp = 1) {
        Authorization header{sender.UserGuid, "", sender.Token, timestamp};
        header.Hash = header.SignatureOf(Authorization::ReadSalt(), path, body);
        return {"POST", path, Write(header).Text(), body};
    }

    static User RecordIn(const WebReply& reply) { return Read<User>(Json::ParseOrThrow(reply.body)["User"]); }

    void Restart(RouteTable routes) {
        service.reset();
        world.emplace(ScratchFolder(), 1);
        service.emplace(*world, std::move(routes));
    }

    std::optional<ServerWorld> world{std::in_place, ScratchFolder(), 1};
    GameRooms rooms{*world};
    std::optional<WebService> service{std::in_place, *world, AllRoutes(rooms)};
};

} // namespace

TEST_F(WebServiceRules, ARepeatedRequestIsAnsweredButNotAppliedTwice) {
    const User player = Login("");
    const std::string race = R"({"Kart":{"Id":"KART_KART","DRIVE_METERS":3000}})";
    const auto metresAfter = [&](int64_t timestamp) {
        const User record = RecordIn(service->Answer(Signed(player, "/user/progress", race, timestamp)));
        return record.GetBackendCar("KART_KART")->Stats.GetStat(PlayerCarStatType::DRIVE_METERS);
    };
    EXPECT_EQ(metresAfter(1), 3000);
    EXPECT_EQ(metresAfter(1), 3000);
    Restart(AllRoutes(rooms));
    EXPECT_EQ(metresAfter(1), 3000);
    EXPECT_EQ(metresAfter(2), 6000);
}

TEST_F(WebServiceRules, OnlyTheGuidOpensAnAccount) {
    const User player = Login("");
    const User stranger = Login("made-up' OR 1=1 --", player.Id);
    EXPECT_NE(stranger.Id, player.Id);
    EXPECT_FALSE(stranger.UserGuid.contains("made-up"));
    EXPECT_EQ(Login(player.UserGuid).Id, player.Id);
}

TEST_F(WebServiceRules, OnlyAGuestFromAnotherMachineBeginsPastTheFirstCupAndWithoutAName) {
    auto request = [time = 0](const std::string& from, const std::string& guid = "") mutable {
        WebRequest login = Signed(User(), "/user/login", Json::Object({{"UserGuid", guid}}).Text(), ++time);
        login.ownAddress = "192.168.1.2";
        login.peerAddress = from;
        return login;
    };
    WebRequest withoutSecret = request("192.168.1.3");
    withoutSecret.authorization.clear();
    EXPECT_EQ(service->Answer(withoutSecret).status, 401);
    const auto login = [&](auto... whoAndWhence) { return service->Answer(request(whoAndWhence...)); };
    const auto isNameless = [](const WebReply& reply) {
        return Json::ParseOrThrow(reply.body).Get<bool>("IsNameless");
    };
    const WebReply first = login("192.168.1.2");
    const User player = RecordIn(first);
    world->Transact([&](Transaction& transaction) { transaction.Player(player.Id).Cars.front().Level = 7; });
    const WebReply second = login("192.168.1.3");
    const User guest = RecordIn(second);
    EXPECT_EQ(guest.Cars.at(0).Level, 7);
    EXPECT_TRUE(player.SkillRating == 0 && player.Career.empty() && player.ClaimedChests.empty());
    EXPECT_EQ(guest.SkillRating, world->Data().Rank.FtueEndRank);
    EXPECT_EQ(guest.Career.size(), 4);
    EXPECT_EQ(guest.ClaimedChests.size(), 4);
    EXPECT_TRUE(guest.Chests.empty() && guest.Rewards.empty());
    EXPECT_GT(guest.GetBalance("coins"), player.GetBalance("coins"));

    EXPECT_TRUE(!isNameless(first) && isNameless(second));
    const WebReply again = login("192.168.1.3", guest.UserGuid);
    EXPECT_TRUE(isNameless(again));
    EXPECT_EQ(RecordIn(again).GetBalance("coins"), guest.GetBalance("coins"));
    service->Answer(Signed(RecordIn(again), "/user/update", R"({"Username":"Pat"})"));
    EXPECT_FALSE(isNameless(login("192.168.1.3", guest.UserGuid)));
}

TEST_F(WebServiceRules, AGuestWhoseGameDoesNotSignItsLoginIsToldToUpdateIfThatHelps) {
    const auto login = [&](const std::string& version, const std::string& guid) {
        const Json body = Json::Object({{"UserGuid", guid}, {"Version", version}});
        return service->Answer({"POST", "/user/login", "", body.Text(), "192.168.1.2", "192.168.1.3"});
    };
    EXPECT_EQ(login(world->version, "").status, 401);
    for (const std::string guid : {"", "of an earlier visit"}) {
        const User told = RecordIn(login("0.1.0", guid));
        EXPECT_EQ(told.VersionResult, "UPDATE_REQUIRED");
        EXPECT_FALSE(told.UserGuid.empty() || told.Token.empty()) << "the game would take it for no login";
        EXPECT_TRUE(guid.empty() || told.UserGuid == guid);
        EXPECT_EQ(service->Answer(Signed(told, "/user/update", R"({"Username":"Pat"})")).status, 401);
    }
    EXPECT_EQ(world->database.Run("SELECT count(*) FROM players").at(0), "0");
}

TEST_F(WebServiceRules, APlayerIsOfTheCountryThatTheLatestLoginNamed) {
    std::string guid;
    for (const auto& [named, expected] :
         {std::pair("", "GLO"), {"AT", "AT"}, {"' OR 1", "AT"}, {"", "AT"}, {"NZ", "NZ"}}) {
        const Json body = Json::Object({{"UserGuid", guid}, {"Country", named}});
        const User player = RecordIn(service->Answer({"POST", "/user/login", "", body.Text()}));
        EXPECT_EQ(player.Country, expected) << named;
        guid = player.UserGuid;
    }
}

TEST_F(WebServiceRules, WhatIsRefusedChangesNothing) {
    const User before = Login("");
    const User player = Login(before.UserGuid);
    User thief = Login("");
    thief.UserGuid = player.UserGuid;
    const std::string rename = R"({"Username":"Other"})";
    WebRequest otherBody = Signed(player, "/user/update", "{}");
    otherBody.body = rename;
    WebRequest otherPath = Signed(player, "/user/save", rename);
    otherPath.path = "/user/update";

    const std::pair<WebRequest, int> cases[] = {
        {{"POST", "/user/update", "", rename}, 401},
        {otherBody, 401},
        {otherPath, 401},
        {Signed(before, "/user/update", rename), 401},
        {Signed(thief, "/user/update", rename), 401},
        {Signed(player, "/user/update", R"({"Username":" "})"), 400},
        {Signed(player, "/user/update", R"({"Username":"a\nb"})"), 400},
        {Signed(player, "/user/save", "[1]"), 400},
        {Signed(player, "/user/save", "[1]"), 400},
        {Signed(player, "/user/save", std::string(100'000, '[')), 400},
        {Signed(player, "/user/progress", R"({"Kart":{"Id":"KART_NONE"}})"), 400},
        {Signed(player, "/user/progress", R"({"Kart":{"Id":"KART_KART","DRIVE_METERS":5,"DRIFT_METERS":-1}})"), 400},
        {Signed(player, "/user/unknown", "{}"), 404},
        {{"GET", "/user/profile/100001x"}, 404},
        {{"POST", "/user/login", "", "{}"}, 400},
    };
    for (const auto& [request, status] : cases)
        EXPECT_EQ(service->Answer(request).status, status) << request.path << ' ' << request.body.substr(0, 80);
    const User after = RecordIn(service->Answer(Signed(player, "/user/save", "{}")));
    EXPECT_TRUE(Write(after) == Write(player));
}

TEST_F(WebServiceRules, TwoServersDoNotShareAPort) {
    const LocalServer first({ScratchFolder()});
    EXPECT_THROW(LocalServer({ScratchFolder(), first.Port()}), std::runtime_error);
}

TEST_F(WebServiceRules, AResendGetsTheFirstReplyWithItsRewards) {
    RouteTable routes = AllRoutes(rooms);
    routes.Post("/gift/{to}", [](Call& call, int to) {
        const int amount = call.random.Int(1, 1'000'000);
        call.Player(to).Balance("coins") += amount;
        call.Me().Rewards.push_back({.Amount = amount});
        Require(to != call.Me().Id, "Not to oneself");
    });
    Restart(routes);
    const User giver = Login("");
    const User taker = Login("");
    const WebRequest gift = Signed(giver, fmt::format("/gift/{}", taker.Id), "");

    const WebReply first = service->Answer(gift);
    EXPECT_EQ(service->Answer(Signed(giver, fmt::format("/gift/{}", giver.Id), "")).status, 400);
    const User later = RecordIn(service->Answer(Signed(giver, "/user/save", "{}")));
    EXPECT_TRUE(later.Rewards.empty());
    EXPECT_EQ(later.GetBalance("coins"), giver.GetBalance("coins"));
    EXPECT_EQ(service->Answer(gift).body, first.body);
    for (const Database::Row& row : world->database.Rows("SELECT reply FROM requests"))
        EXPECT_FALSE(row[0].contains(giver.UserGuid) || row[0].contains(giver.Token));

    // Long after, the reply is forgotten, but not that there was one.
    for (int second = 2; second < 40; ++second)
        service->Answer(Signed(giver, "/user/save", "{}", second));
    EXPECT_TRUE(RecordIn(service->Answer(gift)).Rewards.empty());
    EXPECT_EQ(Login(taker.UserGuid).GetBalance("coins"),
              taker.GetBalance("coins") + RecordIn(first).Rewards.at(0).Amount);
}

TEST_F(WebServiceRules, PathsFindTheirHandlers) {
    RouteTable routes;
    const auto bySlot = [](Call&, int slot, const std::string& kart) { return fmt::format("{} {}", slot, kart); };
    routes.Get("/claim/{slot}/{kart}", bySlot).Public();
    routes.Get("/claim/main/{kart}", [](Call&, const std::string& kart) { return "main " + kart; }).Public();
    routes.Get("/list/", [](Call& call) { return call.Query("filter") + "|" + call.Query("start"); }).Public();
    EXPECT_THROW(routes.Get("/claim/{slot}", bySlot), std::logic_error);
    Restart(routes);

    const std::pair<const char*, const char*> cases[] = {
        {"/claim/2/A%20B/", "2 A B"},
        {"/claim/main/K", "main K"},
        {"/list?filters=x&filter=a+b%26", "a b&|"},
        {"/claim/two/K", "There is no such request"},
        {"/claim/2", "There is no such request"},
    };
    for (const auto& [path, answer] : cases)
        EXPECT_EQ(service->Answer({"GET", path}).body, answer);
}

TEST_F(WebServiceRules, ABannedPlayerIsToldSo) {
    const User player = Login("");
    world->Transact([&](Transaction& transaction) { transaction.Player(player.Id).hidden.isBanned = true; });
    EXPECT_EQ(service->Answer(Signed(player, "/user/save", "{}")).body, "BANNED");
    const std::string login = Json::Object({{"UserGuid", player.UserGuid}}).Text();
    EXPECT_EQ(service->Answer({"POST", "/user/login", "", login}).body, "BANNED");
}

TEST_F(WebServiceRules, AnOldDatabaseIsMigratedAndALaterOneRefused) {
    const std::string folder = ScratchFolder() + "/old";
    {
        Database old(folder + "/players.sqlite", std::span(migrations).first(1));
        old.Run(R"(INSERT INTO players VALUES (100001, 'a', 'b', '{"Id":100001,"SkillRating":77}'))");
        old.Run("PRAGMA user_version = 0");
    }
    EXPECT_EQ(ServerWorld(folder, 1).players.Load(100001).value().SkillRating, 77);
    EXPECT_THROW(Database(folder + "/players.sqlite", std::span(migrations).first(1)), std::runtime_error);
}

TEST_F(WebServiceRules, TheDiskWriterEmptiesTheLog) {
    const std::string file = ScratchFolder() + "/kept.sqlite", copy = ScratchFolder() + "/copy.sqlite";
    Database database(file, migrations);
    {
        const DiskWriter writer(database, 1);
        database.Run("INSERT INTO players (id, guidDigest) VALUES (7, 'a')");
    }
    std::filesystem::copy_file(file, copy);
    EXPECT_EQ(Database(copy, migrations).Run("SELECT id FROM players"), Database::Row{"7"});
}

TEST_F(WebServiceRules, HttpKeepsItsLimitsHoweverItIsCut) {
    const std::string login = "POST /user/login HTTP/1.1\r\n";
    const std::pair<std::string, std::string> cases[] = {
        {login + "content-LENGTH: 15\r\n\r\n" + R"({"UserGuid":""})", "200"},
        {login + "Expect: 100-continue\r\nContent-Length: 15\r\n\r\n" + R"({"UserGuid":""})", "100"},
        {"GET /onlinecheck HTTP/1.1\r\nRange: bytes=0-,0-,0-,0-\r\n\r\n", "200"},
        {login + "Content-Encoding: gzip\r\nContent-Length: 127000\r\n\r\n", "400"},
        {login + "Transfer-Encoding: chunked\r\n\r\n", "400"},
        {login + "Content-Length: 300000\r\n\r\n", "400"},
        {login + "Content-Length: -1\r\n\r\n", "400"},
        {login + std::string(20'000, 'a'), "400"},
        {"\r\n\r\n", "400"},
    };
    for (const auto& [request, status] : cases) {
        for (const size_t piece : {size_t(3), request.size()}) {
            FakeConnection connection;
            HttpSession session(connection, *service);
            for (size_t at = 0; at < request.size() && !connection.isClosed; at += piece)
                session.Receive(request.substr(at, piece));
            EXPECT_TRUE(connection.isClosed && connection.sent.starts_with("HTTP/1.1 " + status))
                << request.substr(0, 80) << connection.sent;
        }
    }
}
