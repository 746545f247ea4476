#include "race/core/KartSpawner.h"

#include "backend/data/Shared.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/program/Program.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/KartExhaustController.h"
#include "presentation/karts/KartShaker.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "presentation/lighting/Occlusion.h"
#include "presentation/sound/AmbientSound.h"
#include "presentation/sound/RaceTension.h"
#include "progression/career/CareerDefs.h"
#include "progression/leagues/LeagueManager.h"
#include "race/ai/KartAIController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/core/SpawnManager.h"
#include "race/ghosts/CareerGhostController.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/ghosts/GhostRecorder.h"
#include "race/goals/RaceGoalManager.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "race/ui/UIController.h"
#include "social/leaderboards/HighscoreItem.h"
#include "social/profile/PlayerNameController.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr float kartSendInterval = 0.05f;

using Cars = std::vector<Ref<MultiplayerCar>>;

bool IsGameType(GameType type) {
    return GameManager::gameType == type;
}

void PutOnGrid(SceneObject& kart, int slot) {
    KartSpawner::PositionKart(slot, kart);
    const Ref<KartPhysicsController> physics = kart.Get<KartPhysicsController>();
    physics->InitInterpolation();
    physics->UpdateValues();
}

void Dress(SceneObject& kart, const Player& player) {
    if (const Ref<KartShaker> shaker = kart.InChildren<KartShaker>()) {
        shaker->IsLocalPlayerCheck(player.IsMe);
        shaker->SetExhaustController(kart.InChildren<KartExhaustController>());
    }
    const Json* record = player.User->UserData.Find("KART");
    const Ref<KartDef> model = kart.InChildren<KartDef>();
    model->UseSkin(PlayerDataHelper::LoadKartSkin(record));
    model->UseTrail(PlayerDataHelper::LoadKartTrail(record));
    if (!player.IsGhost)
        model->UseDecal(PlayerDataHelper::LoadKartDecals(record));
}

void ShareState(SceneObject& kart, Player& player) {
    const Ref<MultiplayerCar> car = kart.Get<MultiplayerCar>();
    const auto read = [car](std::span<const std::uint8_t> bytes, int offset) { car->OnDataReceived(bytes, offset); };
    player.RegisterItem(Player::kartItem, &kart, true, true, read, [car] { return car->GetData(); }, kartSendInterval);
}

/// Only a kart that the camera may follow pays for the projected shadow.
void ChooseShadow(const SceneObject& kart, const Player& player) {
    const bool isProjected = CarShadowController::CanFall() && (player.IsMe || IsGameType(GameType::GHOST));
    kart.InChildren<CarShadowController>(Inactive::Include)->object->SetActive(isProjected);
    kart.InChildren<SimpleKartShadowController>()->object->SetActive(!isProjected);
}

void SeatDriver(SceneObject& kart, const Player& player) {
    Log::Info(fmt::format("{} load character data{}", player.Username(), player.User->UserData.Text()));
    const Ref<CharacterDef> character = PlayerDataHelper::LoadCharacter(player.User->UserData.Find("CHARACTER"));
    const bool hideShoes = kart.InChildren<KartDef>()->hideShoes;
    kart.InChildren<KartCharacterController>()->SpawnCharacter(character, player.IsMe, hideShoes, -1);
}

void SetUpgrades(SceneObject& kart, const Player& player) {
    try {
        const Ref<KartDef> model = kart.InChildren<KartDef>();
        model->kartUpgrades = KartUpgradeDef::Create(model->kartID, *player.User);
        kart.Get<KartPhysicsSettings>()->KartUpgradeDef = model->kartUpgrades;
        std::vector<float> values;
        for (const KartUpgradeDef::KartUpgrade& upgrade : model->kartUpgrades->upgrades)
            values.push_back(upgrade.t);
        Log::Info(fmt::format("{} upgrades = {}", player.ToString(), fmt::join(values, ",")));
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Set car upgrade error: {}", error.what()));
    }
}

bool WantsFirstTryGhost() {
    return IsGameType(GameType::CAREER) && LevelManager::Instance()->IsFtueLevel() &&
           Shared::sharedData().Settings.EnableFtueRecording && Settings::Int("FIRST_TRY_GHOST") <= 0;
}

/// In a field that is nearly all bots, one is slow enough for anybody to beat.
void SlowDownEasiestBot(const Cars& cars) {
    constexpr std::size_t leastBots = 5;
    std::vector<Ref<KartAIController>> bots;
    for (const Ref<MultiplayerCar>& car : cars)
        if (car->GetPlayer()->IsBot)
            bots.push_back(car->Get<KartAIController>());
    if (bots.size() < leastBots)
        return;
    const auto easiest =
        std::ranges::min_element(bots, {}, [](const auto& bot) { return bot->GetAIDef()->difficulty; });
    (*easiest)->UpdateBotSpeedMultiplier(Random::rules.Float(0.94f, 1));
}

