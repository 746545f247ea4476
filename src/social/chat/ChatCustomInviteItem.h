#pragma once

#include "engine/scene/Component.h"
#include "social/clans/ClanCustomRaceInvite.h"

class FillImage;
class NameColorer;
class Text;
struct RoomListEntry;

/// A member's invitation to a custom race, in the clan's chat.
class ChatCustomInviteItem : public Component {
public:
    static void Describe(Description<ChatCustomInviteItem>& d);

    void Initialize(const ClanCustomRaceInvite& invite);
    /// What the room is like now.
    void Refresh(const RoomListEntry& room);
    void OnJoin();

    ClanCustomRaceInvite Invite;

private:
    Ref<Text> playerNameText, playerStatusText, timeText, roomNameText, roomPlayerCountText;
    Ref<SceneObject> roomInProgressContainer, passwordIconContainer;
    Ref<FillImage> roomTrackImage;
    Ref<NameColorer> nameColorer;
    bool isFull = false;
    bool inProgress = false;
};
