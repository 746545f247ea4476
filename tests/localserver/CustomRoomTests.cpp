#include "engine/describe/Description.h"
#include "localserver/RoomRulesTest.h"
#include "localserver/store/Transaction.h"
#include "net/room/RemoteCall.h"
#include "net/transport/MultiplayerHelper.h"

namespace {

using testing::ElementsAre, testing::Field, testing::IsEmpty, testing::SizeIs, testing::UnorderedElementsAre;

class CustomRules : public RoomRulesTest {
protected:
    Json Listed() {
        const WebReply reply = rules.web.Answer({.method = "GET", .path = "/servers"});
        return Json::ParseOrThrow(reply.body).Items().at(0)["Stats"]["roomList"];
    }

    static void SetReady(RoomPeer& peer, bool isReady) {
        std::vector<MemberId> own = peer.Read().masterId == peer.id ? peer.Bots() : std::vector<MemberId>();
        own.push_back(peer.id);
        for (const MemberId member : own) {
            peer.Tell(member, "TotalTime", nullptr);
            peer.Tell(member, "isReady", nullptr);
            peer.Tell(member, "customReady", isReady);
        }
    }

    static Message KartState(MemberId owner, std::string_view mark = "ITEM_") {
        Bytes payload;
        MultiplayerHelper::BufferAddUInt(payload, owner);
        payload.resize(70);
        MultiplayerHelper::BufferAddBuffer(payload, ToBytes(mark));
        return Message::Relay(payload);
    }

    RoomPeer& host = Join(NewPlayer(), "den", Json::Object({{"max_players", 3}, {"bots_enabled", true}}));
    RoomPeer& guest = Join(NewPlayer(), "den");
};

} // namespace

TEST_F(CustomRules, BotsFillTheRoomAndGiveWayToPeople) {
    host.SetRoomData(Json::Object({{"friendly_name", "Den"}, {"password", "open"}}));
    EXPECT_EQ(guest.Read().Bots().size(), 1);
    EXPECT_EQ(guest.roomData["FriendlyName"].AsText(), "Den");
    EXPECT_EQ(Listed().Text(), R"([{"Name":"den","FriendlyName":"Den","HostPlayer":"Player","SelectedLevel":"",)"
                               R"("IsRandomLevel":false,"InProgress":false,"PlayerCount":2,"RealPlayerCount":2,)"
                               R"("MaxPlayers":3,"Password":"open"}])");

    EXPECT_TRUE(Join(NewPlayer(), "den", Json::Object({{"password", "shut"}})).IsClosed());
    RoomPeer& third = Join(NewPlayer(), "den", Json::Object({{"password", "open"}}));
    EXPECT_THAT(third.Bots(), IsEmpty());
    EXPECT_TRUE(Join(NewPlayer(), "den").IsClosed());

    SetReady(host, true);
    host.Send(Json::Object({{"Kick", third.id}}));
    EXPECT_TRUE(third.Read().notice.Get<bool>("Kicked") && third.IsClosed());
    const MemberId bot = guest.Read().Bots().at(0);
    EXPECT_TRUE(guest.members[bot].data.Get<bool>("customReady"));

    host.SetRoomData(Json::Object({{"bots_enabled", false}}));
    EXPECT_THAT(guest.Read().Bots(), IsEmpty());
    host.Leave();
    guest.Leave();
    EXPECT_EQ(Listed().Size(), 0);
}

