/*
 * Kills the game around a request that pays something out, starts it again and checks that the
 * player was paid exactly once. Each of the four ways in the table is combined with each Moment,
 * which makes twelve tests. The server outlives the game, so its stored player is the measure of
 * what really happened, while User::Me() tells what the new game has learnt of it.
 */
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "support/Finger.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"

namespace {

/// The presses that lead to the last one, which sends the request, and how the record tells that it has gone through.
struct Way {
    const char* name;
    std::vector<std::string> presses;
    // Asked before the kill, to see that the reply was taken, and after the restart, to see what
    // the server knows.
    bool (*isDone)(const User& player);
    // The balances after exactly one payment. For the slot that is 500 + 70 = 570 coins and 20
    // gems, and a second payment would show as 640.
    int coins, gems;
};

// Found by the test library, which then prints the name in its messages instead of the raw bytes.
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

// The 70 coins stand a second time in the drops of the chest in SetUp, and both have to change
// together.
constexpr int firstCoins = 500, firstGems = 20, coinsInChest = 70, earlyPrice = 3;
constexpr int firstUpgradePrice = 20, coinsWithKart = 200;

// SetUp gives two chests, so one left means that one has been opened.
bool HasOneChestLeft(const User& player) {
    return player.Chests.size() == 1;
}

const Way ways[] = {
    {"Slot", {"ChestSlot0"}, HasOneChestLeft, firstCoins + coinsInChest, firstGems},
    {"Gems", {"ChestSlot1", "OpenNow"}, HasOneChestLeft, firstCoins + coinsInChest, firstGems - earlyPrice},
    {"Upgrade",
     {"TabBar/Garage", "PartsTab", "PART_ENGINE", "UpgradePopup/Upgrade"},
     [](const User& player) { return player.Parts.at(0).UsedCount > 0; },
     firstCoins - firstUpgradePrice,
     firstGems},
    {"Road",
     {"Road", "leagueChest0/Card"},
     [](const User& player) { return player.IsUnlocked("KART_DIRT"); },
     firstCoins + coinsWithKart,
     firstGems},
};

// When the game dies. If the request is lost, the server knows nothing; if the reply is lost, the
// server has acted but the game hasn't heard; if the reply is taken, both agree.
enum class Moment { RequestUnderWay, ReplyUnderWay, ReplyTaken };

class KilledGame : public HubTest, public testing::WithParamInterface<std::tuple<Way, Moment>> {
protected:
    void SetUp() override {
        ChangeGameData([](Json& data) {
            data.Find("ChestTypes")->Append(Json::ParseOrThrow(R"({"Name": "coinChest", "ChestVisuals": "wood",
                "Drops": [[{"chance": 1, "type": "CURRENCY", "typeInfo": "coins", "min": 70, "max": 70}]]})"));
        });
        EnterMenu([](Account& player) {
            player.SkillRating = 90;
            player.Balance("coins") = firstCoins;
            player.Balance("diamonds") = firstGems;
            GiveChest(player, "coinChest", ChestState::OPENING);
            // This one still has 25 minutes to go, so opening it now costs the three gems of
            // earlyPrice.
            GiveChest(player, "coinChest", ChestState::OPENING, 25 * 60);
            GivePart(player, "PART_ENGINE", 10);
        });
    }

    /// Ends in the frame of the last press.
    static void Press(std::span<const std::string> buttons) {
        for (const std::string& button : buttons) {
            Frames(30);
            Finger().Tap(Shown(button));
        }
    }

    /// What hasn't been saved by now is lost, and nothing is saved on the way out.
    void KillAndStartAgain() {
        Settings::Open({});
        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
        ASSERT_TRUE(OpenScene("mainmenu"));
        ASSERT_EQ(Settle(), "MULTIPLAYER");
        EXPECT_EQ(OpenPopupName(), "");
    }
};

// After a lost request nothing may have changed, and the same presses have to work from the start.
// In the other two cases the new game must already show the payment without any press.
TEST_P(KilledGame, PaysOnceLosesNothingAndStartsAtHome) {
    const auto& [way, moment] = GetParam();
    {
        // The earlier presses go over a sound line. It is made lossy just before the press that
        // sends the request.
        Press(std::span(way.presses).first(way.presses.size() - 1));
        LossyLine line;
        std::atomic<int>& toLose = moment == Moment::RequestUnderWay ? line.requestsToLose : line.repliesToLose;
        // Becomes 1 for a lost message and 0 when the reply is to arrive.
        toLose = moment != Moment::ReplyTaken;
        Press(std::span(way.presses).last(1));
        // For a lost message the wait ends as soon as the loss has happened, so that the game is
        // killed before it gets an answer.
        ASSERT_TRUE(RunUntil([&] { return moment == Moment::ReplyTaken ? way.isDone(*User::Me()) : toLose == 0; }));
    }
    KillAndStartAgain();

    ASSERT_EQ(way.isDone(*User::Me()), moment != Moment::RequestUnderWay);
    if (moment == Moment::RequestUnderWay) {
        Press(way.presses);
        ASSERT_TRUE(RunUntil([&] { return way.isDone(*User::Me()); }));
    } else {
        EXPECT_EQ(TextOf("Currencies/Coins"), std::to_string(way.coins));
    }
    EXPECT_EQ(StoredPlayer().Balance("coins"), way.coins);
    EXPECT_EQ(StoredPlayer().Balance("diamonds"), way.gems);
    // Losing a message may be logged, but no other error is allowed. An empty list passes too.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("No connection")));
}

INSTANTIATE_TEST_SUITE_P(Economy, KilledGame,
                         testing::Combine(testing::ValuesIn(ways), testing::ValuesIn(EnumValues<Moment>())),
                         [](const auto& each) {
                             return fmt::format("{}_{}", std::get<Way>(each.param).name,
                                                EnumName(std::get<Moment>(each.param)));
                         });

} // namespace
