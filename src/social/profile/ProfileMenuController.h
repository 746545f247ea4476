#pragma once

#include "backend/client/HttpRequest.h"
#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"

#include <functional>
#include <memory>
#include <set>

class AnimatedButton;
class CheckBadWords;
class ClanDisplay;
class Image;
class NameColorer;
class Text;
class TextInput;
class User;
struct ClanMember;

/// One line of a player's statistics.
class PlayerStatHelper : public Component {
public:
    static void Describe(Description<PlayerStatHelper>& d);

    void SetData(const std::string& stat, const std::string& value);

private:
    Ref<Text> statText, statValueText;
};

/// The popup about one player: looks, leagues and statistics. For the player it has a way to another name, for
/// others what can be done as their friend and in their clan.
class ProfileMenuController : public Component {
public:
    static inline Event<> OnKickedFromClan;
    static inline Event<> OnFriendRequestSent;
    static inline Event<> OnFriendRemoved;

    static void Describe(Description<ProfileMenuController>& d);
    /// `onProfileClose` is called when the player closes the popup.
    static void SetUser(const std::shared_ptr<User>& user, std::function<void(bool)> onProfileClose = {});
    /// For who is known by a few words only: asks the backend for the rest.
    static void FetchAndShow(int userId, std::function<void(bool)> onProfileClose = {});

    void OnEnable() override;
    void OnDisable() override;

    void OnEditButton();
    void OnTextChange();
    void OnInvitesButton();
    void OnAddFriendButton();
    void OnRemoveFriendButton();
    void OnPromoteButton();
    void OnDemoteButton();
    void OnKickButton();
    void OnInviteButton();

private:
    /// How one number of trophies is shown.
    struct RankView {
        Ref<Image> icon, fill;
        Ref<Text> numeral, name, trophies;

        void Show(int rank, int start) const;
        static void Describe(Description<RankView>& d);
    };

    std::shared_ptr<User> Shown() const;
    bool IsMe() const { return !otherUser; }
    void Refresh();
    void ShowRanks(const User& user) const;
    void ShowLooks(const User& user);
    void ShowStatistics(const User& user);

    enum class Friendship { None, Asked, Friends };

    void RefreshFriendButton();
    void ShowFriendship(Friendship friendship) const;
    /// For the reply to a call about it, of which `outcome` makes what it is now.
    HttpCallback AwaitFriendship(Function<Friendship(const HttpRequest&)> outcome);

    void HandleClanButtons() const;
    void ShowRoleButtons(const ClanMember& viewer, const ClanMember& shown) const;
    void ChangeLevel(int newLevel, const char* infoType);

    /// Whom the next opening shows; nobody stands for the player.
    static inline std::shared_ptr<User> ShowOtherUser;

    Ref<Text> nameText, idText;
    Ref<NameColorer> nameColorer;
    Ref<SceneObject> editButton, editRoot;
    Ref<TextInput> nameField;
    Ref<CheckBadWords> nameCheck;
    RankView league, bestLeague;
    Ref<SceneObject> charRoot, carRoot;
    RowPool leagueStats, challengeStats, generalStats;
    Ref<SceneObject> ownProfileRoot, friendButtonRoot;
    Ref<AnimatedButton> addFriendButton, removeFriendButton;
    Ref<SceneObject> requestSentButton;
    Ref<ClanDisplay> clanBadge;
    Ref<SceneObject> kickButton, promoteButton, demoteButton, inviteButton, alreadyInvitedButton;
    Ref<Text> promoteText;
    int maximumCoLeaders = 2;

    std::shared_ptr<User> otherUser;
    std::string shownLook;
    bool isDoingBackendRequest = false;
    /// Since the popup has opened.
    std::set<int> sentClanInvites;
};

/// What a button that leads to the player's own profile calls.
class ProfileMenuButton : public Component {
public:
    static void Describe(Description<ProfileMenuButton>& d);

    void Click();
};
