#include "core/JsonExtensions.h"
#include "engine/assets/Assets.h"
#include "engine/device/Device.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "localserver/clans/ClanInvites.h"
#include "localserver/clans/ClanRewards.h"
#include "localserver/clans/Membership.h"
#include "localserver/clans/PartRequests.h"
#include "localserver/clans/Roster.h"
#include "localserver/store/Transaction.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/custom/CustomRaceSettingsController.h"
#include "net/servers/Hosts.h"
#include "progression/career/CareerDefs.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/core/LevelManager.h"
#include "social/clanmenus/ClanForms.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanManager.h"
#include "social/profile/ProfileMenuController.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "support/Rivals.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/PopupLinks.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::AllOf, testing::Each, testing::HasSubstr, testing::SizeIs;

/// A player in the menu, and others who act on the server without one.
class ClanScreens : public MenuTest {
protected:
    int NewFriend(const std::string& name, int trophies = 900) {
        int id = 0;
        server->Run([&](ServerWorld& world) { id = AddRival(world, name, trophies, 80); });
        return id;
    }

    void OnServer(const std::function<void(Transaction&)>& work) {
        server->Run([&](ServerWorld& world) { world.Transact(work); });
    }

    /// Gives the team's id.
    int FoundTeam(int founder, int minRank = 0) {
        int clan = 0;
        OnServer([&](Transaction& transaction) { clan = ::FoundTeam(transaction, founder, minRank); });
        return clan;
    }

    void JoinTeam(int clan) {
        OnServer([&, id = User::Me()->Id](Transaction& transaction) { Membership::Add(transaction, id, clan, 1); });
        Refresh();
        ASSERT_TRUE(AwaitChat());
    }

    [[nodiscard]] static bool AwaitChat() {
        return RunUntilReally([] {
            const ClanChatHelper& chat = *ClanChatHelper::Instance();
            return chat.IsConnected() && chat.netClient.Room->HasJoinedRoom;
        });
    }

    /// While the server's clock goes on, too.
    [[nodiscard]] bool Await(const std::function<bool()>& condition, double mostSeconds = 60) {
        for (double passed = 0; !condition(); passed += Time::Delta()) {
            if (passed > mostSeconds)
                return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames();
            PassTime(Time::Delta());
        }
        return true;
    }

    static std::string AwaitScreen(const std::string& id) {
        EXPECT_TRUE(RunUntilReally([&] {
            return MenuStateController::Instance()->CurrentMenuState() == id &&
                   !MenuStateController::Instance()->IsChanging();
        })) << id;
        return Settle();
    }

    static void PressInPopup(std::string_view name) {
        Frames(20);
        Tap(Shown(name));
    }

    static void Write(std::string_view field, const std::string& words) {
        const Ref<TextInput> input = Shown(field)->Get<TextInput>();
        input->SetText(words);
        input->ended.Raise(words);
    }
};

} // namespace

TEST_F(ClanScreens, ANewcomerAloneFoundsATeamAndItsWordsOutliveTheEvening) {
    EnterMenu([](Account& player) {
        player.Username = "Ada of the fast lane";
        player.SkillRating = 100;
        player.Balance("diamonds") = 30;
        player.Parts = {{"PART_ENGINE", 1, 1}};
    });
    EXPECT_EQ(Tap(Shown("Teams")), "CLAN_MENU_SEARCH");
    ASSERT_TRUE(RunUntilReally([] { return TextOf("Notice") == Texts::Of("TEAM_SEARCH_EMPTY_FOUND_ONE"); }));
    Tap(Shown("Create"));
    EXPECT_EQ(OpenPopupName(), "CreateClanPopup");
    // With "’s team" it would be too long.
    EXPECT_EQ(Shown("TeamName/Field")->Get<TextInput>()->GetText(), "Ada of the fast lane");
    Write("TeamName/Field", "Co");
    PressInPopup("Buttons/Create");
    EXPECT_EQ(OpenPopupName(), "CreateClanPopup");
    Write("TeamName/Field", "Comets");
    PressInPopup("Buttons/Create");
    AwaitScreen("CLAN_MENU");
    EXPECT_EQ(TextOf("Team/Name"), "Comets");
    EXPECT_EQ(User::Me()->GetBalance("diamonds"), 0);
    EXPECT_TRUE(Shown("Currencies/Emblem"));
    ASSERT_TRUE(AwaitChat());

    EXPECT_EQ(Tap(Shown("Buttons/Chat")), "CLAN_CHAT");
    Write("Writing/Field", "Who races on Sunday?");
    Tap(Shown("Writing/Send"));
    const auto saysSo = [] { return Shown("Line") && TextOf("Line/Words") == "Who races on Sunday?"; };
    EXPECT_TRUE(RunUntilReally(saysSo));

    Tap(Shown("AskForPart"));
    PressInPopup("PartTile/Face");
    const auto asksForEngine = [] { return Shown("PartRequest") && TextOf("PartRequest/Bar/Label") == "0/10"; };
    EXPECT_TRUE(RunUntilReally(asksForEngine));
    EXPECT_FALSE(Shown("PartRequest/Give"));
    Tap(Shown("AskForPart"));
    EXPECT_EQ(OpenPopupName(), "");

    StopServer();
    ASSERT_TRUE(RunUntilReally([] { return !ClanChatHelper::Instance()->IsConnected(); }));
    Write("Writing/Field", "Still there?");
    Tap(Shown("Writing/Send"));
    EXPECT_EQ(Shown("ToolTips")->AllInChildren<Text>().back()->GetText(), Texts::Of("TEAM_CHAT_WAITS"));
    StartServer();
    EXPECT_TRUE(RunUntilReally([&] { return AwaitChat() && saysSo() && asksForEngine(); }));
    EXPECT_TRUE(Shown("News"));
    EXPECT_TRUE(RunUntilReally([] {
        return std::ranges::any_of(ClanChatHelper::Instance()->messages, [](const Message& message) {
            return message.StringValue().contains("Still there?");
        });
    }));
}

