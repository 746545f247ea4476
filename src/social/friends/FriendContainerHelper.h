#pragma once

#include "backend/player/User.h"
#include "engine/scene/Component.h"

class NameColorer;
class Player;
class Text;

/// A friend, or somebody who has asked to be one or was asked. Its template has the buttons that fit.
class FriendContainerHelper : public Component {
public:
    /// The player has said yes.
    static inline Event<> OnFriendRequestAccepted;
    /// A friendship or a request has been ended.
    static inline Event<> OnFriendRemoved;

    static void Describe(Description<FriendContainerHelper>& d);

    void OnFrame() override;
    void OnDisable() override;

    void Init(const User& user, bool showInviteOption);
    /// Into the custom race in whose room the player is.
    void InviteFriend();
    void RemoveFriend() { DeclineFriend(); }
    void DeclineFriend();
    void ConfirmFriend();
    void OpenProfile();

private:
    void OnPlayerJoinedMultiplayerLobby(std::shared_ptr<Player> player);

    Ref<Text> nameText;
    Ref<NameColorer> nameColorer;
    // Only a friend's row has these.
    Ref<SceneObject> inviteButton, sentImage;

    User shownFriend;
    /// Until then it says that an invitation has been sent. The lists are filled anew meanwhile.
    double sentUntil = 0;
};
