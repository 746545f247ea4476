#pragma once

#include "engine/base/Event.h"

#include <string>

class GraphicsContext;
struct ProgramOptions;

/// The machine that the game runs on: its window, and what the game asks of the system.
namespace Device {

enum class Haptic { Selection, Light, Medium, Heavy, Success, Warning, Failure };

struct Vibration {
    /// Both from 0 to 1.
    float intensity = 1;
    float sharpness = 0.5f;
    float seconds = 0.05f;
};

/// Else frames stop while the window is minimised.
inline bool runsInBackground = false;

void Quit();
/// The window is minimised, or gone for good: nobody sees what is drawn.
bool IsHidden();
/// The player's keys go to the game's window. A game without a window always has them.
bool HasFocus();
/// Asks for the window to be shown above others, and for its focus. From any thread.
void ComeToFront();
/// They do again: the player is back, perhaps from another window beside it.
inline Event<> focusRegained;
/// Hands a web or mail address to the system. False for any other address, and without a window.
bool OpenUrl(const std::string& url);
void Copy(const std::string& text);
std::string Copied();
/// Nothing happens on a device without a motor.
void Vibrate(Haptic kind);
void Vibrate(Vibration vibration);

std::string AppVersion();
int AppBuild();
std::string AppId();
/// "Linux", "Android" ...
std::string Platform();
/// The system with its version.
std::string SystemName();
std::string DeviceName();
/// Two capitals such as "AT", as the system's language settings name it. Empty if they don't.
std::string Country();

// For the program's frame.
/// False, with a line in the log, if there is no way to draw.
bool Open(const ProgramOptions& options);
void PollEvents();
/// As if the window were minimised, which it is not: it disappears.
void HideForGood();
void Close();
/// Empty in an unseen run.
GraphicsContext* Graphics();

} // namespace Device
