#pragma once

#include "engine/time/Routine.h"

#include <cstdint>
#include <string>
#include <vector>

enum class Presentation { Unseen, Offscreen, Window };

/// How the engine runs.
struct ProgramOptions {
    Presentation presentation = Presentation::Unseen;
    int width = 1280;
    int height = 720;
    /// With it every clock goes on by that many seconds a frame, as fast as the machine can.
    std::optional<double> step;
    std::optional<std::uint64_t> seed;
    /// Brings what is not for players, such as the aids behind F3.
    bool isForDevelopers = false;
    /// Where settings are stored. Empty: they are kept in memory only.
    std::string dataFolder;
    /// Empty: the folder "content" beside the program.
    std::vector<std::string> contentFolders;
};

/// The engine's beginning, its frame and its end.
namespace Program {

/// False, with a line in the log, if the engine can't run.
bool Begin(const ProgramOptions& options);
void RunFrame();
/// Puts the game in the background, as on a phone, where nobody closes one. It runs on there until `isDone`, but no
/// longer than that many real seconds. Then comes `End`.
void Leave(const Function<bool()>& isDone, double seconds);
/// Tells everybody, destroys all objects and saves the settings. `Begin` may follow again.
void End();

const ProgramOptions& Options();
bool IsDrawn();
/// Asks whoever runs the frames to stop.
void RequestEnd();
bool IsEndRequested();

/// For a routine that must outlive whoever starts it. Check handles after each wait.
RoutineHandle Start(Routine routine);
template<RoutineMaker F>
RoutineHandle Start(F maker) {
    return Start(KeepWhileRunning(std::move(maker)));
}

/// From any thread: `work` runs at the start of a frame, in the order of posting.
void Post(Function<void()> work);

} // namespace Program
