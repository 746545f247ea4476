#pragma once

#include <thread>

/// Shows the game's window whenever the player starts the game again. `play` then tells the first one by a signal, in
/// place of opening a second window. Threads that begin earlier could take the signal away.
class SecondStarts {
public:
    SecondStarts();

private:
    std::jthread listener;
};
