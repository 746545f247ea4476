#include "net/transport/FSQueue.h"
#include "net/transport/FixedSizedQueue.h"
#include "net/transport/MainThreadDispatcher.h"
#include "support/EngineTest.h"

#include <thread>

using namespace testing;
using Queues = EngineTest;

TEST_F(Queues, AFixedSizedOneForgetsItsOldest) {
    FixedSizedQueue<int> queue(3);
    for (int entry = 1; entry <= 5; ++entry)
        queue.Enqueue(entry);
    EXPECT_THAT(std::vector(queue.begin(), queue.end()), ElementsAre(3, 4, 5));
    int oldest = 0;
    for (const int entry : {3, 4, 5}) {
        EXPECT_TRUE(queue.TryDequeue(oldest));
        EXPECT_EQ(oldest, entry);
    }
    EXPECT_FALSE(queue.TryDequeue(oldest));
}

TEST_F(Queues, AStoredOneOverflowsToTheDiskAndSurvivesARestart) {
    const std::string folder = ScratchFolder() + "/queue";
    std::optional<FSQueue<int>> queue(std::in_place, folder, 2);
    queue->Enqueue({std::make_shared<int>(1), std::make_shared<int>(2), std::make_shared<int>(3)});
    EXPECT_TRUE(queue->ReloadIsNeeded);
    const auto taken = queue->GetItems(5);
    EXPECT_THAT(taken, ElementsAre(Pointee(1), Pointee(2)));
    queue->DeleteFiles({taken[0]});
    queue->CheckDisk();
    EXPECT_THAT(queue->ToList(), ElementsAre(Pointee(3)));

    Files::Write(folder + "/damaged", "{");
    queue.emplace(folder, 0);
    EXPECT_THAT(queue->ToList(), UnorderedElementsAre(Pointee(2), Pointee(3)));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Queues, TheDispatcherKeepsTheOrderAndPutsOffWhatFollowsAnError) {
    const auto dispatcher = Make<MainThreadDispatcher>();
    std::string ran;
    std::jthread([&] {
        MainThreadDispatcher::RunOnMainThread([&] {
            ran += 'a';
            MainThreadDispatcher::RunOnMainThread([&] { ran += 'b'; });
            MainThreadDispatcher::RunOnMainThread([] { throw std::runtime_error("boom"); });
            MainThreadDispatcher::RunOnMainThread([&] { ran += 'c'; });
        });
        MainThreadDispatcher::RunOnMainThread({});
    }).join();
    EXPECT_EQ(ran, "");
    Frames(1);
    EXPECT_EQ(ran, "ab");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("boom")));
    dispatcher->AddAction([&] { ran += 'd'; });
    Frames(1);
    EXPECT_EQ(ran, "abcd");
}
