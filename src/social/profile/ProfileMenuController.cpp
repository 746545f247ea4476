#include "social/profile/ProfileMenuController.h"

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/PlayerStatsManager.h"
#include "core/Extensions.h"
#include "core/JsonExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/math/Scalars.h"
#include "engine/render/Sprite.h"
#include "garage/scene/GarageDecoration.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "net/game/PeerData.h"
#include "presentation/characters/CharacterBuilder.h"
#include "progression/leagues/LeagueManager.h"
#include "race/core/LevelManager.h"
#include "social/clans/ClanEmblem.h"
#include "social/friends/FriendManager.h"
#include "social/profile/NameColorer.h"
#include "social/profile/ProfileItem.h"
#include "social/textfilter/CheckBadWords.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

bool IsAmong(const std::vector<User>& users, int id) {
    return std::ranges::count(users, id, &User::Id) > 0;
}

} // namespace

void PlayerStatHelper::Describe(Description<PlayerStatHelper>& d) {
    d.Field("statText", &PlayerStatHelper::statText, Mark::Required);
    d.Field("statValueText", &PlayerStatHelper::statValueText, Mark::Required);
}

void PlayerStatHelper::SetData(const std::string& stat, const std::string& value) {
    statText->SetText(stat);
    statValueText->SetText(value);
}

void ProfileMenuButton::Describe(Description<ProfileMenuButton>& d) {
    d.Method("Click", &ProfileMenuButton::Click);
}

void ProfileMenuButton::Click() {
    ProfileMenuController::SetUser(User::Me());
}

void ProfileMenuController::RankView::Describe(Description<RankView>& d) {
    d.Field("icon", &RankView::icon, Mark::Required);
    d.Field("fill", &RankView::fill, Mark::Required);
    d.Field("numeral", &RankView::numeral, Mark::Required);
    d.Field("name", &RankView::name, Mark::Required);
    d.Field("trophies", &RankView::trophies, Mark::Required);
}

void ProfileMenuController::RankView::Show(int rank, int start) const {
    LeagueManager& leagues = *LeagueManager::Instance();
    icon->SetSprite(leagues.GetLeagueIcon(rank));
    numeral->SetText(leagues.GetLeagueIconRank(rank));
    name->SetText(leagues.GetLeagueName(rank));
    trophies->SetText(std::to_string(rank));
    fill->SetFill(InverseLerp(start, ProfileItem::StretchOf(rank).end, rank));
}

void ProfileMenuController::Describe(Description<ProfileMenuController>& d) {
    using Self = ProfileMenuController;
    d.Field("nameText", &Self::nameText, Mark::Required);
    d.Field("idText", &Self::idText, Mark::Required);
    d.Field("nameColorer", &Self::nameColorer, Mark::Required);
    d.Field("editButton", &Self::editButton, Mark::Required);
    d.Field("editRoot", &Self::editRoot, Mark::Required);
    d.Field("nameField", &Self::nameField, Mark::Required);
    d.Field("nameCheck", &Self::nameCheck, Mark::Required);
    d.Field("league", &Self::league);
    d.Field("bestLeague", &Self::bestLeague);
    d.Field("charRoot", &Self::charRoot, Mark::Required);
    d.Field("carRoot", &Self::carRoot, Mark::Required);
    d.Field("leagueStats", &Self::leagueStats);
    d.Field("challengeStats", &Self::challengeStats);
    d.Field("generalStats", &Self::generalStats);
    d.Field("ownProfileRoot", &Self::ownProfileRoot, Mark::Required);
    d.Field("friendButtonRoot", &Self::friendButtonRoot, Mark::Required);
    d.Field("addFriendButton", &Self::addFriendButton, Mark::Required);
    d.Field("requestSentButton", &Self::requestSentButton, Mark::Required);
    d.Field("removeFriendButton", &Self::removeFriendButton, Mark::Required);
    d.Field("clanBadge", &Self::clanBadge, Mark::Required);
    d.Field("kickButton", &Self::kickButton, Mark::Required);
    d.Field("promoteButton", &Self::promoteButton, Mark::Required);
    d.Field("promoteText", &Self::promoteText, Mark::Required);
    d.Field("demoteButton", &Self::demoteButton, Mark::Required);
    d.Field("inviteButton", &Self::inviteButton, Mark::Required);
    d.Field("alreadyInvitedButton", &Self::alreadyInvitedButton, Mark::Required);
    d.Field("maximumCoLeaders", &Self::maximumCoLeaders);
    d.Method("OnEditButton", &Self::OnEditButton);
    d.Method("OnTextChange", &Self::OnTextChange);
    d.Method("OnInvitesButton", &Self::OnInvitesButton);
    d.Method("OnAddFriendButton", &Self::OnAddFriendButton);
    d.Method("OnRemoveFriendButton", &Self::OnRemoveFriendButton);
    d.Method("OnPromoteButton", &Self::OnPromoteButton);
    d.Method("OnDemoteButton", &Self::OnDemoteButton);
    d.Method("OnKickButton", &Self::OnKickButton);
    d.Method("OnInviteButton", &Self::OnInviteButton);
}