/// Of rivals that no server tells of. In a single race the player has chosen it.
float LevelOfOfflineBots() {
    constexpr float levels[] = {0.5f, 0.75f, 1};
    const std::optional<SinglePlayerSettings>& settings = SinglePlayerMenuController::settings;
    return levels[IsGameType(GameType::SINGLE_PLAYER) && settings ? settings->difficulty : 0];
}

void ActivateOwnParts() {
    PartHelper& parts = *PartHelper::Instance();
    parts.Reset();
    for (const BackendPart& part : User::Me()->GetSelectedParts(KartManager::Instance()->GetSelectedKart()->kartID))
        parts.ActivatePart(part);
}

} // namespace

Cars KartSpawner::SpawnAll() {
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    if (const auto order = room->SpawnOrder())
        spawnOrder = *order;
    else
        Log::Error("spawn order is null!");
    Log::Info(fmt::format("Spawn with order: {}", fmt::join(spawnOrder, ",")));
    Log::Info(fmt::format("Total clients: {}", room->Clients.size()));

    Cars cars;
    for (const std::shared_ptr<Player>& player : room->Clients)
        if (Ref<MultiplayerCar> car = TrySpawn(player))
            cars.push_back(std::move(car));

    if (IsGameType(GameType::MULTIPLAYER) && GameHelper::Instance()->GetPlayer()->IsMaster())
        SlowDownEasiestBot(cars);
    if (displayKart && SceneReferences::Instance()->occlusionSegments)
        displayKart->Add<CustomOcclusionController>();
    CharacterBuilder::Instance()->UnloadCharacterTextures();
    // The last scene is released at the end of this frame, and holds its assets until then.
    Program::Post(&Assets::UnloadUnused);
    ActivateOwnParts();
    if (displayKart)
        UIController::Instance()->SetKart(displayKart);
    else
        Log::Error("There is no kart for the race display to tell of");
    return cars;
}

Ref<MultiplayerCar> KartSpawner::TrySpawn(const std::shared_ptr<Player>& player) {
    Ref<SceneObject> kart;
    try {
        if (!player->User)
            throw std::runtime_error("it has no user");
        std::optional<GhostData> ghost;
        if (player->IsGhost) {
            ghost = ReadNextGhost();
            player->User->UserData.Set("CHARACTER", ghost->characterJson);
            player->User->UserData.Set("KART", ghost->kartJson);
        }
        const std::string kartID = PlayerDataHelper::LoadKartID(player->User->UserData.Find("KART"));
        kart = KartManager::Instance()->GetKartInstance(kartID);
        SetUp(*kart, player, std::move(ghost));
        return kart->Get<MultiplayerCar>();
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Could not spawn the kart of {}: {}", player->ToString(), error.what()));
        player->PlayerItems.erase(Player::kartItem);
        if (kart)
            kart->DestroyNow();
        return {};
    }
}

void KartSpawner::SetUp(SceneObject& kart, const std::shared_ptr<Player>& player, std::optional<GhostData> ghost) {
    PutOnGrid(kart, SlotOf(*player));
    kart.Get<MultiplayerCar>()->Init(player);
    Dress(kart, *player);
    ChooseShadow(kart, *player);
    ShareState(kart, *player);
    SeatDriver(kart, *player);

    if (player->IsMe)
        HandToPlayer(kart);
    else if (player->IsLocal())
        HandToBot(kart, *player);
    else if (ghost)
        HandToGhost(kart, std::move(*ghost));

    if (!player->IsMe && !IsGameType(GameType::GHOST))
        AddNameTag(kart, *player);
    SetUpgrades(kart, *player);
    kart.name = player->Username() + (player->IsGhost ? "'s Ghost" : "'s Kart");
}

int KartSpawner::SlotOf(const Player& player) const {
    const auto found = std::ranges::find(spawnOrder, player.ID);
    if (found != spawnOrder.end())
        return static_cast<int>(found - spawnOrder.begin());
    // By id and name: the user's GUID is what logs a player in, and stays out of the log.
    Log::Error("Could not find spawn order with device " + player.ToString());
    return 0;
}

GhostData KartSpawner::ReadNextGhost() {
    std::string_view text;
    if (IsGameType(GameType::CAREER) && ghostIndex < GameManager::careerLevel->ghosts.size())
        text = GameManager::careerLevel->ghosts[ghostIndex++]->Text();
    else
        text = GameManager::ghosts.at(0)->Metadata;
    return GhostDataProcessor::ParseJSON(Json::ParseOrThrow(text));
}