TEST_F(CustomRules, ARoomRacesAgainAndAgain) {
    for (int race = 0; race < 2; ++race) {
        SetReady(host, true);
        EXPECT_FALSE(guest.Read().roomData.Has("spawnOrder"));
        SetReady(guest, true);
        EXPECT_THAT(Read<std::vector<MemberId>>(guest.Read().roomData["spawnOrder"]),
                    UnorderedElementsAre(host.id, guest.id, host.Read().Bots().at(0)));
        EXPECT_TRUE(Listed().Items().at(0).Get<bool>("InProgress"));
        EXPECT_EQ(Join(NewPlayer(), "den").notice["Reason"].AsText(), "RACE_ACTIVE");
        for (RoomPeer* peer : {&host, &guest}) {
            EXPECT_FALSE(host.Read().roomData.Has("startTime"));
            SetReady(*peer, false);
            peer->Tell(peer->id, "isReady", true);
        }
        EXPECT_TRUE(host.Read().roomData.Has("startTime"));
        Wait(10);

        guest.Tell(guest.id, "TotalTime", 50.0 + race);
        host.Tell(host.id, "TotalTime", 60.0);
        host.Tell(host.Bots().at(0), "TotalTime", 70.0);
        const Json winner = host.Read().roomData["Results"].Items().at(0);
        EXPECT_EQ(winner.Get<int>("TotalTime"), 50 + race);
        EXPECT_EQ(winner.Get<int>("DeltaSkillRating"), 0);
        Wait(1);
        EXPECT_FALSE(guest.roomData.Has("Results") || guest.roomData.Has("spawnOrder"));
    }
}

TEST_F(CustomRules, EachWritesOnlyWhatIsTheirs) {
    const MemberId bot = guest.Bots().at(0);
    host.Read();
    const std::string deep = std::string(40, '[') + std::string(40, ']');
    const std::pair<RoomPeer*, std::string> refused[] = {
        {&guest, R"({"RoomData":{"lap_count":[1]}})"},
        {&guest, fmt::format(R"({{"Kick":{}}})", host.id)},
        {&guest, fmt::format(R"({{"ID":{},"ClientData":{{"a":[1]}}}})", host.id)},
        {&guest, fmt::format(R"({{"ID":{},"ClientData":{{"a":[1]}}}})", bot)},
        {&guest, fmt::format(R"({{"RequestWeapon":1,"Position":1,"ID":{}}})", bot)},
        {&guest, RoomPeer::JoinCommand(NewPlayer(), "den").Text()},
        {&host, fmt::format(R"({{"ID":{},"ClientData":{{"a":[1]}}}})", guest.id)},
        {&host, R"({"ID":1,"ClientData":{"User":{"Id":[0,100002]}}})"},
        {&host, R"({"ID":1,"ClientData":{"a":[)" + deep + "]}}"},
        {&host, R"({"ID":1,"ClientData":{"a":[")" + std::string(60'000, 'a') + R"("]}})"},
        {&host, R"({"ID":1,"ClientData":[{}]})"},
        {&host, R"({"ID":-1,"ClientData":{}})"},
        {&host, R"({"RoomData":{"Results":[[{"ClientID":1}]],"queue":["Ranked"],"startTime":[1]}})"},
        {&host, R"({"RoomData":{"max_players":{"_t":"a","7":[1]}}})"},
        {&host, R"({"RoomData":3})"},
        {&host, "[1"},
    };
    const auto allSeenBy = [](RoomPeer& peer) {
        std::string seen = peer.Read().roomData.Text() + peer.notice.Text();
        for (const auto& [id, member] : peer.members)
            seen += member.data.Text();
        return seen;
    };
    const std::string before = allSeenBy(host) + allSeenBy(guest);
    for (const auto& [sender, command] : refused) {
        sender->Send(Message(ToBytes(command), Message::Type::CommandPacket));
        ASSERT_TRUE(allSeenBy(host) + allSeenBy(guest) == before) << command.substr(0, 100);
    }

    host.SetRoomData(Json::Object({{"lap_count", 2}, {"queue", "Ranked"}}));
    EXPECT_TRUE(guest.Read().roomData.Has("lap_count") && !guest.roomData.Has("queue"));
    host.Send(Json::Object({{"RequestWeapon", 20.5}, {"Position", 2}, {"ID", bot}}));
    EXPECT_EQ(host.Read().notice.Get<MemberId>("ID"), bot);
    EXPECT_NE(host.notice["Weapon"].AsText(), "");
}

