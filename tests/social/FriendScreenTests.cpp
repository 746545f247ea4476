#include "backend/player/PlayerDataHelper.h"
#include "engine/device/Device.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/TextInput.h"
#include "localserver/friends/Friends.h"
#include "localserver/friends/RaceInvites.h"
#include "localserver/store/Transaction.h"
#include "net/servers/Hosts.h"
#include "services/platform/LinkService.h"
#include "services/platform/Services.h"
#include "social/friends/DynamicLinkManager.h"
#include "social/friends/FriendManager.h"
#include "social/profile/ProfileMenuController.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "support/Rivals.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

using testing::EndsWith, testing::HasSubstr;

/// A player in the menu, and others who act on the server without one.
class FriendScreens : public MenuTest {
protected:
    int NewPlayer(const std::string& name) {
        int id = 0;
        server->Run([&](ServerWorld& world) { id = AddRival(world, name, 900, 80); });
        return id;
    }

    void OnServer(const std::function<void(Transaction&, int me)>& work) {
        const int me = User::Me()->Id;
        server->Run([&](ServerWorld& world) { world.Transact([&](Transaction& change) { work(change, me); }); });
    }

    void MakeFriends(int friendId) {
        OnServer([=](Transaction& change, int me) {
            Friends::Ask(change, friendId, me);
            Friends::Ask(change, me, friendId);
        });
        FriendManager::Instance()->Refresh();
        ASSERT_TRUE(RunUntilReally([] { return !FriendManager::Instance()->Friends().empty(); }));
    }

    void InviteToRace(int inviter) {
        OnServer([=](Transaction& change, int me) {
            RaceInvites::Send(change, inviter, me, Json::Object({{"Name", "den"}}));
        });
    }

    /// Seconds of the game, while the server answers.
    [[nodiscard]] static bool Within(double seconds, const std::function<bool()>& condition) {
        for (const double end = Time::Now() + seconds; !condition(); Frames()) {
            if (Time::Now() > end)
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }

    static void PressInPopup(std::string_view name) {
        Frames(20);
        Tap(Shown(name));
    }

    static void Write(std::string_view field, const std::string& words) {
        Shown(field)->Get<TextInput>()->SetText(words);
    }

    static bool AwaitPopup(const std::string& name) {
        return RunUntilReally([&] { return OpenPopupName() == name; });
    }
};

} // namespace

TEST_F(FriendScreens, PlayersBecomeFriendsByTheirNumbers) {
    EnterMenu();
    const int ben = NewPlayer("Ben"), cleo = NewPlayer("Cleo");
    EXPECT_FALSE(Shown("Friends/Dot"));
    Tap(Shown("Friends"));
    EXPECT_TRUE(Shown("Friends/Hint"));
    for (const std::string& typed : {std::string("12x"), std::to_string(User::Me()->Id), std::to_string(ben)}) {
        Write("Add/Field", typed);
        PressInPopup("Add/Ask");
    }
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("AskedRow")); }));
    EXPECT_EQ(TextOf("AskedRow/Name"), "Ben");

    OnServer([=](Transaction& change, int me) {
        Friends::Confirm(change, ben, me);
        Friends::Ask(change, cleo, me);
    });
    ASSERT_TRUE(Within(12, [] { return Shown("FriendRow") && Shown("RequestsTab/Dot"); }));
    EXPECT_FALSE(Shown("FriendRow/Invite"));
    PressInPopup("RequestsTab");
    EXPECT_EQ(Settings::Text("SeenFriendRequests"), std::to_string(cleo));
    PressInPopup("RequestRow/Accept");
    EXPECT_FALSE(Shown("RequestRow"));
    ASSERT_TRUE(RunUntilReally([] { return FriendManager::Instance()->Friends().size() == 2; }));

    PressInPopup("FriendsTab");
    Tap(Shown("FriendRow/Name"));
    ASSERT_TRUE(AwaitPopup("Profile"));
    EXPECT_EQ(TextOf("Who/Name"), "Ben");
    PressInPopup("Profile/RemoveFriend");
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("AddFriend")); }));
    Tap(Shown("Profile/Close"));
    EXPECT_EQ(OpenPopupName(), "FriendsPopup");
    ASSERT_TRUE(RunUntilReally([] { return FriendManager::Instance()->Friends().size() == 1; }));

    // The player's own number is nobody to ask, and the popup is left without a sound.
    EXPECT_FALSE(Shown("Link"));
    Display::Press(Key::Escape);
    Frames(20);
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(FriendScreens, APressThatTheServerWasAwayForIsToldAndCanBeMadeAgain) {
    EnterMenu();
    const int ben = NewPlayer("Ben"), cleo = NewPlayer("Cleo");
    OnServer([=](Transaction& change, int me) { Friends::Ask(change, ben, me); });
    Tap(Shown("Friends"));
    PressInPopup("RequestsTab");
    ASSERT_TRUE(Within(12, [] { return bool(Shown("RequestRow/Accept")); }));
    LossyLine line;
    for (const char* button : {"RequestRow/Accept", "Add/Ask"}) {
        Write("Add/Field", std::to_string(cleo));
        line.requestsToLose = 1000;
        PressInPopup(button);
        EXPECT_TRUE(RunUntilReally([] { return Display::Shows(Texts::Of("CONNECTION_ERROR_DESC")); })) << button;
        line.requestsToLose = 0;
        ToolTipManager::Instance()->CloseToolTips();
        Frames(20);
    }
    ASSERT_TRUE(Within(12, [] { return bool(Shown("RequestRow/Accept")); }));
    PressInPopup("RequestRow/Accept");
    EXPECT_TRUE(RunUntilReally([] { return !FriendManager::Instance()->Friends().empty(); }));
    TakeErrors();
}

