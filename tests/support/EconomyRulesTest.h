#pragma once

#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/ServerRules.h"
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
