#include "engine/input/InputFeed.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "kart/physics/KartBoostController.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/StartLightsController.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"

#include <gmock/gmock.h>

namespace {

struct Launch {
    /// Before "go". The needle rises by 0.6 a second.
    float secondsHeld;
    std::vector<BoostType> boosts;
    bool stalls;
    std::string verdict;
};

class StartBoost : public GameTest, public testing::WithParamInterface<Launch> {};

TEST_P(StartBoost, IsJudgedByWhereTheNeedleStandsAtGo) {
    const Launch& launch = GetParam();
    TestRace::Load();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    std::vector<BoostType> boosts;
    kart->Get<KartBoostController>()->OnBoostStart.Add(this, [&](BoostType type) { boosts.push_back(type); });

    Display::Press(Key::Enter);
    RunUntil([&] { return RaceController::Instance()->startHelper.TimeLeft() <= launch.secondsHeld; });
    Input::FeedKey(Key::Space, true);
    RunUntil([] { return TestRace::State() == RaceState::RACE; });
    Frames(5);
    EXPECT_EQ(boosts, launch.boosts);
    EXPECT_EQ(kart->Get<DamageController>()->IsTakingDamage(), launch.stalls);
    EXPECT_EQ(Display::Piece("Verdict")->ActiveSelf(), !launch.verdict.empty());
    EXPECT_TRUE(launch.verdict.empty() || Display::Shows(launch.verdict));

    // The key is still down, but the game is over and the engine no longer revs for it.
    Frames(55);
    EXPECT_FALSE(Display::Piece("Verdict")->ActiveSelf());
    EXPECT_FALSE(Display::Piece("StartBoost")->ActiveSelf());
    EXPECT_TRUE(UIController::Instance()->ControlLeft->ActiveInHierarchy());
    EXPECT_EQ(StartBoostController::rpmMultiplier, 0);
}

INSTANTIATE_TEST_SUITE_P(, StartBoost,
                         testing::Values(Launch{0.5f, {}, false, ""},
                                         Launch{0.85f, {BoostType::START_1}, false, "Good start!"},
                                         Launch{1.1f, {BoostType::START_2}, false, "Great start!"},
                                         Launch{1.3f, {BoostType::START_3}, false, "Perfect start!"},
                                         Launch{1.6f, {}, true, "Too much throttle!"}),
                         [](const auto& each) { return fmt::format("Held{:.0f}ms", each.param.secondsHeld * 1000); });

using Countdown = GameTest;

TEST_F(Countdown, TheUpperEndOfEachWindowBelongsToIt) {
    const StartBoostController game;
    EXPECT_EQ(game.Judge(0.4f).boost, BoostType::NONE);
    EXPECT_EQ(game.Judge(0.6f).boost, BoostType::START_1);
    EXPECT_EQ(game.Judge(0.7f).boost, BoostType::START_2);
    EXPECT_EQ(game.Judge(0.85f).boost, BoostType::START_3);
}

TEST_F(Countdown, LightsAndNumbersKeepStepAndGoOutAfterTheStart) {
    TestRace::Load();
    const Ref<Material> lights = Scenes::FindFirst<StartLightsController>()->Get<Renderer>()->shared[0];
    const auto state = [&] {
        std::string shown;
        for (const char* name : {"Three", "Two", "One", "Go"})
            shown += Display::Piece(name)->ActiveSelf() ? name : "";
        return fmt::format("{} {}", RoundToInt(lights->Offset("_MainTex").y * -5), shown);
    };
    std::vector<std::string> states{state()};
    Display::Press(Key::Space);
    Frames(25);
    for (int second = 0; second < 9; ++second) {
        states.push_back(state());
        Frames(50);
    }
    EXPECT_THAT(states, testing::ElementsAre("0 ", "1 Three", "2 Two", "3 One", "4 Go", "4 ", "4 ", "4 ", "4 ", "0 "));
}

} // namespace
