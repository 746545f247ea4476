#include "net/room/Room.h"

#include "backend/data/Shared.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "net/game/PeerData.h"
#include "net/room/RoomKeys.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalManager.h"
#include "progression/career/CareerDefs.h"
#include "progression/leagues/LeagueManager.h"
#include "race/ai/AIDef.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "social/leaderboards/HighscoreItem.h"

#include <algorithm>

namespace {

constexpr std::uint32_t firstBotId = 2;
constexpr float botTrailChance = 0.2f;
constexpr const char* regionOfBotNames = "EU";

using Members = std::vector<std::shared_ptr<Player>>;

template<class Test>
std::shared_ptr<Player> FindMember(const Room& room, bool includeDisconnected, Test test) {
    if (const auto found = std::ranges::find_if(room.Clients, test); found != room.Clients.end())
        return *found;
    const auto departed = std::ranges::find_if(room.DisconnectedClients, test);
    return includeDisconnected && departed != room.DisconnectedClients.end() ? *departed : nullptr;
}

/// Keeps the laps that were driven, and spreads the rest of `total` a little unevenly over the others.
Json CompleteLapTimes(const Json& driven, float total, int lapCount) {
    Json times = driven.IsList() ? driven : Json::List();
    float remainder = total;
    for (int lap = 0; lap < lapCount; ++lap) {
        if (lap >= static_cast<int>(times.Size())) {
            const int lapsLeft = lapCount - lap;
            times.Append(lapsLeft == 1 ? remainder : remainder / lapsLeft * Random::rules.Float(0.95f, 1.05f));
        }
        remainder -= times.Items()[lap].As<float>();
    }
    return times;
}

void PublishBot(Player& bot) {
    bot.IsBot = true;
    Room::SetRandomBotKartLevel(bot);
    bot.SetUser(bot.User);
}

const std::string& PaintOf(const KartDef& kart, std::string_view skinID) {
    return kart.kartSkins.at(kart.GetSkinIndex(skinID))->TextureName;
}

/// Draws again, a few times, while a member has the same colours, so that the karts of a grid are told apart.
std::string DrawUnwornSkin(const KartDef& kart, const std::vector<std::shared_ptr<Player>>& members) {
    std::string skin = kart.GetRandomSkinID();
    const auto wearsIt = [&](const std::shared_ptr<Player>& member) {
        const Json* record = member->User ? member->User->UserData.Find("KART") : nullptr;
        const KartDef& theirs = *KartManager::Instance()->GetKartDef(PlayerDataHelper::LoadKartID(record));
        return PaintOf(theirs, PlayerDataHelper::LoadKartSkin(record)) == PaintOf(kart, skin);
    };
    for (int draws = 1; draws < 20 && std::ranges::any_of(members, wearsIt); ++draws)
        skin = kart.GetRandomSkinID();
    return skin;
}

} // namespace

void Room::Reset() {
    Clients.clear();
    DisconnectedClients.clear();
    RoomData = Json::Object();
    HasJoinedRoom = false;
}

void Room::AddClient(std::shared_ptr<Player> player) {
    player->Room = weak_from_this();
    Clients.push_back(std::move(player));
}

std::shared_ptr<Player> Room::GetPlayer(std::uint32_t id, bool includeDisconnected) const {
    return FindMember(*this, includeDisconnected, [&](const auto& member) { return member->ID == id; });
}

std::shared_ptr<Player> Room::GetUser(int userId, bool includeDisconnected) const {
    return FindMember(*this, includeDisconnected,
                      [&](const auto& member) { return member->User && member->User->Id == userId; });
}

int Room::BotCount() const {
    return static_cast<int>(std::ranges::count_if(Clients, &Player::IsBot));
}

double Room::TimeInRoom() const {
    return HasJoinedRoom ? (Time::UtcNow() - JoinedRoomTimestamp).TotalSeconds() : 0;
}

bool Room::CheckBooleanOnPlayers(std::string_view key) const {
    return std::ranges::all_of(Clients, [&](const auto& member) { return member->IsGhost || member->DataFlag(key); });
}

PlayerItem* Room::GetItem(std::int64_t itemId) const {
    for (const std::shared_ptr<Player>& member : Clients)
        if (const auto found = member->PlayerItems.find(itemId); found != member->PlayerItems.end())
            return &found->second;
    return nullptr;
}

bool Room::HasForcedKart(std::string& kartId) const {
    const Json& forced = RoomData[RoomKeys::forcedKart];
    kartId = forced.IsText() ? forced.AsText() : "";
    return forced.IsText();
}

double Room::DataNumber(std::string_view key, double otherwise) const {
    return NumberOr(RoomData, key, otherwise);
}

int Room::DataInt(std::string_view key, int otherwise) const {
    return IntOr(RoomData, key, otherwise);
}

