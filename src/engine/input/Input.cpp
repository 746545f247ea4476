#include "engine/input/Input.h"

#include "engine/device/Device.h"
#include "engine/input/GravitySensor.h"
#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"

#include <algorithm>
#include <bitset>
#include <cmath>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace {

constexpr float fullTilt = 0.6f;
constexpr float tiltSpeed = 3;
/// A stick that nobody touches may rest anywhere within this distance of its middle.
constexpr float leastStick = 0.3f;

using Keys = std::bitset<static_cast<size_t>(Key::Alt) + 1>;

bool StartsWithTouches() {
    const std::string platform = Device::Platform();
    return platform == "Android" || platform == "iOS";
}

/// What has been fed and waits for the next frame.
struct Fed {
    std::vector<Touch> touchChanges;
    Keys down;
    Keys pressed;
    Keys repeated;
    bool rightButton = false;
    std::string typed;
    float wheel = 0;
    std::optional<Vec2> hover;
    Vec2 stick;
};

struct State {
    Fed fed;
    std::vector<Touch> touches;
    Keys held;
    Keys pressed;
    Keys repeated;
    bool rightButton = false;
    std::string typed;
    float wheel = 0;
    Vec2 lastPosition;
    bool hovering = false;
    bool usingKeys = !StartsWithTouches();
    InputKind lastUsed = StartsWithTouches() ? InputKind::Pointer : InputKind::Keys;
    Vec2 stick;
    bool gyroscopeOn = false;
    std::optional<Vec3> sensedGravity;
    float keyTilt = 0;
    double ignoresPressedKeysUntil = 0;
};

State state;

size_t Bit(Key key) {
    return static_cast<size_t>(key);
}

/// False if the change has to wait a frame, because it would hide one that nobody has seen yet.
bool Apply(const Touch& change) {
    auto touch = std::ranges::find(state.touches, change.id, &Touch::id);
    if (touch == state.touches.end()) {
        if (change.phase == TouchPhase::Began)
            state.touches.push_back(change);
        return true;
    }
    if (touch->phase == TouchPhase::Began || touch->phase == TouchPhase::Ended)
        return false;
    if (change.phase == TouchPhase::Ended) {
        touch->phase = TouchPhase::Ended;
    } else if (touch->position != change.position) {
        touch->position = change.position;
        touch->phase = TouchPhase::Moved;
    }
    return true;
}

void NotePad() {
    state.usingKeys = true;
    state.lastUsed = InputKind::Pad;
}

void AdvanceTouches() {
    std::erase_if(state.touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended; });
    for (Touch& touch : state.touches)
        touch.phase = TouchPhase::Held;

    std::vector<Touch>& changes = state.fed.touchChanges;
    auto waitingEnd = changes.begin();
    for (const Touch change : changes) {
        const bool behindAnother = std::ranges::find(changes.begin(), waitingEnd, change.id, &Touch::id) != waitingEnd;
        if (behindAnother || !Apply(change))
            *waitingEnd++ = change;
    }
    changes.erase(waitingEnd, changes.end());
}

void AdvancePointer() {
    if (!state.touches.empty()) {
        state.lastPosition = state.touches.front().position;
        state.hovering = false;
    } else if (state.fed.hover) {
        state.lastPosition = *std::exchange(state.fed.hover, {});
        state.hovering = true;
    }
    state.rightButton = state.fed.rightButton;
    state.stick = state.fed.stick;
    state.wheel = std::exchange(state.fed.wheel, 0);
}

void ForgetPressedKeys() {
    state.pressed.reset();
    state.repeated.reset();
}

void AdvanceKeys() {
    state.pressed = std::exchange(state.fed.pressed, {});
    state.repeated = std::exchange(state.fed.repeated, {});
    if (Time::RealNow() < state.ignoresPressedKeysUntil)
        ForgetPressedKeys();
    state.held = state.fed.down | state.pressed;
    state.typed = state.fed.typed;
    state.fed.typed.clear();

    const float side = static_cast<float>(Input::KeyHeld(Key::E)) - static_cast<float>(Input::KeyHeld(Key::Q));
    state.keyTilt = MoveTowards(state.keyTilt, side * fullTilt, tiltSpeed * Time::RealDelta());
}

} // namespace

