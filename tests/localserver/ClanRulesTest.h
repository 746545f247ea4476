#pragma once

#include "backend/client/Authorization.h"
#include "engine/describe/Description.h"
#include "localserver/RoomRulesTest.h"
#include "localserver/store/Transaction.h"
#include "support/Goods.h"

/// The server's rules, and players who send them requests and talk in their team's chat.
class ClanRulesTest : public RoomRulesTest {
protected:
    Account NewFriend(const std::string& name, int trophies = 100) {
        Account player = NewPlayer(trophies);
        player.Token = rules.world.players.BeginSession(player.Id);
        Change(player, [&](Account& stored) { stored.Username = name; });
        player.Username = name;
        return player;
    }

    void Change(const Account& player, const std::function<void(Account&)>& change) {
        rules.world.Transact([&](Transaction& transaction) { change(transaction.Player(player.Id)); });
    }

    WebReply Ask(const Account& player, const std::string& path, const Json& body = {}) {
        const std::string text = body.IsNull() ? "" : body.Text();
        Authorization header{player.UserGuid, "", player.Token, ++requestCount};
        header.Hash = header.SignatureOf(Authorization::ReadSalt(), path, text);
        return rules.web.Answer({body.IsNull() ? "GET" : "POST", path, Write(header).Text(), text});
    }

    /// Throws when it is refused.
    Json Answer(const Account& player, const std::string& path, const Json& body = {}) {
        const WebReply reply = Ask(player, path, body);
        if (reply.status != WebReply::ok)
            throw std::runtime_error(path + " is refused: " + reply.body);
        return Json::ParseOrThrow(reply.body);
    }

    Json RecordOf(const Account& player) { return Answer(player, "/user/refresh")["User"]; }
    Json ClanOf(const Account& player) { return RecordOf(player)["Clan"]; }

    /// Gives its id.
    int Found(const Account& founder, int type = 0, int minRank = 0) {
        const Json wanted = Json::Object({{"Name", "Comets"},
                                          {"Location", "GLO"},
                                          {"Badge", nullptr},
                                          {"Emblem", Json::List(std::vector<Json>{1, 2, 3})},
                                          {"Description", "Fast"},
                                          {"MinRank", minRank},
                                          {"Type", type}});
        return Answer(founder, "/clan/create", wanted)["User"]["Clan"]["Id"].As<int>();
    }

    WebReply JoinTeam(const Account& player, int clan, const Json& password = {}) {
        return Ask(player, "/clan/join", Json::Object({{"ClanId", clan}, {"Password", password}}));
    }

    WebReply Kick(const Account& kicker, int clan, const Account& player) {
        return Ask(kicker, "/clan/kick", Json::Object({{"ClanId", clan}, {"UserId", player.Id}}));
    }

    WebReply SetLevel(const Account& leader, const Account& player, int level) {
        return Ask(leader, "/clan/changelevel", Json::Object({{"UserId", player.Id}, {"NewLevel", level}}));
    }

    WebReply Invite(const Account& inviter, int player, const Json& password = {}) {
        return Ask(inviter, "/clan/invite",
                   Json::Object({{"UserId", player}, {"Password", password}, {"Message", "forged"}}));
    }

    RoomPeer& Chat(const Account& player, int clan) {
        return Connect(ServicePort::Chat, RoomPeer::JoinCommand(player, fmt::format("clan_{}", clan)));
    }

private:
    int64_t requestCount = 0;
};