TEST_F(FriendScreens, WhoWasDeclinedCanStillBeAskedFromHisProfile) {
    EnterMenu();
    const int ben = NewPlayer("Ben");
    OnServer([=](Transaction& change, int me) { Friends::Ask(change, ben, me); });
    Tap(Shown("Friends"));
    PressInPopup("RequestsTab");
    ASSERT_TRUE(Within(12, [] { return bool(Shown("RequestRow/Decline")); }));
    PressInPopup("RequestRow/Decline");
    EXPECT_FALSE(Shown("RequestRow"));
    StopServer();
    ProfileMenuController::FetchAndShow(ben);
    Display::Answer(Key::Escape);
    StartServer();
    EXPECT_FALSE(Within(3, [] { return OpenPopupName() == "Profile"; })) << "nobody waits for it any more";
    TakeErrors();
    ProfileMenuController::FetchAndShow(ben);
    ASSERT_TRUE(AwaitPopup("Profile"));
    PressInPopup("Profile/AddFriend");
    EXPECT_TRUE(RunUntilReally([] { return bool(Shown("Profile/Asked")); }));
}

TEST_F(FriendScreens, AnInvitationShowsWhereThePlayerIsAndOnlyOnce) {
    EnterMenu();
    const int ben = NewPlayer("Ben");
    OnServer([=](Transaction& change, int me) { Friends::Ask(change, me, ben); });
    FriendManager::Instance()->Refresh();
    ASSERT_TRUE(RunUntilReally([] { return !FriendManager::Instance()->FriendPendingRequests().empty(); }));
    OnServer([=](Transaction& change, int me) { Friends::Confirm(change, ben, me); });
    InviteToRace(ben);
    ASSERT_TRUE(Within(21, [] { return bool(Shown("Invitation")); }));
    EXPECT_EQ(TextOf("Invitation/Friend"), "Ben");
    Open("GARAGE");
    EXPECT_TRUE(Shown("Invitation"));
    Tap(Shown("Invitation/Decline"));
    EXPECT_FALSE(Within(21, [] { return bool(Shown("Invitation")); }));

    // It goes away by itself, and the next turn brings it back until it ends.
    InviteToRace(ben);
    ASSERT_TRUE(Within(21, [] { return bool(Shown("Invitation")); }));
    EXPECT_TRUE(Within(31, [] { return !Shown("Invitation"); }));
    ASSERT_TRUE(Within(21, [] { return bool(Shown("Invitation")); }));
    // Nobody sits in that room any more.
    Tap(Shown("Invitation/Join"));
    ASSERT_TRUE(AwaitPopup("TextPopup"));
    EXPECT_FALSE(Shown("Invitation"));
    TakeErrors();
}

TEST_F(FriendScreens, AnInvitationStandsThoughTheServerWasAwayWhenItWasAccepted) {
    EnterMenu();
    const int ben = NewPlayer("Ben");
    MakeFriends(ben);
    InviteToRace(ben);
    ASSERT_TRUE(Within(21, [] { return bool(Shown("Invitation")); }));
    {
        LossyLine line;
        line.requestsToLose = 1000;
        Tap(Shown("Invitation/Join"));
        ASSERT_TRUE(AwaitPopup("TextPopup"));
        EXPECT_FALSE(Shown("Invitation"));
    }
    Display::Press(Key::Escape);
    EXPECT_TRUE(Within(21, [] { return bool(Shown("Invitation")); }));
    TakeErrors();
}

