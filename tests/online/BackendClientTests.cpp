/*
 * Drives the game's backend client against a scripted HTTP server in the same process and checks
 * what it sends and how it takes the answers. The fixture starts the game, lets it fetch game data
 * and log in, and then notes backend events in one string. A test queues raw replies with
 * WillReply, makes requests, and compares the recorded requests, the event string, the stored
 * settings and the errors reported. Replies are handed out strictly in order of arrival, so a
 * stray request would shift the ones after it. Errors are collected through TakeErrors.
 */
#include "app/Game.h"
#include "backend/client/Authorization.h"
#include "economy/deals/DailyDealManager.h"
#include "engine/base/PrivateFile.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "net/servers/ServerHelper.h"
#include "progression/events/EventManager.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/pass/ZestPassManager.h"
#include "social/friends/FriendManager.h"
#include "support/OnlineTest.h"
#include "ui/popups/PopupManager.h"

#include <deque>

namespace {

using namespace testing;

// A header line has to bring its own line end, as in "content-encoding: gzip\r\n".
std::string Reply(int status, std::string_view body, std::string_view headerLines = {}) {
    return ScriptedHttpServer::Reply(status, body, headerLines);
}

// Doubled braces are literal ones to fmt, so "G" and 10 give
// {"User":{"Id":7,"UserGuid":"G","Token":"T","SkillRating":10}}. The token is T whatever the guid,
// which the expected hashes and the repeated refusal below build on.
std::string UserReply(std::string_view guid, int trophies) {
    return Reply(200,
                 fmt::format(R"({{"User":{{"Id":7,"UserGuid":"{}","Token":"T","SkillRating":{}}}}})", guid, trophies));
}

/// The game, logged in to a server that says what the test tells it to.
class BackendClient : public OnlineTest {
protected:
    void SetUp() override {
        // The salt goes into the hash of signed requests. It is written before the game starts so
        // that a test can compute the same hash itself.
        ASSERT_TRUE(WritePrivateFile(Authorization::SaltFile(), "salt"));
        // The order matters: the game asks for its data first and logs in second, so these two
        // replies are used up by the start.
        WillReply({Reply(200, gameData), UserReply("G", 10)});
        StartGame(server.Port());
        // Their requests would take the replies that are meant for others.
        FriendManager::Instance()->DestroyNow();
        SeasonManager::Instance()->DestroyNow();
        ZestPassManager::Instance()->DestroyNow();
        DailyDealManager::Instance()->DestroyNow();
        EventManager::Instance()->DestroyNow();
        ServerHelper::Instance()->DestroyNow();
        ASSERT_TRUE(AwaitLogin());
        // The listeners come after the login, so the login made here leaves no trace and events is
        // still empty when a test begins.
        Backend::OnLogin.Add(this, [this](bool) { events += "login;"; });
        Backend::OnBanned.Add(this, [this] { events += "banned;"; });
        Backend::OnBackendUpdate.Add(this, [this] { events += "update;"; });
        Backend::OnUnauthorized.Add(this, [this](std::string code) { events += code + ";"; });
        Backend::OnSkillRatingChanged.Add(this,
                                          [this](int from, int to) { events += fmt::format("{}>{};", from, to); });
        Shared::OnSharedUpdated.Add(this, [this] { events += "shared;"; });
    }

    /// After these it answers "{}".
    void WillReply(std::deque<std::string> next) {
        const std::lock_guard lock(mutex);
        replies = std::move(next);
    }

    // This exact text must come back from the "shared" setting, and KART_KART, its only car, ends
    // up in the paths of requests that name a car.
    const std::string gameData = R"({"Cars":[{"Name":"KART_KART"}],"quests":{"dailyWaitTimeSeconds":60}})";
    std::string events;
    std::mutex mutex;
    std::deque<std::string> replies;
    // Declared last, so it is built after the mutex and the queue its handler uses and destroyed
    // before them.
    ScriptedHttpServer server{[this](const std::string&) {
        const std::lock_guard lock(mutex);
        // Adding the default first means the queue is never empty when its front is taken. With
        // two replies queued, the first two requests get those and the third gets the first "{}".
        replies.push_back(Reply(200, "{}"));
        const std::string reply = replies.front();
        replies.pop_front();
        return reply;
    }};
};

} // namespace

