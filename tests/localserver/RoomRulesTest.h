#pragma once

#include "support/OnlineTest.h"
#include "support/RoomPeer.h"

#include <list>

/// The server's rules without sockets, and peers to try them with.
class RoomRulesTest : public OnlineTest {
protected:
    RoomRulesTest() {
        rules.world.clock.HoldCalendar(FirstDay());
        rules.world.clock.Hold();
    }

    Account NewPlayer(int trophies = 100) { return RoomPeer::NewPlayer(rules.world, trophies); }
    Account Stored(const Account& player) { return rules.world.players.Load(player.Id).value(); }

    RoomPeer& Connect(ServicePort port, const Json& firstCommand) {
        RoomPeer& peer = peers.emplace_back(rules, port);
        peer.Send(firstCommand);
        return peer.Read();
    }

    RoomPeer& Join(const Account& player, const std::string& room, Json roomData = Json::Object()) {
        return Connect(ServicePort::Game, RoomPeer::JoinCommand(player, room, std::move(roomData)));
    }

    void Wait(double seconds) {
        constexpr double step = 1;
        do {
            rules.world.clock.Advance(std::min(seconds, step));
            rules.Update();
            seconds -= step;
        } while (seconds > 0);
        for (RoomPeer& peer : peers)
            peer.Read();
    }

    ServerRules rules{ScratchFolder(), 1};
    std::list<RoomPeer> peers;
};