TEST_F(ClanScreens, AReplyThatComesLateTakesNobodyAlong) {
    EnterMenu();
    PopupManager::Instance()->OpenPopup("Profile");
    StopServer();
    PressInPopup("Invitations");
    Display::Press(Key::Escape);
    EXPECT_EQ(Open("GARAGE"), "GARAGE");
    StartServer();
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsLoggingIn; }));
    EXPECT_EQ(Settle(), "GARAGE");
    EXPECT_EQ(OpenPopupName(), "");

    // Nor does it wait for ever, where the screen has changed by itself.
    PopupManager::Instance()->OpenPopup("Profile");
    StopServer();
    PressInPopup("Invitations");
    EXPECT_EQ(Open("MULTIPLAYER"), "MULTIPLAYER");
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsLoggingIn; }));
    Settle();
    EXPECT_EQ(OpenPopupName(), "");
    TakeErrors();
}

TEST_F(ClanScreens, NeitherLateRepliesNorLateErrorsFollowWhoHasLeft) {
    const int ben = NewFriend("Ben");
    const int clan = FoundTeam(ben);
    EnterMenu([](Account& player) { player.SkillRating = 100; });
    OnServer([&, me = User::Me()->Id](Transaction& transaction) {
        ClanInvites::Send(transaction, transaction.Player(ben), me, "");
    });
    Refresh();
    const auto showTeam = [&] {
        ClanProfileMenuController::ShowClan(clan);
        AwaitScreen("CLAN_MENU_INFO");
    };
    const auto askToLeave = [&] {
        showTeam();
        Tap(Shown("Leave"));
    };
    const auto showInvitations = [] { PopupManager::Instance()->OpenPopup("ClanInvitesPopup"); };
    constexpr int all = 100, allButOne = Backend::maxResends;
    const struct {
        Function<void()> begin;
        const char* button;
        int lostRequests, lostReplies;
    } cases[] = {{showInvitations, "InviteRow/Decline", all, 0},
                 {showTeam, "Join", all, 0},
                 {showTeam, "Join", 0, allButOne},
                 {askToLeave, "Answers/Leave", all, 0},
                 {askToLeave, "Answers/Leave", 0, allButOne}};
    for (const auto& [begin, button, lostRequests, lostReplies] : cases) {
        begin();
        LossyLine line;
        line.requestsToLose = lostRequests;
        line.repliesToLose = lostReplies;
        PressInPopup(button);
        Display::Press(Key::Escape);
        Open("GARAGE");
        Frames(150);
        EXPECT_EQ(Settle(), "GARAGE") << button;
        EXPECT_EQ(OpenPopupName(), "") << button;
        line.requestsToLose = 0;
        Refresh();
        Open("MULTIPLAYER");
    }
    EXPECT_FALSE(User::Me()->HasClan());
    TakeErrors();
}

