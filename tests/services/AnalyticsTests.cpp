#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/AnalyticsWrapper.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"
#include "support/AnalyticsRecorder.h"
#include "support/OnlineRaceTest.h"
#include "support/StartTest.h"
#include "support/TestRace.h"

namespace {

using testing::ElementsAre;

class Analytics : public StartTest {
protected:
    std::vector<std::string> EventsInFile() const {
        std::vector<std::string> events;
        const std::string text = Files::ReadText(Program::Options().dataFolder + "/analytics.jsonl").value_or("");
        for (const std::string_view line : Split(text, '\n'))
            if (!line.empty())
                if (const Json parsed = Json::ParseOrThrow(line); parsed.Has("event"))
                    events.push_back(parsed["event"].AsText());
        return events;
    }
};

TEST_F(Analytics, BeginWithThePlayersConsent) {
    Launch();
    AnalyticsWrapper::Instance()->isBatchMode = false;
    ASSERT_TRUE(AwaitPopup("Consent"));
    Frames(100);
    EXPECT_THAT(EventsInFile(), testing::IsEmpty());
    Consent();
    ASSERT_TRUE(AwaitPopup("PersonalizedAdsPopup"));
    Press("Decline");
    ASSERT_TRUE(RunUntilReally([&] {
        const std::vector<std::string> events = EventsInFile();
        return std::ranges::find(events, "first_launch") != events.end();
    }));
    EXPECT_THAT(EventsInFile(), testing::IsSupersetOf({"app_open", "privacy_policy_accept",
                                                       "ads_personalization_suggest", "ads_personalization_change"}));
}

TEST_F(Analytics, SplitLongEventsIntoPartsThatShareAnId) {
    const std::pair<int, std::vector<std::size_t>> cases[] = {{0, {0}},      {25, {25}},     {26, {25, 3}},
                                                              {31, {25, 8}}, {48, {25, 25}}, {49, {25, 25, 2}}};
    for (const auto& [count, sizes] : cases) {
        Json parameters;
        for (int i = 0; i < count; ++i)
            parameters.Set(std::to_string(i), i);
        const std::vector<Json> parts = AnalyticsWrapper::SplitEvent("long", parameters);
        std::vector<std::size_t> found;
        for (const Json& part : parts) {
            found.push_back(part.Size());
            EXPECT_EQ(part["id"], parts.front()["id"]);
        }
        EXPECT_EQ(found, sizes) << count;
    }
}

TEST_F(Analytics, DescribeASeriesByItsPercentiles) {
    const Json stats = AnalyticsManager::GetStats({60, 40}, "tcpPing", true);
    EXPECT_EQ(stats["average_tcpPing"].AsDouble(), 50);
    EXPECT_EQ(stats["max_tcpPing"].AsDouble(), 60);
    EXPECT_NEAR(stats["90percent-is-smaller-than_tcpPing"].AsDouble(), 58, 1e-3);
    EXPECT_NEAR(stats["10percent-is-smaller-than_tcpPing"].AsDouble(), 42, 1e-3);
    EXPECT_EQ(AnalyticsManager::GetStats({}, "fps", false)["median_fps"].AsDouble(), -1);
}

TEST_F(Analytics, SayNothingWhereTheManagersSwitchThemOff) {
    StartGame(port);
    const std::shared_ptr<AnalyticsRecorder> recorder = AnalyticsRecorder::Begin();
    Frames(2);
    PersonalizedAdsPopupHelper::OnPersonalizedAdsSuggested.Raise();
    EXPECT_THAT(recorder->NamesWith("ads_p"), ElementsAre("ads_personalization_suggest"));

    AnalyticsManager::Instance()->DestroyNow();
    CreateFromJson(R"({"components": [{"type": "AnalyticsManager", "sendFromGame": false}]})");
    Frames(2);
    PersonalizedAdsPopupHelper::OnPersonalizedAdsSuggested.Raise();
    EXPECT_FALSE(AnalyticsManager::Instance()->IsEnabled());
    EXPECT_EQ(recorder->NamesWith("ads_p").size(), 1u);
}

class RaceAnalytics : public OnlineRaceTest {};

TEST_F(RaceAnalytics, TellOfALeagueRaceAndNeverDisturbIt) {
    GoOnline(Players::One);
    const std::shared_ptr<AnalyticsRecorder> recorder = AnalyticsRecorder::Begin();
    recorder->broken = "race_league_started";
    EnterLeagueRace();
    Await([] { return TestRace::State() == RaceState::FINISHED; }, 200);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("analytics broke down")));
    EXPECT_THAT(recorder->NamesWith("matchmaking_f"), ElementsAre("matchmaking_found"));
    const std::vector<std::string> races = recorder->NamesWith("race_");
    ASSERT_GE(races.size(), 3u);
    EXPECT_EQ(races[0], "race_league_started");
    EXPECT_EQ(races[1], "race_league_finished");
    EXPECT_EQ(races[2], "race_league_finished");
    const auto finished =
        std::ranges::find(recorder->events, "race_league_finished", [](const auto& e) { return e.first; });
    EXPECT_EQ(finished->second["track_id"], Json("Test_Loop"));
    EXPECT_TRUE(finished->second["placement"].IsNumber());
}

} // namespace
