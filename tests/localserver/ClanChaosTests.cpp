#include "localserver/ClanRulesTest.h"
#include "localserver/clans/ClanQuests.h"
#include "localserver/clans/Roster.h"

namespace {

/// Players who found, join, leave, kick, ask, give and claim at random.
class ClanChaos : public ClanRulesTest {
protected:
    static constexpr int playerCount = 12;

    int chestsClaimed = 0;

    void Play(uint64_t seed, int steps) {
        chance = Random(seed);
        for (int step = 0; step < steps; ++step) {
            Step(players[chance.Int(0, playerCount)], players[chance.Int(0, playerCount)]);
            if (step % 50 == 0)
                Check(fmt::format("seed {} step {}", seed, step));
        }
        Check(fmt::format("seed {}", seed));
    }

private:
    void Step(const Account& player, const Account& other) {
        const int levels[] = {1, 5, 10}, clan = Roster::ClanOf(rules.world.database, other.Id);
        switch (chance.Int(0, 12)) {
        case 0:
            gemsSpent += WasDone(Ask(player, "/clan/create", Json::Object({{"Name", "Team"}}))) * 30;
            break;
        case 1:
        case 2:
        case 3:
            JoinTeam(player, clan);
            break;
        case 4:
            Kick(player, clan, other);
            break;
        case 5:
            SetLevel(player, other, levels[chance.Int(0, 3)]);
            break;
        case 6:
            Invite(player, other.Id);
            break;
        case 7:
            Ask(player, chance.Int(0, 2) ? "/user/partrequest/PART_ENGINE" : "/user/partrequest/PART_STEERING");
            break;
        case 8:
        case 9:
            Give(player, other, chance.Int(1, 4));
            break;
        case 10:
            rules.world.Transact([&](const Transaction& transaction) {
                ClanQuests::AddProgress(transaction, player.Id, {{.QuestId = "CLAN_FINISH_X_RACES", .Amount = 3}});
            });
            chestsClaimed += WasDone(Ask(player, "/clan/quest/claim/DAILY"));
            break;
        case 11:
            rules.world.clock.Advance(3 * 3600);
            break;
        }
    }

    static int WasDone(const WebReply& reply) { return reply.status == WebReply::ok; }

    void Give(const Account& donor, const Account& asker, int copies) {
        if (WasDone(Ask(donor, fmt::format("/economy/donate/KART_KART/{}/{}", asker.Id, copies))))
            coinsEarned += 3 * copies;
    }

    void Check(const std::string& when) {
        SCOPED_TRACE(when);
        Database& database = rules.world.database;
        const auto number = [&](const char* query) { return std::stoi(database.Run(query).at(0)); };
        EXPECT_EQ(number("SELECT count(*) FROM (SELECT clan FROM clanMembers GROUP BY clan "
                         "HAVING sum(level = 10) != 1 OR sum(level = 5) > 2)"),
                  0);
        EXPECT_EQ(number("SELECT count(*) FROM clans WHERE id NOT IN (SELECT clan FROM clanMembers)"), 0);
        EXPECT_EQ(number("SELECT count(*) FROM clanMembers WHERE clan NOT IN (SELECT id FROM clans)"), 0);

        int gems = 0, copies = 0, coins = 0;
        for (const Account& player : players) {
            Account stored = Stored(player);
            gems += stored.Balance("diamonds");
            coins += stored.Balance("coins");
            for (const BackendPart& part : stored.Parts)
                copies += part.Count;
        }
        EXPECT_EQ(gems, playerCount * 1000 - gemsSpent);
        EXPECT_EQ(coins, coinsEarned);
        EXPECT_EQ(copies, playerCount * 200);
    }

    std::vector<Account> NewPlayers() {
        // What a chest holds is drawn, and would hide a mistake in the sums.
        Json document = rules.world.DataDocument();
        for (Json& chest : document.Find("ChestTypes")->Items())
            chest.Set("Drops", Json::List());
        rules.world.SetData(std::move(document));
        std::vector<Account> made;
        for (int index = 0; index < playerCount; ++index) {
            made.push_back(NewFriend("Player"));
            Change(made.back(), [](Account& player) {
                player.Balance("diamonds") = 1000;
                player.Balance("coins") = 0;
                GivePart(player, "PART_ENGINE", 100);
                GivePart(player, "PART_STEERING", 100);
            });
        }
        return made;
    }

    int gemsSpent = 0, coinsEarned = 0;
    Random chance{1};
    const std::vector<Account> players = NewPlayers();
};

} // namespace

TEST_F(ClanChaos, NothingIsLostOrMadeAndEveryTeamIsLed) {
    for (uint64_t seed = 1; seed <= 5; ++seed)
        Play(seed, 400);
    EXPECT_GT(chestsClaimed, 0);
}
