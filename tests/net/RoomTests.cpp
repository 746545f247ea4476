#include "backend/data/Shared.h"
#include "engine/assets/Assets.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/AIDef.h"
#include "race/core/GameManager.h"
#include "race/core/RaceStartHelper.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <set>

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
    EXPECT_EQ(race->GetPlayer(1)->UserGuid(), User::Me()->UserGuid);

    GameManager::ghosts = {std::make_shared<HighscoreItem>()};
    EXPECT_THAT(*RoomFor(GameType::TIME_TRIAL)->SpawnOrder(), ElementsAre(1, 2));
    const std::shared_ptr<Room> viewing = RoomFor(GameType::GHOST);
    EXPECT_THAT(*viewing->SpawnOrder(), ElementsAre(2));
    EXPECT_FALSE(viewing->GetPlayer(2)->IsLocal());
}

TEST_F(Rooms, HaveNoTwoRivalsOfOneNameInALongCareerEither) {
    constexpr int rivals = 7, races = 20;
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    for (int i = 0; i < rivals; ++i)
        level->opponents.emplace_back(Assets::Make<AIDef>())->randomizedCharacter = true;
    for (int race = 0; race < races; ++race) {
        std::set<std::string> names;
        for (const std::shared_ptr<Player>& member : RoomFor(GameType::CAREER)->Clients)
            names.insert(member->Username());
        EXPECT_EQ(names.size(), 1u + rivals) << "in race " << race + 1;
    }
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

TEST_F(Rooms, NameAForcedKartOnlyIfItIsAText) {
    const std::shared_ptr<Room> room = RoomFor(GameType::SINGLE_PLAYER);
    for (const auto& [value, expected] : {std::pair{Json("KART_BUGGY"), "KART_BUGGY"}, {Json(), ""}, {Json(7), ""}}) {
        room->RoomData.Set(RoomKeys::forcedKart, value);
        std::string kart = "of before";
        EXPECT_EQ(room->HasForcedKart(kart), value.IsText());
        EXPECT_EQ(kart, expected);
    }
}

TEST_F(Rooms, AreReadyWhenEverybodyButTheGhostsIsAndOfflineAtOnce) {
    const std::shared_ptr<Room> room = RoomFor(GameType::SINGLE_PLAYER);
    RaceStartHelper start;
    EXPECT_TRUE(start.IsAllPlayersReady());
    start.SetSkipStartAt(12.5);
    EXPECT_EQ(start.SkipStartAt(), 12.5);
    room->MasterClientID = 2;
    start.SetSkipStartAt(3);
    EXPECT_EQ(start.SkipStartAt(), 12.5);
    EXPECT_THAT(TakeErrors(), ElementsAre("Cannot set startTimeSkip because not master"));

    GameManager::SetGameType(GameType::MULTIPLAYER);
    GameHelper::Instance()->netClient.Room = room;
    room->Clients.back()->IsGhost = true;
    for (const std::shared_ptr<Player>& member : room->Clients) {
        EXPECT_EQ(start.IsAllPlayersReady(), member->IsGhost);
        member->ClientData.Set(RoomKeys::isReady, !member->IsGhost);
    }
}

TEST_F(Rooms, TakeTheirLevelFromThePeopleOfTheMatch) {
    const int highest = Shared::sharedData().Rank.EndGameRank;
    const std::pair<std::vector<int>, int> cases[] = {
        {{}, 0}, {{100, 201}, 150}, {{-9, 2}, 0}, {{INT_MAX, INT_MAX}, highest}};
    EXPECT_EQ(Room::GetRoomAverageRank(), 0);
    for (const auto& [trophies, average] : cases) {
        MatchmakingResult& match = MatchmakingHelper::Instance()->latestResult.emplace();
        for (const int each : trophies)
            match.Clients.emplace_back().SkillRating = each;
        EXPECT_EQ(Room::GetRoomAverageRank(), average);
    }

    for (SharedLeague& league : Shared::sharedData().Leagues)
        league.Bots = {{.ID = league.ID}};
    User::Me()->SkillRating = 0;
    const std::string beginner = Room::GetMatchmakingBot()->ID;
    User::Me()->SkillRating = highest;
    EXPECT_NE(Room::GetMatchmakingBot()->ID, beginner);
    for (SharedLeague& league : Shared::sharedData().Leagues)
        league.Bots.clear();
    EXPECT_EQ(Room::GetMatchmakingBot(), nullptr);
}

} // namespace
