#include "engine/base/Random.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Control.h"
#include "engine/scene/Scenes.h"
#include "race/core/GameManager.h"
#include "startup/Startup.h"
#include "startup/guards/EulaUtility.h"
#include "support/Finger.h"
#include "support/OnlineRaceTest.h"
#include "support/SteppedConnection.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <cstdlib>

namespace {

/// Somebody who presses, drags, goes back and minimises the window without looking, while the server comes and goes.
/// For a longer hunt:
///
///     VANTOR_RANDOM_FRAMES=100000 build/game_tests --gtest_filter='*RandomPresses*'
class RandomPresses : public OnlineRaceTest, public testing::WithParamInterface<int> {
protected:
    RandomPresses() {
        Log::received.Add(this, [this](const LogEntry& entry) {
            if (entry.kind == LogKind::Exception && !entry.stack.empty())
                ADD_FAILURE() << entry.message << " in " << entry.stack << "\nafter " << LatestDeeds();
        });
    }

    static int FramesToPlay() {
        const char* wanted = std::getenv("VANTOR_RANDOM_FRAMES");
        return wanted ? std::stoi(wanted) : 6000;
    }

    void Play(int frames) {
        for (const int end = framesPlayed + frames; framesPlayed < end; Wait(random.Int(1, 25))) {
            const int deed = random.Int(0, 100);
            if (deed < 66)
                PressAnyControl();
            else if (deed < 74)
                Drag(AnyPixel(), AnyPixel());
            else if (deed < 84)
                Tap(AnyPixel());
            else if (deed < 92)
                Strike(Key::Escape);
            else if (deed < 95)
                Strike(Key::Enter);
            else if (deed < 97)
                MinimiseWindow();
            else if (!server || deed == 99)
                SwitchServer();
        }
    }

    /// As a patient player would, with a server that works.
    bool FindWayHome() {
        constexpr int attempts = 100, framesOfHolding = 50, longestRace = 180 * 50;
        if (!server)
            SwitchServer();
        for (int attempt = 0; attempt < attempts && !IsHome(); ++attempt) {
            // Not always as often, or a question whether to leave might be withdrawn every time.
            for (int strokes = random.Int(1, 5); strokes > 0 && !IsHome(); --strokes)
                Strike(Key::Escape, framesOfHolding);
            for (int frame = 0; frame < longestRace && IsInRaceWithoutExit(); ++frame)
                Wait(1);
            Wait(25);
            if (!IsHome() && !PressAnyControl())
                Tap(AnyPixel());
            Wait(25);
        }
        return IsHome();
    }

    std::string LatestDeeds() const {
        constexpr std::size_t told = 25;
        return fmt::format("{}", fmt::join(std::span(deeds).last(std::min(told, deeds.size())), "\n"));
    }

    int framesPlayed = 0;

private:
    static bool IsHome() {
        const Ref<MenuStateController>& menu = MenuStateController::Instance();
        return menu && menu->CurrentMenuState() == MenuStateController::defaultMenuState &&
               !PopupManager::Instance()->IsPopupActive();
    }

    /// The computer driver brings it to its end.
    static bool IsInRaceWithoutExit() {
        return RaceController::Instance() && GameManager::IsOnline() && TestRace::State() != RaceState::FINISHED;
    }

    static bool IsWithinReach(const Ref<Control>& control) {
        if (!control->IsActiveAndEnabled() || !control->IsInteractable())
            return false;
        const Ref<Graphic> topmost = Ui::GraphicAt(Finger::On(control->object));
        return topmost && topmost->object->IsWithin(*control->object);
    }

    void Wait(int frames) {
        framesPlayed += frames;
        Step(frames);
        if (Program::IsEndRequested())
            StartAgain();
    }

    void StartAgain() {
        deeds.push_back("a new start");
        StartGame(port);
        SteppedConnection::Install(0);
        Scenes::Load(0);
    }

    Vec2 AnyPixel() { return {random.Float(0, Screen::Size().x), random.Float(0, Screen::Size().y)}; }

    bool PressAnyControl() {
        std::vector<Ref<Control>> controls = Scenes::FindAll<Control>();
        std::erase_if(controls, std::not_fn(IsWithinReach));
        if (controls.empty())
            return false;
        const Ref<SceneObject> chosen = controls[random.Int(0, int(controls.size()))]->object;
        deeds.push_back(chosen->Path());
        const Vec2 pixel = Finger::On(chosen);
        for (int presses = random.Int(0, 8) == 0 ? 2 : 1; presses > 0; --presses)
            Tap(pixel);
        return true;
    }

    void Tap(Vec2 pixel) {
        Input::BeginTouch(0, pixel);
        Wait(1);
        Input::EndTouch(0);
        Wait(1);
    }

    void Drag(Vec2 from, Vec2 to) {
        constexpr int steps = 5;
        Input::BeginTouch(0, from);
        for (int step = 1; step <= steps; ++step) {
            Wait(1);
            Input::MoveTouch(0, from + (to - from) * (float(step) / steps));
        }
        Wait(1);
        Input::EndTouch(0);
    }

    void Strike(Key key, int frames = 1) {
        deeds.push_back(key == Key::Escape ? "Esc" : "Enter");
        Input::FeedKey(key, true);
        Wait(frames);
        Input::FeedKey(key, false);
        Wait(1);
    }

    void MinimiseWindow() {
        deeds.push_back("the window's minimising");
        for (const bool isPaused : {true, false}) {
            Scenes::TellAll(Callback::Focus, "OnFocus", [&](Component& each) { each.OnFocus(!isPaused); });
            Scenes::TellAll(Callback::Pause, "OnPause", [&](Component& each) { each.OnPause(isPaused); });
            Wait(random.Int(1, 100));
        }
    }

    void SwitchServer() {
        deeds.push_back(server ? "the server's end" : "the server's return");
        if (server)
            StopServer();
        else
            StartServer();
    }

    Random random{std::uint64_t(GetParam())};
    std::vector<std::string> deeds;
};

TEST_P(RandomPresses, BreakNothingAndLeaveAWayHome) {
    hasSeenTutorials = GetParam() % 2 == 0;
    GoOnline(Players::One);
    EulaUtility::SetLatestEulaAsAccepted();
    Startup::NoteFirstSession();
    ChangePlayer([](Account& player) {
        player.SkillRating = 700;
        player.Balance("coins") = 5000;
        player.Balance("diamonds") = 200;
        player.Kart("KART_FORMULA").BlueprintCount = 39;
        for (const char* part : {"PART_ENGINE", "PART_GEARBOX", "PART_STEERING", "PART_TURBO"})
            GivePart(player, part, 10);
    });
    Refresh();

    constexpr int framesBetweenWaysHome = 1000;
    while (framesPlayed < FramesToPlay() && !HasFailure()) {
        Play(framesBetweenWaysHome);
        EXPECT_TRUE(FindWayHome()) << LatestDeeds();
    }
    // A missing server is rightly logged; what was thrown has failed the test already.
    TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomPresses, testing::Range(1, 5));

} // namespace
