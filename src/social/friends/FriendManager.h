#pragma once

#include "backend/client/HttpRequest.h"
#include "core/SingletonBehaviour.h"
#include "social/friends/FriendRaceInvite.h"

/// The player's friends, the requests between them and others, and the races that friends invite to, as the backend
/// last listed them. In the main menu it keeps asking for invitations.
class FriendManager : public SingletonBehaviour<FriendManager> {
public:
    // Each list was replaced from a reply.
    static inline Event<> OnFriendsRefreshed;
    static inline Event<> OnFriendRequestsRefreshed;
    static inline Event<> OnFriendPendingRequestsRefreshed;
    static inline Event<> OnFriendRaceInvitesRefreshed;

    static inline Event<> OnFriendRequestsSeen;
    /// An invitation link that was opened has brought a friend.
    static inline Event<> AddedFriendFromDynamicLink;

    const std::vector<User>& Friends() const { return friends; }
    /// Who has asked the player.
    const std::vector<User>& FriendRequests() const { return friendRequests; }
    /// Whom the player has asked.
    const std::vector<User>& FriendPendingRequests() const { return friendPendingRequests; }
    /// Without those that the player has answered.
    const std::vector<FriendRaceInvite>& FriendRaceInvites() const { return friendRaceInvites; }
    bool HasUnseenFriendRequests() const { return hasUnseenFriendRequests; }

    void OnAwake() override;

    /// After each login.
    void Init();
    void Refresh();
    void RefreshRaceInvites();
    /// Asks for the lists every ten seconds, while a screen shows them.
    void StartFetchingFriends();
    void StopFetchingFriends();
    void UpdateSeenFriendRequests();
    /// Here only; the backend is told by who calls this.
    void RemoveFriend(int userId);
    /// The invitation is used up, unless the server is away.
    void JoinRace(const FriendRaceInvite& invite);
    /// It isn't shown again.
    void VoidInvite(const FriendRaceInvite& invite);
    /// Makes friends with whoever has sent the link.
    void HandleDynamicLink(const std::string& url);

private:
    using ReplyHandler = void (FriendManager::*)(const HttpRequest& reply);

    HttpCallback Answered(ReplyHandler handler);
    void OnFriendsReceived(const HttpRequest& reply);
    void OnFriendRequestsReceived(const HttpRequest& reply);
    void OnFriendPendingRequestsReceived(const HttpRequest& reply);
    void OnFriendRaceInvitesReceived(const HttpRequest& reply);
    void OnLinkAnswered(const HttpRequest& reply);

    void OnSceneLoaded(const Scene& scene);
    void OnSettingChanged(const std::string& id);
    void CheckDynamicLink();
    Routine RefreshFriendsRoutine();
    Routine RefreshRaceInvitesRoutine();

    std::vector<User> friends, friendRequests, friendPendingRequests;
    std::vector<FriendRaceInvite> friendRaceInvites;
    bool hasUnseenFriendRequests = false;
    std::vector<int> voidInvites;
    RoutineHandle friendFetchRoutine;
};
