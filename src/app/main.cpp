/*
 * Runs the program from the command line to the exit status. Options are parsed first, so wrong
 * ones and --help end before the engine begins. Run then brackets everything: it sets up logging
 * and the report, begins the engine, lets Play run the frames, saves the files that were asked
 * for, and shuts down. Play sets the static settings, begins the game, starts a scene or race and
 * loops until an end is requested, the frames are used up, the script ends the run or something
 * fails. Success travels back as a bool.
 */
#include "app/CommandLineRace.h"
#include "app/Game.h"
#include "app/Options.h"
#include "app/Report.h"
#include "app/SecondStarts.h"
#include "backend/client/Authorization.h"
#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/audio/Audio.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/render/Render.h"
#include "engine/scene/Scenes.h"
#include "engine/script/InputScript.h"
#include "engine/time/Time.h"
#include "engine/transport/Net.h"
#include "net/servers/Hosts.h"
#include "net/transport/SocketHelper.h"
#include "services/platform/LocalNotifications.h"

#include <algorithm>
#include <cstdio>
#include <thread>

namespace {

constexpr int failedStatus = 1;
constexpr int wrongOptionsStatus = 2;

// A chest whose time is up no longer counts, even while its state is still OPENING, so it can't
// slow the run any further.
bool IsChestUnlocking() {
    return User::Me() && std::ranges::any_of(User::Me()->Chests, [](const BackendChest& chest) {
               return chest.State == ChestState::OPENING && chest.GetDoneTime() > Time::UtcNow();
           });
}

/// With a fixed step the game's clock runs far ahead of a server's: every wait for an answer would time out, and a
/// chest would look ready long before it is.
/// Without one, a game that no display holds back would spend a whole core on frames that change nothing.
void KeepPaceWithServer(const ProgramOptions& program) {
    using Clock = std::chrono::steady_clock;
    constexpr double usualFrame = 1.0 / 60;
    // It starts at the clock's epoch, so the first sleep normally returns at once.
    static Clock::time_point lastFrame;
    const bool isAsking = Backend::Instance() && Backend::Instance()->IsRequesting;
    const bool isInRoom = SocketHelper::Instance() && !SocketHelper::Instance()->AllConnections().empty();
    const bool isWaiting = isAsking || isInRoom || IsChestUnlocking();
    const bool isDrawn = program.presentation != Presentation::Unseen;
    // With a fixed step only waiting slows the frames; without one, undrawn frames are slowed, and
    // offscreen ones while in a room. With a step of 0.02 the next frame begins 20 ms after the
    // last, or at once if that one took longer.
    if (program.step ? isWaiting : !isDrawn || (isInRoom && program.presentation != Presentation::Window))
        std::this_thread::sleep_until(lastFrame + std::chrono::duration<double>(program.step.value_or(usualFrame)));
    lastFrame = Clock::now();
}

/// False if what the options ask for can't be started.
bool Play(const Options& options) {
    // These come before Game::Begin, so that the managers it creates already find them set.
    Hosts::testHost = options.serverHost;
    Hosts::BackendPort = options.serverPort;
    Authorization::givenSalt = options.secret;
    LocalNotifications::openedFrom = options.openedFrom;
    Backend::Country = Device::Country();
    if (options.program.step)
        Net::patience = Net::lockstepPatience;
    std::optional<InputScript> script;
    // Without --script the optional stays empty and no frame looks at it. A script that can't be
    // loaded ends the run before the game begins.
    if (!options.script.empty() && !(script = InputScript::Load(options.script)))
        return false;
    const bool endsWithScript = !options.frames && options.program.presentation != Presentation::Window;

    const bool isMidway = !options.race.empty() || !options.scene.empty();
    Game::Begin(isMidway ? Game::Entry::Midway : Game::Entry::FromTheStart);
    CommandLineRace race(options);
    Loading firstScene;
    if (options.race.empty())
        firstScene = options.scene.empty() ? Scenes::Load(0) : Scenes::Load(options.scene);
    else if (!race.Start())
        return false;
    // Without --frames the optional is empty and unequal to any frame number, so the count sets no
    // limit.
    while (!Program::IsEndRequested() && Time::Frame() != options.frames) {
        if (script) {
            const InputScript::State state = script->Advance();
            // A failed script ends the run as a failure. One that is done ends it as a success
            // only if endsWithScript; otherwise the frames go on.
            if (state == InputScript::State::Failed || (state == InputScript::State::Done && endsWithScript))
                return state == InputScript::State::Done;
        }
        KeepPaceWithServer(options.program);
        Program::RunFrame();
        // Loading and the online search go on after their start, so their failures can only be
        // seen from frame to frame.
        if (firstScene.HasFailed() || race.HasFailed())
            return false;
    }
    return true;
}

// An exception becomes a plain failure, so that Run still saves its files and shuts down.
bool PlayGuarded(const Options& options) {
    try {
        return Play(options);
    } catch (...) {
        Log::CaughtException("the game's start");
        return false;
    }
}

bool WriteReport(const Report& report, const std::string& file) {
    if (Files::Write(file, report.ToJson().Text(Json::Layout::Indented) + "\n"))
        return true;
    Log::Error(fmt::format("{}: the report can't be written", file));
    return false;
}

std::string StampOfNow() {
    // The fixed widths keep log lines in columns: 12.5 s at frame 340 gives \"  12.50 s, frame
    // 340: \".
    return fmt::format("{:7.2f} s, frame {:>5}: ", Time::RealNow(), Time::Frame());
}

bool Run(const Options& options) {
    if (options.printsLog) {
        Log::leastPrinted = LogKind::Log;
        Log::stamp = StampOfNow;
    }
    // Before all other threads.
    std::optional<SecondStarts> secondStarts;
    if (options.program.presentation == Presentation::Window)
        secondStarts.emplace();
    // Made before the engine begins, so that errors from its start are noted too.
    const Report report;
    if (!Program::Begin(options.program))
        return false;
    if (!options.sound.empty())
        Audio::Listen();
    bool succeeded = PlayGuarded(options);
    // The &= always evaluates its right side: each file is tried even after a failed run, and one
    // failure is enough for the failed status.
    if (!options.picture.empty())
        succeeded &= Render::SavePicture(options.picture);
    if (!options.sound.empty())
        succeeded &= Audio::SaveHeard(options.sound);
    if (!options.report.empty())
        succeeded &= WriteReport(report, options.report);
    Game::Leave();
    Program::End();
    return succeeded;
}

} // namespace

int main(int count, char** values) {
    const std::vector<std::string_view> arguments(values + 1, values + count);
    const std::expected<Options, std::string> options = Options::Parse(arguments);
    if (!options) {
        fmt::print(stderr, "vantor: {} (--help lists the options)\n", options.error());
        return wrongOptionsStatus;
    }
    if (options->wantsHelp) {
        fmt::print("{}", Options::Help());
        return 0;
    }
    return Run(*options) ? 0 : failedStatus;
}