TEST_F(BackendClient, SignsItsLoginAndThenAllButPublicRequests) {
    // Two requests have been made by now. The fetch of game data has no body and so no content
    // header, whichever way its first letter is written; the login is signed with an empty guid
    // and token, as neither is known yet.
    EXPECT_THAT(server.Requests(),
                ElementsAre(AllOf(HasSubstr("cache-control: private,max-age=0\r\n"), Not(HasSubstr("ontent-"))),
                            AllOf(EndsWith(R"("GoogleId":"","AdvertisingId":null})"),
                                  HasSubstr(R"(authorization: {"UserGuid":"","GoogleId":"","Token":"",)"))));

    // The odd 900 milliseconds show that the timestamp is cut, not rounded: 1900000000.9 seconds
    // is sent as 1900000000.
    Time::SetUtcNow(DateTime::FromUnixMilliseconds(1'900'000'000'900));
    Ask("/a?b=c", "{}");
    // The hash covers salt, guid, token, timestamp, path with its query, and body, joined without
    // separators. A change in any of these or in their order changes the expected value.
    const std::string header = R"(authorization: {"UserGuid":"G","GoogleId":"","Token":"T","Timestamp":1900000000,)"
                               R"("Hash":")" +
                               Codes::Sha1("saltGT1900000000/a?b=c{}") + "\"}\r\n";
    EXPECT_THAT(server.Requests().back(),
                AllOf(StartsWith("POST /a?b=c "), HasSubstr(header), HasSubstr("cache-control: private\r\n"),
                      HasSubstr("Content-Type: application/json\r\n"), HasSubstr("Accept-Encoding: gzip\r\n")));

    for (const std::string path : {"/user/profile/1", "/servers/region/EU", "/event/", "/maintenanceinfo"}) {
        Ask(path);
        // One comparison serves both cases: the first three paths must go out without the header,
        // and only /maintenanceinfo must carry it.
        EXPECT_EQ(server.Requests().back().contains("authorization"), path == "/maintenanceinfo") << path;
    }
}

TEST_F(BackendClient, ALinkThatSomebodySentLeadsToNoOtherCall) {
    Backend& backend = *Backend::Instance();
    const size_t before = server.Requests().size();
    // Each of these could change the path or the request once pasted into it: an empty or dotted
    // segment, a separator, a query or fragment mark, an escape, a space or a line break. They
    // must be refused before anything is sent, which the unchanged request count proves.
    for (const char* id : {"", ".", "..", "../../delete", "..\\x", "a?b", "a#b", "%2e%2e", "a b", "a\r\nb"})
        EXPECT_FALSE(backend.AddFriendFromDeeplink(id, {})) << id;
    EXPECT_EQ(server.Requests().size(), before);

    bool isAnswered = false;
    // An ampersand has no special meaning within a path, so this id is accepted and sent as it is.
    EXPECT_TRUE(backend.AddFriendFromDeeplink("abc&x=1", [&](HttpRequest&) { isAnswered = true; }));
    ASSERT_TRUE(RunUntilReally([&] { return isAnswered; }));
    EXPECT_THAT(server.Requests().back(), StartsWith("GET /user/friend/add/deeplink/abc&x=1 "));
}

TEST_F(BackendClient, SendsAFailedRequestAgainAndTellsWhetherItWill) {
    std::string attempts;
    // The callback runs after every attempt, not just the last, and IsResendPending tells it
    // whether another will follow.
    const HttpCallback note = [&](HttpRequest& request) {
        attempts += fmt::format("{} {} {}{};", request.ResponseCode, request.Response(), request.RetryCount,
                                request.IsResendPending ? " again" : "");
    };
    // The first four replies are for /x and the last two for /y. The 201 stands among the failures
    // because it too leads to another attempt.
    WillReply({Reply(500, "a"), Reply(201, "b"), Reply(400, "c"), Reply(503, "d"), Reply(500, "e"), Reply(200, "f")});
    Backend::Instance()->Request("/x", note, "body");
    // Only the final attempt ends in "3;". The third is noted as "400 c 3 again;", which does not
    // match, so the wait cannot stop early.
    ASSERT_TRUE(RunUntilReally([&] { return attempts.ends_with("3;"); }));
    const std::vector<std::string> sent = server.Requests();
    // One first attempt and three repeats make four, and they are equal as whole texts, headers
    // included.
    EXPECT_EQ(std::ranges::count(sent, sent.back()), 4);

    Backend::Instance()->Request("/y", note);
    ASSERT_TRUE(RunUntilReally([&] { return attempts.contains("200"); }));
    // RetryCount goes up when a repeat is planned and then stays: the fourth attempt still shows
    // 3, and the success of /y shows the 1 left by its failure.
    EXPECT_EQ(attempts, "500 a 1 again;201 b 2 again;400 c 3 again;503 d 3;500 e 1 again;200 f 1;");
}

