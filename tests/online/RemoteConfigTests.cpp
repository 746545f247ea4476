#include "backend/client/OnlineChecker.h"
#include "backend/config/ABTestManager.h"
#include "backend/config/FeatureToggleHelper.h"
#include "backend/config/RemoteConfigManager.h"
#include "engine/base/Files.h"
#include "engine/time/Time.h"
#include "support/PlayerTest.h"

#include <filesystem>

namespace {

class RemoteConfig : public PlayerTest {
protected:
    void Configure(std::string_view values) {
        std::filesystem::create_directories(ScratchFolder() + "/player");
        Files::Write(ScratchFolder() + "/player/remote-config.json", values);
    }
};

TEST_F(RemoteConfig, KeepsItsNumbersWithinReason) {
    const std::pair<const char*, int> cases[] = {{"900", 900}, {"\"450.7\"", 450}, {"100", 300}, {"0", 600},
                                                 {"-5", 600},  {"\"soon\"", 600},  {"1e30", 600}};
    for (const auto& [value, seconds] : cases) {
        Configure(fmt::format(R"({{"interstitialDelayTime": {}, "testName": ""}})", value));
        StartGame(port);
        Frames(2);
        EXPECT_EQ(RemoteConfigManager::Instance()->GetInterstitialDelaySeconds(), seconds) << value;
        EXPECT_EQ(RemoteConfigManager::Instance()->GetTestName(), "None");
    }
}

TEST_F(RemoteConfig, GivesAListOnlyForAListAndTellsOfAMissingKey) {
    Configure(R"({"list": "[3, 4]", "word": "soon", "object": "{}"})");
    StartGame(port);
    Frames(2);
    const RemoteConfigManager& config = *RemoteConfigManager::Instance();
    EXPECT_EQ(config.GetArray("list"), Json::ParseOrThrow("[3, 4]"));
    EXPECT_FALSE(config.GetArray("object"));
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    EXPECT_FALSE(config.GetArray("word"));
    EXPECT_FALSE(config.GetArray("missing"));
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("there is no \"missing\"")));
}

TEST_F(RemoteConfig, PutsThePlayerInASegmentAndTellsTheBackendOnce) {
    Configure(R"({"testName": "Off", "economyTestSegmentName": "Rich"})");
    ChangeGameData([](Json& data) {
        Json& settings = *data.Find("Settings");
        settings.Find("EconomyABSettings")
            ->Append(Json::Object({{"SegmentName", "Rich"}, {"CoinMultiplier", 2}, {"IsSegmentEnabled", true}}));
        settings.Find("ABSettings")->Append(Json::ParseOrThrow(R"({"SegmentName": "Off", "FeatureFlags": ["New"]})"));
    });
    int assignments = 0;
    ABTestManager::OnTestSegmentAssigned.Add(this, [&](std::string, std::string) { ++assignments; });
    StartGame(port);
    ABTestManager& tests = *ABTestManager::Instance();
    tests.initializationDelay = 0.5f;
    ASSERT_TRUE(AwaitLogin());
    EXPECT_EQ(tests.GetCurrentEconomyTestSegmentSettings()->CoinMultiplier, 1);
    ASSERT_TRUE(RunUntilReally([&] { return assignments == 1; }));
    EXPECT_EQ(StoredPlayer().hidden.economySegment, "Rich");
    EXPECT_EQ(tests.GetCurrentEconomyTestSegmentSettings()->CoinMultiplier, 2);
    EXPECT_FALSE(tests.CheckABFeatureFlag("New"));
    for (const auto& [segment, multiplier] : {std::pair{"Normal", 1}, {"", 2}}) {
        tests.SetDebugSegmentOverride(segment);
        EXPECT_EQ(tests.GetCurrentEconomyTestSegmentSettings()->CoinMultiplier, multiplier);
    }

    Backend::Instance()->Login();
    ASSERT_TRUE(RunUntilReally([&] { return log.contains("segment is already: Rich"); }));
    EXPECT_EQ(assignments, 1);
}

TEST_F(RemoteConfig, ASegmentThatTheBackendRefusesChangesNothing) {
    Configure(fmt::format(R"({{"testName": "Off", "economyTestSegmentName": "{}"}})", std::string(99, 'x')));
    std::string refused;
    ABTestManager::OnTestSegmentAssignFailed.Add(this, [&](std::string test) { refused = test; });
    StartGame(port);
    ABTestManager::Instance()->initializationDelay = 0.5f;
    ASSERT_TRUE(AwaitLogin());
    ASSERT_TRUE(RunUntilReally([&] { return !refused.empty(); }));
    EXPECT_EQ(refused, "Off");
    EXPECT_EQ(StoredPlayer().hidden.economySegment, "");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("economy test segment failed")));
}

TEST_F(RemoteConfig, ASwitchFollowsTheGameDataAlsoWhileHidden) {
    LogIn();
    const Ref<SceneObject> notice = CreateFromJson(
        R"({"name": "Closed", "components": [{"type": "FeatureToggleSwitch", "feature": "ClanChat", "invert": true}]})");
    EXPECT_FALSE(notice->ActiveSelf());
    ChangeGameData([](Json& data) { data.Find("Clans")->Set("ChatEnabled", false); });
    Shared::Instance()->UpdateShared(true, true);
    EXPECT_TRUE(RunUntilReally([&] { return notice->ActiveSelf(); }));
}

using Connectivity = PlayerTest;

TEST_F(Connectivity, FollowsEveryReplyAndIsCheckedInTheMenu) {
    LogIn();
    Ask("/nowhere");
    EXPECT_EQ(OnlineChecker::BackendResponse(), BackendResponseType::ResponseFailure);
    EXPECT_TRUE(OnlineChecker::IsBackendAvailable());
    EXPECT_EQ(OnlineChecker::LatestBackendError()->ResponseCode, 404);

    OpenScene("mainmenu");
    const double opened = Time::Now();
    ASSERT_TRUE(RunUntilReally([&] { return Time::Now() > opened + 2 && !Backend::Instance()->IsSaving(); }));
    Refresh();
    StopServer();
    const double lastReply = Time::Now();
    ASSERT_TRUE(RunUntilReally([] { return !OnlineChecker::IsBackendAvailable(); }));
    EXPECT_GT(Time::Now() - lastReply, 14);
    EXPECT_EQ(OnlineChecker::LatestNetworkError()->ResponseCode, 0);
    EXPECT_EQ(OnlineChecker::LatestBackendError()->ResponseCode, 404);
    StartServer();
    EXPECT_TRUE(RunUntilReally([] { return OnlineChecker::IsBackendConnected(); }));
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("/onlinecheck")));
}

} // namespace
