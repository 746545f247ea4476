#pragma once

class ServerWorld;

/// Players who know each other.
namespace FriendSamples {

/// Friends, requests both ways, and an invitation to a race.
void MakeFriends(ServerWorld& world, int player);

void OpenFriends();
void OpenFriendsInLobby();
void OpenInvitationAtHome();
void OpenInvitationInLobby();
void OpenOwnProfile();
/// Of somebody whom the player may promote, demote and send away.
void OpenProfileOfCoLeader();

} // namespace FriendSamples
