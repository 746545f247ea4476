#include "race/ai/Autopilot.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

class DrawnStart : public GameTest {
protected:
    DrawnStart() : GameTest(Drawn(64, 36)) {}
};

TEST_F(DrawnStart, ReadsNoPictureOfWheelsThatTurnFast) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short());
    TestRace::Start();
    // Whoever reads it only now logs an error.
    WriteContent("Textures/Karts/TyreFast.png", "no picture");
    Frames(50);
}

} // namespace
