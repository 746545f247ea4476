#include "matchmaking/custom/CustomInviteButtonHelper.h"

#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "net/game/GameHelper.h"
#include "net/game/SyncedTimeHelper.h"
#include "social/friends/FriendManager.h"
#include "social/profile/NameColorer.h"
#include "ui/menu/MenuStateController.h"

namespace {

int SecondsLeft(const FriendRaceInvite& invite) {
    constexpr int longest = 30;
    const double seconds = (invite.ExpirationTime - SyncedTimeHelper::GetSyncedUtcTime()).TotalSeconds();
    return std::clamp(int(std::clamp(seconds, 0.0, 1000.0)) - 1, 0, longest);
}

/// Nobody is called away from a search for a race or from an opened chest.
bool CanPlayerLeave() {
    using enum MenuStateController::MenuStateType;
    const MenuStateController& menu = *MenuStateController::Instance();
    const Ref<MenuStateItem> screen = menu.GetMenuState(menu.CurrentMenuState());
    return screen && (screen->type == TAB_MENU || screen->type == WINDOW);
}

} // namespace

void CustomInviteButtonHelper::Describe(Description<CustomInviteButtonHelper>& d) {
    d.Field("friendNameText", &CustomInviteButtonHelper::friendNameText, Mark::Required);
    d.Field("nameColorer", &CustomInviteButtonHelper::nameColorer, Mark::Required);
    d.Field("placeAtHome", &CustomInviteButtonHelper::placeAtHome);
    d.Field("placeInGarage", &CustomInviteButtonHelper::placeInGarage);
    d.Method("AcceptRaceInvite", &CustomInviteButtonHelper::AcceptRaceInvite);
    d.Method("DeclineInvite", &CustomInviteButtonHelper::DeclineInvite);
}

void CustomInviteButtonHelper::OnCreate() {
    usualPlace = Get<RectTransform>()->AnchoredPosition();
    FriendManager::OnFriendRaceInvitesRefreshed.Add(this, &CustomInviteButtonHelper::InvitesRefreshed);
    MenuStateController::OnBeforeMenuStateChanged.Add(this,
                                                      [this](const std::string&, const std::string&) { Place(); });
    Reset();
}

void CustomInviteButtonHelper::OnDisable() {
    Reset();
}

void CustomInviteButtonHelper::InvitesRefreshed() {
    const std::vector<FriendRaceInvite>& invites = FriendManager::Instance()->FriendRaceInvites();
    if (object->ActiveSelf() || invites.empty() || !CanPlayerLeave())
        return;
    const FriendRaceInvite& newest = invites.back();
    const int seconds = SecondsLeft(newest);
    const GameHelper& game = *GameHelper::Instance();
    if (seconds == 0 || (game.IsMultiplayerRoom() && game.netClient.Room->Name == newest.GetName()))
        return;
    currentInvite = newest;
    friendNameText->SetText(newest.InviterUser.Username);
    nameColorer->RefreshColor(newest.InviterUser);
    object->SetActive(true);
    Place();
    Start([this, seconds]() -> Routine {
        co_await Seconds(float(seconds));
        Reset();
    });
}

void CustomInviteButtonHelper::Place() {
    const std::string& screen = MenuStateController::Instance()->CurrentMenuState();
    Get<RectTransform>()->SetAnchoredPosition(screen == Menus::home     ? placeAtHome
                                              : screen == Menus::garage ? placeInGarage
                                                                        : usualPlace);
    if (!CanPlayerLeave())
        Reset();
}

void CustomInviteButtonHelper::AcceptRaceInvite() {
    FriendManager::Instance()->JoinRace(currentInvite);
    Reset();
}

void CustomInviteButtonHelper::DeclineInvite() {
    FriendManager::Instance()->VoidInvite(currentInvite);
    Reset();
}

void CustomInviteButtonHelper::Reset() {
    object->SetActive(false);
}
