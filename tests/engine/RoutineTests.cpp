#include "engine/Probe.h"
#include "engine/time/Time.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using RoutineRuns = ProbeTest;

template<class AWait>
Routine NoteFrameAfter(AWait wait, int& frame) {
    co_await wait;
    frame = Time::Frame();
}

Routine Count(int& frames) {
    for (;; ++frames)
        co_await NextFrame();
}

RoutineOf<int> Half(int number) {
    co_await NextFrame();
    if (number % 2 != 0)
        throw std::runtime_error("odd");
    co_return number / 2;
}

} // namespace

TEST_F(RoutineRuns, AWaitBegunInAnyStepEndsInTheSameFrame) {
    for (const char* callback : {"start:A", "step:A", "frame:A", "late:A"}) {
        SCOPED_TRACE(callback);
        const int begin = Time::Frame() + 1;
        int next = 0, end = 0, seconds = 0, until = 0;
        const Ref<Probe> probe = Make<Probe>("A");
        Probe::trap = {callback, [&](Probe& owner) {
                           owner.Start(NoteFrameAfter(NextFrame(), next));
                           owner.Start(NoteFrameAfter(EndOfFrame(), end));
                           owner.Start(NoteFrameAfter(Seconds(0.1f), seconds));
                           owner.Start(NoteFrameAfter(Until([] { return true; }), until));
                       }};
        Frames(8);
        EXPECT_THAT((std::array{next, end, seconds, until}), ElementsAre(begin + 1, begin, begin + 5, begin + 1));
        probe->object->DestroyNow();
    }
}

TEST_F(RoutineRuns, TheEndOfTheFrameComesOnceAFrame) {
    int frame = 0;
    Program::Start([&]() -> Routine {
        co_await EndOfFrame();
        co_await NoteFrameAfter(EndOfFrame(), frame);
    });
    Frames(3);
    EXPECT_EQ(frame, 2);
}

TEST_F(RoutineRuns, OnlyRealSecondsPassAtScaleZero) {
    int game = 0, real = 0;
    Time::scale = 0;
    Program::Start(NoteFrameAfter(Seconds(0.1), game));
    Program::Start(NoteFrameAfter(RealSeconds(0.1), real));
    Frames(10);
    EXPECT_EQ(game, 0);
    EXPECT_EQ(real, 5);
}

TEST_F(RoutineRuns, EndWithTheirOwnerButNotWhenItIsSwitchedOff) {
    const std::pair<Function<void(Probe&)>, int> cases[] = {
        {[](Probe& owner) { owner.SetEnabled(false); }, 4},
        {[](Probe& owner) { owner.object->Destroy(); }, 2},
        {[](Probe& owner) { owner.DestroyNow(); }, 1},
        {[](Probe& owner) { owner.StopAll(); }, 1},
        {[](Probe& owner) { owner.object->SetActive(false), owner.object->SetActive(true); }, 1},
    };
    for (const auto& [deed, expected] : cases) {
        int frames = 0;
        const Ref<Probe> probe = Make<Probe>();
        const RoutineHandle handle = probe->Start(Count(frames));
        Frames();
        deed(*probe);
        Frames(3);
        EXPECT_EQ(frames, expected);
        EXPECT_EQ(handle.Running(), expected == 4);
        handle.Stop();
    }
}

TEST_F(RoutineRuns, OneThatDestroysItsOwnerRunsToItsNextWaitAndFreesItsLocals) {
    const Ref<Probe> probe = Make<Probe>();
    const auto token = std::make_shared<int>(0);
    probe->Start([probe, token]() -> Routine {
        co_await NextFrame();
        probe->object->DestroyNow();
        *token = 1;
        co_await NextFrame();
        *token = 2;
    });
    Frames(3);
    EXPECT_EQ(*token, 1);
    EXPECT_EQ(token.use_count(), 1);
}

TEST_F(RoutineRuns, ResultsAndExceptionsArriveWhereTheyAreAwaited) {
    int result = 0;
    Make<Probe>("A")->Start([&]() -> Routine {
        result = co_await Half(co_await Half(12));
        co_await Half(result);
        result = -1;
    });
    Frames(5);
    EXPECT_EQ(result, 3);
    EXPECT_THAT(TakeErrors(), ElementsAre("odd in a routine of Probe on \"A\""));
}

TEST_F(RoutineRuns, AnInactiveObjectIsRefused) {
    int frames = 0;
    const Ref<Probe> probe = Make<Probe>();
    probe->object->SetActive(false);
    EXPECT_FALSE(probe->Start(Count(frames)).Running());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("not active")));
}
