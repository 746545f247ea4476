/*
 * Plays two game instances against each other to check what team mates see of one another: race
 * invitations, removal from the team and shared quest progress. This test acts on its own device
 * directly and on the second through other.Run, with arguments and results passed as Json. The
 * small functions at the top therefore capture nothing and work on either side. The fixture has
 * the second player found a team and this one join it, and a test starts only when both are in the
 * chat and count two members. The last test needs no second player and checks how badges are
 * looked up.
 */
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "matchmaking/custom/CustomRaceSettingsController.h"
#include "net/game/GameHelper.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRequests.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/OnlineRaceTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

// The connection is checked first, so the room is not touched before there is one.
constexpr auto isInChat = [] {
    const ClanChatHelper& chat = *ClanChatHelper::Instance();
    return chat.IsConnected() && chat.netClient.Room->HasJoinedRoom;
};
// Having no team counts as 0, so this can be polled before a team exists.
constexpr auto memberCount = [] { return User::Me()->Clan ? int(User::Me()->Clan->Members.size()) : 0; };
// Counts the players whose IsBot is false, so bots filling the room do not matter.
constexpr auto peopleInRoom = [] {
    return int(std::ranges::count(GameHelper::Instance()->GetCurrentRoomPlayers(), false, &Player::IsBot));
};
constexpr auto isAtRest = [] { return !MenuStateController::Instance()->IsChanging(); };
constexpr auto open = [](const Json& screen) { MenuStateController::OpenMenu(screen.AsText()); };
// An object that does not exist counts as not shown, which lets a test wait for a screen that is
// still being built.
constexpr auto isShown = [](const Json& name) {
    const Ref<SceneObject> object = Scenes::Find(name.AsText());
    return object && object->ActiveInHierarchy();
};
constexpr auto press = [](const Json& name) { Finger().Tap(Scenes::Find(name.AsText())); };

/// The second player leads a team, and this one has joined it.
class TeamOfTwo : public OnlineRaceTest {
protected:
    void SetUp() override {
        GoOnline(Players::Two);
        other.Run([] { Backend::Instance()->CreateClan({.Name = "Comets", .Location = "GLO", .Emblem = {1, 2, 3}}); });
        // Join reads the id of the other player's team through a pointer that is null until the
        // team has arrived.
        Await([&] { return other.Run(memberCount) == Json(1); });
        Join();
    }

    // Needs the other player to have a team and this one to have none. It is called again after a
    // removal to restore the starting point.
    void Join() {
        const int clan = other.Run([] { return User::Me()->Clan->Id; }).AsWhole();
        Backend::Instance()->JoinClan({.ClanId = clan}, [](const HttpRequest& reply) {
            // Only a join that the backend has confirmed is announced to the team.
            if (reply.IsSuccess())
                ClanManager::AnnounceJoin();
        });
        AwaitOnEachDevice(isInChat);
        AwaitOnEachDevice([] { return memberCount() == 2; });
    }
};

} // namespace

TEST_F(TeamOfTwo, OneIsInvitedToTheOthersRaceByTheChat) {
    CustomRaceSettingsController::settings = {.roomName = "Sunday", .selectedLevel = "Test_Loop"};
    open("CUSTOM_RACE_LOBBY");
    // Tapping has to wait for the room, the button and the end of the menu change.
    Await([] { return peopleInRoom() == 1 && isShown("InviteTeam") && isAtRest(); });
    press("InviteTeam");
    EXPECT_TRUE(isShown("TeamInvited"));

    other.Run(open, "CLAN_CHAT");
    Await([&] { return other.Run(isShown, "RaceInvite").AsBool() && other.Run(isAtRest).AsBool(); });
    Step(50);
    other.Run([] { Finger().Tap(Scenes::Find("RaceInvite")->Find("Join")); });
    // Both devices must count two people, which shows that they are in the same room and not each
    // in one of their own.
    AwaitOnEachDevice([] { return peopleInRoom() == 2; });
}

