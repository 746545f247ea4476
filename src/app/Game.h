#pragma once

/// What the program and the tests do to turn a running engine into the game.
namespace Game {

/// Makes the game's types known, chooses the outside services, and creates the managers that live as long as the
/// process.
void Begin();

} // namespace Game
