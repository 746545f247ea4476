#pragma once

#include "engine/base/Ref.h"
#include "race/ghosts/GhostData.h"

class AIDef;
class MultiplayerCar;
class Player;
class SceneObject;

/// Puts a kart on the grid for each member of the room, dressed from the member's record, and hands it to whoever
/// drives it. `GameManager` uses one for each race.
class KartSpawner {
public:
    explicit KartSpawner(Ref<SceneObject> playerNamePrefab) : playerNamePrefab(std::move(playerNamePrefab)) {}

    /// A member whose record or ghost is broken is logged and left out.
    std::vector<Ref<MultiplayerCar>> SpawnAll();

    static void PositionKart(int slot, SceneObject& kart);
    /// `botData` is null for a bot that matchmaking didn't send.
    static void CreateMatchmakingBot(SceneObject& kart, const Json* botData);
    static void InitGhost(SceneObject& kart, GhostData ghostData);

private:
    Ref<MultiplayerCar> TrySpawn(const std::shared_ptr<Player>& player);
    void SetUp(SceneObject& kart, const std::shared_ptr<Player>& player, std::optional<GhostData> ghost);
    int SlotOf(const Player& player) const;
    GhostData ReadNextGhost();
    void HandToPlayer(SceneObject& kart);
    void HandToBot(SceneObject& kart, const Player& bot);
    void HandToGhost(SceneObject& kart, GhostData ghost);
    void AddNameTag(SceneObject& kart, const Player& player) const;

    Ref<SceneObject> playerNamePrefab;
    std::vector<std::uint32_t> spawnOrder;
    std::size_t ghostIndex = 0;
    std::size_t opponentIndex = 0;
    /// The one that the race display tells of.
    Ref<SceneObject> displayKart;
};