TEST_F(ClanScreens, WhoHasLeftWithoutAnAnswerIsNotToldOfARemoval) {
    EnterMenu();
    JoinTeam(FoundTeam(NewFriend("Ben")));
    Open("CLAN_MENU_INFO");
    LossyLine line;
    line.repliesToLose = 100;
    Tap(Shown("Leave"));
    PressInPopup("Answers/Leave");
    ASSERT_TRUE(RunUntilReally([] { return OpenPopupName() == "TextPopup"; }));
    PressInPopup("TextPopup/Ok");
    line.repliesToLose = 0;
    AwaitScreen("MULTIPLAYER");
    EXPECT_FALSE(User::Me()->HasClan());
    EXPECT_EQ(OpenPopupName(), "");
    TakeErrors();
}

TEST_F(ClanScreens, WhoCouldNotLeaveIsToldOfALaterRemoval) {
    EnterMenu();
    const int ben = NewFriend("Ben"), clan = FoundTeam(ben);
    JoinTeam(clan);
    Open("CLAN_MENU_INFO");
    LossyLine line;
    line.requestsToLose = 100;
    Tap(Shown("Leave"));
    PressInPopup("Answers/Leave");
    ASSERT_TRUE(RunUntilReally([] { return OpenPopupName() == "TextPopup"; }));
    PressInPopup("TextPopup/Ok");
    line.requestsToLose = 0;
    Refresh();
    OnServer([&, me = User::Me()->Id](Transaction& transaction) { Membership::Kick(transaction, ben, clan, me); });
    Refresh();
    EXPECT_TRUE(RunUntilReally([] {
        return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent(Texts::Of("TEAM_KICKED_TITLE"), "");
    }));
    TakeErrors();
}

TEST_F(ClanScreens, ALateErrorTakesNothingFromWhoWritesMeanwhile) {
    const int clan = FoundTeam(NewFriend("Ben"));
    EnterMenu();
    StopServer();
    ClanProfileMenuController::ShowClan(clan);
    Display::Press(Key::Escape);
    PopupManager::Instance()->OpenPopup("CreateClanPopup");
    Frames(150);
    EXPECT_EQ(OpenPopupName(), "CreateClanPopup");
    TakeErrors();
}

TEST_F(ClanScreens, WhatIsSwitchedOffSaysSoOrIsGone) {
    EnterMenu();
    ChangeGameData([](Json& data) {
        data.Find("Clans")->Set("ChatEnabled", false);
        data.Find("Clans")->Set("FullSearchEnabled", false);
    });
    Open("CLAN_MENU_SEARCH");
    ASSERT_TRUE(Shown("Filters/Details/Place"));
    Shared::Instance()->UpdateShared(true, true);
    ASSERT_TRUE(RunUntilReally([] { return !Shown("Filters/Details"); }));
    EXPECT_TRUE(Shown("Filters/ByName"));

    JoinTeam(FoundTeam(NewFriend("Ben")));
    Open("CLAN_MENU");
    EXPECT_EQ(Tap(Shown("Buttons/Chat")), "CLAN_MENU");
    EXPECT_EQ(Shown("ToolTips")->AllInChildren<Text>().back()->GetText(), Texts::Of("UI_TEMPORARILY_DISABLED"));

    const auto opens = [this](const std::string& feature) {
        CreateFromJson(
            R"({"components": [{"type": "OpenPopupWithFeatureToggle", "Popup": "ClanInvitesPopup", "feature": ")" +
            feature + R"("}]})")
            ->Get<OpenPopup>()
            ->Open();
        return OpenPopupName() == "ClanInvitesPopup";
    };
    EXPECT_FALSE(opens("ClanChat"));
    EXPECT_TRUE(opens("Clans"));
}

TEST_F(ClanScreens, TheFiltersFollowTheLanguageAndKeepWhatWasChosen) {
    EnterMenu();
    Open("CLAN_MENU_SEARCH");
    Tap(Shown("FewestMembers/More"));
    Open("MULTIPLAYER");
    ASSERT_TRUE(Texts::SetLanguage("ru"));
    Open("CLAN_MENU_SEARCH");
    for (const auto& [row, key] : {std::pair("Place", "TEAM_LOCATION_TITLE"),
                                   {"Entry", "TEAM_TYPE_TITLE"},
                                   {"HighestScore", "TEAM_MAX_SCORE_TITLE"}}) {
        EXPECT_EQ(TextOf(std::string(row) + "/Label"), Texts::Of(key));
        EXPECT_EQ(TextOf(std::string(row) + "/Value"), Texts::Of("TEAM_SELECTION_ANY")) << row;
    }
    EXPECT_EQ(TextOf("FewestMembers/Value"), "2");
}

