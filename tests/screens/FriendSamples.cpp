/*
 * Supplies the samples for friends, race invitations and profiles, each under its name with a way
 * to open it and, where needed, a change to the server's world. MakeFriends has to run before the
 * functions that open its screens, since these wait for the rows and invitations that come from
 * it. The waits end on objects that appear in the scene, not after a fixed time.
 */
#include "screens/SampleParts.h"

#include "backend/player/User.h"
#include "localserver/friends/Friends.h"
#include "localserver/friends/RaceInvites.h"
#include "localserver/store/Transaction.h"
#include "net/servers/ServerHelper.h"
#include "social/friends/FriendManager.h"
#include "social/profile/ProfileMenuController.h"
#include "support/EngineTest.h"
#include "support/Loopback.h"
#include "support/Rivals.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

void OpenLobby() {
    // The lobby is opened only once a server has been found.
    ASSERT_TRUE(RunUntilReally([] { return ServerHelper::Instance()->BestServer(); }));
    MenuStateController::OpenMenu("CUSTOM_RACE_LOBBY");
    ASSERT_TRUE(RunUntilReally([] { return bool(Scenes::Find("Ready")); }));
}

// Waits for the friends first, then asks for the invitations itself and waits until one is shown.
void AwaitInvitation() {
    ASSERT_TRUE(RunUntilReally([] { return !FriendManager::Instance()->Friends().empty(); }));
    FriendManager::Instance()->RefreshRaceInvites();
    ASSERT_TRUE(RunUntilReally([] { return bool(Scenes::Find("Invitation")); }));
}

/// Friends, requests both ways, and an invitation to a race.
void MakeFriends(ServerWorld& world, int player) {
    std::vector<int> others;
    for (const char* name :
         {"Mira Comet", "Быстрый Ёжик", "The longest name on the grid", "闪电小熊猫", "Zoë Ünal", "Pip"})
        others.push_back(AddRival(world, name, 900, 80));
    world.Transact([&](Transaction& change) {
        // Numbers 0 to 2 ask and are asked, which makes them friends; 3 is only asked by the
        // player; 4 and 5 only ask the player. The invitation below comes from number 2, thus from
        // a friend.
        for (int index = 0; index < std::ssize(others); ++index) {
            if (index != 3)
                Friends::Ask(change, others[index], player);
            if (index <= 3)
                Friends::Ask(change, player, others[index]);
        }
        RaceInvites::Send(change, others[2], player, Json::Object({{"Name", "den"}}));
    });
}

void OpenFriends() {
    PopupManager::Instance()->OpenPopup("FriendsPopup");
    ASSERT_TRUE(RunUntilReally([] { return bool(Scenes::Find("AskedRow")); }));
}

void OpenFriendsInLobby() {
    OpenLobby();
    OpenFriends();
}

void OpenInvitationAtHome() {
    AwaitInvitation();
}

void OpenInvitationInLobby() {
    OpenLobby();
    AwaitInvitation();
}

void OpenOwnProfile() {
    ProfileMenuController::SetUser(User::Me());
}

/// Of somebody whom the player may promote, demote and send away.
void OpenProfileOfCoLeader() {
    OpenOwnTeam();
    // Needs a second member in the team, or at() throws. The member's public record is completed
    // with the player's own UserData and Clan, so both belong to the same team.
    const auto user = std::make_shared<User>(User::Me()->Clan->Members.at(1).PublicUser.ToUser());
    user->UserData = User::Me()->UserData;
    user->Clan = User::Me()->Clan;
    ProfileMenuController::SetUser(user);
}

} // namespace

// FriendsPopup_Alone has no world part, so it opens the popup directly: OpenFriends would wait in
// vain for an AskedRow.
SamplesByName FriendSamples() {
    return {
        {"CUSTOM_RACE_LOBBY_Invited", {OpenInvitationInLobby, {}, MakeFriends}},
        {"FriendsPopup", {OpenFriends, {}, MakeFriends}},
        {"FriendsPopup_Alone", {[] { PopupManager::Instance()->OpenPopup("FriendsPopup"); }}},
        {"FriendsPopup_Lobby", {OpenFriendsInLobby, {}, MakeFriends}},
        {"MULTIPLAYER_Invited", {OpenInvitationAtHome, {}, MakeFriends}},
        {"Profile", {OpenOwnProfile}},
        {"Profile_CoLeader", {OpenProfileOfCoLeader}},
    };
}