namespace Input {

std::span<const Touch> Touches() {
    return state.touches;
}

Pointer Primary() {
    if (state.touches.empty())
        return {.position = state.lastPosition};
    const Touch& touch = state.touches.front();
    return {.id = touch.id,
            .position = touch.position,
            .pressed = touch.phase == TouchPhase::Began,
            .held = touch.phase != TouchPhase::Ended,
            .released = touch.phase == TouchPhase::Ended};
}

bool KeyHeld(Key key) {
    return state.held[Bit(key)];
}

bool KeyPressed(Key key) {
    return state.pressed[Bit(key)];
}

bool KeyRepeated(Key key) {
    return state.repeated[Bit(key)];
}

bool ButtonHeld(std::string_view name) {
    if (name == "Fire1")
        return KeyHeld(Key::Control) || Primary().held;
    return name == "Fire2" && (KeyHeld(Key::Alt) || state.rightButton);
}

std::string_view Typed() {
    return state.typed;
}

float Wheel() {
    return state.wheel;
}

bool IsHovering() {
    return state.hovering;
}

bool IsUsingKeys() {
    return state.usingKeys;
}

InputKind LastUsed() {
    return state.lastUsed;
}

Vec2 Stick() {
    return state.stick;
}

bool HasGyroscope() {
    return state.sensedGravity || GravitySensor::Exists();
}

void SetGyroscope(bool on) {
    state.gyroscopeOn = on;
    GravitySensor::Switch(on);
}

Vec3 Gravity() {
    if (!state.gyroscopeOn)
        return {};
    return state.sensedGravity.value_or(Vec3{state.keyTilt, -std::sqrt(1 - state.keyTilt * state.keyTilt), 0});
}

void BeginTouch(int id, Vec2 position) {
    if (id != touchOfKeys)
        state.lastUsed = InputKind::Pointer;
    state.fed.touchChanges.push_back({id, position, TouchPhase::Began});
}

void BeginFinger(int id, Vec2 position) {
    state.usingKeys = false;
    BeginTouch(id, position);
}

void MoveTouch(int id, Vec2 position) {
    state.fed.touchChanges.push_back({id, position, TouchPhase::Moved});
}

void EndTouch(int id) {
    state.fed.touchChanges.push_back({id, {}, TouchPhase::Ended});
}

void FeedKey(Key key, bool down) {
    if (down) {
        // A phone's back key comes as Escape.
        state.usingKeys |= key != Key::Escape;
        state.lastUsed = InputKind::Keys;
        state.fed.repeated.set(Bit(key));
        if (!state.fed.down[Bit(key)])
            state.fed.pressed.set(Bit(key));
    }
    state.fed.down[Bit(key)] = down;
}

void FeedPadKey(Key key, bool down) {
    FeedKey(key, down);
    if (!down)
        return;
    // Several buttons stand for one key: who holds a trigger must not press A in vain.
    state.fed.pressed.set(Bit(key));
    NotePad();
}

void FeedStick(Vec2 position) {
    state.fed.stick = position;
    if (Length(position) > leastStick)
        NotePad();
}

void FeedRightButton(bool down) {
    state.fed.rightButton = down;
}

void FeedText(std::string_view text) {
    state.fed.typed += text;
}

void FeedWheel(float notches) {
    state.fed.wheel += notches;
}

void FeedHover(Vec2 position) {
    state.fed.hover = position;
}

void FeedGravity(Vec3 down) {
    state.sensedGravity = Normalise(down);
}

void IgnoreHastyKeys(double secondsUntilShown) {
    constexpr double secondsToRead = 0.5;
    state.ignoresPressedKeysUntil = Time::RealNow() + secondsUntilShown + secondsToRead;
    ForgetPressedKeys();
}

void ReleaseAll() {
    state.fed.down.reset();
    state.fed.rightButton = false;
    state.fed.stick = {};
    state.fed.touchChanges.clear();
    for (const Touch& touch : state.touches)
        EndTouch(touch.id);
}

void BeginFrame() {
    AdvanceTouches();
    AdvancePointer();
    AdvanceKeys();
}

void Reset() {
    GravitySensor::Reset();
    state = {};
}

} // namespace Input
