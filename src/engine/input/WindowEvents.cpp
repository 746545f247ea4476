#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/input/Gamepads.h"
#include "engine/input/GravitySensor.h"
#include "engine/input/InputFeed.h"

#include <SDL.h>

#include <optional>

namespace {

constexpr int mouseId = -1;
constexpr int mirroredMouseId = -2;

std::optional<Key> KeyAt(SDL_Scancode code) {
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z)
        return static_cast<Key>(static_cast<int>(Key::A) + code - SDL_SCANCODE_A);
    // clang-format off
    switch (code) {
    case SDL_SCANCODE_LEFT: return Key::Left;
    case SDL_SCANCODE_RIGHT: return Key::Right;
    case SDL_SCANCODE_UP: return Key::Up;
    case SDL_SCANCODE_DOWN: return Key::Down;
    case SDL_SCANCODE_SPACE: return Key::Space;
    case SDL_SCANCODE_RETURN: case SDL_SCANCODE_KP_ENTER: return Key::Enter;
    case SDL_SCANCODE_ESCAPE: case SDL_SCANCODE_AC_BACK: return Key::Escape;
    case SDL_SCANCODE_BACKSPACE: return Key::Backspace;
    case SDL_SCANCODE_DELETE: return Key::Delete;
    case SDL_SCANCODE_HOME: return Key::Home;
    case SDL_SCANCODE_END: return Key::End;
    case SDL_SCANCODE_TAB: return Key::Tab;
    case SDL_SCANCODE_F11: return Key::F11;
    case SDL_SCANCODE_LSHIFT: case SDL_SCANCODE_RSHIFT: return Key::Shift;
    case SDL_SCANCODE_LCTRL: case SDL_SCANCODE_RCTRL: return Key::Control;
    case SDL_SCANCODE_LALT: case SDL_SCANCODE_RALT: return Key::Alt;
    default: return std::nullopt;
    }
    // clang-format on
}

/// By the key's letter, or by its place on a keyboard without Latin letters.
bool IsPaste(const SDL_Keysym& key) {
    const bool isV = key.sym == SDLK_v || (key.sym > 0x7F && key.scancode == SDL_SCANCODE_V);
    return isV && (key.mod & (KMOD_CTRL | KMOD_GUI)) && !(key.mod & KMOD_ALT);
}

void HandleKey(const SDL_KeyboardEvent& event) {
    const bool down = event.type == SDL_KEYDOWN;
    std::optional<Key> key = KeyAt(event.keysym.scancode);
    if (key == Key::Enter && !down)
        Input::FeedKey(Key::F11, false); // Alt may have been let go first.
    else if (key == Key::Enter && (event.keysym.mod & KMOD_ALT))
        key = Key::F11;
    if (key)
        Input::FeedKey(*key, down);
    if (down && IsPaste(event.keysym))
        Input::FeedText(Device::Copied());
}

void HandleButton(const SDL_MouseButtonEvent& button) {
    const bool down = button.state == SDL_PRESSED;
    const Vec2 position = Screen::FromWindow(button.x, button.y);
    if (button.button == SDL_BUTTON_RIGHT) {
        Input::FeedRightButton(down);
    } else if (button.button == SDL_BUTTON_LEFT && down) {
        Input::BeginTouch(mouseId, position);
        if (Input::KeyHeld(Key::Alt))
            Input::BeginTouch(mirroredMouseId, Screen::Size() - position);
    } else if (button.button == SDL_BUTTON_LEFT) {
        Input::EndTouch(mouseId);
        Input::EndTouch(mirroredMouseId);
        Input::FeedHover(position);
    }
}

void HandleMotion(const SDL_MouseMotionEvent& motion) {
    const Vec2 position = Screen::FromWindow(motion.x, motion.y);
    Input::MoveTouch(mouseId, position);
    Input::MoveTouch(mirroredMouseId, Screen::Size() - position);
    Input::FeedHover(position);
}

/// SDL also tells of fingers on a touch pad, and on phones repeats the mouse as one.
bool IsOnScreen(const SDL_TouchFingerEvent& finger) {
    for (int index = 0; index < SDL_GetNumTouchDevices(); ++index)
        if (SDL_GetTouchDevice(index) == finger.touchId &&
            SDL_GetTouchDeviceType(finger.touchId) != SDL_TOUCH_DEVICE_DIRECT)
            return false;
    return finger.touchId != SDL_MOUSE_TOUCHID;
}

void HandleFinger(const SDL_TouchFingerEvent& finger) {
    const int id = static_cast<int>(finger.fingerId & 0x7FFFFFFF);
    const Vec2 position{finger.x * Screen::Size().x, (1 - finger.y) * Screen::Size().y};
    if (finger.type == SDL_FINGERDOWN)
        Input::BeginFinger(id, position);
    else
        Input::MoveTouch(id, position);
    if (finger.type == SDL_FINGERUP)
        Input::EndTouch(id);
}

} // namespace

// A keyboard for another script bears Latin letters, too, in their usual places.
char Input::LetterAt(char usual) {
    const SDL_Keycode key = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(SDL_SCANCODE_A + usual - 'A'));
    return key >= SDLK_a && key <= SDLK_z ? static_cast<char>('A' + key - SDLK_a) : usual;
}

void Input::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        HandleKey(event.key);
        break;
    case SDL_TEXTINPUT:
        FeedText(event.text.text);
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // SDL repeats every finger as a mouse.
        if (event.button.which != SDL_TOUCH_MOUSEID)
            HandleButton(event.button);
        break;
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
            HandleMotion(event.motion);
        break;
    case SDL_MOUSEWHEEL:
        FeedWheel(event.wheel.preciseY);
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        if (IsOnScreen(event.tfinger))
            HandleFinger(event.tfinger);
        break;
    case SDL_CONTROLLERDEVICEADDED:
    case SDL_CONTROLLERDEVICEREMOVED:
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
    case SDL_CONTROLLERAXISMOTION:
        Gamepads::Handle(event);
        break;
    case SDL_SENSORUPDATE:
    case SDL_DISPLAYEVENT:
        GravitySensor::Handle(event);
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            ReleaseAll();
        break;
    default:
        break;
    }
}
