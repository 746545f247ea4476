#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "social/clans/Clan.h"

class CheckBadWords;
class ClanEmblem;
class HttpRequest;
class Image;
class MenuLink;
class NameColorer;
class Text;

/// One member on the clan's profile.
class ClanMemberItemHelper : public Component {
public:
    static void Describe(Description<ClanMemberItemHelper>& d);

    void SetData(const ClanMember& member, int index);
    void ShowProfile();

    /// How long ago that was.
    static std::string GetHumanTimespan(DateTime timestamp);

private:
    Ref<Text> nameText, trophiesText, memberTypeText, lastOnlineText, rankText, memberOrder;
    Ref<Image> rankIcon, backgroundImage;
    Ref<NameColorer> nameColorer;
    Color playerTint, otherTint;
    int userId = 0;
};

/// The screen that shows a clan with its members: the player's own, or another one to join.
class ClanProfileMenuController : public Component {
public:
    static constexpr const char* menuState = "CLAN_MENU_INFO";

    /// Takes the place of the player's own clan until the screen closes.
    static inline std::optional<::Clan> ShowOtherClan;
    /// The name of the clan that the player has joined here.
    static inline Event<std::string> OnClanJoined;

    static void Describe(Description<ClanProfileMenuController>& d);
    /// The one that the screen shows. Null if there is none.
    static const ::Clan* Clan();
    /// Fetches a clan and opens the screen with it.
    static void ShowClan(int clanId);

    void OnEnable() override;
    void OnDisable() override;
    void Refresh();

    void OnJoinButton();
    void OnLeaveButton();
    void OnSettingsButton();
    /// No button leads here.
    void OnInviteButton();
    void OnCopyIDButton();
    void OnChatButton();

private:
    void SetData(const ::Clan& clan);
    void InitButtons(const ::Clan& clan);
    static void TellRefusal(const HttpRequest& reply);

    Ref<ClanEmblem> clanEmblem;
    Ref<Text> clanName, clanDescription, memberCountText, clanScoreText, locationText, IDText, typeText,
        requiredTrophiesText;
    RowPool members;
    Ref<SceneObject> joinButton, leaveButton, settingsButton;
    /// Tells how a team of one finds others.
    Ref<SceneObject> aloneHint;
    Ref<CheckBadWords> checkBadWords;
    Ref<MenuLink> chatMenuLink;
};