TEST_F(BackendClient, TellsOfBansRefusalsAndTrophies) {
    // Replies pair with the paths below in order, so the second 401 answers /same/token and the
    // last record, for another player, answers /other.
    WillReply({Reply(401, ""), Reply(403, "BANNED"), UserReply("G", 10), Reply(401, ""), UserReply("G", 30),
               UserReply("other", 99)});
    for (const char* path : {"/user/quest/skiptimer/2/", "/banned", "/login", "/same/token", "/won", "/other"})
        Ask(path);
    // The first 401 gives "100 / 2" and the 403 gives "banned". The login repeats rating 10, so it
    // brings an update without a change, and the second 401 adds nothing. Going from 10 to 30 is
    // told before its update, while the 99 of another player is not counted as a change from 30.
    EXPECT_EQ(events, "100 / 2;banned;update;10>30;update;update;");
    EXPECT_EQ(Settings::Text("PLAYER_GUID"), "other");
    EXPECT_THAT(TakeErrors(), testing::Each(testing::StartsWith("ErrorPopup")));
}

TEST_F(BackendClient, ARecordThatComesLateUndoesNothingButTellsItsRewards) {
    // The members go inside User. What is passed as further follows Revision on the top level and
    // therefore starts with its own comma.
    const auto record = [](int revision, std::string_view members, std::string_view further = {}) {
        return Reply(200, fmt::format(R"({{"User":{{"UserGuid":"G","Token":"T",{}}},"Revision":{}{}}})", members,
                                      revision, further));
    };
    // Revision 7 arrives after 8 and is out of date, so its rating must not replace 80. Its
    // unlocked car and rewards are still taken over, since they would otherwise be lost to the
    // player.
    WillReply({record(8, R"("SkillRating":80)"),
               record(7, R"("SkillRating":70,"UnlockedCar":"KART_DIRT","Rewards":[{"Amount":5}])"),
               record(2, R"("SkillRating":20)", R"(,"ServerTime":1)")});
    Ask("/user/save");
    EXPECT_TRUE(Ask("/economy/chest/open/1")->IsSuccess());
    EXPECT_EQ(User::Me()->SkillRating, 80);
    EXPECT_EQ(User::Me()->UnlockedCar, "KART_DIRT");
    EXPECT_THAT(User::Me()->Rewards, SizeIs(1));
    // Revision 2 is lower still, yet this login reply, which also carries a ServerTime, is applied
    // in full and the rating becomes 20.
    Ask("/user/login");
    EXPECT_EQ(User::Me()->SkillRating, 20);
}

TEST_F(BackendClient, TurnsTheTimersOfARecordIntoDates) {
    // Rounding absorbs the fraction of a second that may pass between setting a date and reading
    // it.
    const auto secondsLeft = [](const std::vector<DateTime>& dates) {
        std::vector<long> seconds;
        for (const DateTime date : dates)
            seconds.push_back(std::lround((date - Time::UtcNow()).TotalSeconds()));
        return seconds;
    };
    // The login record held no timers, so these come in steps of the 60 seconds set by
    // dailyWaitTimeSeconds in the game data.
    EXPECT_THAT(secondsLeft(User::Me()->DailyQuestTimersDate), ElementsAre(0, 60, 120));
    WillReply({Reply(200, R"({"User":{"UserGuid":"G","QuestTimers":[5,9],"DailyQuestTimers":[7]}})")});
    Ask("/x");
    EXPECT_THAT(secondsLeft(User::Me()->QuestTimersDate), ElementsAre(5, 9));
    // Daily timers end one second later than the server says, 7 becoming 8, while the quest timers
    // above are taken unchanged.
    EXPECT_THAT(secondsLeft(User::Me()->DailyQuestTimersDate), ElementsAre(8));
}

