#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/time/Time.h"
#include "matchmaking/party/PartyHelper.h"
#include "progression/quests/QuestUtility.h"
#include "support/GameTest.h"

namespace {

class Parties : public GameTest {
protected:
    static void Schedule(double startsIn, double endsIn) {
        const DateTime now = Time::UtcNow();
        Shared::sharedData().PartySettings.Parties = {
            {.StartDate = now.AddSeconds(startsIn), .EndDate = now.AddSeconds(endsIn), .Challenges = {{}, {}}}};
    }
};

TEST_F(Parties, CountDownToTheirEndOrToAStartWithinTwoDays) {
    constexpr double hour = 3600;
    const struct {
        double startsIn, endsIn;
        const char* text;
    } cases[] = {{-1, 59, "0h 1m"},
                 {-1, 27 * hour, "1d 3h"},
                 {47 * hour, 99 * hour, "1d 23h"},
                 {48 * hour, 99 * hour, ""},
                 {-9, -1, ""}};
    for (const auto& each : cases) {
        Schedule(each.startsIn, each.endsIn);
        EXPECT_EQ(PartyHelper::GetPartyTimeLeftText(), each.text);
    }
}

TEST_F(Parties, OneThatEndsDuringARaceIsStillTheRacesParty) {
    Schedule(-1, 100);
    Shared::sharedData().PartySettings.Parties[0].Id = "Weekend";
    ASSERT_TRUE(PartyHelper::GetCurrentParty());
    Time::SetUtcNow(Time::UtcNow().AddSeconds(200));
    ASSERT_TRUE(PartyHelper::CachedParty());
    EXPECT_EQ(PartyHelper::CachedParty()->Id, "Weekend");
    EXPECT_FALSE(PartyHelper::GetCurrentParty() || PartyHelper::CachedParty());
}

TEST_F(Parties, KnowHowToShowTheirOwnQuestsAlone) {
    EXPECT_EQ(PartyHelper::GetPartyQuestDef("PARTY_X_WINS")->questID, "PARTY_X_WINS");
    EXPECT_FALSE(PartyHelper::GetPartyQuestDef("HIT_X_PLAYERS"));
}

TEST_F(Parties, APlayerBeyondTheLastChallengeSeesTheLast) {
    Schedule(-1, 100);
    EXPECT_EQ(PartyHelper::GetCurrentPartyChallengeIndex(), 0);
    User::Me()->PartyProgress.emplace().CurrentChallenge = 7;
    EXPECT_EQ(PartyHelper::GetCurrentPartyChallengeIndex(), 1);
}

} // namespace
