#include "economy/offers/OfferController.h"
#include "engine/assets/Content.h"
#include "engine/documents/Texts.h"
#include "engine/scene/Scenes.h"
#include "engine/script/InputScript.h"
#include "engine/time/Time.h"
#include "evenings/EveningPlayer.h"
#include "race/ai/Autopilot.h"
#include "startup/Startup.h"
#include "startup/guards/EulaUtility.h"
#include "support/PlayerTest.h"
#include "support/SteppedConnection.h"
#include "ui/menu/MenuStateController.h"

#include <cstdlib>
#include <filesystem>
#include <numeric>

namespace {

/// A player's evenings, one after the other, with the server's clock in step. Here three of them with a few races each;
/// for all thirty of a month, with ten races, after the first hour:
///
///     VANTOR_EVENINGS=30 build/game_tests --gtest_filter='Evenings*'
class Evenings : public PlayerTest {
protected:
    static constexpr double secondsPerDay = 86'400, secondsFromNoon = 7 * 3600;

    Evenings() { hasSeenTutorials = false; }

    void Step() {
        server->Advance(*Program::Options().step);
        Program::RunFrame();
    }

    void Launch() {
        MenuStateController::nextStart.clear();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        StartGame(port);
        OfferController::Instance()->secondsToSettle = 1;
        SteppedConnection::Install(0);
        autopilot.emplace("RivalSkills/Regular", Autopilot::Upgrades::OfPlayer);
        Scenes::Load(0);
        Step();
    }

    void PlayFirstHour() {
        entry = Game::Entry::FromTheStart;
        Launch();
        const std::filesystem::path top = std::filesystem::canonical(Content::FolderBesideProgram()).parent_path();
        InputScript script = InputScript::Load(top / "tests/firsthour/first-hour.json").value();
        InputScript::State state{};
        while ((state = script.Advance()) == InputScript::State::Running)
            Step();
        ASSERT_EQ(state, InputScript::State::Done);
    }

    void SkipFirstHour() {
        LogIn();
        EulaUtility::SetLatestEulaAsAccepted();
        Startup::NoteFirstSession();
    }

    /// After a night with the game closed.
    void ComeBackOn(int day) {
        const DateTime evening = FirstDay().AddSeconds(day * secondsPerDay + secondsFromNoon);
        PassTime((evening - Time::UtcNow()).TotalSeconds());
        Launch();
    }

    /// Gives how often something was claimed.
    int PlayEvening(int races) {
        int claims = player.TakeAll();
        for (int race = 0; race < races; ++race)
            player.Race();
        claims += player.TakeAll();
        player.Upgrade();
        return claims;
    }

    std::optional<Autopilot> autopilot;
    EveningPlayer player{[this] { Step(); }};
};

TEST_F(Evenings, BringSomethingEachTimeAndLeadIntoTheNextSeason) {
#ifdef VANTOR_SANITIZE
    GTEST_SKIP() << "it would take minutes";
#endif
    const char* wanted = std::getenv("VANTOR_EVENINGS");
    const int races = wanted ? 10 : 2, seasonDays = 28;
    std::vector<int> days = {0, 1, seasonDays};
    if (wanted) {
        days.resize(std::stoi(wanted));
        std::iota(days.begin(), days.end(), 0);
    }

    wanted ? PlayFirstHour() : SkipFirstHour();
    for (const int day : days) {
        SCOPED_TRACE(fmt::format("evening {}", day + 1));
        ComeBackOn(day);
        const int claims = PlayEvening(races);
        EXPECT_GT(claims, 0);
        EXPECT_THAT(player.ReadBehind("Pass"),
                    testing::Contains(Texts::Of(day < seasonDays ? "PASS_CITY_LIGHTS" : "PASS_CANYON_GOLD")));
        EXPECT_EQ(player.places.contains("SEASON_END"), day >= seasonDays);
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
        EXPECT_THAT(std::exchange(player.complaints, {}), testing::IsEmpty());
        if (wanted)
            fmt::print("evening {}: {} claims, {} trophies, {} coins, {} gems\n", day + 1, claims,
                       User::Me()->SkillRating, User::Me()->GetBalance("coins"), User::Me()->GetBalance("diamonds"));
    }
}

} // namespace