TEST_F(CustomRules, RelaysGoToTheOthersButNobodyDrivesAnothersKart) {
    const MemberId bot = guest.Bots().at(0);
    for (RoomPeer* sender : {&host, &guest})
        for (const MemberId owner : {host.id, guest.id, bot})
            sender->Send(KartState(owner));
    // Games move a kart by a state without the mark, too.
    guest.Send(KartState(bot, ""));
    guest.Send(Message::Relay(ToBytes("ITEM_")));
    const auto is = [](const Message& message) { return Field(&Message::Data, message.Data); };
    EXPECT_THAT(guest.Read().packets, ElementsAre(is(KartState(host.id)), is(KartState(bot))));
    EXPECT_THAT(host.Read().packets, ElementsAre(is(KartState(guest.id)), Field(&Message::Data, SizeIs(5))));
}

TEST_F(CustomRules, ShortCommandsThatRewriteALargeDocumentCountAsAFlood) {
    const auto changeOften = [&] {
        for (int count = 0; count < 50; ++count)
            guest.Tell(guest.id, "count", count);
    };
    changeOften();
    guest.Tell(guest.id, "ballast", std::string(40'000, 'x'));
    EXPECT_THROW(changeOften(), std::runtime_error);
}

TEST_F(CustomRules, CallsToTheOthersGamesCountAsAFloodSoonerThanStates) {
    const auto send = [&](const Message& message) {
        for (int count = 0; count < 1000; ++count)
            guest.Send(message);
    };
    send(KartState(guest.id));
    EXPECT_THROW(send(RemoteCall{"CreateExplosion", {}, "City_Speedway"}.ToMessage()), std::runtime_error);
}

TEST_F(CustomRules, OnlyAKnownPlayerGetsInAndOnlyOnce) {
    Account stranger = NewPlayer(), impostor = NewPlayer(), banned = NewPlayer();
    stranger.UserGuid = "unknown";
    impostor.Id = stranger.Id;
    rules.world.Transact([&](Transaction& change) { change.Player(banned.Id).hidden.isBanned = true; });
    for (const ServicePort port : {ServicePort::Game, ServicePort::Matchmaking, ServicePort::Chat})
        for (const Account& player : {stranger, impostor, banned}) {
            const RoomPeer& refused = Connect(port, RoomPeer::JoinCommand(player, "den"));
            EXPECT_TRUE(refused.IsClosed());
            // From a chat the game would take it for its removal from the race room.
            EXPECT_EQ(refused.notice.IsNull(), port == ServicePort::Chat);
        }

    const Account player = NewPlayer();
    RoomPeer& lost = Join(player, "other");
    RoomPeer& back = Join(player, "other");
    EXPECT_TRUE(lost.IsClosed());
    EXPECT_EQ(back.masterId, back.id);
}

TEST_F(CustomRules, AProbeGetsTheClockAndOpensNoRoom) {
    RoomPeer& probe = Connect(ServicePort::Game, Json::Object({{"Room", "ping-"}, {"UniqueId", ""}}));
    Wait(500);
    probe.SendBytes("AAAAAAAA8D8=\xFE");
    int position = 0;
    const Bytes reply = probe.Read().packets.at(0).Data;
    EXPECT_EQ(MultiplayerHelper::BufferReadDouble(reply, position), 1.0);
    EXPECT_NEAR(MultiplayerHelper::BufferReadDouble(reply, position), rules.world.clock.Seconds(), 2);
    EXPECT_EQ(Listed().Size(), 1);
}

TEST_F(CustomRules, ARoomsChatIsForThoseInTheRoom) {
    const auto chat = [&](const Account& player) -> RoomPeer& {
        return Connect(ServicePort::Chat, RoomPeer::JoinCommand(player, "walledchat"));
    };
    const Account one = NewPlayer(), other = NewPlayer();
    Join(one, "walled", Json::Object({{"password", "open"}}));
    EXPECT_TRUE(chat(other).IsClosed());
    Join(other, "walled", Json::Object({{"password", "open"}}));
    RoomPeer& first = chat(one);
    RoomPeer& second = chat(other);
    first.Send(Json::Object({{"Kick", second.id}}));
    first.Send(Message::Relay(ToBytes("hi")));
    EXPECT_EQ(second.Read().packets.at(0).StringValue(), "hi");
}