TEST_F(TeamOfTwo, WhoIsRemovedHearsItFromTheLeaderAtOnce) {
    const auto kick = [](const Json& player) {
        Backend::Instance()->KickClanMember({.ClanId = User::Me()->Clan->Id, .UserId = player.As<int>()},
                                            [](const HttpRequest& reply) {
                                                // The team is told only after the backend has
                                                // confirmed, so nobody hears of a removal that
                                                // failed.
                                                if (reply.IsSuccess())
                                                    ClanChatHelper::Instance()->RemoteClanUpdate();
                                            });
    };
    // The popup alone is not enough: the player must also have been brought to the MULTIPLAYER
    // screen, even when the news reaches him in the team menu.
    const auto isToldAtHome = [] {
        return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent(Texts::Of("TEAM_KICKED_TITLE"), "") &&
               MenuStateController::Instance()->CurrentMenuState() == "MULTIPLAYER";
    };
    const auto isEmblemShown = [] { return Scenes::Find("Currencies")->Find("Emblem")->ActiveInHierarchy(); };
    for (const char* screen : {"MULTIPLAYER", "CLAN_MENU_INFO"}) {
        // In the first round the fixture has already joined. In the second the player has just
        // been removed and must join again.
        if (!User::Me()->HasClan())
            Join();
        open(screen);
        Await([&] { return isAtRest() && isEmblemShown(); });
        other.Run(kick, User::Me()->Id);
        Await(isToldAtHome, 2);
        EXPECT_EQ(other.Run(memberCount), Json(1));
        // Removal also has to end the chat connection and hide the emblem, or traces of the old
        // team would remain.
        Await([&] { return !ClanChatHelper::Instance()->IsConnected() && !isEmblemShown(); });
        PopupManager::Instance()->ClosePopup(true);
        // Gives a second popup time to appear, as the news must be told once only.
        Step(500);
        EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
    }
    // One error for each of the two removals.
    EXPECT_THAT(TakeErrors(), testing::SizeIs(2));
}

TEST_F(TeamOfTwo, WhatOneFinishesBringsTheOtherHisChestAtOnce) {
    open("CLAN_MENU");
    Await(isAtRest);
    // The count travels as an argument because a function run on the other device captures
    // nothing.
    const auto race = [&](int races) {
        other.Run(
            [](const Json& amount) {
                const Ref<QuestManager>& quests = QuestManager::Instance();
                const std::string quest = QuestManager::GetCurrentClanQuest(ClanQuestType::DAILY)->questID;
                quests->HandleProgressedQuests(
                    std::array{QuestData::QuestProgress{.QuestId = quest, .Amount = amount.As<int>()}});
                quests->CheckPendingQuestProgress();
            },
            races);
    };
    // Amounts add up. Three of four leave the chest out of reach and the label at "3/4"; one more
    // makes four and brings the claim button, though this player did nothing himself.
    race(3);
    const Ref<SceneObject> quest = Scenes::Find("Daily"), claim = quest->Find("Claim");
    Await([&] { return quest->Find("Bar")->Find("Label")->Get<Text>()->GetText() == "3/4"; }, 5);
    EXPECT_FALSE(claim->ActiveInHierarchy());
    race(1);
    Await([&] { return claim->ActiveInHierarchy(); }, 5);
}

using ClanBadges = GameTest;

TEST_F(ClanBadges, AnUnknownOneIsShownAsTheFirst) {
    const ClanManager& clans = *ClanManager::Instance();
    for (const std::string& id : clans.GetBadgeIDList())
        EXPECT_EQ(clans.GetClanBadge(id).ID, id);
    // An id that this game does not know falls back to the first badge in the list, so the caller
    // still gets one to show.
    EXPECT_EQ(clans.GetClanBadge("of tomorrow").ID, clans.GetBadgeIDList().at(0));
}