TEST_F(ClanScreens, AFormOnAScreenOfItsOwnFoundsATeamAndTellsItsName) {
    EnterMenu([](Account& player) { player.Balance("diamonds") = 30; });
    std::string founded;
    ClanCreateMenuController::OnClanCreated.Add(this, [&](std::string name) { founded = name; });
    const Ref<SceneObject> screen = CreateFromJson(
        R"({"name": "Founding", "use": "Ui/Screen", "active": false,
            "components": [{"type": "ClanCreateMenuController", "form": "Form", "priceText": "Price"}],
            "children": [{"use": "Clans/Form"}, {"name": "Price", "use": "Ui/Number"}]})");
    screen->SetActive(true);
    screen->AllInChildren<TextInput>().front()->ended.Raise("Comets");
    screen->Get<ClanCreateMenuController>()->OnCreatePressed();
    ASSERT_TRUE(RunUntilReally([&] { return !founded.empty(); }));
    EXPECT_EQ(founded, "Comets");
    EXPECT_EQ(User::Me()->GetBalance("diamonds"), 0);
}

TEST_F(ClanScreens, AFormComesBackAsItWasWhenSomethingHasComeBetween) {
    EnterMenu([](Account& player) { player.Balance("diamonds") = 29; });
    PopupManager::Instance()->OpenPopup("CreateClanPopup");
    const auto comesBackFrom = [](const char* popup) {
        PressInPopup("Buttons/Create");
        EXPECT_TRUE(RunUntilReally([&] { return OpenPopupName() == popup; })) << popup;
        Frames(20);
        Display::Answer(Key::Escape);
        Frames(20);
        EXPECT_EQ(OpenPopupName(), "CreateClanPopup");
        EXPECT_THAT(TextOf("Colour/Value"), testing::StartsWith("2/")) << popup;
    };
    PressInPopup("Colour/More");
    Write("TeamName/Field", "   ");
    comesBackFrom("TextPopup");
    Write("TeamName/Field", "Comets");
    comesBackFrom("MissingCurrencyPopup");

    ChangePlayer([](Account& player) { player.Balance("diamonds") = 30; });
    Refresh();
    // The server knows more than the game.
    FoundTeam(User::Me()->Id);
    comesBackFrom("TextPopup");
    EXPECT_EQ(Shown("TeamName/Field")->Get<TextInput>()->GetText(), "Comets");
    TakeErrors();
}

TEST_F(ClanScreens, AFriendsTeamIsFoundByPressingSearchAgain) {
    EnterMenu([](Account& player) { player.SkillRating = 100; });
    Tap(Shown("Teams"));
    ASSERT_TRUE(RunUntilReally([] { return TextOf("Notice") == Texts::Of("TEAM_SEARCH_EMPTY_FOUND_ONE"); }));
    FoundTeam(NewFriend("Ben"));
    EXPECT_FALSE(Await([] { return false; }, 11));
    Tap(Shown("Search"));
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("Container0/Plate")); }));
    EXPECT_EQ(TextOf("Container0/Names/Name"), "Comets");
    Tap(Shown("Container0/Plate"));
    AwaitScreen("CLAN_MENU_INFO");
    EXPECT_FALSE(Shown("Leave"));
    Tap(Shown("Join"));
    AwaitScreen("CLAN_MENU");
    EXPECT_EQ(User::Me()->Clan->Members.size(), 2);

    // The way back from one's own team leads home, and the team's button to it again.
    Tap(Shown("Back"));
    EXPECT_EQ(Tap(Shown("Teams")), "CLAN_MENU");
    EXPECT_EQ(Tap(Shown("Buttons/Members")), "CLAN_MENU_INFO");
    Tap(Shown("Leave"));
    PressInPopup("Answers/Leave");
    AwaitScreen("MULTIPLAYER");
    EXPECT_FALSE(User::Me()->HasClan());
    EXPECT_EQ(OpenPopupName(), "");

    Tap(Shown("Teams"));
    Shown("ByName/Field")->Get<TextInput>()->SetText("Rockets");
    EXPECT_FALSE(Await([] { return false; }, 11));
    Tap(Shown("Search"));
    EXPECT_TRUE(RunUntilReally([] { return TextOf("Notice") == Texts::Of("TEAM_SEARCH_EMPTY"); }));
}