std::optional<std::vector<std::uint32_t>> Room::SpawnOrder() const {
    if (!RoomData[RoomKeys::spawnOrder].IsList())
        return {};
    try {
        return Read<std::vector<std::uint32_t>>(RoomData[RoomKeys::spawnOrder]);
    } catch (const JsonError&) {
        return {};
    }
}

bool Room::HasPlayerFinished(const Player& player) const {
    return player.DataNumber(RoomKeys::totalTime, 0) > 0;
}

bool Room::HasPlayerFinished() const {
    return HasPlayerFinished(*GameHelper::Instance()->GetPlayer());
}

bool Room::HasAllPlayersFinished() const {
    return std::ranges::all_of(Clients, [&](const auto& each) { return each->IsGhost || HasPlayerFinished(*each); });
}

bool Room::HasAnyoneFinished() const {
    return std::ranges::any_of(Clients, [&](const auto& each) { return !each->IsGhost && HasPlayerFinished(*each); });
}

Json Room::Results() const {
    return IsFinished() ? RoomData["Results"] : Json::List();
}

bool Room::IsFinished() const {
    const Json& results = RoomData["Results"];
    return results.IsList() && results.Size() > 0;
}

int Room::GetPlacement(const Player& player) const {
    Members members = Everybody();
    if (!HasPlayerFinished(player))
        return static_cast<int>(members.size()) - 1;
    std::ranges::stable_sort(members, [](const auto& a, const auto& b) { return Player::CompareTimes(*a, *b) < 0; });
    const auto found = std::ranges::find(members, &player, &std::shared_ptr<Player>::get);
    return static_cast<int>(found - members.begin());
}

Json Room::GetResults() const {
    Json results = Json::List();
    for (const std::shared_ptr<Player>& member : Everybody()) {
        if (member->IsGhost)
            continue;
        const float time = static_cast<float>(member->DataNumber(RoomKeys::totalTime, -1));
        results.Append(Json::Object({{"ClientID", member->ID}, {RoomKeys::totalTime, time}}));
    }
    return results;
}

void Room::SetResultsOffline() {
    RoomData.Set("Results", GetResults());
}

void Room::FakeBotResults() {
    Log::Info("FAKE OFFLINE BOT RESULTS!");
    const int lapCount = RaceController::Instance()->LapCount;
    const Ref<LapCheck> own = GameHelper::Instance()->GetPlayer()->Kart()->Get<LapCheck>();
    const float averageLap = own->GetPlayerResult().totalTime / lapCount;

    for (const std::shared_ptr<Player>& bot : Clients) {
        if (!bot->IsBot || HasPlayerFinished(*bot))
            continue;
        // A bot whose kart could not be spawned needs a time as well, or the race would never end.
        const Ref<LapCheck> laps = bot->Kart() ? bot->Kart()->Get<LapCheck>() : nullptr;
        const float lapsLeft = std::max(0.01f, lapCount - (laps ? laps->GetRaceProgress() : 0));
        const float total = averageLap * lapsLeft + (laps ? laps : own)->GetCurrentTotalTime();
        bot->ClientData.Set("LapTimes", CompleteLapTimes(bot->ClientData["LapTimes"], total, lapCount));
        bot->ClientData.Set(RoomKeys::totalTime, total);
    }
}

void Room::AddBots(int count) {
    Log::Info(fmt::format("Add {} bots", count));
    for (int i = 0; i < count; ++i)
        AddClient(CreateBot("", false, ""));
}

void Room::AddGhosts(int count) {
    for (int i = 0; i < count; ++i)
        AddClient(CreateGhost(GameManager::careerLevel ? Texts::Of("CAREER_GHOST_NAME") : ""));
}

void Room::AddCareerBots(const CareerLevelDef& level) {
    CharacterBuilder::Instance()->InitializeFTUEBotGeneration();
    // When the names run out they come again, but not to two rivals of one race.
    const std::vector<std::string>* names = Shared::sharedData().BotNames.Regions.Find(regionOfBotNames);
    if (names && usedBotIndexes.size() + level.opponents.size() > names->size())
        usedBotIndexes.clear();
    for (const Ref<AIDef>& opponent : level.opponents)
        AddClient(CreateCareerBot(*opponent));
}

std::shared_ptr<Player> Room::CreateBot(std::string username, bool randomSharedName, std::string_view kartId) {
    if (username.empty() && randomSharedName)
        username = Shared::GetRandomBotName(usedBotIndexes, regionOfBotNames);
    if (username.empty())
        username = fmt::format("Bot #{}", BotCount() + 1);
    const std::shared_ptr<Player> bot = CreateMember("bot", std::move(username));

    const KartManager& karts = *KartManager::Instance();
    const Ref<KartDef> kart = kartId.empty() ? karts.GetKart(Random::rules.Int(0, static_cast<int>(karts.karts.size())))
                                             : karts.GetKartDef(kartId);
    DressBot(*bot, *kart, CharacterBuilder::Instance()->GetRandomLeagueCharacter());
    PublishBot(*bot);
    return bot;
}

