#pragma once

#include "engine/scene/Component.h"
#include "net/servers/GameServer.h"

#include <memory>
#include <optional>

class AnimatedButton;
class Image;
class LevelButton;
class Player;
class Sprite;
class Text;

/// One person in the lobby: whether ready, where in the menus, and for the host a way to send them off.
class PlayerItemHelper : public Component {
public:
    static void Describe(Description<PlayerItemHelper>& d);

    void SetData(std::shared_ptr<Player> member);
    void OnFrame() override;
    void OnClick();
    void KickPlayer();

private:
    Ref<Text> Username;
    Ref<SceneObject> readyIcon, selfSprite, hostSprite, hostLabel, kickButton, garageIcon, settingsIcon;
    std::shared_ptr<Player> player;
};

/// The screen on which the members of a custom race wait for each other. Opened without a selected room, it makes one.
class CustomRaceLobbyController : public Component {
public:
    struct SelectedRoom {
        GameServer server;
        std::string room;
        std::string password;
    };

    /// Where the lobby connects when it next opens.
    static inline std::optional<SelectedRoom> selected;

    static void Describe(Description<CustomRaceLobbyController>& d);
    /// Whoever waits in another room leaves it.
    static void Open(SelectedRoom room);

    void OnCreate() override;
    void OnEnable() override;
    void OnPause(bool paused) override;
    void OnReadyButton();
    /// Invites the player's team by its chat.
    void InviteClan();
    void ShowAlreadyInvitedTooltip();
    void SetReady(bool ready);

private:
    bool Connect();
    Routine LeaveForLackOfServers();
    void OnJoinedRoom();
    void OnMasterChanged(std::shared_ptr<Player> master);
    void Refresh();
    void ShowRoom();
    void ShowMembers();
    void ShowReadiness();
    void ShowClanInvite(bool isInvited);

    Ref<PlayerItemHelper> rowTemplate;
    Ref<SceneObject> contentRoot, loadingIndicator, joinedRoot, friendInviteButton, clanInviteButton, clanInvitedMark;
    Ref<Text> roomNameText, playerCountText, settingsText, readyButtonText, waitingText;
    Ref<LevelButton> track;
    Ref<AnimatedButton> SettingsButton, garageButton;
    Ref<Image> ReadyButton;
    Ref<Sprite> playerReadySprite, playerNotReadySprite;
};
