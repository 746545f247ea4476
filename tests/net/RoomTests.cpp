#include "net/game/GameHelper.h"
#include "race/core/GameManager.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/GameTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Rooms : public GameTest {
protected:
    static std::shared_ptr<Room> RoomFor(GameType type) {
        GameManager::SetGameType(type);
        GameHelper::Instance()->InitOfflineRoom();
        return GameHelper::Instance()->GetRoom();
    }
};

struct Receiver : Linked {
    void Receive(const RPCHelper::Arguments& arguments) { calls.push_back(arguments); }

    std::vector<RPCHelper::Arguments> calls;
};

TEST_F(Rooms, ThePlayerStartsBehindTheBotsAndAheadOfTheGhosts) {
    const std::shared_ptr<Room> race = RoomFor(GameType::SINGLE_PLAYER);
    EXPECT_THAT(*race->SpawnOrder(), ElementsAre(6, 5, 4, 3, 2, 1));
    EXPECT_EQ(race->GetPlayer(4)->Username(), "Bot #3");
    EXPECT_TRUE(race->GetPlayer(4)->IsLocal());

    GameManager::ghosts = {std::make_shared<HighscoreItem>()};
    EXPECT_THAT(*RoomFor(GameType::TIME_TRIAL)->SpawnOrder(), ElementsAre(1, 2));
    const std::shared_ptr<Room> viewing = RoomFor(GameType::GHOST);
    EXPECT_THAT(*viewing->SpawnOrder(), ElementsAre(2));
    EXPECT_FALSE(viewing->GetPlayer(2)->IsLocal());
}

TEST_F(Rooms, PlacesFinishersByTimeAndAllOthersLast) {
    const std::shared_ptr<Room> room = RoomFor(GameType::SINGLE_PLAYER);
    const std::pair<Json, int> timesAndPlaces[] = {{95.0, 2}, {0, 5}, {Json(), 5}, {90.5, 0}, {"x", 5}, {91, 1}};
    for (std::size_t i = 0; i < room->Clients.size(); ++i)
        room->Clients[i]->ClientData.Set("TotalTime", timesAndPlaces[i].first);
    // Who has left keeps the place.
    room->DisconnectedClients.push_back(room->Clients.back());
    room->Clients.pop_back();

    for (std::uint32_t id = 1; id <= std::size(timesAndPlaces); ++id)
        EXPECT_EQ(room->GetPlacement(*room->GetPlayer(id)), timesAndPlaces[id - 1].second) << id;
    EXPECT_EQ(room->GetResults().Items()[4].Text(), R"({"ClientID":5,"TotalTime":-1.0})");
}

TEST_F(Rooms, OnlyTheMasterWritesTheRoomsData) {
    const std::shared_ptr<Room> room = RoomFor(GameType::SINGLE_PLAYER);
    room->MasterClientID = 2;
    GameHelper::Instance()->UpdateRoomData("lap_count", 5);
    EXPECT_FALSE(room->RoomData.Has("lap_count"));
    EXPECT_FALSE(room->GetPlayer(3)->IsLocal());
    EXPECT_THAT(TakeErrors(), ElementsAre("Cannot update room data because not master!"));
}

TEST_F(Rooms, ARemoteCallReachesItsHookInTheSameSceneOnly) {
    WriteContent("Scenes/X.json", "[]");
    WriteContent("Scenes/Y.json", "[]");
    ASSERT_TRUE(OpenScene("X"));
    const RPCHelper::Arguments arguments{std::int64_t{5}, std::uint32_t{2}, 1.5};
    Message call = RPCHelper::CreateRPC("SetTarget", arguments);
    using namespace std::string_view_literals;
    EXPECT_EQ(AsText(call.Data), "RPC_\x83\xA4"
                                 "func\xA9SetTarget\xAAparameters\x93\xD3\0\0\0\0\0\0\0\5\xCE\0\0\0\2"
                                 "\xCB\x3F\xF8\0\0\0\0\0\0\xA5scene\xA1X"sv);

    RPCHelper helper;
    Receiver receiver;
    helper.Hook(&receiver, &Receiver::Receive, "SetTarget");
    EXPECT_TRUE(helper.Parse(call));
    EXPECT_FALSE(helper.Parse(Message::Relay(ToBytes("vanity"))));
    ASSERT_TRUE(OpenScene("Y"));
    EXPECT_FALSE(helper.Parse(call));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is Y, should be X")));
    call.Data.resize(20);
    helper.Parse(call);
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_THAT(receiver.calls, ElementsAre(arguments));
}

} // namespace
