#pragma once

#include "engine/base/Event.h"
#include "ui/menu/MenuDisplay.h"

#include <memory>
#include <vector>

class Camera;
class Player;
class Transform;

/// The line-up behind the search for a race: the player's driver stands there, and the rivals drop in as they come.
class MatchmakingDisplayController : public MenuDisplay {
public:
    /// The player has gone back from the search.
    static inline Event<> OnCancelMatchmaking;

    static void Describe(Description<MatchmakingDisplayController>& d);

    void OnCreate() override;
    void Open(const std::string& menuState) override;
    void Close() override;

    /// On the first free spot, if there is one.
    void SpawnCharacter(const std::shared_ptr<Player>& player);
    void RemoveCharacter(const std::shared_ptr<Player>& player);
    void ClearCharacters();

private:
    struct Spot {
        Ref<SceneObject> spawnPoint;
        std::shared_ptr<Player> player;
        Ref<SceneObject> character;
    };

    Routine FollowRoom();
    void TellEmoteManager() const;
    void OnBackButton(std::string leftState);

    Ref<SceneObject> displayRoot, spawnPointsRoot, nameTagTemplate;
    Ref<Camera> displayCamera;

    std::vector<Spot> spots;
    RoutineHandle following;
};
