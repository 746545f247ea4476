#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"
#include "social/clans/Clan.h"

class ClanEmblem;
class Text;

/// One invitation to a clan: take it, decline it, or look at the clan first.
class ClanInviteItem : public Component {
public:
    /// The name of the clan.
    static inline Event<std::string> OnClanJoined;

    static void Describe(Description<ClanInviteItem>& d);

    void Initialize(const ClanUserInvite& invite);
    void OnAcceptButton();
    void OnDeclineButton();
    void OnOpenClanInfo();

private:
    Ref<Text> userInfoText, clanNameText, clanMemberCountText, clanScoreText;
    Ref<ClanEmblem> clanEmblem;
    ClanUserInvite currentInvite;
};

/// Lists the invitations of the player's record, in a popup or on a screen of its own.
class ClanInvitesPopup : public Component {
public:
    static inline Event<> ClanInvitesPopupClosed;

    static void Describe(Description<ClanInvitesPopup>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();

    RowPool invites;
    Ref<SceneObject> noInvitesText;
};

/// Marks a button while there are invitations to clans.
class ClanInvitesUIIndicatorHelper : public Component {
public:
    static void Describe(Description<ClanInvitesUIIndicatorHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void CheckEnabled();

    Ref<SceneObject> displayRoot;
};
