#pragma once

#include "engine/describe/TypeInfo.h"
#include "engine/input/Input.h"

#include <optional>

/// Plays the player's part from a file, through the same input as a window. The file is a list of steps, each of which
/// begins when the one before is done:
///
///     [{"waitForScene": "mainmenu"},
///      {"press": "RaceButton"},                     waits until the object can be pressed and rests, and taps its
///                                                   middle
///      {"waitFor": "Gift/Ok",                       the same without the tap; "Ok" lies somewhere below "Gift"
///       "meanwhile": ["Skip", "NextCard"]},         taps the first of these that stays in reach for "pause" seconds
///      {"waitForText": "a chest", "timeout": 30},   a part of any text that is shown
///      {"at": 12.5, "key": "Left", "for": 2},       "at" counts from the script's beginning
///      {"after": 1, "touch": [0.1, 0.5],            "after" from the step before; places are shares of the screen,
///       "to": [0.3, 0.5], "for": 0.5},              from its lower left
///      {"type": "Ada"}]
///
/// Times are real seconds. Keys and touches stay down while later steps run. A wait fails after 60 s unless it says
/// more.
class InputScript {
public:
    enum class State { Running, Done, Failed };

    struct Step {
        double at = 0;
        double after = 0;
        std::optional<Vec2> touch, to;
        std::optional<Key> key;
        /// How long a key, touch or press stays down.
        double seconds = 0.05;
        std::string press, type, waitFor, waitForText, waitForScene;
        std::vector<std::string> meanwhile;
        double pause = 0.5;
        double timeout = 60;

        static void Describe(Description<Step>& d);
    };

    /// Nothing, and a line in the log, if the file is missing or broken.
    static std::optional<InputScript> Load(const std::string& file);
    /// Throws a `JsonError` that names the step and the field.
    explicit InputScript(const Json& list);

    /// Feeds what is due. Call it before each frame. A failure is logged.
    State Advance();

private:
    /// A key or a touch that is down.
    struct Hold {
        std::optional<Key> key;
        int touchId = 0;
        Vec2 from, to;
        double begin = 0;
        double end = 0;
        bool isTap = false;
    };

    bool TryToRun(const Step& step);
    /// The place to press, once it has hardly moved since the frame before.
    std::optional<Vec2> RestingPlace(const std::string& path);
    void PassTheTime(const Step& step);
    void Tap(Vec2 pixel, double seconds);
    void BeginTouch(Vec2 from, Vec2 to, double seconds);
    void AdvanceHolds();

    std::vector<Step> steps;
    std::size_t next = 0;
    std::vector<Hold> holds;
    int lastTouchId = 0;
    std::optional<double> begin;
    double now = 0;
    double lastStepEnd = 0;
    /// Nothing runs while a tap is down.
    double tapEnd = 0;
    /// When a waiting step next looks for something to tap, and what it found the last time.
    double nextLook = 0;
    std::string withinReach;
    /// Where the button of the current step was in the last frame.
    std::optional<Vec2> lastPlace;
};
