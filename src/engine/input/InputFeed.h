#pragma once

#include "engine/input/Input.h"

union SDL_Event;

/// The side of Input that the window, scripts and tests feed. What is fed shows from the next frame on.
namespace Input {

void Handle(const SDL_Event& event);

/// The touch by which keys press what they have chosen on the screen.
inline constexpr int touchOfKeys = -3;

void BeginTouch(int id, Vec2 position);
/// A touch that is known not to be the mouse.
void BeginFinger(int id, Vec2 position);
void MoveTouch(int id, Vec2 position);
void EndTouch(int id);
/// A key that is fed as down while it is down repeats.
void FeedKey(Key key, bool down);
/// A button of a pad that stands for this key.
void FeedPadKey(Key key, bool down);
void FeedStick(Vec2 position);
void FeedRightButton(bool down);
void FeedText(std::string_view text);
void FeedWheel(float notches);
void FeedHover(Vec2 position);
/// The readings of a real sensor; from the first one on, keys no longer tilt the screen.
void FeedGravity(Vec3 down);
/// For what appears unasked, in so many seconds: until it could be read, too, keys that go down are meant for what it
/// covers, and nobody hears of them.
void IgnoreHastyKeys(double secondsUntilShown = 0);
/// Lets go of everything: a window that has lost the focus isn't told when keys come up.
void ReleaseAll();

/// Takes over what was fed since the last frame.
void BeginFrame();
void Reset();

} // namespace Input