TEST_F(BackendClient, ABrokenLoginReplyIsNoLoginAndCostsNothing) {
    User::Me()->ChangeUserData("Note", "unsaved");
    const std::string stored = Settings::Text("user");
    // These fail at different depths: no user at all, text that is not JSON, a leading space, a
    // cut-off record, members of the wrong type, nesting deep enough to exhaust a recursive
    // parser, and an empty or null user.
    const std::string bodies[] = {"{}",
                                  "<html>",
                                  R"( {"User":{"UserGuid":"H","Token":"U"}})",
                                  R"({"User":{"UserGuid":"H","Tok)",
                                  R"({"User":{"UserGuid":"H","Token":"U","Cars":7}})",
                                  R"({"User":{"UserGuid":"H","Token":"U","UserData":[]}})",
                                  R"({"User":{"x":)" + std::string(200'000, '['),
                                  R"({"User":{}})",
                                  R"({"User":null})"};
    for (const std::string& body : bodies) {
        WillReply({Reply(200, body)});
        bool isAnswered = false;
        Backend::Instance()->Login([&](HttpRequest&) { isAnswered = true; });
        ASSERT_TRUE(RunUntilReally([&] { return isAnswered; }));
        // Only a body that starts exactly with {"User": is taken for a record and reports an error
        // when it cannot be read. The one with the leading space is valid JSON but fails that
        // test, so it is passed over in silence. The message is cut to 60 characters because of
        // the 200,000 brackets.
        EXPECT_EQ(TakeErrors().size(), body.starts_with(R"({"User":)") ? 1u : 0u) << body.substr(0, 60);
    }
    EXPECT_EQ(events, "");
    // The fixture had logged in, so a failed attempt ends that state, though the player's unsaved
    // note, stored record and guid survive.
    EXPECT_FALSE(Backend::HasLoggedIn());
    EXPECT_TRUE(User::Me()->UserData.Has("Note"));
    EXPECT_EQ(Settings::Text("user"), stored);
    EXPECT_EQ(Settings::Text("PLAYER_GUID"), "G");
}

TEST_F(BackendClient, BrokenGameDataLeavesTheGoodOneInPlace) {
    // The last two are valid JSON objects: one lacks the cars, the other gives a car a number for
    // its name.
    for (const char* body : {"<html>", "null", R"({"error":"busy"})", R"({"Cars":[{"Name":7}]})"}) {
        WillReply({Reply(200, body)});
        Shared::Instance()->UpdateShared(true, true);
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
        EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Shared update error!"))) << body;
    }
    // No "shared;" means that listeners were not told of data that was never taken over.
    EXPECT_EQ(events, "");
    EXPECT_THAT(Shared::GetCarList(), ElementsAre("KART_KART"));
    EXPECT_EQ(Settings::Text("shared"), gameData);
}

TEST_F(BackendClient, InflatesRepliesWithinReason) {
    const std::string packed(AsText(Codes::Gzip(ToBytes("plain"))));
    WillReply({Reply(200, packed, "content-encoding: gzip\r\n"), Reply(200, packed, "Content-Encoding: GZIP\r\n")});
    EXPECT_EQ(Ask("/x")->Response(), "plain");
    // The header's name may be in any case, but its value may not: GZIP is not recognised, and the
    // body is handed over still packed.
    EXPECT_EQ(Ask("/x")->Response(), packed);

    // 9 << 20 is 9,437,184 bytes, which pack into very little but exceed what the client agrees to
    // unpack.
    const Bytes bomb = Codes::Gzip(Bytes(size_t(9) << 20));
    WillReply({Reply(200, AsText(bomb), "Content-Encoding: gzip\r\n")});
    // The refusal counts as a failed attempt. The repeat gets the default "{}", so the count stops
    // at 1 and only one error is reported.
    EXPECT_EQ(Ask("/x")->RetryCount, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("unpacks to more than")));
}

