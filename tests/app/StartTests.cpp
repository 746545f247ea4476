#include "engine/scene/Scenes.h"
#include "support/GameTest.h"

using FirstScene = GameTest;

TEST_F(FirstScene, LeadsToTheMainMenu) {
    Scenes::Load(0);
    EXPECT_TRUE(RunUntil([] { return Scenes::ActiveName() == "mainmenu"; }, 2));
}
