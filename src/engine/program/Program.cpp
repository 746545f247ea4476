/*
 * Brings the engine's parts up in order, runs them frame by frame and takes them down again. Begin
 * must succeed before the first RunFrame. A frame reads time and input, runs posted work, catches
 * up on fixed steps, runs the callbacks, presents, and then releases what was destroyed. The state
 * lives in file-level variables, of which only the posted work is guarded by a lock.
 */
#include "engine/program/Program.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/assets/Theme.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Types.h"
#include "engine/device/Device.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Ui.h"
#include "engine/physics/Physics.h"
#include "engine/program/EngineTypes.h"
#include "engine/render/Debug.h"
#include "engine/render/Particles.h"
#include "engine/render/Render.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/Life.h"
#include "engine/scene/ProjectSettings.h"
#include "engine/scene/SceneSwitch.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Clock.h"
#include "engine/time/Routines.h"
#include "engine/time/Time.h"
#include "engine/transport/Http.h"
#include "engine/transport/Net.h"

#include <chrono>
#include <mutex>
#include <random>
#include <thread>

namespace {

using SteadyClock = std::chrono::steady_clock;

ProgramOptions options;
bool endRequested = false;
SteadyClock::time_point lastFrameBegin;
std::mutex postedLock;
std::vector<Function<void()>> posted;

std::vector<Function<void()>> TakePosted() {
    const std::lock_guard lock(postedLock);
    // The list is taken out under the lock but run without it, so posted work may itself call
    // Post. What it adds runs in the next frame.
    return std::exchange(posted, {});
}

void RunPosted() {
    for (const Function<void()>& work : TakePosted()) {
        try {
            work();
        } catch (...) {
            Log::CaughtException("a posted function");
        }
    }
}

double SecondsOfThisFrame() {
    if (options.step)
        return *options.step;
    const SteadyClock::time_point now = SteadyClock::now();
    // Time is measured from one frame's begin to the next, and the exchange stores the new begin
    // in the same step.
    return std::chrono::duration<double>(now - std::exchange(lastFrameBegin, now)).count();
}

void OpenFrame() {
    Clock::BeginFrame(SecondsOfThisFrame());
    Device::PollEvents();
    Input::BeginFrame();
    RunPosted();
    SceneSwitch::CarryOut();
    Life::StartPass();
}

void RunFixedSteps() {
    while (Clock::NextFixedStep()) {
        Life::StepPass(Pass::Fixed);
        // Physics comes after the fixed callbacks, so it works with what they have just moved. A
        // slow frame may go through several rounds, a fast one through none.
        Physics::Step(Time::FixedStep());
        Life::StartPass();
    }
}

void RunFrameCallbacks() {
    Ui::SendPointerEvents();
    Life::StartPass();
    Life::StepPass(Pass::Frame);
    Routines::ResumeDue();
    Tween::Advance();

    Animator::StepAll();
    ClipPlayer::StepAll();

    Life::StartPass();
    Life::StepPass(Pass::Late);
}

void Present() {
    Particles::StepAll();
    if (Program::IsDrawn())
        TrailRenderer::StepAll();

    Debug::Gather();
    Ui::LayoutNow();

    Render::Frame();

    Audio::Update();

    Routines::ResumeAtEndOfFrame();
}

} // namespace

bool Program::Begin(const ProgramOptions& wanted) {
    options = wanted;
    endRequested = false;
    Content::SetFolders(options.contentFolders.empty() ? std::vector{Content::FolderBesideProgram()}
                                                       : options.contentFolders);
    if (!ProjectSettings::Load() || !Theme::Load())
        return false;
    AddEngineTypes(Types::Known());

    const std::uint64_t seed = options.seed.value_or(std::random_device()());
    Random::rules = Random(seed);
    // Both generators follow from one seed, so a given seed repeats both. They are separate, so
    // drawing from one doesn't shift the numbers of the other.
    Random::looks = Random(~seed);
    Clock::Reset(ProjectSettings::Current().fixedStep);
    if (options.step)
        Time::SetUtcNow(DateTime::FromCalendar(Time::UtcNow().ToCalendar()));
    Settings::Open(options.dataFolder);
    Texts::Reset();

    if (!Device::Open(options))
        return false;
    Render::Begin();

    Physics::Begin();
    // Without a window audio is never opened, yet Leave and End still call Mute and Close.
    if (options.presentation == Presentation::Window)
        Audio::Open();
    Ui::Begin();
    SceneSwitch::Begin();
    // Taken last, so that the time spent on loading doesn't count towards the first frame.
    lastFrameBegin = SteadyClock::now();
    return true;
}

void Program::RunFrame() {
    OpenFrame();
    RunFixedSteps();
    RunFrameCallbacks();
    Present();
    Life::ReleaseDestroyed();
}

void Program::Leave(const Function<bool()>& isDone, double seconds) {
    constexpr std::chrono::milliseconds pace(2);
    RequestEnd();
    Audio::Mute();
    Device::HideForGood();
    const SteadyClock::time_point end =
        SteadyClock::now() + std::chrono::duration_cast<SteadyClock::duration>(std::chrono::duration<double>(seconds));
    // The limit is real time even if the frames use a set step. With 0 seconds `isDone` is asked
    // once and no frame runs.
    while (!isDone() && SteadyClock::now() < end) {
        RunFrame();
        std::this_thread::sleep_for(pace);
    }
}

void Program::End() {
    // Components hear of the end first, while everything they might use is still running.
    Scenes::TellAll(Callback::Quit, "OnQuit", &Component::OnQuit);
    SceneSwitch::End();
    Routines::StopAll();
    Tween::Reset();
    Ui::End();
    Input::Reset();
    Assets::ReleaseAll();
    Life::ReleaseDestroyed();
    Audio::Close();
    // The world must outlive the colliders and bodies, so it goes only after the destroyed objects
    // have been released.
    Physics::End();

    Render::End();
    Device::Close();

    Http::Stop();
    Net::Stop();
    Settings::Save();

    // Work that is still waiting is dropped without being run, and destroyed after the lock has
    // been let go.
    TakePosted();
}

const ProgramOptions& Program::Options() {
    return options;
}

bool Program::IsDrawn() {
    return options.presentation != Presentation::Unseen;
}

void Program::RequestEnd() {
    endRequested = true;
}

bool Program::IsEndRequested() {
    return endRequested;
}

RoutineHandle Program::Start(Routine routine) {
    return Routines::Start(std::move(routine), nullptr);
}

// The lock lets other threads hand work to the one that runs the frames, where it runs in the
// order of posting.
void Program::Post(Function<void()> work) {
    const std::lock_guard lock(postedLock);
    posted.push_back(std::move(work));
}
