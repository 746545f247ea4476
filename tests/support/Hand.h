#pragma once

#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/program/Program.h"

#include <memory>
#include <string>
#include <string_view>

class SceneObject;

/// What somebody plays with, who knows only what is to be seen: a finger, a mouse, the keys or a pad.
class Hand {
public:
    /// Of "finger", "mouse", "keys" and "pad".
    static std::shared_ptr<Hand> Named(std::string_view name);
    virtual ~Hand() = default;

    // In a race, before a frame.

    /// -1 is left, 1 is right, and 0 lets go.
    virtual void Steer(int side) = 0;
    /// What fires is the throttle before the start.
    virtual void Fire(bool down) = 0;

    // In menus. These take some frames.

    /// False if it has been covered or is gone before it was reached.
    virtual bool Press(const Ref<SceneObject>& button) = 0;
    /// The same once more, without looking what is there by now.
    virtual void PressAgain() = 0;
    /// Looks further down in the list that this lies in.
    virtual void ScrollOn(const Ref<SceneObject>& item) = 0;

    /// Runs one frame.
    Function<void()> frame = Program::RunFrame;
    /// Hears of what can be seen and not pressed, and of what is pressed and does nothing.
    Function<void(const std::string& trouble)> complain = [](const std::string&) {};

protected:
    void Wait(int frames) const;
};