TEST_F(ClanScreens, ATeamTellsHowManyTrophiesItAsksForUnlessItInvites) {
    const int ben = NewFriend("Ben", 2000);
    const int clan = FoundTeam(ben, 1500);
    EnterMenu([](Account& player) { player.SkillRating = 20; });
    EXPECT_EQ(Tap(Shown("Teams")), "MULTIPLAYER");

    ClanProfileMenuController::ShowClan(clan);
    AwaitScreen("CLAN_MENU_INFO");
    Tap(Shown("Join"));
    ASSERT_TRUE(RunUntilReally([] { return OpenPopupName() == "TextPopup"; }));
    EXPECT_THAT(PopupManager::Instance()->CurrentOpenPopup()->content->GetText(),
                AllOf(HasSubstr("1500"), HasSubstr("20")));
    PopupManager::Instance()->ClosePopup(true);
    Tap(Shown("Back"));
    Open("MULTIPLAYER");

    OnServer([&, me = User::Me()->Id](Transaction& transaction) {
        ClanInvites::Send(transaction, transaction.Player(ben), me, "");
    });
    EXPECT_EQ(Tap(Shown("Teams")), "MULTIPLAYER");
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("Teams/Invites")); }));
    Tap(Shown("Teams"));
    EXPECT_EQ(OpenPopupName(), "ClanInvitesPopup");
    EXPECT_THAT(TextOf("InviteRow/Names/From"), HasSubstr("Ben"));
    PressInPopup("InviteRow/Accept");
    AwaitScreen("CLAN_MENU");
    EXPECT_TRUE(User::Me()->ClanInvites.empty());
}

TEST_F(ClanScreens, WhoIsRemovedHearsOfItOnceWhereverHeIs) {
    const int ben = NewFriend("Ben");
    const int clan = FoundTeam(ben);
    EnterMenu();
    for (const char* screen : {"CLAN_CHAT", "MULTIPLAYER", "GARAGE"}) {
        JoinTeam(clan);
        Open(screen);
        OnServer([&, me = User::Me()->Id](Transaction& transaction) { Membership::Kick(transaction, ben, clan, me); });
        const auto isTold = [] {
            return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent(Texts::Of("TEAM_KICKED_TITLE"), "");
        };
        if (screen == std::string("GARAGE")) {
            // The chat's door shuts a few seconds later.
            EXPECT_TRUE(Await([] { return !User::Me()->HasClan(); }));
            EXPECT_FALSE(isTold());
            Open("MULTIPLAYER");
        }
        EXPECT_TRUE(Await(isTold)) << screen;
        EXPECT_EQ(Settle(), "MULTIPLAYER");
        PopupManager::Instance()->ClosePopup(true);
        Open("GARAGE");
        Open("MULTIPLAYER");
        EXPECT_FALSE(Await(isTold, 5)) << screen;
    }
    EXPECT_THAT(TakeErrors(), AllOf(SizeIs(3), Each(HasSubstr("No longer in the team"))));
}

TEST_F(ClanScreens, TapsOnARequestAreAllGivenOnceEvenByWhoLeavesAtOnce) {
    const int ben = NewFriend("Ben");
    const int clan = FoundTeam(ben);
    EnterMenu([](Account& player) { player.Parts = {{"PART_ENGINE", 9, 1}}; });
    OnServer([&](Transaction& transaction) {
        transaction.Player(ben).Parts = {{"PART_ENGINE", 1, 1}};
        PartRequests::Open(transaction, transaction.Player(ben), "PART_ENGINE");
    });
    JoinTeam(clan);
    Open("CLAN_CHAT");
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("PartRequest/Give")); }));
    const auto copies = [&] { return StoredPlayer().Parts.at(0).Count; };
    const int coins = User::Me()->GetBalance("coins");

    for (int tap = 0; tap < 2; ++tap)
        Tap(Shown("PartRequest/Give"));
    EXPECT_EQ(TextOf("PartRequest/Bar/Label"), "2/10");
    EXPECT_EQ(copies(), 9);
    ASSERT_TRUE(RunUntilReally([&] { return copies() == 7; }));
    ASSERT_TRUE(RunUntilReally([&] { return User::Me()->GetBalance("coins") == coins + 6; }));
    const auto shownCoins = [] { return std::stoi(TextOf("Coins/Amount")); };
    EXPECT_EQ(shownCoins(), coins);
    ASSERT_TRUE(RunUntil([&] { return shownCoins() > coins; }));
    EXPECT_LT(shownCoins(), coins + 6);
    ASSERT_TRUE(RunUntil([&] { return shownCoins() == coins + 6; }));

    Tap(Shown("PartRequest/Give"));
    Tap(Shown("Back"));
    EXPECT_TRUE(RunUntilReally([&] { return copies() == 6; }));
    Open("CLAN_CHAT");
    ASSERT_TRUE(RunUntilReally([] { return Shown("PartRequest/Give") && TextOf("PartRequest/Bar/Label") == "3/10"; }));
}

