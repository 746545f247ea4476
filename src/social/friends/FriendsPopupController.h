#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"

class AnimatedButton;
class HttpRequest;
class Text;
class TextInput;
class User;

/// The popup with the player's friends and the requests of others. Players add each other by the number that it shows.
class FriendsPopupController : public Component {
public:
    /// The backend has taken a request that was sent from here.
    static inline Event<> OnFriendRequestSent;

    static void Describe(Description<FriendsPopupController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void AddFriend();
    void FriendPlayerIdChanged();
    void CopyID();
    void PrintMyInviteLink();
    void RequestsTabOpened(bool isOpen);

private:
    void RefreshFriends();
    void OnFriendAddResponse(const HttpRequest& reply);
    Routine ShowCopyIDText();

    RowPool friends, pending, requests;
    /// Each says what to do while its list is empty.
    Ref<SceneObject> friendsHint, requestsHint;
    Ref<AnimatedButton> addFriendButton;
    Ref<TextInput> friendPlayerIdText;
    Ref<Text> ownPlayerIdText;
    Ref<SceneObject> copiedIDinfoText, copiedIDButton, linkButton;
};

/// Marks a button while there are requests that the player hasn't seen.
class FriendRequestsUIIndicatorHelper : public Component {
public:
    static void Describe(Description<FriendRequestsUIIndicatorHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void CheckEnabled();
    void Disable();

    Ref<SceneObject> displayRoot;
};
