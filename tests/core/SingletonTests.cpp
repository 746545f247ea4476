#include "core/SingletonBehaviour.h"
#include "support/EngineTest.h"

namespace {

template<bool survives>
struct Keeper : SingletonBehaviour<Keeper<survives>> {
    bool DontDestroy() const override { return survives; }
    void OnAwake() override { ++awakenings; }

    int awakenings = 0;
};

struct Managers : EngineTest {
    Managers() { WriteContent("Scenes/empty.json", "[]"); }
};

} // namespace

TEST_F(Managers, TheFirstStaysAndSurvivesLoads) {
    const Ref first = Make<Keeper<true>>();
    const Ref second = Make<Keeper<true>>();
    EXPECT_EQ(second->awakenings, 0);
    Frames();
    EXPECT_FALSE(second);
    OpenScene("empty");
    EXPECT_EQ(Keeper<true>::Instance(), first);
    EXPECT_EQ(first->awakenings, 1);
}

TEST_F(Managers, OneThatGoesWithItsSceneMakesRoomForTheNext) {
    for (int scene = 0; scene < 2; ++scene) {
        EXPECT_FALSE(Keeper<false>::Instance());
        const Ref keeper = Make<Keeper<false>>();
        EXPECT_EQ(Keeper<false>::Instance(), keeper);
        OpenScene("empty");
    }
}
