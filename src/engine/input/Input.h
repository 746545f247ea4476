#pragma once

#include "engine/math/Vectors.h"

#include <span>
#include <string_view>

// clang-format off
/// Keys by their place on the keyboard, whatever its layout. Escape is the back key, and F11 also stands for Alt+Enter.
/// A pad's buttons press keys, too.
enum class Key {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Left, Right, Up, Down, Space, Enter, Escape, Backspace, Delete, Home, End, Tab, F11, Shift, Control, Alt
};
// clang-format on

/// What the player has pressed last: the screen or the mouse's button, a key, or a pad.
enum class InputKind { Pointer, Keys, Pad };

enum class TouchPhase { Began, Moved, Held, Ended };

/// A finger on the screen, or the mouse while its left button is down. Pixels from the lower left.
struct Touch {
    int id = 0;
    Vec2 position;
    TouchPhase phase = TouchPhase::Began;
};

/// One touch, or the mouse, as a button with a place.
struct Pointer {
    int id = 0;
    Vec2 position;
    /// In a drag callback: the pixels moved since the last one.
    Vec2 movement;
    /// Went down in this frame.
    bool pressed = false;
    bool held = false;
    /// Came up in this frame.
    bool released = false;
};

/// What the player does, as it stood at the start of the frame. Nothing is lost between frames: a touch or key that
/// goes down and up again is down for one frame.
namespace Input {

/// In the order in which they began. The mouse is one touch; with Alt it makes a second, mirrored about the middle.
std::span<const Touch> Touches();

/// The first touch; without one, only the place where the mouse or the last touch was.
Pointer Primary();

bool KeyHeld(Key key);
bool KeyPressed(Key key);
/// Pressed, or held long enough to repeat as in a text field.
bool KeyRepeated(Key key);

/// What the player's keyboard bears where most have this letter, from A to Z: a French one has Q in the place of A.
char LetterAt(char usual);

/// "Fire1" is Control or the left mouse button, "Fire2" Alt or the right one.
bool ButtonHeld(std::string_view name);

/// The text typed or pasted since the last frame.
std::string_view Typed();

/// Notches that the mouse wheel has turned since the last frame; up is positive.
float Wheel();

/// Whether a mouse is in use, which points at things without pressing them.
bool IsHovering();

/// Whether hints should name keys: not after a finger has touched the screen, nor on a phone, until a key is pressed.
bool IsUsingKeys();

InputKind LastUsed();

/// The left stick of a pad, from -1 to 1: x to the right, y up. Zero without one.
Vec2 Stick();

/// Whether there is a real sensor. Without one the keys Q and E tilt the screen.
bool HasGyroscope();
void SetGyroscope(bool on);

/// The way down, of length 1: x to the screen's right, y to its top, z out of it. Zero while the gyroscope is off.
Vec3 Gravity();

} // namespace Input