TEST_F(ClanScreens, TheChatSkipsWhatItCannotShow) {
    const int ben = NewFriend("Ben");
    const int clan = FoundTeam(ben);
    EnterMenu();
    JoinTeam(clan);
    Open("CLAN_CHAT");
    const auto rows = [] { return Shown("Log/Content")->ChildView().size(); };
    const size_t before = rows();
    const auto say = [&](ChatMessageType type, std::string content) {
        const ChatMessage line{type, Time::UtcNow(), "<size=900>Ben", ben, std::move(content)};
        ClanChatHelper::Instance()->NewMessage(line.ToMessage());
    };
    const auto ask = [&](PartRequest request) {
        request.CreatedAt = Time::UtcNow();
        ClanChatHelper::Instance()->NewMessage(
            Message::Relay(ToBytes("ig_part_request" + JsonExtensions::GetJsonString(request))));
    };
    say(ChatMessageType::EMOTE, "NoSuchEmote");
    say(ChatMessageType::INFO, "Connected.");
    say(ChatMessageType::INFO, R"({"Type":"NO_SUCH_NEWS"})");
    ask({.Id = 0, .UserId = ben, .PartId = "PART_ENGINE", .Max = 5});
    ask({.Id = 1, .UserId = ben, .PartId = "PART_NONE", .Max = 5});
    ask({.Id = 2, .UserId = ben, .PartId = "PART_ENGINE", .Max = 0});
    ask({.Id = 3, .UserId = 9999, .PartId = "PART_ENGINE", .Max = 5});
    ask({.Id = 4, .UserId = ben, .PartId = "PART_ENGINE", .Max = 10, .Progress = 11});
    Frames(5);
    EXPECT_EQ(rows(), before);

    // A later request of the same player takes the place of the first, and an older state changes nothing.
    ask({.Id = 5, .UserId = ben, .PartId = "PART_ENGINE", .Max = 5, .Progress = 2});
    ask({.Id = 6, .UserId = ben, .PartId = "PART_TURBO", .Max = 5, .Progress = 3});
    ask({.Id = 6, .UserId = ben, .PartId = "PART_TURBO", .Max = 5, .Progress = 1});
    Frames(5);
    EXPECT_EQ(rows(), before + 1);
    EXPECT_EQ(TextOf("PartRequest/Bar/Label"), "3/5");

    for (int line = 0; line < 300; ++line)
        say(ChatMessageType::MESSAGE, "<color=red>again");
    Frames(60);
    EXPECT_LE(rows(), 102);
    EXPECT_EQ(TextOf("Line/Words"), "<color=red>again");
    EXPECT_FALSE(Shown("Line/Words")->Get<Text>()->Markup());
}

TEST_F(ClanScreens, TheChatStaysInSightWhenItsConnectionReturns) {
    const int clan = FoundTeam(NewFriend("Ben"));
    EnterMenu();
    JoinTeam(clan);
    Open("CLAN_CHAT");
    ClanChatHelper& chat = *ClanChatHelper::Instance();
    for (int line = 0; line < 12; ++line)
        chat.SendMessage(fmt::format("Line {}", line));
    const auto rows = [] { return Shown("Log/Content")->ChildView().size(); };
    ASSERT_TRUE(RunUntilReally([&] { return rows() >= 12; }));
    Frames(10);
    const std::size_t before = rows();

    std::size_t fewest = before;
    chat.Disconnect(DisconnectReason::ERROR);
    EXPECT_TRUE(RunUntilReally([&] {
        fewest = std::min(fewest, rows());
        return chat.IsConnected() && chat.messages.Count() >= 12;
    }));
    for (int frame = 0; frame < 10; ++frame, Frames())
        fewest = std::min(fewest, rows());
    EXPECT_EQ(fewest, before);
    EXPECT_EQ(rows(), before);
}

TEST_F(ClanScreens, EnterSendsALineInTheLobbyAndLeavesItsButtonsAlone) {
    EnterMenu();
    CustomRaceSettingsController::settings = {.selectedLevel = "City_Speedway"};
    Open("CUSTOM_RACE_LOBBY");
    ASSERT_TRUE(RunUntilReally([] {
        return CustomRaceChatHelper::Instance()->IsConnected() &&
               CustomRaceChatHelper::Instance()->netClient.Room->HasJoinedRoom;
    }));
    Tap(Shown("RoomChat/Field"));
    for (const char* line : {"Who is <size=99>first?", "Me!"}) {
        Shown("RoomChat/Field")->Get<TextInput>()->SetText(line);
        Display::Press(Key::Enter);
    }
    Frames(2);
    EXPECT_FALSE(CustomRaceHelper::IsLocalPlayerReady());
    const std::string log = TextOf("RoomChat/Lines");
    EXPECT_THAT(log, AllOf(HasSubstr("Who is size=99first?\n"), HasSubstr("Me!\n")));
    Display::Press(Key::Escape);
    EXPECT_EQ(Settle(), "CUSTOM_RACE_LOBBY");
    Display::Press(Key::Enter);
    EXPECT_TRUE(CustomRaceHelper::IsLocalPlayerReady());
}