void Room::DressBot(Player& bot, const KartDef& kart, Ref<CharacterDef> character) const {
    const std::string skin = DrawUnwornSkin(kart, Clients);
    const bool hasTrail = Random::looks.Float() < botTrailChance;
    const std::string& trail = hasTrail ? kart.GetRandomTrailID(false) : kart.GetEmptyTrailID();
    const std::string decals =
        CustomRaceHelper::IsCustomRace ? "" : DecalManager::Instance()->GetRandomDecalSettingForBot(kart);
    bot.User->SetUserData(std::move(character), kart.kartID, skin, trail, decals, {}, {});
}

// A server names only the kart: it knows nothing of paint or drivers.
void Room::DressServerBot(Player& bot) const {
    Log::Info("Set online bot userdata");
    const std::string kartID = PlayerDataHelper::LoadKartID(bot.User->UserData.Find("KART"));
    CharacterBuilder& characters = *CharacterBuilder::Instance();
    DressBot(bot, *KartManager::Instance()->GetKartDef(kartID),
             CustomRaceHelper::IsCustomRace ? characters.customRaceBotDef : characters.GetRandomLeagueCharacter());
    bot.SetUser(bot.User);
    GameHelper::Instance()->UpdateBotData();
}

const SharedLeagueBot* Room::GetMatchmakingBot() {
    const std::string& leagueID = LeagueManager::Instance()->GetLeague(User::Me()->SkillRating).leagueID;
    const std::vector<SharedLeague>& leagues = Shared::sharedData().Leagues;
    const auto league = std::ranges::find(leagues, leagueID, &SharedLeague::ID);
    if (league == leagues.end() || league->Bots.empty())
        return nullptr;
    return &league->Bots[Random::rules.Int(0, static_cast<int>(league->Bots.size()))];
}

int Room::GetRoomAverageRank() {
    const std::optional<MatchmakingResult>& match = MatchmakingHelper::Instance()->latestResult;
    if (!match || match->Clients.empty())
        return 0;
    std::int64_t sum = 0;
    for (const User& user : match->Clients)
        sum += user.SkillRating;
    const std::int64_t highest = Shared::sharedData().Rank.EndGameRank;
    return static_cast<int>(std::max<std::int64_t>(0, std::min(sum / std::ssize(match->Clients), highest)));
}

std::shared_ptr<Player> Room::CreateCareerBot(const AIDef& definition) {
    if (definition.randomizedCharacter)
        return CreateBot("", true, definition.kartID);
    const Ref<CharacterDef>& character =
        definition.character ? definition.character : CharacterBuilder::Instance()->GetDefaultCharacter();
    const std::shared_ptr<Player> bot =
        CreateMember("bot", character->characterName.empty() ? definition.playerName : character->characterName);
    bot->User->SetUserData(character, definition.kartID, definition.kartSkinID, "", "", {}, {});
    PublishBot(*bot);
    return bot;
}

std::shared_ptr<Player> Room::CreateGhost(std::string username) {
    if (!GameManager::ghosts.empty() && GameManager::ghosts.front()->User)
        username = GameManager::ghosts.front()->User->Username;
    const std::shared_ptr<Player> ghost = CreateMember("ghost", username.empty() ? "Ghost #" : std::move(username));
    ghost->IsGhost = true;
    ghost->SetUser(ghost->User);
    return ghost;
}

std::uint32_t Room::GetBotId() const {
    std::uint32_t id = firstBotId;
    while (GetPlayer(id, false))
        ++id;
    return id;
}

void Room::SetRandomBotKartLevel(Player& bot) {
    const int playerLevel = IntOr(User::Me()->UserData["KART"], "LEVEL", 0);
    Json kart = bot.User->UserData["KART"];
    kart.Set("LEVEL", std::max(1, playerLevel - Random::looks.Int(0, 3)));
    bot.User->ChangeUserData("KART", std::move(kart));
}

Members Room::Everybody() const {
    Members members = Clients;
    members.insert(members.end(), DisconnectedClients.begin(), DisconnectedClients.end());
    return members;
}

std::shared_ptr<Player> Room::CreateMember(std::string_view guidPrefix, std::string username) const {
    auto member = std::make_shared<Player>(GetBotId());
    member->User->Id = static_cast<int>(member->ID);
    member->User->UserGuid = fmt::format("{}{}", guidPrefix, member->ID);
    member->User->Username = std::move(username);
    return member;
}
