#pragma once

#include "app/Game.h"
#include "support/EngineTest.h"
#include "support/Tutorials.h"

/// An `EngineTest` in which the game's types are known and its managers are there.
class GameTest : public EngineTest {
protected:
    explicit GameTest(ProgramOptions options = Unseen()) : EngineTest(std::move(options)) {
        Game::Begin();
        MarkTutorialsSeen();
    }
};
