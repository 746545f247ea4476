#pragma once

#include "core/SingletonBehaviour.h"
#include "net/room/RPCHelper.h"

#include <memory>
#include <vector>

class Camera;
class EmoteController;
class EmoteDef;
class EmoteOption;
class Player;

/// Has the drivers who stand in the line-up or on the podium make gestures, on every device of the room.
class EmoteManager : public SingletonBehaviour<EmoteManager> {
public:
    static void Describe(Description<EmoteManager>& d);

    void OnAwake() override;
    void OnStart() override;

    /// Who stands on the screen now: each player's figure is at the same place in `characters`.
    void SetPlayers(std::vector<std::shared_ptr<Player>> shown, std::vector<Ref<SceneObject>> characters,
                    const Ref<Camera>& camera);
    /// The player's own, which the others are sent.
    void ShowEmoteLocal(const EmoteDef& emote);
    /// Nothing happens for an id that no gesture has.
    void PlayEmote(const Ref<SceneObject>& character, std::string_view id);

    const std::vector<Ref<EmoteDef>>& EmoteDefs() const { return emoteDefs; }

    Ref<EmoteController> emoteControllerPrefab;

private:
    void ShowEmoteRemote(const RPCHelper::Arguments& input);

    std::vector<Ref<EmoteDef>> emoteDefs;
    std::vector<std::shared_ptr<Player>> players;
    std::vector<Ref<SceneObject>> playerCharacters;
    Ref<Camera> usedCamera;
};

/// A button for each gesture.
class MenuEmoteButtons : public Component {
public:
    static void Describe(Description<MenuEmoteButtons>& d);

    void OnStart() override;

    Ref<EmoteOption> emoteOptionPrefab;
};
