#include "engine/input/Gamepads.h"

#include "engine/base/Log.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Scalars.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <initializer_list>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace {

/// What an axis tells at its end.
constexpr float fullAxis = 32767;
/// A trigger counts as pressed from the first value on, and as let go below the second.
constexpr int triggerPressed = 16000, triggerReleased = 9000;

struct Pads {
    bool started = false;
    std::vector<SDL_GameController*> open;
    /// By pad: a worn one that only lies there must not steer against the other.
    std::map<SDL_JoystickID, Vec2> sticks;
    /// By axis: whether this trigger is.
    std::array<bool, SDL_CONTROLLER_AXIS_MAX> pulled{};
} pads;

std::initializer_list<Key> KeysOf(int button) {
    using Keys = std::initializer_list<Key>;
    // clang-format off
    static constexpr Keys
        act{Key::Enter, Key::Space}, use{Key::Space}, back{Key::Escape}, again{Key::R}, turnPage{Key::Tab},
        left{Key::Left}, right{Key::Right}, up{Key::Up}, down{Key::Down}, none{};
    switch (button) {
    case SDL_CONTROLLER_BUTTON_A: return act;
    case SDL_CONTROLLER_BUTTON_X:
    case SDL_CONTROLLER_BUTTON_LEFTSHOULDER:
    case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return use;
    case SDL_CONTROLLER_BUTTON_B:
    case SDL_CONTROLLER_BUTTON_START: return back;
    case SDL_CONTROLLER_BUTTON_Y: return again;
    case SDL_CONTROLLER_BUTTON_BACK: return turnPage;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return left;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return right;
    case SDL_CONTROLLER_BUTTON_DPAD_UP: return up;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return down;
    default: return none;
    }
    // clang-format on
}

void FeedButton(int button, bool down) {
    for (const Key key : KeysOf(button)) {
        Input::FeedPadKey(key, down);
        // Players look there for the brake, and holding Escape would take them out of the race: this one only taps.
        if (button == SDL_CONTROLLER_BUTTON_B && down)
            Input::FeedPadKey(key, false);
    }
}

void FeedFurthestStick() {
    const auto distance = [](const auto& each) { return Length(each.second); };
    Input::FeedStick(std::ranges::max_element(pads.sticks, {}, distance)->second);
}

void MoveAxis(SDL_JoystickID pad, int axis, int value) {
    const float share = Clamp(static_cast<float>(value) / fullAxis, -1.0f, 1.0f);
    if (axis == SDL_CONTROLLER_AXIS_LEFTX) {
        pads.sticks[pad].x = share;
        FeedFurthestStick();
    } else if (axis == SDL_CONTROLLER_AXIS_LEFTY) {
        pads.sticks[pad].y = -share;
        FeedFurthestStick();
    } else if (axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT || axis == SDL_CONTROLLER_AXIS_TRIGGERRIGHT) {
        bool& isPulled = pads.pulled[axis];
        const bool pulls = value > (isPulled ? triggerReleased : triggerPressed);
        if (std::exchange(isPulled, pulls) != pulls)
            Input::FeedPadKey(Key::Space, pulls);
    }
}

void Add(int index) {
    if (SDL_GameController* pad = SDL_GameControllerOpen(index))
        pads.open.push_back(pad);
    else
        Log::Warning(std::string("A pad can't be opened: ") + SDL_GetError());
}

/// Before this SDL has let go of all that was pressed on it.
void Remove(SDL_JoystickID id) {
    if (SDL_GameController* pad = SDL_GameControllerFromInstanceID(id)) {
        std::erase(pads.open, pad);
        SDL_GameControllerClose(pad);
    }
}

} // namespace

void Gamepads::Open() {
    pads.started = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    if (!pads.started)
        Log::Warning(std::string("Pads can't be used: ") + SDL_GetError());
}

void Gamepads::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_CONTROLLERDEVICEADDED:
        return Add(event.cdevice.which);
    case SDL_CONTROLLERDEVICEREMOVED:
        return Remove(event.cdevice.which);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        return FeedButton(event.cbutton.button, event.cbutton.state == SDL_PRESSED);
    case SDL_CONTROLLERAXISMOTION:
        return MoveAxis(event.caxis.which, event.caxis.axis, event.caxis.value);
    default:
        return;
    }
}

bool Gamepads::Rumble(float strength, float seconds) {
    const auto force = static_cast<Uint16>(Clamp01(strength) * 0xFFFF);
    const auto milliseconds = static_cast<Uint32>(std::max(seconds, 0.0f) * 1000);
    bool felt = false;
    for (SDL_GameController* pad : pads.open)
        felt |= SDL_GameControllerRumble(pad, force, force, milliseconds) == 0;
    return felt;
}

void Gamepads::Close() {
    for (SDL_GameController* pad : pads.open)
        SDL_GameControllerClose(pad);
    if (pads.started)
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    pads = {};
}