TEST_F(ClanScreens, ATeamOfOneWinsItsDailyChestByItsRaces) {
    EnterMenu();
    FoundTeam(User::Me()->Id);
    Refresh();
    QuestManager& quests = *QuestManager::Instance();
    const auto cups = LevelManager::Instance()->CareerCups;
    {
        const Autopilot autopilot("RivalSkills/Ace");
        TestRace::ChooseCareerLevel()->opponents = {Assets::Load<AIDef>("RivalSkills/Novice")};
        TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
        TestRace::Start();
        TestRace::Finish();
    }
    ASSERT_TRUE(quests.raceStatistics.HasWon());
    LevelManager::Instance()->CareerCups = cups;
    LevelManager::Instance()->LoadMenu();
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    Settle();
    Open("CLAN_MENU");
    EXPECT_TRUE(
        RunUntilReally([] { return TextOf("Daily/Bar/Label") == "1/4" && TextOf("Weekly/Bar/Label") == "1/4"; }));

    const std::string quest = QuestManager::GetCurrentClanQuest(ClanQuestType::DAILY)->questID;
    const auto race = [&](int races) {
        quests.HandleProgressedQuests(std::array{QuestData::QuestProgress{.QuestId = quest, .Amount = races}});
        quests.CheckPendingQuestProgress();
    };
    race(2);
    EXPECT_TRUE(RunUntilReally([] { return TextOf("Daily/Bar/Label") == "3/4"; }));
    EXPECT_FALSE(Shown("Daily/Claim") || Shown("Daily/Done"));
    race(2);
    ASSERT_TRUE(RunUntilReally([] { return bool(Shown("Daily/Claim")); }));
    Tap(Shown("Daily/Claim"));
    AwaitScreen("CHEST_OPEN");
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->PendingTeamDailyReward.empty(); }));
    EXPECT_FALSE(User::Me()->Rewards.empty());
    Open("CLAN_MENU");
    EXPECT_TRUE(Shown("Daily/Done"));
    EXPECT_FALSE(Shown("Weekly/Done"));
}

TEST_F(ClanScreens, TheSeasonsChestWaitsOnTheTeamsScreen) {
    EnterMenu();
    OnServer([me = User::Me()->Id](Transaction& transaction) {
        ClanRewards::Owe(transaction, me, ClanRewards::season, 1, "raceChestSmall");
    });
    FoundTeam(User::Me()->Id);
    Refresh();
    Open("CLAN_MENU");
    Tap(Shown("Season/Claim"));
    AwaitScreen("CHEST_OPEN");
    ASSERT_TRUE(RunUntilReally([] { return User::Me()->PendingTeamSeasonChest.empty(); }));
    EXPECT_FALSE(User::Me()->Rewards.empty());

    // The team's screen stays shut while the server is away, and the chest's must be left all the same.
    StopServer();
    Ask("/onlinecheck");
    ASSERT_TRUE(RunUntil([] {
        if (const Ref<SceneObject> next = Shown("NextCard"))
            Tap(next);
        return Shown("ChestOpen/Claim") && Tap(Shown("ChestOpen/Claim")) != "CHEST_OPEN";
    }));
    TakeErrors();
}

TEST_F(ClanScreens, ALinkLetsAnybodyIntoAClosedTeam) {
    EnterMenu();
    EXPECT_THROW(ClanManager::Instance()->CreateAndShareInviteUrl(), std::logic_error);
    const int clan = FoundTeam(User::Me()->Id);
    Refresh();
    Hosts::webHost = "vantor.test";
    ClanManager::Instance()->CreateAndShareInviteUrl();
    const std::string start = fmt::format("https://vantor.test/vantor/join?clan={}&pass=", clan);
    ASSERT_TRUE(RunUntilReally([&] { return Device::Copied().contains(start); }));
    Hosts::webHost.clear();
    const std::string code = Device::Copied().substr(Device::Copied().find(start) + start.size());
    EXPECT_EQ(code.size(), 36);
    const int ben = NewFriend("Ben");
    OnServer([&](Transaction& transaction) {
        transaction.database.Run("UPDATE clans SET type = 1 WHERE id = ?", {clan});
        Membership::Join(transaction, ben, clan, code);
    });
}