void KartSpawner::HandToPlayer(SceneObject& kart) {
    CameraFollowController::Instance()->SetTarget(&kart);
    displayKart = &kart;
    if (SceneReferences::Instance()->Get<AmbientSoundAreas>())
        kart.Add<AmbientSoundController>();
    kart.Add<RaceTension>();
    if (IsGameType(GameType::TIME_TRIAL)) {
        kart.Add<GhostRecorder>();
    } else if (WantsFirstTryGhost()) {
        Log::Warning("First try career ghost recording starting");
        kart.Add<GhostRecorder>()->SetFirstCareerTry();
    }
}

void KartSpawner::HandToBot(SceneObject& kart, const Player& bot) {
    if (IsGameType(GameType::CAREER) && opponentIndex < GameManager::careerLevel->opponents.size())
        kart.Get<KartAIController>()->SetAIDef(GameManager::careerLevel->opponents[opponentIndex++]);
    else
        CreateMatchmakingBot(kart, bot.User->UserData.Find("BOT"));
    kart.Get<KartInputController>()->EnableAI(false);
}

void KartSpawner::HandToGhost(SceneObject& kart, GhostData ghost) {
    InitGhost(kart, std::move(ghost));
    if (GameHelper::Instance()->GetCurrentRoomPlayers().size() == 1) {
        CameraFollowController::Instance()->SetTarget(&kart);
        displayKart = &kart;
    }
}

void KartSpawner::AddNameTag(SceneObject& kart, const Player& player) const {
    if (!playerNamePrefab)
        return;
    const Ref<AIDef>& driver = kart.Get<KartAIController>()->GetAIDef();
    const Ref<SceneObject> tag = SceneObject::Create(playerNamePrefab);
    kart.Get<MultiplayerCar>()->LinkedItems.push_back(tag);
    tag->Get<PlayerNameController>()->Set(kart.InChildren<MyInterpolateController>()->transform, player.Username(),
                                          player.ID, driver && driver->isBoss, {}, {}, player.User.get());
}

void KartSpawner::PositionKart(int slot, SceneObject& kart) {
    constexpr float reach = 20, clearance = 0.05f;
    const Ref<Transform> point = SpawnManager::Instance()->GetSpawnPoint(slot);
    Log::Info(fmt::format("kart spawn {} spawn index: {} spawn name: {}", kart.name, slot, point->object->name));
    const std::optional<Hit> ground = Physics::Ray(point->Position(), Vec3::down, reach, Layer::Named("ground"));
    kart.Get<Body>()->SetPose(ground ? ground->point + ground->normal * clearance : point->Position(),
                              point->Rotation());
}

void KartSpawner::CreateMatchmakingBot(SceneObject& kart, const Json* botData) {
    const float baseFactor = User::Me()->BotDifficulty;
    float speedMultiplier = 1, variance = 0.1f, level = LevelOfOfflineBots();
    if (botData) {
        const auto bot = Read<SharedLeagueBot>(*botData);
        const League& league = LeagueManager::Instance()->GetLeague(bot.averageRank);
        const float withinLeague = InverseLerp(league.startRank, league.endRank, bot.averageRank);
        speedMultiplier = bot.speedMultiplier;
        variance = bot.Difficulty.variance;
        level = Lerp(bot.Difficulty.atStartRank, bot.Difficulty.atEndRank, withinLeague);
        Log::Info(fmt::format("difficulty: {}", level));
        Log::Info("setup matchmaking bot from JSON" + bot.ID);
        Log::Info(fmt::format("matchmaking difficulty multiplier: {}", baseFactor));
    } else {
        // Only a server sends this data, so offline its absence is no error.
        (IsGameType(GameType::MULTIPLAYER) ? Log::Error : Log::Info)("matchmaking bot data nulL");
    }
    const float upgrades = level + Random::rules.Float(-variance, variance);
    kart.Get<KartAIController>()->SetDynamicBot(baseFactor * level, variance, upgrades, speedMultiplier);
}

void KartSpawner::InitGhost(SceneObject& kart, GhostData ghostData) {
    const Ref<GhostPlayer> ghost = kart.Add<GhostPlayer>();
    ghost->AssignGhost(std::move(ghostData));
    RaceGoalManager::Instance()->SetGhostPlayer(ghost);
    for (const Ref<Collider>& collider : kart.AllInChildren<Collider>())
        collider->SetEnabled(false);

    const GhostLook look = GhostLook::PutOn(kart);
    if (!IsGameType(GameType::GHOST))
        ghost->SetMaterials(look);
    if (IsGameType(GameType::CAREER))
        kart.Add<CareerGhostController>()->Set(look);
}
