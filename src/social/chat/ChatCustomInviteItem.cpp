/*
 * Fills the chat row of a custom race invitation in two steps. `Initialize` shows what the
 * invitation itself tells and hides what depends on the room, then `Refresh` adds the room's state
 * from its list entry. `Refresh` also keeps whether the room is running or full, and `OnJoin`
 * reads this to choose between a tooltip and joining. `Initialize` has to come first, as the other
 * two use the id of the stored invitation.
 */
#include "social/chat/ChatCustomInviteItem.h"

#include "backend/player/User.h"
#include "core/widgets/FillImage.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/custom/RoomListEntry.h"
#include "race/core/LevelManager.h"
#include "social/clans/ClanHelper.h"
#include "social/clans/ClanManager.h"
#include "social/profile/NameColorer.h"
#include "ui/tooltips/ToolTipManager.h"

void ChatCustomInviteItem::Describe(Description<ChatCustomInviteItem>& d) {
    using Self = ChatCustomInviteItem;
    d.Field("playerNameText", &Self::playerNameText, Mark::Required);
    d.Field("playerStatusText", &Self::playerStatusText, Mark::Required);
    d.Field("timeText", &Self::timeText, Mark::Required);
    d.Field("roomNameText", &Self::roomNameText, Mark::Required);
    d.Field("roomPlayerCountText", &Self::roomPlayerCountText, Mark::Required);
    d.Field("roomInProgressContainer", &Self::roomInProgressContainer, Mark::Required);
    d.Field("passwordIconContainer", &Self::passwordIconContainer, Mark::Required);
    d.Field("roomTrackImage", &Self::roomTrackImage, Mark::Required);
    d.Field("nameColorer", &Self::nameColorer, Mark::Required);
    d.Method("OnJoin", &Self::OnJoin);
}

void ChatCustomInviteItem::Initialize(const ClanCustomRaceInvite& invite) {
    Invite = invite;
    playerNameText->SetText(invite.Username);
    playerStatusText->SetText(ClanHelper::GetClanMemberStatusTranslation(invite.UserId));
    // Without a name in the invitation, the loading text stands here until `Refresh` sets the
    // room's name.
    roomNameText->SetText(invite.Name.empty() ? Texts::Of("LOADINGSCREEN_INDICATOR_LOADING") : invite.Name);
    timeText->SetText(ClanManager::TimeSince(invite.TimeStamp));
    roomInProgressContainer->SetActive(false);
    passwordIconContainer->SetActive(false);
    // There are no numbers to show before `Refresh`, which turns this on again.
    roomPlayerCountText->object->SetActive(false);
    // For a sender who isn't found in the clan, the name's colour stays as it is.
    if (const ClanMember* member = ClanHelper::GetClanMember(invite.UserId))
        nameColorer->RefreshColor(member->PublicUser.ToUser());
}

void ChatCustomInviteItem::Refresh(const RoomListEntry& room) {
    inProgress = room.InProgress;
    isFull = room.IsFull();
    roomNameText->SetText(room.FriendlyName.value_or(Invite.Id));
    roomInProgressContainer->SetActive(inProgress);
    passwordIconContainer->SetActive(!room.Password.empty());
    roomPlayerCountText->object->SetActive(true);
    roomPlayerCountText->SetText(fmt::format("{}/{}", room.RealPlayerCount, room.MaxPlayers));
    const LevelManager& levels = *LevelManager::Instance();
    const Ref<TrackDef> track = levels.GetLevel(room.SelectedLevel);
    // A random level shows the random icon even if a level is already selected. The same icon
    // stands in for a level that isn't found, so `track` is never read when null.
    roomTrackImage->SetSprite(room.IsRandomLevel || !track ? levels.randomIcon : track->trackImage);
}

void ChatCustomInviteItem::OnJoin() {
    // Both are false in a new row, so a press before the first `Refresh` goes on to join. If a
    // room is both running and full, the tooltip speaks of the running race.
    if (inProgress || isFull)
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Of(inProgress ? "CUSTOMRACE_UI_INPROGRESS" : "ERRORPOPUP_CUSTOM_RACE_FULL"));
    else
        CustomRaceHelper::Join(Invite.Id);
}
