/*
 * Opens the startup scene twice in one game: the first time it must lead to the grid with six
 * karts, the second time to the menu, as the player is no longer new.
 */
#include "engine/scene/Scenes.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

using FirstScene = GameTest;

TEST_F(FirstScene, LeadsANewPlayerToTheGridAndAnyOtherToTheMenu) {
    ASSERT_TRUE(OpenScene("startup"));
    TestRace::AwaitGrid();
    EXPECT_EQ(Scenes::ActiveName(), "City_Speedway");
    EXPECT_EQ(TestRace::Karts().size(), 6);

    ASSERT_TRUE(OpenScene("startup"));
    EXPECT_TRUE(RunUntil([] { return Scenes::ActiveName() == "mainmenu"; }, 2));
}