void ProfileMenuController::SetUser(const std::shared_ptr<User>& user, std::function<void(bool)> onProfileClose) {
    ShowOtherUser = user->Id == User::Me()->Id ? nullptr : user;
    PopupManager::Instance()->OpenPopup("Profile", {}, std::move(onProfileClose));
}

void ProfileMenuController::FetchAndShow(int userId, std::function<void(bool)> onProfileClose) {
    PopupManager::Instance()->WaitingPopup(Texts::Of("WAITINGPOPUP_PROFILE_LOADING"),
                                           Texts::Of("WAITINGPOPUP_SERVER_BUSY"));
    const auto onReply = [onProfileClose = std::move(onProfileClose)](const HttpRequest& reply) {
        if (reply.IsResendPending)
            return;
        // The player may have closed it, or the lobby's race have begun meanwhile.
        if (!PopupManager::Instance()->EndWaiting() || !LevelManager::Instance()->IsMainMenu())
            return;
        if (const auto user = reply.IsSuccess() ? JsonExtensions::ParseJson<User>(reply.Response()) : std::nullopt)
            SetUser(std::make_shared<User>(*user), onProfileClose);
        else
            PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_PROFILE_LOADFAILED"),
                                                 Texts::Of("POPUP_TITLE_SERVER_ERROR"));
    };
    Backend::Instance()->UserProfile(userId, onReply);
}

void ProfileMenuController::OnEnable() {
    otherUser = std::exchange(ShowOtherUser, nullptr);
    isDoingBackendRequest = false;
    Backend::OnBackendUpdate.Add(this, &ProfileMenuController::Refresh);
    nameCheck->refused.Add(this, &ProfileMenuController::Refresh);
    if (!IsMe()) {
        FriendManager::OnFriendPendingRequestsRefreshed.Add(this, &ProfileMenuController::RefreshFriendButton);
        FriendManager::Instance()->StartFetchingFriends();
    }
    Refresh();
}

void ProfileMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &ProfileMenuController::Refresh);
    nameCheck->refused.Remove(this, &ProfileMenuController::Refresh);
    FriendManager::OnFriendPendingRequestsRefreshed.Remove(this, &ProfileMenuController::RefreshFriendButton);
    if (!IsMe())
        FriendManager::Instance()->StopFetchingFriends();
    sentClanInvites.clear();
    // A popup is kept for good, and so would be what stands in it.
    shownLook.clear();
    for (const Ref<SceneObject>& root : {charRoot, carRoot})
        if (root)
            Extensions::DestroyChildren(*root);
}

std::shared_ptr<User> ProfileMenuController::Shown() const {
    return otherUser ? otherUser : User::Me();
}

void ProfileMenuController::Refresh() {
    const std::shared_ptr<User> user = Shown();
    nameText->SetText(user->Username);
    nameColorer->RefreshColor(*user);
    idText->SetText(fmt::format("ID: {}", user->Id));
    // A record may come while the player types, and half a name is none.
    if (const Ref<Component> typed = Ui::Focused(); !typed || !typed->object->IsWithin(*editRoot)) {
        nameText->object->SetActive(true);
        editRoot->SetActive(false);
        editButton->SetActive(IsMe());
    }
    ownProfileRoot->SetActive(IsMe());
    friendButtonRoot->SetActive(!IsMe());
    RefreshFriendButton();
    HandleClanButtons();
    clanBadge->Initialize(user);
    ShowRanks(*user);
    ShowStatistics(*user);
    ShowLooks(*user);
}

void ProfileMenuController::ShowRanks(const User& user) const {
    const int rank = user.SkillRating;
    const int start = ProfileItem::StretchOf(rank).start;
    league.Show(rank, start);
    bestLeague.Show(std::max(rank, IntOr(user.UserData["PlayerStats"], "HighestTrophies", 0)), start);
}

void ProfileMenuController::ShowStatistics(const User& user) {
    constexpr int leagueRows = 2, challengeRows = 4;
    for (RowPool* rows : {&leagueStats, &challengeStats, &generalStats})
        rows->Clear();
    for (int index = 0; const auto& [label, value] : PlayerStatsManager::GetStats(user)) {
        RowPool& rows = index < leagueRows ? leagueStats : index < challengeRows ? challengeStats : generalStats;
        rows.Add<PlayerStatHelper>()->SetData(label, value);
        ++index;
    }
}

