#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/LocalServer.h"
#include "online/OnlineTest.h"

namespace {

class WebServiceRules : public OnlineTest {
protected:
    User Login(const std::string& guid, int id = 0) {
        const Json body = Json::Object({{"Id", id}, {"UserGuid", guid}});
        return RecordIn(service->Answer({"POST", "/user/login", "", body.Text()}));
    }

    static WebService::Request Signed(const User& sender, const std::string& path, const std::string& body,
                                      int64_t timestamp = 1) {
        Authorization header{sender.UserGuid, "", sender.Token, timestamp};
        header.Hash = header.SignatureOf(Authorization::ReadSalt(), path, body);
        return {"POST", path, Write(header).Text(), body};
    }

    static User RecordIn(const WebService::Reply& reply) { return Read<User>(Json::ParseOrThrow(reply.body)["User"]); }

    ServerClock clock;
    std::optional<WebService> service{std::in_place, ScratchFolder(), clock};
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
    service.emplace(ScratchFolder(), clock);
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

TEST_F(WebServiceRules, WhatIsRefusedChangesNothing) {
    const User before = Login("");
    const User player = Login(before.UserGuid);
    User thief = Login("");
    thief.UserGuid = player.UserGuid;
    const std::string rename = R"({"Username":"Other"})";
    WebService::Request otherBody = Signed(player, "/user/update", "{}");
    otherBody.body = rename;
    WebService::Request otherPath = Signed(player, "/user/save", rename);
    otherPath.path = "/user/update";

    const std::pair<WebService::Request, int> cases[] = {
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
    const LocalServer first(ScratchFolder(), 0);
    EXPECT_THROW(LocalServer(ScratchFolder(), first.Port()), std::runtime_error);
}