TEST_F(BackendClient, AWaitingPopupStaysUntilTheLastAttempt) {
    std::string shown;
    const HttpCallback notePopup = [&](HttpRequest&) {
        const auto popup = PopupManager::Instance()->CurrentOpenPopup();
        shown += (popup ? popup->object->name : "none") + ";";
    };
    WillReply({Reply(500, ""), Reply(200, ""), Reply(403, "BANNED")});
    // The 500 is followed by another attempt, so the loading popup is still open in the first
    // callback. By the second, after the 200, it has been closed.
    Backend::Instance()->OnlineCheck(Backend::WithPopup(notePopup));
    ASSERT_TRUE(RunUntilReally([&] { return std::ranges::count(shown, ';') == 2; }));
    Backend::Instance()->OnlineCheck(Backend::WithPopup(notePopup));
    ASSERT_TRUE(RunUntilReally([&] { return std::ranges::count(shown, ';') == 3; }));
    // In the third callback the loading popup has already given way to the one that shows the
    // refusal.
    EXPECT_EQ(shown, "LoadingPopup;none;TextPopup;");
    EXPECT_THAT(TakeErrors(), Contains("BANNED"));
}

TEST_F(OnlineTest, WithoutAServerARequestFailsOnceAndQuietly) {
    Game::Begin();
    int failures = 0;
    // Callbacks run once per attempt, so a repeat would raise the count above 1. The thousand
    // frames leave time for one to show up.
    Backend::Instance()->UpdateUsername("Pat", [&](HttpRequest& request) { failures += request.IsError(); });
    Frames(1000);
    EXPECT_EQ(failures, 1);
    EXPECT_FALSE(log.contains("/shared"));
}

TEST_F(BackendClient, PutsArgumentsWhereTheBackendExpectsThemNotWhereTheyCome) {
    Backend& backend = *Backend::Instance();
    const std::size_t before = server.Requests().size();
    // The second argument comes first in the path: (4, 2) becomes 2/free/4. The car at the end is
    // no argument but the player's own.
    backend.ClaimZestPassFreeChest(4, 2);
    backend.ClaimZestPassPremiumChest(4, 2);
    backend.DonatePart(7, 3);
    // The spaces in the payload show that it is parsed and written anew: it arrives as
    // {"Payload":"paid"}.
    backend.PurchaseRealmoney("gems1", R"({ "Payload" : "paid" })");
    const std::vector<std::string> requests = server.Requests();
    // Requests made during the fixture's start are skipped, and the match is on the whole rest, so
    // an extra or reordered request fails too.
    EXPECT_THAT(
        std::vector(requests.begin() + before, requests.end()),
        ElementsAre(StartsWith("GET /economy/chest/zestpass/2/free/4/KART_KART "),
                    StartsWith("GET /economy/chest/zestpass/2/premium/4/KART_KART "),
                    StartsWith("GET /economy/donate/KART_KART/7/3 "),
                    AllOf(StartsWith("POST /economy/purchase/gems1/KART_KART "), EndsWith(R"({"Payload":"paid"})"))));
}

TEST_F(BackendClient, ReadsAReplyAsWhatItIs) {
    WillReply({Reply(200, "[1, 2]"), Reply(200, "")});
    std::shared_ptr<HttpRequest> request;
    // Taking shared ownership keeps the request alive after its callback has returned.
    Backend::Instance()->Request("/list", [&](HttpRequest& reply) { request = reply.shared_from_this(); });
    ASSERT_TRUE(RunUntilReally([&] { return bool(request); }));
    EXPECT_FALSE(request->IsRequesting());
    EXPECT_EQ(request->ResponseBytes(), ToBytes("[1, 2]"));
    EXPECT_EQ(request->ResponseJsonArray()->Items().size(), 2);
    EXPECT_EQ(request->ResponseTimeSeconds(), double(request->ResponseTimeMs()) / 1000);
    EXPECT_THAT(TakeErrors(), IsEmpty());
    // Reading an array as an object gives null and reports one error, whereas reading it as an
    // array above reported none.
    EXPECT_FALSE(request->ResponseJsonObject());
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}