/// Only when they have changed: dressing a driver takes most of a frame.
void ProfileMenuController::ShowLooks(const User& user) {
    const Json* record = user.UserData.Find("KART");
    std::string look = user.UserData["KART"].Text() + user.UserData["CHARACTER"].Text();
    if (look == shownLook)
        return;
    shownLook = std::move(look);
    Extensions::DestroyChildren(*carRoot);
    Extensions::DestroyChildren(*charRoot);

    const KartManager& karts = *KartManager::Instance();
    const Ref<SceneObject> model = karts.GetVisualKartInstance(karts.GetKart(PlayerDataHelper::LoadKartID(record)));
    model->SetParent(carRoot, Keep::Local);
    model->transform->SetLocalPose(Vec3::zero, Quat::identity, Vec3::one);
    KartDef& kart = *model->Get<KartDef>();
    kart.UseSkin(PlayerDataHelper::LoadKartSkin(record));
    kart.UseDecal(PlayerDataHelper::LoadKartDecals(record));
    model->SetLayer(carRoot->GetLayer(), true);
    FakeGarageLight::RemoveFrom(*model);
    CharacterBuilder::Instance()->Build(PlayerDataHelper::LoadCharacter(user.UserData.Find("CHARACTER")), charRoot);
}

void ProfileMenuController::OnEditButton() {
    nameText->object->SetActive(false);
    editButton->SetActive(false);
    editRoot->SetActive(true);
    nameField->SetQuietly(User::Me()->Username);
    Ui::Focus(nameField);
}

/// The field has sent the name by now, or put the old one back.
void ProfileMenuController::OnTextChange() {
    editRoot->SetActive(false);
    editButton->SetActive(true);
    nameText->object->SetActive(true);
    nameText->SetText(nameField->GetText());
}

/// The record that a login brings has the newest invitations.
void ProfileMenuController::OnInvitesButton() {
    const auto onReply = [place = MenuPlace()](const HttpRequest& reply) {
        if (reply.IsSuccess() && !place.IsLeft())
            MenuStateController::OpenMenu("INVITES");
    };
    Backend::Instance()->Login(Backend::WithPopup(onReply, Texts::Of("ERRORPOPUP_CONNECTION_FAILED")));
}

void ProfileMenuController::RefreshFriendButton() {
    if (isDoingBackendRequest || IsMe())
        return;
    const FriendManager& manager = *FriendManager::Instance();
    ShowFriendship(IsAmong(manager.FriendPendingRequests(), otherUser->Id) ? Friendship::Asked
                   : IsAmong(manager.Friends(), otherUser->Id)             ? Friendship::Friends
                                                                           : Friendship::None);
}

void ProfileMenuController::ShowFriendship(Friendship friendship) const {
    addFriendButton->object->SetActive(friendship == Friendship::None &&
                                       PlayerDataHelper::InvitesAllowed(otherUser->UserData));
    requestSentButton->SetActive(friendship == Friendship::Asked);
    removeFriendButton->object->SetActive(friendship == Friendship::Friends);
    addFriendButton->SetInteractable(true);
    removeFriendButton->SetInteractable(true);
}

HttpCallback ProfileMenuController::AwaitFriendship(Function<Friendship(const HttpRequest&)> outcome) {
    isDoingBackendRequest = true;
    return [self = Ref(this), other = otherUser, outcome = std::move(outcome)](const HttpRequest& reply) {
        if (reply.IsResendPending)
            return;
        const Friendship friendship = outcome(reply);
        if (!self || self->otherUser != other)
            return;
        self->isDoingBackendRequest = false;
        self->ShowFriendship(friendship);
        FriendManager::Instance()->Refresh();
    };
}

void ProfileMenuController::OnAddFriendButton() {
    addFriendButton->SetInteractable(false);
    Backend::Instance()->AddFriend(otherUser->Id, AwaitFriendship([](const HttpRequest& reply) {
                                       constexpr int alreadyAsked = 409;
                                       if (reply.IsSuccess())
                                           OnFriendRequestSent.Raise();
                                       return reply.IsSuccess() || reply.ResponseCode == alreadyAsked
                                                  ? Friendship::Asked
                                                  : Friendship::None;
                                   }));
}

void ProfileMenuController::OnRemoveFriendButton() {
    removeFriendButton->SetInteractable(false);
    Backend::Instance()->DeclineFriend(otherUser->Id, AwaitFriendship([](const HttpRequest& reply) {
                                           if (reply.IsSuccess())
                                               OnFriendRemoved.Raise();
                                           return reply.IsSuccess() ? Friendship::None : Friendship::Friends;
                                       }));
}