TEST_F(ClanScreens, AProfileOffersWhatTheRolesAllow) {
    EnterMenu();
    constexpr int nobody = 0, member = 1, coLeader = 5, leader = 10;
    const struct {
        int viewer, shown;
        ClanType type;
        std::vector<std::string> buttons;
    } cases[] = {{leader, coLeader, ClanType::OPEN, {"Promote", "Demote", "Kick"}},
                 {leader, member, ClanType::OPEN, {"Promote", "Kick"}},
                 {coLeader, member, ClanType::OPEN, {"Kick"}},
                 {coLeader, coLeader, ClanType::OPEN, {}},
                 {coLeader, leader, ClanType::OPEN, {}},
                 {member, member, ClanType::OPEN, {}},
                 {leader, nobody, ClanType::CLOSED, {"InviteToTeam"}},
                 {member, nobody, ClanType::INVITE_ONLY, {"InviteToTeam"}},
                 {member, nobody, ClanType::CLOSED, {}},
                 {nobody, leader, ClanType::OPEN, {}}};
    for (const auto& [viewer, shown, type, buttons] : cases) {
        User& me = *User::Me();
        const auto ben = std::make_shared<User>();
        ben->Id = me.Id + 1;
        me.Clan.reset();
        if (viewer != nobody)
            me.Clan = Clan{.Id = 7, .ClanType = type, .Members = {{.UserId = me.Id, .Level = viewer}}};
        if (viewer != nobody && shown != nobody)
            me.Clan->Members.push_back({.UserId = ben->Id, .Level = shown});
        ProfileMenuController::SetUser(ben);
        std::vector<std::string> offered;
        for (const char* name : {"InviteToTeam", "Promote", "Demote", "Kick"})
            if (Shown(name))
                offered.push_back(name);
        EXPECT_EQ(offered, buttons) << viewer << " looks at " << shown;
    }
    User::Me()->Clan.reset();
}

TEST_F(ClanScreens, ALeaderGivesRolesSendsMembersOffAndInvitesOthersFromTheirProfiles) {
    EnterMenu([](Account& player) { player.SkillRating = 100; });
    const int ben = NewFriend("Ben"), cleo = NewFriend("Cleo");
    const int clan = FoundTeam(User::Me()->Id);
    OnServer([&](Transaction& transaction) { Membership::Add(transaction, ben, clan, 1); });
    Refresh();
    const auto press = [&](const char* button) {
        Open("CLAN_MENU_INFO");
        Tap(Shown("MemberRow/Names"));
        ASSERT_TRUE(RunUntilReally([] { return OpenPopupName() == "Profile"; }));
        EXPECT_EQ(TextOf("Who/Name"), "Ben");
        PressInPopup(button);
        ASSERT_TRUE(RunUntilReally([] { return OpenPopupName().empty(); }));
    };
    const auto levelOfBen = [&] {
        const ClanMember* member = User::Me()->Clan->FindMember(ben);
        return member ? member->Level : 0;
    };
    for (const auto& [button, level] : {std::pair("Promote", 5), std::pair("Demote", 1), std::pair("Kick", 0)}) {
        ASSERT_NO_FATAL_FAILURE(press(button));
        EXPECT_EQ(levelOfBen(), level) << button;
    }

    ProfileMenuController::FetchAndShow(cleo);
    ASSERT_TRUE(RunUntilReally([] { return OpenPopupName() == "Profile"; }));
    PressInPopup("InviteToTeam");
    EXPECT_TRUE(Shown("InvitedToTeam"));
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
    EXPECT_TRUE(Shown("InvitedToTeam"));
    PopupManager::Instance()->ClosePopup(true);

    // The way that leads to others' teams shows the player's own as it changes, too.
    Open("MULTIPLAYER");
    ClanProfileMenuController::ShowClan(clan);
    AwaitScreen("CLAN_MENU_INFO");
    EXPECT_EQ(TextOf("Head/Count"), "1/30");
    OnServer([&](Transaction& transaction) { Membership::Join(transaction, cleo, clan, ""); });
    Refresh();
    EXPECT_EQ(TextOf("Head/Count"), "2/30");
}

TEST_F(ClanScreens, ASearchGoesOnOnceTheServerIsBack) {
    FoundTeam(NewFriend("Ben"));
    EnterMenu([](Account& player) { player.SkillRating = 100; });
    StopServer();
    Open("CLAN_MENU_SEARCH");
    ASSERT_TRUE(RunUntilReally([] { return TextOf("Notice") == Texts::Of("ERRORPOPUP_CONNECTION_FAILED"); }));
    StartServer();
    EXPECT_TRUE(RunUntilReally([] { return bool(Shown("Container0/Plate")); }));
    TakeErrors();
}
