#pragma once

#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/ServerRules.h"
#include "localserver/league/RaceRewards.h"
#include "localserver/store/Transaction.h"
#include "support/Goods.h"
#include "support/OnlineTest.h"

/// The server's rules without sockets and with a calendar that stands still, and one player who sends them requests.
class EconomyRulesTest : public OnlineTest {
protected:
    using PlayerChange = std::function<void(Account&)>;

    EconomyRulesTest() { StartServer(); }

    void StartServer() {
        rules.emplace(ScratchFolder(), 1);
        rules->world.clock.HoldCalendar(FirstDay());
    }

    /// The requests that follow are this player's.
    void NewPlayer(const PlayerChange& shape = {}) {
        me = RecordIn(rules->web.Answer({"POST", "/user/login", "", R"({"UserGuid":""})"}));
        if (shape)
            Change(shape);
    }

    void Change(const PlayerChange& change) {
        rules->world.Transact([&](Transaction& transaction) { change(transaction.Player(me.Id)); });
    }

    Account Stored() { return rules->world.players.Load(me.Id).value(); }
    void Wait(double seconds) { rules->world.clock.Advance(seconds); }
    void GoTo(const char* date) { Wait((DateTime::Parse(date).value() - rules->world.clock.Now()).TotalSeconds()); }
    const SharedData& Data() const { return rules->world.Data(); }

    /// Each has a signature of its own, so only the same one sent again is a resend.
    WebRequest Signed(const std::string& path, const std::string& body = {}) {
        Authorization header{me.UserGuid, "", me.Token, ++requestCount};
        header.Hash = header.SignatureOf(Authorization::ReadSalt(), path, body);
        return {body.empty() ? "GET" : "POST", path, Write(header).Text(), body};
    }

    /// Throws when it is refused. The reply's record becomes `me`.
    const User& Send(const std::string& path, const std::string& body = {}) {
        return me = RecordIn(rules->web.Answer(Signed(path, body)));
    }

    /// For a reply without a record.
    Json Fetch(const std::string& path) { return Json::ParseOrThrow(rules->web.Answer(Signed(path)).body); }

    /// Comes back later on. Gives the reward that the login brings.
    std::string Login() {
        const Json body = Json::Object({{"UserGuid", me.UserGuid}});
        const WebReply reply = rules->web.Answer({"POST", "/user/login", "", body.Text()});
        me = RecordIn(reply);
        return Json::ParseOrThrow(reply.body)["LoginReward"].AsText();
    }

    RaceReward Race(int place, bool hasFinished = true) {
        RaceReward reward;
        rules->world.Transact([&](Transaction& transaction) {
            reward = RewardLeagueRace(transaction, transaction.Player(me.Id), {place, 6, hasFinished});
        });
        Send("/user/refresh");
        return reward;
    }

    static User RecordIn(const WebReply& reply) {
        if (reply.status != 200)
            throw std::runtime_error("refused: " + reply.body);
        return Read<User>(Json::ParseOrThrow(reply.body)["User"]);
    }

    std::optional<ServerRules> rules;
    User me;

private:
    int64_t requestCount = 0;
};
