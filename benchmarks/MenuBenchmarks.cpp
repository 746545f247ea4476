/*
 * Measures how long menu screens and popups hold up a frame, and what a full chat costs. Each
 * benchmark builds a PlayerAtHome first, so login and the home scene stay outside the timing. The
 * openings are registered at program start from the files in two folders and report their longest
 * frame as manual time.
 */
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/assets/Content.h"
#include "social/clans/ClanChatHelper.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>

namespace {

/// A logged-in player on the home screen, drawn.
class PlayerAtHome : public PlayerTest {
public:
    PlayerAtHome() : PlayerTest(Drawn(1280, 720)) {
        LogIn();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        OpenScene("mainmenu");
        Frames(30);
        PopupManager::Instance()->ClosePopup(true);
    }

private:
    // The test fixture is abstract without this. It stays empty because the benchmarks build the
    // object themselves and run no test.
    void TestBody() override {}
};

/// The longest frame of a screen's first opening. To keep: under 50 ms in software on 8 cores.
void FirstOpening(benchmark::State& state, const std::string& name) {
    using Clock = std::chrono::steady_clock;
    constexpr int framesOfAChange = 30;
    for (auto _ : state) {
        const PlayerAtHome player;
        // Starts before the opening call, so the first interval holds that call as well as the
        // first frame.
        Clock::time_point frameBegin = Clock::now();
        // Popups go by their template. The two chest screens are opened through a prepared chest,
        // and other names are taken as menu states.
        if (PopupManager::HasTemplate(name))
            PopupManager::Instance()->OpenPopup(name);
        else if (name == ChestOpenMenuController::menuState)
            ChestOpenMenuController::PrepareChest("raceChestHuge");
        else if (name == "CHEST_OPEN")
            ChestOpenMenuController::PrepareChest("raceChestSmall");
        else
            MenuStateController::OpenMenu(name);
        Clock::duration longest{};
        for (int frame = 0; frame < framesOfAChange; ++frame) {
            TestEngine::Frames();
            const Clock::time_point now = Clock::now();
            // The exchange stores the new beginning and gives back the old one. Frames that end
            // after 40, 55 and 60 ms count as 40, 15 and 5, so 40 is kept.
            longest = std::max(longest, now - std::exchange(frameBegin, now));
        }
        state.SetIterationTime(std::chrono::duration<double>(longest).count());
    }
}

/// A frame with the team's chat open and full. To keep: under 16 ms in software on 8 cores.
void FullChat(benchmark::State& state) {
    const PlayerAtHome player;
    ClanChatHelper& chat = *ClanChatHelper::Instance();
    for (int line = 0; line < ClanChatHelper::historyLength; ++line)
        chat.NewMessage(ClanChatHelper::CreateChatMessage(
            fmt::format("{}: whoever falls into the lake on Sunday buys all the others an ice cream.", line),
            ChatMessageType::MESSAGE));
    MenuStateController::OpenMenu("CLAN_CHAT");
    // Lets the opening pass before the timing begins.
    TestEngine::Frames(60);
    for (auto _ : state)
        TestEngine::Frames();
}
BENCHMARK(FullChat)->Unit(benchmark::kMillisecond);

// The constant exists for its initialiser, which registers before the benchmarks run. One
// iteration is enough, as only the first opening counts.
const bool areScreensRegistered = [] {
    for (const char* folder : {"/MenuStates", "/Popups"})
        for (const auto& entry : std::filesystem::directory_iterator(Content::FolderBesideProgram() + folder))
            if (const std::string name = entry.path().stem();
                entry.is_regular_file() && name != "Manager" && name != "Frame")
                benchmark::RegisterBenchmark(("FirstOpening/" + name).c_str(), FirstOpening, name)
                    ->Unit(benchmark::kMillisecond)
                    ->UseManualTime()
                    ->Iterations(1);
    return true;
}();

} // namespace