TEST_F(FriendScreens, WhoWantsNoInvitationsGetsNone) {
    EnterMenu();
    const int ben = NewPlayer("Ben"), cleo = NewPlayer("Cleo");
    MakeFriends(ben);
    OnServer([=](Transaction& change, int me) { Friends::Ask(change, cleo, me); });
    FriendManager::Instance()->Refresh();
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("Friends/Dot")); }));
    InviteToRace(ben);

    const auto toggleInvitations = [] {
        Tap(Shown("People/Settings"));
        Frames(20);
        Tap(Shown("INVITES/Switch"));
        Display::Press(Key::Escape);
        Frames(20);
    };
    toggleInvitations();
    ASSERT_TRUE(RunUntilReally([&] { return !PlayerDataHelper::InvitesAllowed(StoredPlayer().UserData); }));
    EXPECT_THROW(InviteToRace(ben), std::exception);
    EXPECT_FALSE(Within(21, [] { return Shown("Invitation") || Shown("Friends/Dot"); }));

    // On a server that hasn't heard of it, the next login says so.
    ChangePlayer([](Account& player) { player.UserData.Remove("AllowInvites"); });
    Backend::Instance()->Login();
    EXPECT_TRUE(RunUntilReally([&] { return !PlayerDataHelper::InvitesAllowed(StoredPlayer().UserData); }));
    toggleInvitations();
    EXPECT_TRUE(RunUntilReally([&] { return PlayerDataHelper::InvitesAllowed(StoredPlayer().UserData); }));
}

TEST_F(FriendScreens, AProfileOpensWhereverAPlayerIsNamedAndOnesOwnNameIsChangedThere) {
    EnterMenu([](Account& player) { player.Username = "Ada"; });
    NewPlayer("Ben");
    Tap(Shown("Leaderboard"));
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("Container0")); }));
    Tap(Shown("Container0/Plate"));
    ASSERT_TRUE(AwaitPopup("Profile"));
    EXPECT_EQ(TextOf("Who/Name"), "Ben");
    EXPECT_FALSE(Shown("Rename"));
    Frames(20);
    Tap(Shown("Profile/Close"));
    EXPECT_EQ(OpenPopupName(), "TopPlayers");
    Display::Press(Key::Escape);
    Frames(20);

    Tap(Shown("ToProfile"));
    EXPECT_EQ(TextOf("Who/Name"), "Ada");
    PressInPopup("Rename");
    for (const std::string& typed : {std::string("  "), std::string("Ada <b>Comet")}) {
        Write("Edit/Field", typed);
        Display::Press(Key::Enter);
        if (typed == "  ")
            PressInPopup("Rename");
    }
    EXPECT_TRUE(RunUntilReally([&] { return StoredPlayer().Username == "Ada bComet"; }));
    EXPECT_EQ(TextOf("Who/Name"), "Ada bComet");
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->Username == "Ada bComet"; }));

    StopServer();
    PressInPopup("Rename");
    Write("Edit/Field", "Lost");
    Display::Press(Key::Enter);
    EXPECT_EQ(TextOf("Who/Name"), "Lost");
    EXPECT_TRUE(Within(60, [] { return TextOf("Who/Name") == "Ada bComet"; }));
    TakeErrors();
}

TEST_F(FriendScreens, AFriendsLinkMakesFriends) {
    struct Links final : LinkService {
        void Shorten(const std::string& link, std::function<void(const Answer&)> callback) override {
            callback({"", "nobody shortened " + link});
        }
        std::optional<std::string> TakeOpenedLink() override { return std::exchange(opened, {}); }
        std::optional<std::string> opened;
    };
    EnterMenu();
    const auto links = std::make_shared<Links>();
    Services::links = links;
    Hosts::webHost = "vantor.example";
    const int ben = NewPlayer("Ben");
    Tap(Shown("Friends"));
    PressInPopup("Link");
    ASSERT_TRUE(RunUntilReally([] { return Device::Copied().contains("?f="); }));
    const std::string own = Device::Copied().substr(Device::Copied().find("https"));
    EXPECT_THAT(own, testing::StartsWith("https://vantor.example?f="));
    Hosts::webHost.clear();
    TakeErrors();
    PopupManager::Instance()->ClosePopup(true);

    std::string code;
    OnServer([&](Transaction& change, int) { code = Friends::CodeOf(change, ben); });
    for (const std::string& link : {own, std::string("https://vantor.example"), std::string("https://x?f=../delete")}) {
        FriendManager::Instance()->HandleDynamicLink(link);
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
    }
    EXPECT_EQ(OpenPopupName(), "");
    links->opened = "https://vantor.example?f=" + code;
    ASSERT_TRUE(OpenScene("mainmenu"));
    ASSERT_TRUE(AwaitPopup("FriendsPopup"));
    EXPECT_EQ(TextOf("FriendRow/Name"), "Ben");
}
