#pragma once

/// What the program and the tests do to turn a running engine into the game.
namespace Game {

/// Who is put straight into a race or a scene is taken to be past the first cup, whatever their record says.
enum class Entry { Midway, FromTheStart };

/// Makes the game's types known, chooses the outside services, and creates the managers that live as long as the
/// process.
void Begin(Entry entry = Entry::Midway);
/// Before the engine's end: gives what the player has changed a moment to reach the server. What doesn't get there
/// follows at the next start.
void Leave();

} // namespace Game
